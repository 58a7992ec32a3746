#pragma once
#include <SDL.h>

#include <memory>
#include <optional>
#include <vector>

#include "engine/render/packed_pixels.h"
#include "engine/render/texture.h"

// Puts the pixels of all textures on a few large pages of the graphics card, so that most of a frame
// is drawn in one go. Each picture also has half-size copies for when it is drawn small. Large ones have
// pages of their own, and only while they are drawn.
class Atlas {
 public:
  struct Place {
    SDL_Texture* page = nullptr;
    Rect area;             // in the drawing's units
    Vec2 corner, perUnit;  // the page's uv of the area's upper left corner, and of one unit right and down
  };

  explicit Atlas(SDL_Renderer& renderer);
  ~Atlas();
  Atlas(const Atlas&) = delete;
  Atlas& operator=(const Atlas&) = delete;

  // Makes the pixels of new textures, and of all when the window has come to rest in another size: those that
  // `draw` asks for at once and on all cores, the others in the background.
  void Prepare(float pixelsPerUnit, const std::function<void()>& draw = {});
  // The copy that suits the scale best; null when nothing of the picture is visible, and while Prepare asks.
  const Place* Find(const Texture& texture, float pixelsPerUnit);
  const Place& White() const { return white_; }  // one plain pixel

  static void Add(Texture& texture);
  static void Remove(Texture& texture);

 private:
  using TexturePtr = std::unique_ptr<SDL_Texture, decltype(&SDL_DestroyTexture)>;
  struct Page {
    TexturePtr texture;
    int size;
    int left;  // below the last shelf
  };
  using Span = std::pair<int, int>;  // where it begins and ends
  struct Shelf {                     // pictures stand side by side on it
    SDL_Texture* page;
    int pageSize, top, height;
    std::vector<Span> pictures;                   // from left to right
    std::optional<int> RoomFor(int width) const;  // the first gap's left end
  };
  struct Spot {
    std::size_t shelf;
    Span span;
  };
  struct Copy {
    Place place;
    std::optional<Spot> spot;                       // of a small picture, on a shared page
    PackedPixels large;                             // empty for a small one
    TexturePtr page{nullptr, &SDL_DestroyTexture};  // of a large picture while it is drawn
    int lastDrawn = 0;
  };
  class Making;
  struct Entry {
    std::shared_ptr<Making> making;  // until it is drawn for the first time
    std::vector<Copy> copies;        // each half as big as the one before
    float pixelsPerUnit = 1;
  };
  void AddNew();
  void MakeInBackground(std::size_t first);
  void Make(std::vector<std::size_t> wanted);
  void Unpack(Copy& copy);
  void PutAwayWhatRests();
  TexturePtr MakePage(int width, int height);
  Copy Put(const Pixels& framed, const Rect& area, float pixelsPerUnit);
  Spot Reserve(int width, int height);
  std::vector<Page>::iterator AddPage(int size);
  void Clear();

  SDL_Renderer& renderer_;
  std::vector<Page> pages_;
  std::vector<Shelf> shelves_;
  std::vector<Entry> entries_;  // by Texture::atlasIndex
  Place white_;
  float pixelsPerUnit_ = 0, asked_ = 0, madeFor_ = 0;
  int framesAtRest_ = 0, frame_ = 0;
  std::vector<std::size_t>* wanted_ = nullptr;  // while Prepare asks what a frame will show
};

#pragma once
#include <SDL.h>

#include <filesystem>
#include <memory>
#include <string>

#include "engine/render/painter.h"
#include "engine/render/pixels.h"

class Atlas;

// The window, or a picture in memory when there is no display, and the painter that fills it.
class Display {
 public:
  struct Options {
    std::string title;
    int width = 1280, height = 720;
    bool headless = false;
  };
  explicit Display(const Options& options);  // throws when neither works
  ~Display();
  Display(const Display&) = delete;
  Display& operator=(const Display&) = delete;

  // A frame. `draw` is called once more when there are new textures, to learn which ones it needs.
  void Draw(Color background, const std::function<void(Painter&)>& draw);
  void Present();
  Pixels Read();  // the frame as drawn so far; before Present
  void Finish();  // waits until what was asked for is drawn

  Vec2 Size() const;  // pixels
  SDL_Window& Window() const { return *window_; }

 private:
  class FramePainter;
  std::unique_ptr<SDL_Window, decltype(&SDL_DestroyWindow)> window_;
  std::unique_ptr<SDL_Renderer, decltype(&SDL_DestroyRenderer)> renderer_;
  std::unique_ptr<Atlas> atlas_;
  std::unique_ptr<FramePainter> painter_;
};

/*
 * Builds textures from an SVG, a part of one, a PNG or ready pixels, and makes their pixels on
 * request. Each constructor fills a Source, which is constant from then on, and then enters the
 * texture in the atlas; the destructor takes it out.
 */
#include "engine/render/texture.h"

#include "engine/platform/files.h"
#include "engine/render/atlas.h"
#include "engine/render/drawing.h"

namespace {
Rect AreaOf(const Pixels& pixels) {  // one pixel a unit
  return {{0, -static_cast<float>(pixels.height)}, {static_cast<float>(pixels.width), 0}};
}
}  // namespace

std::shared_ptr<Drawing> AssetLoader<Drawing>::Load(const std::string& path) {
  try {
    return std::make_shared<Drawing>(Files::ReadAsset(path));
  } catch (const std::exception& e) {
    // The path is added because the inner message may not name the file.
    throw std::runtime_error(path + ": " + e.what());
  }
}

Texture::Texture(const std::string& path) {
  const auto hash = path.find('#');
  const auto file = path.substr(0, hash);
  auto source = std::make_shared<Source>();
  if (file.ends_with(".svg")) {
    Drawing& drawing = *Asset<Drawing>(file);
    // This pointer shares no ownership and deletes nothing.
    source->drawing = std::shared_ptr<const Drawing>(std::shared_ptr<void>(), &drawing);  // kept by the asset
    source->area = drawing.Area();
  } else {
    source->pixels = Pixels::LoadPng(Files::ReadAsset(file));
    source->area = AreaOf(source->pixels);
  }
  pivot_ = source->area.Centre();
  if (hash != std::string::npos) {
    source->part = path.substr(hash + 1);
    // A PNG has no drawing to search, so a path with '#' after it ends in the exception below.
    const auto* part = source->drawing ? source->drawing->Find(source->part) : nullptr;
    if (!part) throw std::runtime_error("no part \"" + source->part + "\" in " + file);
    pivot_ = part->pivot;
  }
  source_ = std::move(source);
  // Comes last: the source is set by then, and a constructor that threw earlier has left nothing
  // in the atlas, as no destructor would run to remove it.
  Atlas::Add(*this);
}
Texture::Texture(Pixels pixels, std::optional<Rect> area) {
  auto source = std::make_shared<Source>();
  // The size must be read before the pixels are moved away below.
  source->area = area.value_or(AreaOf(pixels));
  source->pixels = std::move(pixels);
  pivot_ = source->area.Centre();
  source_ = std::move(source);
  Atlas::Add(*this);
}
Texture::~Texture() { Atlas::Remove(*this); }

Texture::Source::Raster Texture::Source::Rasterise(float pixelsPerUnit) const {
  if (!drawing) return {pixels, area};
  if (part.empty()) return {drawing->Rasterise(nullptr, area, pixelsPerUnit), area};
  const auto* shown = drawing->Find(part);
  const auto visible = drawing->VisibleArea(shown);
  if (!visible) return {};
  return {drawing->Rasterise(shown, *visible, pixelsPerUnit), *visible};
}

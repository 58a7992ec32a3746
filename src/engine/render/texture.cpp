#include "engine/render/texture.h"

#include "engine/platform/files.h"
#include "engine/render/atlas.h"
#include "engine/render/drawing.h"

std::shared_ptr<Drawing> AssetLoader<Drawing>::Load(const std::string& path) {
  try {
    return std::make_shared<Drawing>(Files::ReadAsset(path));
  } catch (const std::exception& e) {
    throw std::runtime_error(path + ": " + e.what());
  }
}

Texture::Texture(const std::string& path) : path_(path) {
  const auto hash = path.find('#');
  const auto file = path.substr(0, hash);
  if (file.ends_with(".svg")) {
    Drawing& drawing = *Asset<Drawing>(file);
    drawing_ = std::shared_ptr<const Drawing>(std::shared_ptr<void>(), &drawing);  // kept by the asset
    area_ = drawing.Area();
  } else {
    pixels_ = Pixels::LoadPng(Files::ReadAsset(file));
    area_ = {{0, -static_cast<float>(pixels_.height)}, {static_cast<float>(pixels_.width), 0}};
  }
  pivot_ = area_.Centre();
  if (hash != std::string::npos) {
    part_ = path.substr(hash + 1);
    const auto* part = drawing_ ? drawing_->Find(part_) : nullptr;
    if (!part) throw std::runtime_error("no part \"" + part_ + "\" in " + file);
    pivot_ = part->pivot;
  }
  Atlas::Add(*this);
}
Texture::Texture(Pixels pixels)
    : area_{{0, -static_cast<float>(pixels.height)}, {static_cast<float>(pixels.width), 0}},
      pivot_(area_.Centre()),
      pixels_(std::move(pixels)) {
  Atlas::Add(*this);
}
Texture::Texture(Pixels pixels, const Rect& area) : area_(area), pivot_(area.Centre()), pixels_(std::move(pixels)) {
  Atlas::Add(*this);
}
Texture::~Texture() { Atlas::Remove(*this); }

Texture::Raster Texture::Rasterise(float pixelsPerUnit) const {
  if (!drawing_) return {pixels_, area_};
  if (part_.empty()) return {drawing_->Rasterise(nullptr, area_, pixelsPerUnit), area_};
  const auto* part = drawing_->Find(part_);
  const auto visible = drawing_->VisibleArea(part);
  if (!visible) return {};
  return {drawing_->Rasterise(part, *visible, pixelsPerUnit), *visible};
}

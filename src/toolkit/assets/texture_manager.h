#pragma once
#include <memory>
#include <string>

#include "core/logging/custom_debug.h"
#include "engine/platform/files.h"
#include "engine/render/texture.h"

// Loads pictures of their own, not shared like assets. A loader from outside may take the place of the game's.
class ITextureLoader {
 public:
  virtual ~ITextureLoader() = default;
  virtual std::shared_ptr<Texture> LoadTexture(const std::string& path) = 0;  // null when it can't
};

class TextureManager {
 public:
  static void RegisterLoader(std::unique_ptr<ITextureLoader> loader) { loader_ = std::move(loader); }
  static std::shared_ptr<Texture> LoadTexture(const std::string& path) {  // of assets/; null when it can't be shown
    if (!std::filesystem::exists(Files::AssetFolder() / path)) {
      CustomDebug::LogError("File <{}> does not exist", path);
      return nullptr;
    }
    try {
      if (auto texture = loader_ ? loader_->LoadTexture(path) : std::make_shared<Texture>(path)) return texture;
      CustomDebug::LogError("Can't load image");
    } catch (const std::exception& e) {
      CustomDebug::LogError("Can't load image: {}", e.what());
    }
    return nullptr;
  }

 private:
  static inline std::unique_ptr<ITextureLoader> loader_;
};

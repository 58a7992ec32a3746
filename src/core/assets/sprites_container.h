#pragma once
#include <map>
#include <string>

#include "engine/assets/asset.h"
#include "engine/render/texture.h"

// A settings asset with pictures by id: the flags of countries, the icons of currencies.
struct SpritesContainer {
  std::map<std::string, Asset<Texture>> sprites;
  REFLECT(SpritesContainer, sprites)

  // Without a picture when there is none of that id.
  Asset<Texture> GetSprite(const std::string& id) const {
    const auto found = sprites.find(id);
    return found == sprites.end() ? Asset<Texture>() : found->second;
  }
};

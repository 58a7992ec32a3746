#pragma once
#include <cstdint>
#include <string>
#include <string_view>

#include "engine/reflect/reflect.h"

// One of up to 32 named groups of nodes, for collision masks. The game names its layers once, as
// constants; templates refer to them by name.
//
//   inline const Layer kFlyerLayer = Layer::Named("FlyingCharacter");
using LayerMask = std::uint32_t;
inline constexpr LayerMask kAllLayers = ~LayerMask{0};

struct Layer {
  int index = 0;  // 0: "Default"
  REFLECT(Layer, index)

  static Layer Named(std::string_view name);     // made on first use
  static Layer FromText(std::string_view name);  // throws when no such layer was named
  std::string Name() const;
  LayerMask Mask() const { return LayerMask{1} << index; }
  bool operator==(const Layer&) const = default;
};

#pragma once
#include <algorithm>
#include <vector>

#include "engine/math/color.h"
#include "engine/math/vec2.h"

// A colour over time: in data a list of [time, "#RRGGBBAA"]. White without keys.
struct Gradient {
  struct Key {
    float time = 0;
    Color color;
    REFLECT(Key, time, color)
  };
  std::vector<Key> keys;
  REFLECT(Gradient, keys)

  Color operator()(float time) const {
    if (keys.empty()) return {};
    const auto next = std::ranges::upper_bound(keys, time, {}, &Key::time);
    if (next == keys.begin()) return keys.front().color;
    if (next == keys.end()) return keys.back().color;
    const Key& before = *(next - 1);
    return Lerp(before.color, next->color, (time - before.time) / (next->time - before.time));
  }
};

#pragma once
#include <string_view>
#include <vector>

#include "engine/reflect/reflect.h"

// A value over time through keys with tangents. In data a list of keys [time, value, in, out], or the
// name of an ease from (0, 0) to (1, 1). Outside its keys it holds the nearest one's value.
class Curve {
 public:
  struct Key {
    float time = 0, value = 0;
    float in = 0, out = 0;  // slope before and after
    REFLECT(Key, time, value, in, out)
  };
  Curve() = default;
  explicit Curve(std::vector<Key> k) : keys(std::move(k)) {}
  static Curve Line(float fromTime, float from, float toTime, float to);
  static Curve FromText(std::string_view easeName);

  bool IsEmpty() const { return keys.empty(); }
  float operator()(float time) const;  // 0 without keys
  std::string Problem() const;

  std::vector<Key> keys;
  REFLECT(Curve, keys)
};

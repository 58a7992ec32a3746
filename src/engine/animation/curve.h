#pragma once
#include <string_view>
#include <vector>

#include "engine/reflect/reflect.h"

// A value over time through keys with tangents. Outside its keys it holds the nearest one's value; of
// two keys at one time the later one counts from there on. In data the name of an ease, which goes from
// (0, 0) to (1, 1), or { "keys": [[time, value, in, out], …] }.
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
  static Curve Linear() { return Line(0, 0, 1, 1); }
  static Curve FromText(std::string_view easeName);

  bool IsEmpty() const { return keys.empty(); }
  float operator()(float time) const;  // 0 without keys
  std::string Problem() const;

  std::vector<Key> keys;
  REFLECT(Curve, keys)
};

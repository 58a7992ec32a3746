#pragma once
#include "engine/math/random.h"
#include "engine/reflect/reflect.h"

// Any value between two: [from, to] in data.
struct Range {
  float from = 0, to = 0;
  REFLECT(Range, from, to)
  float Pick() const { return from == to ? from : Random::Range(from, to); }
};

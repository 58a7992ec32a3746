#pragma once
#include <algorithm>
#include <stdexcept>
#include <string>

#include "engine/math/vec2.h"

// How large a picture is shown on a screen: within it in its own size at most, within it as large as possible, or
// covering it.
enum class SplashType { Inside = 0, Fit = 1, Cover = 2 };

inline Vec2 CalculateSplashSize(SplashType type, Vec2 picture, Vec2 screen) {
  const float wide = picture.x / screen.x, high = picture.y / screen.y;
  switch (type) {
    case SplashType::Inside:
      return picture / std::max({wide, high, 1.f});
    case SplashType::Fit:
      return picture / std::max(wide, high);
    case SplashType::Cover:
      return picture / std::min(wide, high);
  }
  throw std::invalid_argument("Splash type with value " + std::to_string(static_cast<int>(type)) + " not implemented!");
}

#pragma once
#include <cmath>
#include <utility>

#include "engine/scene/node.h"
#include "engine/ui/canvas.h"

// Small operations that all of the game uses.
namespace CommonUtility {
inline void SetEnable(CanvasGroup& group, bool active) {
  group.alpha = active ? 1 : 0;
  group.blocksRaycasts = group.isInteractable = active;
}

// Both roots of ax² + bx + c, the smaller first; -1 and false when there is none.
inline bool SolveQuadraticEquation(float a, float b, float c, float& minRoot, float& maxRoot) {
  minRoot = maxRoot = -1;
  const float d = b * b - 4 * a * c;
  if (d < 0 || (a == 0 && b == 0)) return false;
  if (a == 0) {
    minRoot = maxRoot = -c / b;
    return true;
  }
  std::tie(minRoot, maxRoot) = std::minmax({(-b - std::sqrt(d)) / (2 * a), (-b + std::sqrt(d)) / (2 * a)});
  return true;
}

// Up to the next multiple.
inline float RoundToValue(float sourceValue, float roundedValue) {
  return std::ceil(sourceValue / roundedValue) * roundedValue;
}
inline int RoundToValue(int sourceValue, int roundedValue) {
  return static_cast<int>(std::ceil(static_cast<float>(sourceValue) / static_cast<float>(roundedValue))) * roundedValue;
}
// Its magnitude within the magnitudes of the two, its sign kept.
inline float ClampMagnitude(float value, float lowest, float highest) {
  return std::copysign(std::min(std::max(std::abs(value), std::abs(lowest)), std::abs(highest)), value);
}
inline float Remap(float value, float from1, float to1, float from2, float to2) {
  return (value - from1) / (to1 - from1) * (to2 - from2) + from2;
}
}  // namespace CommonUtility

// Marks within texts.
struct Texts {
  static constexpr auto Space = " ";
  static constexpr auto Coin = "<sprite name=\"coin\">";
  static constexpr auto Gem = "<sprite name=\"gem\">";
};

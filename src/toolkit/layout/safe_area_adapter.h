#pragma once
#include "engine/ui/ui_rect.h"

ENUM_FLAGS(SafeAreaPosition, None = 1, All = 2, Top = 4, Bottom = 8, Left = 16, Right = 32)

// The part of the screen that nothing covers, in pixels: all of a window, unless someone sets another.
class SafeAreaCache {
 public:
  static Rect SafeArea();
  static void SetSafeArea(const std::optional<Rect>& area) { area_ = area; }

 private:
  static inline std::optional<Rect> area_;
};

// Keeps its rectangle, whose parent covers the screen, within the safe area, except on the excluded sides.
class SafeAreaAdapter : public Component {
 public:
  bool _enable = true;
  SafeAreaPosition _excludeSafeAreaPosition = SafeAreaPosition::None;
  REFLECT(SafeAreaAdapter, _enable, _excludeSafeAreaPosition)

  void Refresh();
  void OnCreate() override;

 private:
  Rect lastArea_;
};

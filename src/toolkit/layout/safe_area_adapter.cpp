/*
 * Turns the safe area from pixels into anchors, at creation and at each resize. SetSafeArea only
 * stores the area, so a new one shows at the next Refresh.
 */
#include "toolkit/layout/safe_area_adapter.h"

#include "engine/platform/input.h"
#include "engine/scene/node.h"

template struct Registered<SafeAreaAdapter>;

Rect SafeAreaCache::SafeArea() { return area_.value_or(Rect{{}, Screen::size}); }

void SafeAreaAdapter::OnCreate() {
  Listen(Screen::resized, &SafeAreaAdapter::Refresh);
  Refresh();
}
void SafeAreaAdapter::Refresh() {
  const Rect area = SafeAreaCache::SafeArea(), screen{{}, Screen::size};
  // While disabled, lastArea_ stays untouched, so a Refresh after enabling still applies the area.
  if (!_enable || area == std::exchange(lastArea_, area)) return;
  const auto reaches = [&](SafeAreaPosition side) {
    return Has(_excludeSafeAreaPosition, SafeAreaPosition::All) || Has(_excludeSafeAreaPosition, side);
  };
  Vec2 min = screen.Nearest(area.min), max = screen.Nearest(area.max);
  if (reaches(SafeAreaPosition::Left)) min.x = 0;
  if (reaches(SafeAreaPosition::Bottom)) min.y = 0;
  if (reaches(SafeAreaPosition::Right)) max.x = screen.max.x;
  if (reaches(SafeAreaPosition::Top)) max.y = screen.max.y;
  // Anchors are fractions of the parent: a left edge at 100 of 2000 pixels gives 0.05.
  Get<UiRect>()->anchor = {{min.x / screen.max.x, min.y / screen.max.y}, {max.x / screen.max.x, max.y / screen.max.y}};
}

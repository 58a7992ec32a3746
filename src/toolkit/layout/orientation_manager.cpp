/*
 * Compares the window's sides at registration and at each resize, and on a change turns the base
 * size of SizeHelper before raising the event, so listeners already see the turned base.
 */
#include "toolkit/layout/orientation_manager.h"

#include "engine/platform/input.h"
#include "toolkit/layout/size_helper.h"

template struct Registered<GUIOrientationManager>;

GUILayouterRotationType GUIOrientationManager::CurrentRotationType() {
  // A square window counts as Portrait.
  return Screen::size.x > Screen::size.y ? GUILayouterRotationType::Landscape : GUILayouterRotationType::Portrait;
}
void GUIOrientationManager::RegisterInstance() {
  SingletonComponent::RegisterInstance();
  Listen(Screen::resized, &GUIOrientationManager::Follow);
  Follow();
}
void GUIOrientationManager::Follow() {
  const auto rotation = CurrentRotationType();
  // The initial Both equals neither result, so the first call always goes through; later ones stop
  // here unless the orientation changed.
  if (rotation == std::exchange(lastScreenOrientation_, rotation)) return;
  auto& base = SizeHelperSettings::Instance();
  const auto [shorter, longer] = std::minmax({base.baseWidth, base.baseHeight});
  const bool isPortrait = rotation == GUILayouterRotationType::Portrait;
  base.baseWidth = isPortrait ? shorter : longer;
  base.baseHeight = isPortrait ? longer : shorter;
  OnDeviceOrientationChanged.Raise(rotation);
}

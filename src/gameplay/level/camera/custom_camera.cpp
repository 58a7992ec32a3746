/*
 * Derives the camera's half height and node position from zoom and offset, again after each setter
 * call or window resize.
 */
#include "gameplay/level/camera/custom_camera.h"

#include "engine/platform/input.h"
#include "engine/scene/node.h"

template struct Registered<CustomCamera>;

void CustomCamera::OnCreate() {
  lastResolution_ = Screen::size;
  Adjust();
}
void CustomCamera::LateTick() {
  if (Screen::size != lastResolution_) Adjust();
}
void CustomCamera::SetZoomFactor(float zoom) {
  zoom_ = zoom;
  Adjust();
}
void CustomCamera::SetOffset(Vec2 offset) {
  offset_ = offset;
  Adjust();
}
Vec2 CustomCamera::GetResolutionWithZoom(float zoomFactor) const { return Screen::size / zoomFactor; }

void CustomCamera::Adjust() {
  orthographicResolution_ = GetResolutionWithZoom(zoom_);
  View().size = orthographicResolution_.y / 2;
  GetNode().SetPosition(alignToBottomLeft ? offset_ + orthographicResolution_ / 2 : offset_);
  // The new size is stored before listeners run, so one that sets the zoom or offset re-enters
  // Adjust without raising the event again.
  if (Screen::size != std::exchange(lastResolution_, Screen::size)) ResolutionChanged.Raise(Screen::size);
}

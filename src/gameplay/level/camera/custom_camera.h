#pragma once
#include "engine/render/camera.h"

// Keeps the camera beside it true to pixels: at zoom 1 a unit of the world is a pixel, whatever the size of
// the window.
class CustomCamera : public Component {
 public:
  REFLECT(CustomCamera, alignToBottomLeft)
  Event<Vec2> ResolutionChanged;

  float ZoomFactor() const { return zoom_; }  // larger is closer
  void SetZoomFactor(float zoom);
  void SetOffset(Vec2 offset);
  Vec2 OrthographicResolution() const { return orthographicResolution_; }  // of the world, in view
  Vec2 GetResolutionWithZoom(float zoomFactor) const;
  Color BackgroundColor() const { return View().background; }
  void SetBackgroundColor(Color color) const { View().background = color; }
  Vec2 ScreenToWorldPoint(Vec2 position) const { return View().ScreenToWorld(position); }
  Vec2 WorldToScreenPoint(Vec2 position) const { return View().WorldToScreen(position); }

  void OnCreate() override;
  void LateTick() override;

 private:
  Camera& View() const { return *Get<Camera>(); }
  void Adjust();

  bool alignToBottomLeft = true;  // the offset is the view's corner instead of its centre
  float zoom_ = 1;
  Vec2 offset_, lastResolution_, orthographicResolution_;
};

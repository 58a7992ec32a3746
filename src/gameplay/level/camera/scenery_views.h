#pragma once
#include "engine/render/sprite_renderer.h"

// A sky: its picture fills the view, whatever that shows, and fades into space with height.
class SkyFill : public Component {
 public:
  REFLECT(SkyFill, isSpace)
  void LateTick() override;

 private:
  bool isSpace = false;  // what lies behind the other skies
};

// Goes from one edge of the view to the other, at its own height in the world.
class SpansView : public Component {
 public:
  REFLECT(SpansView, height)
  void LateTick() override;

 private:
  float height = 0;
};

// A row of scenery high above the road. It stays with the view, has the same size at each zoom, and drifts as
// the camera flies.
class SkyStrip : public Component {
 public:
  REFLECT(SkyStrip, speed, height, beginsAt, fullAt)
  void LateTick() override;

 private:
  float speed = 0.1f;                   // its share of the camera's way
  float height = 0;                     // above the view's lower edge, in the design
  float beginsAt = 500, fullAt = 1100;  // heights of that edge between which the row rises into view
  float phase_ = 0, previousX_ = 0;
};

// What is seen above the clouds only.
class SpaceFade : public Component {
 public:
  REFLECT(SpaceFade)
  void LateTick() override;
};

// Driven snow that crosses the view from right to left. While it covers everything the scenery may change.
class Gust : public Component {
 public:
  REFLECT(Gust, front, cover, back, duration)
  void Blow(std::function<void()> whenCovered);
  void OnEnable() override;
  void LateTick() override;

 private:
  void Show(bool isShown) const;
  Ref<SpriteRenderer> front, cover, back;  // from left to right
  float duration = 0.9f;
  float time_ = -1;  // below 0: calm
  std::function<void()> whenCovered_;
};

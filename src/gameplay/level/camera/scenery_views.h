#pragma once
#include "engine/render/sprite_renderer.h"

// A sky: its picture fills the view, whatever that shows, and fades into space with height.
class SkyFill : public Component {
 public:
  REFLECT(SkyFill)
  void LateTick() override;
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

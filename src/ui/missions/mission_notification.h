#pragma once
#include "engine/animation/sequence.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"

class CustomAdvertisingManager;
class MissionBase;

// The banner that slides in when a mission is reached in a flight.
class MissionNotification : public Component {
 public:
  REFLECT(MissionNotification, iconImage, textDescription, effectAnchor, fromPositionAnimation, toPositionAnimation,
          durationPosition, durationColor, showPositionCurve, showColorCurve, hidePositionCurve, hideColorCurve,
          delayBeforeHiding)
  void ResetState();  // out of sight

  void Construct(Services& services) override;
  void OnCreate() override { ResetState(); }
  void OnEnable() override;

 private:
  static constexpr float kBannerHeight = 90;  // makes room for an advertising banner
  void Announce(const MissionBase& mission);
  void Append(Vec2 position, const Curve& positionCurve, float alpha, const Curve& colorCurve);

  Ref<Image> iconImage;
  Ref<Label> textDescription;
  Ref<Node> effectAnchor;
  Vec2 fromPositionAnimation, toPositionAnimation;  // of the rectangle
  float durationPosition = 0, durationColor = 0;
  Curve showPositionCurve, showColorCurve, hidePositionCurve, hideColorCurve;
  float delayBeforeHiding = 0;

  CustomAdvertisingManager* customAdvertisingManager_ = nullptr;
  Sequence animation_;
};

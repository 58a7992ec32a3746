#pragma once
#include "core/types/collidable_types.h"
#include "engine/animation/curve.h"
#include "engine/math/vec2.h"
#include "engine/scene/component.h"

// How much an axis is deformed at a speed.
struct SpeedInfo {
  Curve speedRelativeScaleCurve;  // over the speed's place in its range
  float minCoefficient = 0, maxCoefficient = 1;
  float minSpeedValue = 0, maxSpeedValue = 0;
  REFLECT(SpeedInfo, speedRelativeScaleCurve, minCoefficient, maxCoefficient, minSpeedValue, maxSpeedValue)
  float ScalePercent(float speed) const;
};

struct ScalingInfo {
  ScalingType scalingType = ScalingType::None;
  float scaleTime = 0.1f;      // into the deformed shape, and out of it
  float scaleIdleTime = 0.1f;  // held
  SpeedInfo xSpeedInfo, ySpeedInfo;
  REFLECT(ScalingInfo, scalingType, scaleTime, scaleIdleTime, xSpeedInfo, ySpeedInfo)
};

// Squashes and stretches its node after a kick, a bounce or a swim.
class ScaleCharacterHelper : public Component {
 public:
  REFLECT(ScaleCharacterHelper, scalingInfos)
  void StartScale(ScalingType scalingType, Vec2 startVelocity, float strength = 1);
  void UpdateScale(float deltaTime);
  void SetDefaultScale();
  bool CanScale() const { return canScale_; }

 private:
  enum class ScaleState { None, ScalePositive, ScaleIdle, ScaleNegative };
  bool MoveTo(Vec2 target, float deltaTime);  // true once it is there

  std::vector<ScalingInfo> scalingInfos;
  const ScalingInfo* current_ = nullptr;
  ScaleState state_ = ScaleState::None;
  bool canScale_ = false;
  float currentTime_ = 0;  // in the phase; a new start goes on from there
  Vec2 target_{1, 1};
};

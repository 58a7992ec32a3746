/*
 * Deforms a node by its speed and brings it back. StartScale picks the settings and the target;
 * UpdateScale then moves through three phases, into the shape, holding it and back to 1, sharing
 * one timer. CanScale is true from the start until the return is done.
 */
#include "gameplay/flight/flyer/scale_character_helper.h"

#include "engine/scene/node.h"

template struct Registered<ScaleCharacterHelper>;

float SpeedInfo::ScalePercent(float speed) const {
  const float range = maxSpeedValue - minSpeedValue;
  // In a range of 200 to 1000, a speed of -600 gives 0.5.
  const float t = range == 0 ? 0 : Clamp01((std::abs(speed) - minSpeedValue) / range);
  return Lerp(minCoefficient, maxCoefficient, Clamp01(speedRelativeScaleCurve(t)));
}

void ScaleCharacterHelper::StartScale(ScalingType scalingType, Vec2 startVelocity, float strength) {
  const auto info = std::ranges::find(scalingInfos, scalingType, &ScalingInfo::scalingType);
  // An unknown type leaves a deformation under way untouched.
  if (scalingType == ScalingType::None || info == scalingInfos.end()) return;
  // Points into scalingInfos, so that list must not change meanwhile.
  current_ = &*info;
  canScale_ = true;
  // With shares of 0.2 and 0.1 the target is 1.2 by 0.9, or 0.8 by 1.1 for XSquash.
  const float way = scalingType == ScalingType::XSquash ? -strength : strength;
  target_ = {1 + way * info->xSpeedInfo.ScalePercent(startVelocity.x),
             1 - way * info->ySpeedInfo.ScalePercent(startVelocity.y)};
  state_ = ScaleState::ScalePositive;
}

bool ScaleCharacterHelper::MoveTo(Vec2 target, float deltaTime) {
  if (currentTime_ >= current_->scaleTime) {
    GetNode().SetScale(target);
    currentTime_ = 0;
    return true;
  }
  // A share of the time left, so the pace is even: 0.025 of 0.1 s covers a quarter.
  const float share = std::min(1.f, deltaTime / (current_->scaleTime - currentTime_));
  GetNode().SetScale(Lerp(GetNode().Scale(), target, share));
  currentTime_ += deltaTime;
  return false;
}

void ScaleCharacterHelper::UpdateScale(float deltaTime) {
  switch (state_) {
    case ScaleState::ScalePositive:
      if (MoveTo(target_, deltaTime)) state_ = ScaleState::ScaleIdle;
      return;
    case ScaleState::ScaleIdle:
      if (currentTime_ < current_->scaleIdleTime) {
        currentTime_ += deltaTime;
        return;
      }
      currentTime_ = 0;
      state_ = ScaleState::ScaleNegative;
      return;
    case ScaleState::ScaleNegative:
      if (!MoveTo({1, 1}, deltaTime)) return;
      canScale_ = false;
      state_ = ScaleState::None;
      return;
    case ScaleState::None:
      return;
  }
}

void ScaleCharacterHelper::SetDefaultScale() {
  GetNode().SetScale({1, 1});
  canScale_ = false;
}

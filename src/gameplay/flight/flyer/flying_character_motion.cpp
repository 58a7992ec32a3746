// The steps of the flyer's states: how it moves in each.
#include "core/audio/audio_manager.h"
#include "core/keys/audio_keys.h"
#include "gameplay/flight/flyer/flying_character.h"
#include "meta/missions/missions_manager.h"

using State = FlyingCharacterState;

// ---- free flight ----
float FlyingCharacter::Gravity(float yVelocity) const {
  // A velocity of exactly 0, at the top of the arc, already counts as moving down.
  return yVelocity > 0 ? tuning.gravityAccelerationUpMoving : tuning.gravityAccelerationDownMoving;
}

// The order matters: the offset comes from the velocity before any hit, the sweep may then change
// that velocity through Collide, and the speed cap eases what is left for the next step.
void FlyingCharacter::UpdateFlyingState(float deltaTime) {
  const Vec2 offset = body_.Advance(deltaTime, Gravity(body_.velocity.y));
  TurnAlong(body_.velocity);
  // Without raycasts, or with y frozen, the step is made whole and no collision is looked for.
  if (raycastEnabled_ && !body_.IsYMoveFreeze())
    SweepAndMove(offset);
  else
    MoveBy(offset);
  body_.velocity.x = speedCap_.Eased(body_.velocity.x, deltaTime);
  CheckHeight();
}

void FlyingCharacter::UpdateSpaceLaunchState(float deltaTime) {
  // Comes before Advance, so this very step already uses the dragged x velocity. A gentle launch
  // skips it and falls with the gravity of free flight.
  if (!IsGentle()) DragLaunch();
  const float cosmosGravity =
      body_.velocity.y > 0 ? tuning.gravityCosmosAccelerationUpMoving : tuning.gravityCosmosAccelerationDownMoving;
  const Vec2 offset = body_.Advance(deltaTime, IsGentle() ? Gravity(body_.velocity.y) : cosmosGravity);
  TurnAlong(body_.velocity);
  SweepAndMove(offset);
}

// A launch that falls back from high up comes down no faster than the cap allows.
void FlyingCharacter::DragLaunch() {
  const float y = GetNode().Position().y;
  if (y > tuning.heightToStartDragging || body_.velocity.y >= 0) return;
  // Zero means not taken yet. The speed is kept from the first step below the height, because the
  // blend below needs a fixed start and not its own last result.
  if (startDraggingVelocity_ == 0) startDraggingVelocity_ = body_.velocity.x;
  // A launch already within the cap is left alone, so dragging can't speed it up.
  if (std::abs(startDraggingVelocity_) <= std::abs(maxXVelocityToDrag_)) return;
  // The share is the height still left. With dragging from 1000, a cap of 600 and a start of 1000,
  // height 250 gives 0.25 and so 700; at height 0 or below it is the cap itself.
  const float share = tuning.heightToStartDragging > 0 ? Clamp01(y / tuning.heightToStartDragging) : 0;
  body_.velocity.x = Lerp(maxXVelocityToDrag_, startDraggingVelocity_, share);
}

void FlyingCharacter::UpdateAbilityRizadoZivev(float deltaTime) {
  if (ability_ && ability_->IsAbilityActive()) {
    // The dash has its own velocity beside the body's: the ability's acceleration goes into one,
    // gravity into the other, and the flyer moves by their sum.
    const Vec2 velocity = body_.velocity + dashVelocity_, acceleration = ability_->Acceleration();
    const Vec2 gravity{0, tuning.gravityAccelerationDownMoving};
    // Velocity times time plus half the acceleration times time squared, from the velocities at
    // the start of the step. At 600 with -1200 over 0.1 s that is 60 - 6 = 54.
    const Vec2 offset = velocity * deltaTime + (acceleration + gravity) * (deltaTime * deltaTime / 2);
    body_.velocity += gravity * deltaTime;
    dashVelocity_ += acceleration * deltaTime;
    TurnAlong(velocity);
    const Vec2 start = GetNode().WorldPosition();
    const auto isSameFlight = ThisFlight();
    const Vec2 way = Sweep(offset);
    // A death that put it somewhere and a new flight keep their places.
    if (isSameFlight() && GetNode().WorldPosition() == start) MoveBy(way);
  }
  CheckHeight();
}

// ---- before the bat ----
void FlyingCharacter::StartJumpStage(bool isDownStage, Vec2 finishPosition) {
  const Vec2 start = GetNode().WorldPosition();
  way_ = CurvedWay(start, finishPosition - start, isDownStage ? tuning.jumpDownDuration : tuning.jumpUpDuration,
                   isDownStage ? tuning.jumpDownCurve : tuning.jumpUpCurve);
  Visuals().StopRainbow(true);
}
void FlyingCharacter::UpdateJumpState(float deltaTime) {
  // The way runs in world coordinates, as StartJumpStage began it there, so the step is the point
  // on it less the present place.
  const Vec2 offset = way_.Advance(deltaTime) - GetNode().WorldPosition();
  static constexpr float kSlant = 8;  // keeps the turn over at the top slow
  // Dividing by deltaTime * 60 gives the drop per sixtieth of a second, so the turn doesn't depend
  // on the frame rate: -10 in 1/30 s counts as -5. A zero step would divide by zero and is left
  // out.
  if (deltaTime > 0 && state_ == State::JumpDown)
    animations->Body().GetNode().SetAngle(Vec2{-kSlant, offset.y / (deltaTime * 60)}.Angle() + 180);
  if (offset.y > 0)
    MoveBy(offset);  // it may still touch the ground it jumps from
  else
    SweepAndMove(offset);
  // If the way down is over and the state is still JumpDown, another way to the same point starts
  // from wherever it is now.
  if (state_ == State::JumpDown && way_.IsOver()) StartJumpStage(true, jumpDownFinishPosition_);
  CheckHeight();
}

// ---- under water and in a snowball ----
void FlyingCharacter::UpdateSwimmingState(float deltaTime) {
  static constexpr float FACTOR_FOR_ENABLE_WATER_TRAIL = 0.15f, kStrokeSeconds = 0.4f;
  // True in the frame that crosses a multiple of the stroke: 0.39 + 0.02 passes 0.4 and sounds,
  // 0.1 + 0.02 doesn't. It needs the time from before Advance.
  if (std::fmod(swim_.time, kStrokeSeconds) + deltaTime >= kStrokeSeconds)
    AudioManager::Instance()->PlayAudioWithKey(AudioKeys::InGame::WATER_SWIM);
  const Vec2 before = GetNode().Position(), position = swim_.Advance(before, deltaTime);
  // Leaves before the position is set, so the flyer goes on flying from where the previous frame
  // put it.
  if (swim_.IsOver()) return FinishSwimming();
  if (swim_.Part() >= FACTOR_FOR_ENABLE_WATER_TRAIL) Visuals().SetTrailActive(TrailType::Water, true);
  GetNode().SetPosition(position);
  TurnAlong(position - before);
}
void FlyingCharacter::FinishSwimming() {
  // Must come before StartScale, which is given this velocity to measure the deformation.
  body_.velocity = swim_.finishVelocity;
  timeBeforeNextGroundCollision_ = MIN_DELAY_BETWEEN_GROUND_COLLISION;
  Visuals().SetTrailActive(TrailType::Water, false);
  MissionsManager::Instance()->AddMissionProgress(MissionType::Subzero, 1);
  if (swim_.canScale) scaler_->StartScale(swim_.scalingType, body_.velocity);
  SetState(State::Flying);
}

void FlyingCharacter::UpdateRollingState(float deltaTime) {
  // Taken once before the move, so the step and the landing test judge the same height.
  const float height = GetNode().WorldPosition().y;
  const Vec2 offset = roll_.Advance(height, deltaTime, Gravity(roll_.fallingVelocity));
  // While it still falls, trails are put out on every step. The exchange lets the landing through
  // once, so the event and the clips don't repeat.
  if (!roll_.HasLanded(height)) {
    Visuals().DisableAllTrails();
  } else if (!std::exchange(roll_.isLandingTold, true)) {
    OnRollingFallingFinished.Raise(*this);
    Visuals().SetTrailActive(TrailType::SnowBall, true);
    animations->SetAnimation(AnimationType::SnowballAppear, false);
    animations->AddAnimation(AnimationType::SnowballIdle, true);
  }
  SweepAndMove(offset, roll_.raycastMask);
}

// ---- the ends ----
void FlyingCharacter::UpdateDeathSlidingState(float deltaTime) {
  // Checked before the way advances, so the last stretch is still swept and can hit something; the
  // end follows a step later.
  if (way_.IsOver()) return Finish(FlyingCharacterDeathType::Slide);
  SweepAndMove(way_.Advance(deltaTime) - GetNode().WorldPosition());
}
void FlyingCharacter::UpdateDeathSwimmingState(float deltaTime) {
  // Placed straight on the way without a sweep, so nothing can stop it before the end.
  if (!way_.IsOver()) return GetNode().SetWorldPosition(way_.Advance(deltaTime));
  deathType_ = FlyingCharacterDeathType::Eaten;
  SetState(State::DeathSwimming);
}
void FlyingCharacter::UpdateDeathFallingState(float deltaTime) {
  const Vec2 offset = deathFall_.Advance(deltaTime);
  TurnAlong(deathFall_.velocity);
  SweepAndMove(offset);
}
void FlyingCharacter::UpdateDeathFlagFallingState(float deltaTime) {
  // Holds the flyer in place, with no time lost on the way, until the descent is allowed.
  if (!descent_.isAllowed) return;
  GetNode().SetPosition(descent_.way.Advance(deltaTime));
  // The descent is emptied before its callback runs, because the callback may start the next one.
  // Clearing it afterwards would wipe that, and would destroy the function while it runs.
  if (descent_.way.IsOver())
    if (const auto atEnd = std::exchange(descent_, {}).atEnd) atEnd();
}

// ---- what they share ----
Vec2 FlyingCharacter::Sweep(Vec2 offset, LayerMask layers) {
  return sweep_.Run(*characterCollider, offset, layers, isFiery_,
                    [this](const CustomCollision2D& collision) { return Collide(collision); });
}
void FlyingCharacter::SweepAndMove(Vec2 offset, LayerMask layers) {
  // State and flight are noted before the sweep. If a collision changed either, it has settled
  // where the flyer belongs, and adding the old step would push it off; a launch turning into
  // flight is the exception.
  const State state = state_;
  const auto isSameFlight = ThisFlight();
  const Vec2 way = Sweep(offset, layers);
  const bool endsLaunch = state == State::SpaceLaunch && state_ == State::Flying;  // it bounces where it hit
  if ((state_ == state || endsLaunch) && isSameFlight()) MoveBy(way);
}

void FlyingCharacter::TurnAlong(Vec2 velocity) {
  if (!IsIn({State::Flying, State::Swimming, State::DeathFalling, State::SpaceLaunch, State::AbilityRizadoZivev}))
    return;
  // Unflipped and flying left, 180 + 180 makes a full turn, so the picture stays as drawn; flying
  // right it is turned by 180.
  angle_ = velocity.Angle() + (IsFlipped() ? 0.f : 180.f);  // drawn flying to the left
  SetAngle(angle_);
}
// Picture and collider turn together, so that sweeps test the shape that is seen.
void FlyingCharacter::SetAngle(float degrees) {
  animations->Body().GetNode().SetAngle(degrees);
  characterCollider->GetNode().SetAngle(degrees);
}

void FlyingCharacter::CheckHeight() {
  const Vec2 position = GetNode().Position();
  // A flyer that has dropped below -5000 is put back at 3000 with x and velocity kept, so it falls
  // again.
  if (position.y < -5000) GetNode().SetPosition({position.x, 3000});
}

void FlyingCharacter::PredictFlyingPositions() {
  // Built from the same gravities and speed cap that UpdateFlyingState uses; a change to one needs
  // the other to follow.
  const FreeFlight flight{GetNode().WorldPosition(),
                          {body_.velocity.x, body_.ComingYVelocity()},
                          tuning.gravityAccelerationUpMoving,
                          tuning.gravityAccelerationDownMoving};
  flight.Predict(speedCap_, predictedPositions_);
}

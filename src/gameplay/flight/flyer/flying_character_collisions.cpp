// What the flyer does when it hits something.
#include "core/effects/particle_system_manager.h"
#include "core/keys/particle_system_keys.h"
#include "economy/boosters/boosters_inventory.h"
#include "engine/math/random.h"
#include "gameplay/flight/flyer/flying_character.h"
#include "meta/missions/missions_manager.h"

using State = FlyingCharacterState;
using Death = FlyingCharacterDeathType;

namespace {
bool IsPickup(const CollidableObject& collidable) {
  return collidable.Type() == CollidableType::Coin || collidable.Type() == CollidableType::Gem;
}
}  // namespace

// Takes one hit through in a fixed order: the dash may end, the object prepares, the bounce is
// applied, listeners are told, then the object finishes. The object or a listener may kill or
// relaunch the penguin on the way, so the flight is compared before the bounce and again before
// the closing effects.
CollisionSweep::Answer FlyingCharacter::Collide(const CustomCollision2D& collision) {
  const Vec2 velocityBefore = body_.velocity;
  auto* collidable = collision.collider->GetNode().GetInParents<CollidableObject>();
  if (!collidable) return {};
  const bool isGround = collidable->Type() == CollidableType::Ground;
  // Asked before StopDashAt, which may end the dash and with it this state.
  const bool isDiveOnto = state_ == State::AbilityRizadoZivev && !isGround && !IsPickup(*collidable);
  StopDashAt(*collidable);
  if (state_ == State::Finish) return {};
  // Without the delay, a penguin just bounced and still at ground level could hit the ground
  // again; a slide stays in touch with it throughout.
  if (isGround && (state_ == State::DeathSliding || timeBeforeNextGroundCollision_ > 0)) return {};

  const auto isSameFlight = ThisFlight();
  collidable->CollidePreBegin(collision);
  MissionsManager::Instance()->CheckMissionsCollide(collidable->Type());
  const CollisionSweep::Answer answer{collidable->IsNextCollideAvailable(), true};
  if (isGround) {
    timeBeforeNextGroundCollision_ = MIN_DELAY_BETWEEN_GROUND_COLLISION;
    groundCollisionXPositions_.push_back(GetNode().WorldPosition().x);
  }
  if (isSameFlight()) {
    Bounce bounce = collidable->RecalculateFlyingVelocity(body_.velocity, std::exchange(velocityBeforeDash_, {}));
    // Flight goes toward negative x, so the larger x is the slower one. With a target of -20, a
    // bounce to -25 becomes -19, while one to -10 stays.
    if (IsGentle() && !IsPickup(*collidable)) bounce.velocity.x = std::max(bounce.velocity.x, speedCap_.target + 1);
    React(*collidable, bounce);
  }

  sweep_.Remember(*collidable);
  OnCollide.Raise(collidable->Type(), collidable->CollisionAction());
  Visuals().RestartAirTrail();
  collidable->CollidePostBegin(collision);
  if (!isSameFlight()) return {false, true};  // it died and flies again: the rest of this way is void
  if (isDiveOnto)
    ParticleSystemManager::Instance()->PlaySystemOnce(ParticleSystemKeys::DIVE_HIT, collision.point, 0, nullptr,
                                                      TransformMode::World);
  if (collidable->CanFlyingCharacterScaleAfterCollision())
    scaler_->StartScale(collidable->CharacterScalingType(), velocityBefore, isDiveOnto ? 1.6f : 1);
  else
    scaler_->SetDefaultScale();
  // A coin or gem leaves the launch, the predictions and the fire as they were.
  if (IsPickup(*collidable)) return answer;
  if (state_ == State::SpaceLaunch) SetState(State::Flying);
  isNeedRecalculatePredictions_ = true;
  UpdateFiery();
  return answer;
}

// Chooses between sliding to death, sticking and rebounding. Outside the helpless states the slide
// comes first, so a slow touch of the ground slides however steep it is; JumpDown sticks in
// whatever it meets.
void FlyingCharacter::React(const CollidableObject& collidable, const Bounce& bounce) {
  const bool isGround = collidable.Type() == CollidableType::Ground;
  const bool isHelpless =
      IsIn({State::JumpDown, State::Swimming, State::DeathFalling, State::Finish, State::DeathFlagFalling});
  if (isGround && !isHelpless && std::abs(bounce.velocity.x) < tuning.xVelocityForDeath) {
    body_.velocity = bounce.velocity;
    return SetState(State::DeathSliding);
  }
  // A bounce along (-1, 1) has the angle 135 and gives 45; straight up gives 90.
  const float elevation = 180 - bounce.velocity.Angle();  // above 180: it would go down
  const bool isSteep = elevation >= tuning.minStickAngle || state_ == State::DeathFalling;
  if (state_ == State::JumpDown || (isGround && isSteep)) return StickInGround();
  Rebound(collidable, bounce);
}

void FlyingCharacter::StickInGround() {
  struct Pose {
    AnimationType first, rest;
  };
  static constexpr Pose kFront{AnimationType::StickFront, AnimationType::StickFrontIdle};
  static constexpr std::array kTilted = {Pose{AnimationType::StickAngle, AnimationType::StickAngleIdle},
                                         Pose{AnimationType::StickButtAngle, AnimationType::StickButtAngleIdle},
                                         Pose{AnimationType::StickFrontAngle, AnimationType::StickFrontAngleIdle}};
  // Chosen by the state the fall ended in, so it has to happen before Finish.
  const Pose pose = state_ == State::JumpDown ? kFront : Random::Pick(kTilted);
  animations->SetAnimation(pose.first, false);
  animations->AddAnimation(pose.rest, true);
  GetNode().SetWorldPosition({GetNode().WorldPosition().x, 0});
  Finish(state_ == State::DeathFalling ? Death::FirTree : Death::Stick);
}

void FlyingCharacter::Rebound(const CollidableObject& collidable, const Bounce& bounce) {
  // Ground hits end earlier in Collide while sliding, so this is a push by something else. The
  // delay is set because the penguin is still at ground level.
  if (state_ == State::DeathSliding && std::abs(bounce.velocity.x) > tuning.xVelocityForDeath) {
    timeBeforeNextGroundCollision_ = MIN_DELAY_BETWEEN_GROUND_COLLISION;
    SetState(State::Flying);
  }
  if (bounce.yVelocityChangeDuration > 0)
    body_.EaseYVelocity(bounce.velocity.y, bounce.yVelocityChangeDuration);
  else
    body_.velocity.y = bounce.velocity.y;
  body_.velocity.x = bounce.velocity.x;
  speedCap_.Watch(bounce.velocity.x);
  const bool isDashing = ability_ && ability_->IsAbilityActive();
  if (collidable.Type() != CollidableType::Coin && state_ == State::Flying && !isDashing)
    animations->PlayRandomFlyAnimation(false, std::abs(body_.velocity.y) > tuning.minYVelocityForSpecialAnimation);
}

void FlyingCharacter::UpdateFiery() {
  // Speed is negative, so at or below the limit means fast enough.
  isFiery_ = body_.velocity.x <= tuning.fieryFlyingCharacterMinSpeed;
  lastCollideXVelocity_ = body_.velocity.x;
  // Rolling hides the fire, but isFiery_ stays set.
  Visuals().SetTrailActive(TrailType::Fire, isFiery_ && state_ != State::Rolling);
}

void FlyingCharacter::StopDashAt(const CollidableObject& collidable) {
  const auto& harmless = tuning.interruptedAbilityObstacles;
  // Types on this list let a dash go on; any other type ends it.
  if (std::ranges::find(harmless, collidable.Type()) == harmless.end()) StopAbility();
}

// ---- kills ----
bool FlyingCharacter::TryKillCharacter(const Kill& kill, Vec2 collisionPoint) {
  // Spent on any touch, also on one that would not have killed.
  if (BoostersInventory::Instance()->TryUseBooster(BoosterType::Shield, true)) return false;
  const Kill::Effect effect = state_ == State::DeathSliding   ? kill.whileSliding
                              : state_ == State::DeathFalling ? kill.whileFalling
                                                              : kill.whileFlying;
  if (effect == Kill::Spares) return false;
  // Stops ends the flight where the penguin is and keeps the death already set.
  if (effect == Kill::Stops) return Die(GetNode().WorldPosition(), deathType_);
  const Death deathType = kill.deathType == Death::None ? deathType_ : kill.deathType;
  // A caught penguin is not finished here: velocity and death type are set, the state and the
  // place stay.
  if (kill.isCaught) {
    body_.velocity = {};
    deathType_ = deathType;
    return true;
  }
  if (kill.hidesBody) animations->Body().GetNode().SetActive(false);
  if (kill.isStuck) {
    // Set before Die, since Finish tells listeners and the animation cache then looks at the clip
    // playing.
    animations->SetAnimation(AnimationType::StickStone, false);
    animations->AddAnimation(AnimationType::StickStoneEgg, false);
    animations->AddAnimation(AnimationType::StickStoneIdle, true);
  }
  return Die(collisionPoint, deathType);
}

// Stops and places the penguin first: a listener told by Finish may relaunch it, and anything set
// afterwards would overwrite that flight.
bool FlyingCharacter::Die(Vec2 position, Death deathType) {
  body_.velocity = {};
  GetNode().SetWorldPosition(position);
  Finish(deathType);
  return true;
}
void FlyingCharacter::LeaveSnowball() {
  body_.velocity = roll_.finishVelocity;
  // Keeps the ground just below from counting as a hit at once.
  timeBeforeNextGroundCollision_ = MIN_DELAY_BETWEEN_GROUND_COLLISION;
  Visuals().SetTrailActive(TrailType::SnowBall, false);
  SetState(State::Flying);
}

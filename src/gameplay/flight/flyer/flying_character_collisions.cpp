// What the flyer does when it hits something.
#include "core/audio/audio_manager.h"
#include "core/effects/particle_system_manager.h"
#include "core/scheduling/scheduler.h"
#include "economy/boosters/boosters_inventory.h"
#include "engine/math/random.h"
#include "gameplay/flight/flyer/flying_character.h"
#include "gameplay/tutorial_manager.h"
#include "meta/missions/missions_manager.h"

using State = FlyingCharacterState;
using Death = FlyingCharacterDeathType;

namespace {
bool IsPickup(const CollidableObject& collidable) {
  return collidable.Type() == CollidableType::Coin || collidable.Type() == CollidableType::Gem;
}
}  // namespace

CollisionSweep::Answer FlyingCharacter::Collide(const CustomCollision2D& collision) {
  const Vec2 velocityBefore = body_.velocity;
  auto* collidable = collision.collider->GetNode().GetInParents<CollidableObject>();
  if (!collidable) return {};
  const bool isGround = collidable->Type() == CollidableType::Ground;
  const bool isDiveOnto = state_ == State::AbilityRizadoZivev && !isGround && !IsPickup(*collidable);
  StopDashAt(*collidable);
  if (state_ == State::Finish) return {};
  if (isGround && (state_ == State::DeathSliding || timeBeforeNextGroundCollision_ > 0)) return {};

  const int flight = flight_;
  collidable->CollidePreBegin(collision);
  MissionsManager::Instance()->CheckMissionsCollide(collidable->Type());
  const CollisionSweep::Answer answer{collidable->IsNextCollideAvailable(), true};
  if (isGround) {
    timeBeforeNextGroundCollision_ = MIN_DELAY_BETWEEN_GROUND_COLLISION;
    groundCollisionXPositions_.push_back(GetNode().WorldPosition().x);
  }
  if (flight == flight_) {
    Bounce bounce = collidable->RecalculateFlyingVelocity(body_.velocity, std::exchange(velocityBeforeDash_, {}));
    if (TutorialManager::Instance()->IsHitTutorialActive() && !IsPickup(*collidable))
      bounce.velocity.x = std::max(bounce.velocity.x, speedCap_.target + 1);
    React(*collidable, bounce);
  }

  sweep_.Remember(*collidable);
  OnCollide.Raise(collidable->Type(), collidable->CollisionAction());
  Visuals().RestartAirTrail();
  collidable->CollidePostBegin(collision);
  if (flight != flight_) return {false, true};  // it died and flies again: the rest of this way is void
  if (isDiveOnto)
    ParticleSystemManager::Instance()->PlaySystemOnce("FxDiveHit", collision.point, 0, nullptr, TransformMode::World);
  if (collidable->CanFlyingCharacterScaleAfterCollision())
    scaler_->StartScale(collidable->CharacterScalingType(), velocityBefore, isDiveOnto ? 1.6f : 1);
  else
    scaler_->SetDefaultScale();
  if (IsPickup(*collidable)) return answer;
  if (state_ == State::SpaceLaunch) SetState(State::Flying);
  isNeedRecalculatePredictions_ = true;
  UpdateFiery();
  return answer;
}

void FlyingCharacter::React(const CollidableObject& collidable, const Bounce& bounce) {
  const bool isGround = collidable.Type() == CollidableType::Ground;
  const bool isHelpless =
      IsIn({State::JumpDown, State::Swimming, State::DeathFalling, State::Finish, State::DeathFlagFalling});
  if (isGround && !isHelpless && std::abs(bounce.velocity.x) < tuning.xVelocityForDeath) {
    body_.velocity = bounce.velocity;
    return SetState(State::DeathSliding);
  }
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
  const Pose pose = state_ == State::JumpDown ? kFront : Random::Pick(kTilted);
  animations->SetAnimation(pose.first, false);
  animations->AddAnimation(pose.rest, true);
  GetNode().SetWorldPosition({GetNode().WorldPosition().x, 0});
  Finish(state_ == State::DeathFalling ? Death::FirTree : Death::Stick);
}

void FlyingCharacter::Rebound(const CollidableObject& collidable, const Bounce& bounce) {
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
  isFiery_ = body_.velocity.x <= tuning.fieryFlyingCharacterMinSpeed;
  lastCollideXVelocity_ = body_.velocity.x;
  Visuals().SetTrailActive(TrailType::Fire, isFiery_);
}

void FlyingCharacter::StopDashAt(const CollidableObject& collidable) {
  const auto& harmless = tuning.interruptedAbilityObstacles;
  if (std::ranges::find(harmless, collidable.Type()) == harmless.end()) StopAbility();
}

// ---- kills ----
bool FlyingCharacter::TryKillCharacter(ObstacleType killerType, Vec2 collisionPoint) {
  const auto isShielded = [] { return BoostersInventory::Instance()->TryUseBooster(BoosterType::Shield, true); };
  const bool isSliding = state_ == State::DeathSliding, isFalling = state_ == State::DeathFalling;
  if (killerType == ObstacleType::IceHill) {
    if (isFalling) return false;
    if (state_ == State::Rolling) {
      LeaveSnowball();
      return false;
    }
    if (isShielded()) return false;
    return isSliding ? Die(GetNode().WorldPosition(), deathType_)
                     : StickToStone(collisionPoint, Death::IceHillStoneStick);
  }
  // Spent on any touch, also on one that would not have killed.
  if (isShielded()) return false;
  switch (killerType) {
    case ObstacleType::FirTree:
    case ObstacleType::MooseLegs:
    case ObstacleType::JumpingKillerWhale:
      return isSliding && Die(GetNode().WorldPosition(), deathType_);
    case ObstacleType::Stone:
      if (isFalling) return false;
      return isSliding ? Die(GetNode().WorldPosition(), deathType_) : StickToStone(collisionPoint, Death::StoneStick);
    case ObstacleType::MooseAss:
      if (isFalling) return false;
      animations->Body().GetNode().SetActive(false);
      return Die(collisionPoint, Death::AssStick);
    case ObstacleType::EatingKillerWhale:
      animations->Body().GetNode().SetActive(false);
      return Die(collisionPoint, deathType_);
    case ObstacleType::FlagMario:
      if (isSliding || isFalling) return false;
      animations->SetAnimation(AnimationType::CollisionFlagEnter, false);
      AudioManager::Instance()->PlayAudioWithKey("flag_mario_whoosh");
      body_.velocity = {};
      return true;  // the flag goes on with StartDeathFlagFalling
    case ObstacleType::IceArcher:
      if (isSliding || isFalling) return false;
      body_.velocity = {};
      deathType_ = Death::IceArcherStick;
      Scheduler::Instance().CallMethodWithDelay(
          this,
          [this, flight = flight_] {
            if (flight == flight_) animations->SetAnimation(AnimationType::ResultArcher, true);
          },
          0.1f);
      return true;  // the archer goes on with SetCharacterPositionAndFinishHim
    default:
      return false;
  }
}

bool FlyingCharacter::Die(Vec2 position, Death deathType) {
  body_.velocity = {};
  GetNode().SetWorldPosition(position);
  Finish(deathType);
  return true;
}
bool FlyingCharacter::StickToStone(Vec2 collisionPoint, Death deathType) {
  animations->SetAnimation(AnimationType::StickStone, false);
  animations->AddAnimation(AnimationType::StickStoneEgg, false);
  animations->AddAnimation(AnimationType::StickStoneIdle, true);
  return Die(collisionPoint, deathType);
}
void FlyingCharacter::LeaveSnowball() {
  body_.velocity = roll_.finishVelocity;
  timeBeforeNextGroundCollision_ = MIN_DELAY_BETWEEN_GROUND_COLLISION;
  Visuals().SetTrailActive(TrailType::SnowBall, false);
  SetState(State::Flying);
}

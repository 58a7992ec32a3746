/*
 * Decides what becomes of a flyer that hits a fir, a moose, an archer, a flag or a stone: bounced,
 * dropped, held, or let through. The choice falls mostly in CollidePreBegin, from the collider
 * struck and from whether the flyer is fiery or still flying, and is kept in fields that the later
 * steps of the same hit read. Where a kind has several colliders they go off together at the first
 * hit, and Init turns them on again. TryKillCharacter may refuse, so its result decides whether
 * the flyer is held.
 */
#include "gameplay/flight/collidables/hard_obstacles.h"

#include "core/audio/audio_manager.h"
#include "core/keys/audio_keys.h"
#include "core/keys/particle_system_keys.h"
#include "core/scheduling/scheduler.h"
#include "gameplay/flight/flyer/flying_character.h"
#include "meta/missions/missions_manager.h"

template struct Registered<FirTreeObstacle>;
template struct Registered<MooseObstacle>;
template struct Registered<IceArcherObstacle>;
template struct Registered<FlagMarioObstacle>;
template struct Registered<StoneObstacle>;

using enum CollisionReactionType;

namespace {
using Death = FlyingCharacterDeathType;
// The body is hidden because the moose shows the caught flyer through its own guest animation.
constexpr Kill kMooseRear{
    .whileFlying = Kill::Kills, .whileSliding = Kill::Kills, .deathType = Death::AssStick, .hidesBody = true};
// A sliding flyer is spared here, so HitBody can end without a catch.
constexpr Kill kArcher{
    .whileFlying = Kill::Kills, .whileSliding = Kill::Spares, .deathType = Death::IceArcherStick, .isCaught = true};
constexpr Kill kFlag{.whileFlying = Kill::Kills, .whileSliding = Kill::Spares, .isCaught = true};
constexpr Kill kStone{.whileFlying = Kill::Kills, .deathType = Death::StoneStick, .isStuck = true};
}  // namespace

// ---- fir ----

bool FirTreeObstacle::CanFlyingCharacterScaleAfterCollision() const {
  // Both fields are set in CollidePostBegin, so the answer holds for the hit just handled.
  return canScaleCharacterAfterCollision && collisionType_ != FirTreeCollisionType::TopTouch && !isFiery_;
}
void FirTreeObstacle::OnEnable() {
  ObstacleGeneral::OnEnable();
  Listen(firTreeAnimation->Player().event,
         [this](const Clip&, const std::string& name) { FirTreeAnimation_Event(name); });
}
void FirTreeObstacle::Init(Vec2 position, float maxRightBoundXPosition) {
  ObstacleGeneral::Init(position, maxRightBoundXPosition);
  // The tree is used again, so nothing of an earlier hit may remain; a collisionType_ other than
  // None would make CollidePostBegin ignore the next one.
  isTopTouchTriggered_ = isFiery_ = false;
  collisionType_ = FirTreeCollisionType::None;
  flyer_ = {};
  firTreeAnimation->Play(idleAnimationName, true);
  for (const auto& info : availableCollisionInfos) info.collider->SetEnabled(true);
}
void FirTreeObstacle::CollidePreBegin(const CustomCollision2D& currentCollision) {
  ObstacleGeneral::CollidePreBegin(currentCollision);
  for (const auto& info : availableCollisionInfos) {
    if (info.collider == currentCollision.collider && info.collisionType == FirTreeCollisionType::TopTouch) {
      MissionsManager::Instance()->AddMissionProgress(MissionType::LuckyChance, 1);
      isTopTouchTriggered_ = true;
    }
    // All parts go off, not just the one struck, so a tree counts one hit until the next Init.
    info.collider->SetEnabled(false);
  }
}
void FirTreeObstacle::CollidePostBegin(const CustomCollision2D& currentCollision) {
  ObstacleGeneral::CollidePostBegin(currentCollision);
  isFiery_ = currentCollision.isFlyingCharacterFiery;
  // The first hit that was recognised decides; later ones change no more than the fiery flag.
  if (collisionType_ != FirTreeCollisionType::None) return;
  const auto info =
      std::ranges::find(availableCollisionInfos, currentCollision.collider, &FirTreeCollisionInfo::collider);
  flyer_ = FlyerOf(currentCollision);
  if (info == availableCollisionInfos.end() || !flyer_) return;
  collisionType_ = info->collisionType;
  // Who no longer flies is killed on the spot, without the tree's clip and its event. For a flying
  // one the outcome waits for that event.
  if (!IsFlying(*flyer_)) {
    flyer_->TryKillCharacter({}, currentCollision.point);
    return;
  }
  firTreeAnimation->Play(info->collisionAnimationName, false);
  firTreeAnimation->Queue(idleAnimationName, true);
  PlayEffect(info->effectKey, false, {}, 0, &GetNode(), TransformMode::Local);
}
void FirTreeObstacle::FirTreeAnimation_Event(const std::string& name) {
  const auto info = std::ranges::find(availableCollisionInfos, name, &FirTreeCollisionInfo::collisionEventName);
  // The clip's event must belong to the hit that took place. Each kind of hit needs an event name
  // of its own, since the first entry with the name is the one compared. The flyer may be gone by
  // the time the event comes.
  if (info == availableCollisionInfos.end() || info->collisionType != collisionType_ || !flyer_) return;
  if (!isFiery_) {
    flyer_->StartDeathFalling(info->fallingStartVelocity, info->fallingGravityAcceleration,
                              FlyingCharacterDeathType::FirTree);
    return;
  }
  // A fiery flyer is not dropped; the tree is destroyed instead.
  PlayLeftBehind(ParticleSystemKeys::FIR_TREE_DESTROY, destructionEffectParentTransform->WorldPosition());
  Vanish();
}

// ---- moose ----

void MooseObstacle::Init(Vec2 position, float maxRightBoundXPosition) {
  Play(idleAnimation, "");
  guestAnimation->isShown = false;
  isLegCollision_ = isFiery_ = false;
  isNegativeCollide_ = true;
  // Nothing, not None: None would make CollisionAction fall back to the configured action.
  currentCollisionAction = Nothing;
  for (const auto* info : {&backCollisionInfo, &assCollisionInfo, &legsCollisionInfo}) info->collider->SetEnabled(true);
  ObstacleGeneral::Init(position, maxRightBoundXPosition);
}
void MooseObstacle::Play(const std::string& clip, const std::string& thenLooped) {
  // An empty name leaves the running clip alone. Of the clips started here the idle one loops;
  // another runs once and is followed by thenLooped if there is one.
  if (clip.empty()) return;
  mooseAnimation->Play(clip, clip == idleAnimation);
  if (!thenLooped.empty()) mooseAnimation->Queue(thenLooped, true);
}

void MooseObstacle::CollidePreBegin(const CustomCollision2D& currentCollision) {
  FlyingCharacter* flyer = FlyerOf(currentCollision);
  isFiery_ = flyer && currentCollision.isFlyingCharacterFiery;
  isNegativeCollide_ = true;
  // A hit breaks the combo unless it lands on the back, which is checked first and so bounces a
  // fiery flyer like any other.
  currentCollisionAction = Reset;
  const auto& collider = currentCollision.collider;
  if (collider == backCollisionInfo.collider) {
    currentCollisionAction = Add;
    isNegativeCollide_ = false;
    AudioManager::Instance()->PlayAudioWithKey(AudioKeys::InGame::ELK_BACK_COLLISION);
    Play(backCollisionInfo.collisionAnimationName, idleAnimation);
  } else if (isFiery_) {
    // For a fiery flyer whatever is neither back nor rear counts as legs.
    const auto& info = collider == assCollisionInfo.collider ? assCollisionInfo : legsCollisionInfo;
    Play(info.fieryCharacterCollisionReactionAnimationName, info.fieryCharacterCollisionReactionIdleAnimationName);
    holdsFlyer_ = true;  // too hot to leave
  } else if (flyer && collider == legsCollisionInfo.collider) {
    HitLegs(currentCollision, *flyer);
  } else if (flyer && collider == assCollisionInfo.collider) {
    HitRear(currentCollision, *flyer);
  }
  // One hit uses up the whole moose until Init, so the flyer cannot strike a second part while
  // passing.
  for (const auto* info : {&backCollisionInfo, &assCollisionInfo, &legsCollisionInfo})
    info->collider->SetEnabled(false);
  ObstacleGeneral::CollidePreBegin(currentCollision);
}
void MooseObstacle::HitLegs(const CustomCollision2D& currentCollision, FlyingCharacter& flyer) {
  isLegCollision_ = true;
  AudioManager::Instance()->PlayAudioWithKey(AudioKeys::InGame::ELK_LEG_COLLISION);
  // A flying victim drops from the legs; one already on the ground is killed where it was hit.
  if (IsFlying(flyer)) {
    Play(legsCollisionInfo.collisionAnimationName, idleAnimation);
    flyer.StartDeathFalling(fallingStartVelocity, fallingGravityAcceleration, FlyingCharacterDeathType::MooseLegs);
  } else {
    flyer.TryKillCharacter({}, currentCollision.point);
  }
}
void MooseObstacle::HitRear(const CustomCollision2D& currentCollision, FlyingCharacter& flyer) {
  AudioManager::Instance()->PlayAudioWithKey(AudioKeys::InGame::ELK_ASS_COLLISION);
  // The two markers may stand in either order. The catch point keeps the hit's x but not a height
  // outside them: with markers at 80 and 120 a hit at 150 is caught at 120.
  const auto [low, high] =
      std::minmax({minMooseAssCollisionTransform->WorldPosition().y, maxMooseAssCollisionTransform->WorldPosition().y});
  // Read before the kill, so it tells what the flyer wore at the moment of the hit.
  const bool isDressed = flyer.CurrentFlyingCharacterSkinType() == FlyingCharacterSkinType::Default;
  holdsFlyer_ =
      flyer.TryKillCharacter(kMooseRear, {currentCollision.point.x, std::clamp(currentCollision.point.y, low, high)});
  // If the kill is refused, the guest stays hidden and the moose merely reacts and idles on.
  if (!holdsFlyer_) return Play(legsCollisionInfo.collisionAnimationName, idleAnimation);
  // The guest gets the flyer's skin before it is shown. No idle is queued after the clip, so the
  // moose does not drop its guest.
  guestAnimation->Player().SetSkin(flyer.SkinAnimationName());
  guestAnimation->isShown = true;
  Play(isDressed ? assCollisionInfo.collisionAnimationName : assCollisionInfo.collisionNakedAnimationName, "");
}

Bounce MooseObstacle::RecalculateFlyingVelocity(Vec2 currentVelocity, Vec2 additionalVelocity) {
  // CollidePreBegin has set the flag for this hit already: the back bounces, and any other part
  // leaves the velocity as it is, so a fiery flyer flies on.
  if (!isNegativeCollide_) return ObstacleGeneral::RecalculateFlyingVelocity(currentVelocity, additionalVelocity);
  return {currentVelocity};  // who was caught stands still already
}
void MooseObstacle::Level_OnBoardEndFalling(const LandedBoard& board) {
  ObstacleGeneral::Level_OnBoardEndFalling(board);
  LeaveBoard(*mooseAnimation, board, leftBoardResultAnimationName, rightBoardResultAnimationName);
}

// ---- archer ----

void IceArcherObstacle::Init(Vec2 position, float maxRightBoundXPosition) {
  ObstacleGeneral::Init(position, maxRightBoundXPosition);
  currentCollisionAction = Nothing;
  upCollider->SetEnabled(true);
  isFiery_ = isNegativeCollide_ = false;
  obstacleAnimation->Play(idleAnimationName, true);
}
void IceArcherObstacle::CollidePreBegin(const CustomCollision2D& currentCollision) {
  ObstacleGeneral::CollidePreBegin(currentCollision);
  FlyingCharacter* flyer = FlyerOf(currentCollision);
  isFiery_ = currentCollision.isFlyingCharacterFiery;
  const bool isTop = currentCollision.collider == upCollider;
  // Both go off before the cases part, so neither the bounce nor the catch can be followed by a
  // second hit on the same archer.
  upCollider->SetEnabled(false);
  obstacleCollider->SetEnabled(false);
  if (isTop) {
    isNegativeCollide_ = false;
    // The bounce that the flyer asks for next uses this push.
    currentSpeedIncreasingVector_ = speedIncreasingVector;
    currentCollisionAction = Add;
    obstacleAnimation->Play(topCollisionAnimationName, false);
    obstacleAnimation->Queue(idleAnimationName, true);
    AudioManager::Instance()->PlayAudioWithKey(AudioKeys::InGame::ICE_ARCHER_UP_COLLISION);
  } else if (flyer) {
    HitBody(*flyer);
  }
}
void IceArcherObstacle::HitBody(FlyingCharacter& flyer) {
  isNegativeCollide_ = true;
  currentCollisionAction = Reset;
  // A fiery flyer breaks the archer and is not killed; its velocity stays unchanged because the
  // hit is marked negative.
  if (isFiery_) {
    PlayLeftBehind(ParticleSystemKeys::ICE_DESTROY, effectParentTransform->WorldPosition());
    Vanish();
    AudioManager::Instance()->PlayAudioWithKey(AudioKeys::InGame::ICE_FLOE_CRACK);
    return;
  }
  if (!flyer.TryKillCharacter(kArcher, GetNode().WorldPosition())) return;
  AudioManager::Instance()->PlayAudioWithKey(AudioKeys::InGame::ICE_FLOE_CRACK);
  PlayEffect(ParticleSystemKeys::ICE_DESTROY, false, {}, 0, effectParentTransform.Get(), TransformMode::Local);
  holdsFlyer_ = true;
  Scheduler::Instance().CallMethodWithDelay(
      this,
      [this, caught = Ref<FlyingCharacter>(&flyer)] {
        // The flyer may be gone, or dead in another way, by the time the delay is over; then
        // neither it nor the archer changes to the result pose.
        if (!caught || caught->DeathType() != FlyingCharacterDeathType::IceArcherStick) return;
        obstacleAnimation->Play(resultAnimationName, true);
        caught->Animations().SetAnimation(FlyingCharacterAnimationType::ResultArcher, true);
        caught->SetCharacterPositionAndFinishHim(GetNode().WorldPosition());
      },
      MOVE_TO_ARCHER_RESULT_TIME);
}
Bounce IceArcherObstacle::RecalculateFlyingVelocity(Vec2 currentVelocity, Vec2 additionalVelocity) {
  if (!isNegativeCollide_) return ObstacleGeneral::RecalculateFlyingVelocity(currentVelocity, additionalVelocity);
  return {currentVelocity};  // who was caught stands still already
}
void IceArcherObstacle::Level_OnBoardEndFalling(const LandedBoard& board) {
  ObstacleGeneral::Level_OnBoardEndFalling(board);
  LeaveBoard(*obstacleAnimation, board, leftBoardResultAnimationName, rightBoardResultAnimationName);
}

// ---- flag ----

void FlagMarioObstacle::CollidePreBegin(const CustomCollision2D& currentCollision) {
  AnimatedObstacle::CollidePreBegin(currentCollision);
  FlyingCharacter* flyer = FlyerOf(currentCollision);
  if (!flyer) return;
  const Vec2 down = downFlagTransform->WorldPosition();
  const float height = upFlagTransform->WorldPosition().y - down.y;
  // Markers at the same height would divide by zero; the duration then stays as it was.
  if (std::abs(height) > 0.001f) {
    // The higher the hit, the longer the slip: with markers at 100 and 500 a flyer at 300 gets
    // half the configured duration. Below the lower marker it is 0, and above the upper one it
    // exceeds the full time.
    const float share = (currentCollision.otherCollider->GetNode().WorldPosition().y - down.y) / height;
    currentFlyingCharacterSlipDuration_ = flyingCharacterSlipDuration * std::max(0.0f, share);
  }
  holdsFlyer_ = flyer->TryKillCharacter(kFlag, down);
  // A flyer that is spared, as a sliding one is, passes without the slip.
  if (!holdsFlyer_) return;
  flyer->Animations().SetAnimation(FlyingCharacterAnimationType::CollisionFlagEnter, false);
  AudioManager::Instance()->PlayAudioWithKey(AudioKeys::InGame::FLAG_MARIO_WHOOSH);
  flyer->StartDeathFlagFalling(downFlagTransform->Position().y, currentFlyingCharacterSlipDuration_,
                               obstacleAnimation->GetNode());
}

// ---- stone ----

Vec2 StoneSlope::At(float height) const {
  // Follows the straight line through the two markers, which must differ in height. With (100, 0)
  // and (60, 200) a height of 50 is a quarter of the way, so x is 90. Heights beyond the markers
  // continue the line.
  const Vec2 low = minStoneCollisionTransform->WorldPosition(), high = maxStoneCollisionTransform->WorldPosition();
  return {std::lerp(low.x, high.x, (height - low.y) / (high.y - low.y)), height};
}

void StoneObstacle::CollidePreBegin(const CustomCollision2D& currentCollision) {
  ObstacleGeneral::CollidePreBegin(currentCollision);
  FlyingCharacter* flyer = FlyerOf(currentCollision);
  if (!flyer) return;
  // Checked before the kill, so a fiery flyer shatters the stone and survives it.
  if (currentCollision.isFlyingCharacterFiery) {
    PlayLeftBehind(ParticleSystemKeys::STONE_DESTROY, currentCollision.point);
    Vanish();
    return;
  }
  // Dying is not enough: the flyer is held and the stone changes its look just when the death is
  // the one of sticking to it.
  if (!flyer->TryKillCharacter(kStone, slope.At(currentCollision.point.y)) ||
      flyer->DeathType() != FlyingCharacterDeathType::StoneStick)
    return;
  holdsFlyer_ = true;
  PlayEffect(ParticleSystemKeys::STONE_COLLISION, false, currentCollision.point, 0, &GetNode(), TransformMode::World);
  stoneSprite->texture = collidedSprite;
  AudioManager::Instance()->PlayAudioWithKey(AudioKeys::InGame::STONE_COLLISION);
}
void StoneObstacle::PreRemove() {
  // The stone goes back to its pool, and its next use must not begin with the look of a hit.
  stoneSprite->texture = initialSprite;
  ObstacleGeneral::PreRemove();
}

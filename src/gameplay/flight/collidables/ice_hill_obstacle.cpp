/*
 * Runs a hill that turns a flyer into a rolling snowball and breaks the ball at the far stone.
 * CollidePreBegin judges the contact first: it may burn the stone away, kill the flyer or pick the
 * collision action. CollidePostBegin then starts the roll for a flyer still able to fly, and
 * switches on the collider that ends it. Entry colliders, end collider and stone are switched off
 * as they are used up, so Init has to restore them for each new pass. The active snowman falls
 * once, to the flyer or to a landing board.
 */
#include "gameplay/flight/collidables/ice_hill_obstacle.h"

#include "core/audio/audio_manager.h"
#include "core/keys/audio_keys.h"
#include "core/keys/particle_system_keys.h"
#include "engine/math/random.h"
#include "gameplay/flight/flyer/flying_character.h"

template struct Registered<IceHillObstacle>;

void IceHillObstacle::Init(Vec2 position, float maxRightBoundXPosition) {
  ObstacleGeneral::Init(position, maxRightBoundXPosition);
  isExitCollision_ = false;
  // With four snowmen the bounds are 0 and 3. With a single one, max lifts the upper bound from 0
  // to 1, so the two bounds never coincide.
  const auto chosen =
      static_cast<std::size_t>(Random::Range(0, std::max(1, static_cast<int>(iceHillEnters.size()) - 1)));
  for (std::size_t i = 0; i < iceHillEnters.size(); ++i) iceHillEnters[i]->SetActive(i == chosen);
  activeIceHillEnter_ = iceHillEnters[chosen];
  // These undo what a former pass switched off. The end collider is the exception: it stays off
  // until a roll has begun.
  exitIceHill->SetActive(true);
  exitIceHillCollider->SetEnabled(true);
  endRollingCollider->SetEnabled(false);
  for (const auto& collider : iceHillEntersColliders) collider->SetEnabled(true);
  currentCollisionAction = CollisionReactionType::Nothing;
}

bool IceHillObstacle::TryKill(FlyingCharacter& flyer, Vec2 collisionPoint) {
  static constexpr Kill kStone{
      .whileFlying = Kill::Kills, .deathType = FlyingCharacterDeathType::IceHillStoneStick, .isStuck = true};
  // The state is read before LeaveSnowball, so a flyer that was rolling still counts as safe below
  // even if that call changes its state. The result is true just when TryKillCharacter was tried
  // and succeeded.
  const auto state = flyer.CurrentFlyingCharacterState();
  if (state == FlyingCharacterState::Rolling) flyer.LeaveSnowball();
  const bool isSafe = state == FlyingCharacterState::Rolling || state == FlyingCharacterState::DeathFalling;
  return !isSafe && flyer.TryKillCharacter(kStone, collisionPoint);  // a shield isn't spent on those
}

bool IceHillObstacle::IsEntry(const Ref<Collider>& collider) const {
  return std::ranges::find(iceHillEntersColliders, collider) != iceHillEntersColliders.end();
}

void IceHillObstacle::CollidePreBegin(const CustomCollision2D& currentCollision) {
  ObstacleGeneral::CollidePreBegin(currentCollision);
  FlyingCharacter* flyer = FlyerOf(currentCollision);
  if (!flyer) return;
  const bool isRolling = flyer->CurrentFlyingCharacterState() == FlyingCharacterState::Rolling;
  const bool isStone = currentCollision.collider == exitIceHillCollider;
  // Fire destroys the stone only for a flyer outside a snowball. A fiery one that is rolling falls
  // through to HitStone and bursts out as usual.
  if (isStone && currentCollision.isFlyingCharacterFiery && !isRolling) {
    currentCollisionAction = CollisionReactionType::Reset;
    PlayLeftBehind(ParticleSystemKeys::STONE_DESTROY, slope.At(currentCollision.point.y));
    exitIceHill->SetActive(false);
    exitIceHillCollider->SetEnabled(false);
  } else if (isStone || currentCollision.collider == endRollingCollider) {
    HitStone(currentCollision, *flyer);
  } else if (IsEntry(currentCollision.collider)) {
    // Absolute values make the test work in both directions: with a minimum of 1000, an x of -800
    // is too slow and -1200 is fast enough.
    const bool isTooSlow = std::abs(flyer->FlyingVelocity().x) < std::abs(minXVelocityForStartRolling);
    currentCollisionAction = isTooSlow ? CollisionReactionType::Reset : CollisionReactionType::Add;
    // The action is already Reset, whether or not the kill succeeds.
    if (isTooSlow) TryKill(*flyer, currentCollision.point);
  }
}

void IceHillObstacle::HitStone(const CustomCollision2D& currentCollision, FlyingCharacter& flyer) {
  const auto play = [&](const char* effect, const char* sound) {
    PlayEffect(effect, false, currentCollision.point, 0, &GetNode(), TransformMode::World);
    AudioManager::Instance()->PlayAudioWithKey(sound);
  };
  // The body goes on the slope line, while the effects play at the raw contact point.
  if (TryKill(flyer, slope.At(currentCollision.point.y))) {
    currentCollisionAction = CollisionReactionType::Reset;
    // A kill can leave another death type; the stone changes its picture and holds the flyer only
    // for this one.
    if (flyer.DeathType() == FlyingCharacterDeathType::IceHillStoneStick) {
      play(ParticleSystemKeys::STONE_COLLISION, AudioKeys::InGame::STONE_COLLISION);
      stoneSprite->texture = collisionStoneSprite;
      holdsFlyer_ = true;
    }
  } else {
    // Reached by a roller, but also by anyone the kill did not take. isExitCollision_ is what lets
    // the flyer be scaled after this obstacle.
    currentCollisionAction = CollisionReactionType::Add;
    isExitCollision_ = true;
    play(ParticleSystemKeys::SNOW_HILL_SNOWBALL_DESTROY, AudioKeys::InGame::SNOWBALL_ROLLING_FINISH);
  }
  FlightEvents::OnShake.Raise(snowballDestroyShakeDuration, snowballDestroyShakeRadius);
  // Both go off together. Otherwise a flyer just out of its snowball could touch the second
  // collider, no longer count as rolling, and be killed there.
  exitIceHillCollider->SetEnabled(false);
  endRollingCollider->SetEnabled(false);
}

void IceHillObstacle::CollidePostBegin(const CustomCollision2D& currentCollision) {
  ObstacleGeneral::CollidePostBegin(currentCollision);
  FlyingCharacter* flyer = FlyerOf(currentCollision);
  if (!flyer || !IsEntry(currentCollision.collider)) return;
  if (flyer->CurrentFlyingCharacterState() == FlyingCharacterState::DeathSliding) {
    currentCollisionAction = CollisionReactionType::Reset;
    TryKill(*flyer, currentCollision.point);
    return;
  }
  // A flyer killed in CollidePreBegin is no longer flying and stops here, so it neither fells the
  // snowman nor rolls.
  if (!IsFlying(*flyer) && flyer->CurrentFlyingCharacterState() != FlyingCharacterState::SpaceLaunch) return;
  for (const auto& collider : iceHillEntersColliders) collider->SetEnabled(false);
  KnockSnowmanOver();
  endRollingCollider->SetEnabled(true);
  const Vec2 velocity = flyer->FlyingVelocity();
  // The minimum applies to the size and the sign is put back after: with a minimum of 1000, -800
  // becomes -1000 and -1500 stays. An x of exactly 0 rolls in the positive direction. The test for
  // immediate falling uses the original speed, not the raised one.
  const float speed = std::max(std::abs(minRollingXVelocity), std::abs(velocity.x));
  flyer->StartRolling({.xVelocity = velocity.x < 0 ? -speed : speed,
                       .finishVelocity = ExitVelocity(velocity),
                       .raycastMask = exitIceHillCollider->GetNode().layer.Mask(),
                       .fallingHeight = rollingFallingFinishHeight,
                       .maxFallingVelocity = rollingFallingMaxVelocity,
                       .isFallingImmediately = std::abs(velocity.x) >= minXVelocityForImmediateFalling});
  FlightEvents::OnShake.Raise(snowmanDestroyShakeDuration, snowmanDestroyShakeRadius);
}

void IceHillObstacle::KnockSnowmanOver() {
  // Clearing the reference at the end makes a second call do nothing, so flyer and board can both
  // call this in either order.
  if (!activeIceHillEnter_) return;
  PlayEffect(ParticleSystemKeys::SNOW_HILL_SNOWMAN_DESTROY, false, activeIceHillEnter_->WorldPosition(), 0, &GetNode(),
             TransformMode::World);
  activeIceHillEnter_->SetActive(false);
  activeIceHillEnter_ = {};
}

void IceHillObstacle::Level_OnBoardEndFalling(const LandedBoard& board) {
  // Two spans overlap when each begins before the other ends: a board from 300 to 500 meets a hill
  // from 450 to 900. The snowman is tested separately against the wider picture of the landing, so
  // it can fall without an overlap.
  if (board.left <= RightColliderXPosition() && LeftColliderXPosition() <= board.right) GiveWayToBoard();
  if (activeIceHillEnter_ && board.view.min.x <= activeIceHillEnter_->WorldPosition().x &&
      activeIceHillEnter_->WorldPosition().x <= board.view.max.x)
    KnockSnowmanOver();  // the board's landing shakes it
}

void IceHillObstacle::PreRemove() {
  // HitStone may have swapped the texture and Init does not set it, so without this a reused hill
  // would show the struck stone.
  stoneSprite->texture = initialStoneSprite;
  ObstacleGeneral::PreRemove();
}

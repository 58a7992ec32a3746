/*
 * Two kinds of whale eat a slow flyer and answer other hits with a boom clip or not at all.
 * UpdateObstacle keeps the flyer's velocity of the last road step, and the collision handlers hold
 * its x part against a limit before they call the shared Eat. The signals of the animation player
 * drive the rest: the eating sound, the effects at the hole and the jumping whale's return to
 * idle.
 */
#include "gameplay/flight/collidables/killer_whale_obstacles.h"

#include "core/audio/audio_manager.h"
#include "core/keys/audio_keys.h"
#include "core/keys/particle_system_keys.h"
#include "economy/boosters/boosters_inventory.h"
#include "gameplay/flight/flyer/flying_character.h"

template struct Registered<KillerWhaleJumpingObstacle>;
template struct Registered<KillerWhaleSwimmingObstacle>;

namespace {
// The bite kills in all three listed states and hides the body; a hit on the nose passes a default
// Kill instead.
constexpr Kill kMouth{
    .whileFlying = Kill::Kills, .whileSliding = Kill::Kills, .whileFalling = Kill::Kills, .hidesBody = true};
}  // namespace

void KillerWhaleObstacle::OnEnable() {
  ObstacleGeneral::OnEnable();
  Listen(obstacleAnimation->Player().started, [this](const Clip& clip) {  // a leap may end in it, too
    if (clip.name == eatingAnimationName)
      AudioManager::Instance()->PlayAudioWithKey(AudioKeys::InGame::KILLER_WHALE_EATING);
  });
}
void KillerWhaleObstacle::UpdateObstacle(const RoadStep& step) {
  ObstacleGeneral::UpdateObstacle(step);
  flyerVelocity_ = step.flyerVelocity;
}
// No sound is played here, because the listener in OnEnable plays it as soon as the eating clip
// starts.
void KillerWhaleObstacle::Eat(const CustomCollision2D& currentCollision, FlyingCharacter& flyer) {
  flyer.TryKillCharacter(kMouth, currentCollision.point);
  obstacleAnimation->Play(eatingAnimationName, false);
}
void KillerWhaleObstacle::PlayInHole(const char* effect) {
  PlayEffect(effect, false, {}, 0, iceholeEffectsTransform.Get(), TransformMode::Local);
}

// ---- jumping ----

void KillerWhaleJumpingObstacle::OnEnable() {
  KillerWhaleObstacle::OnEnable();
  Listen(obstacleAnimation->Player().event, [this](const Clip&, const std::string& name) {
    if (name == appearEventName) PlayInHole(ParticleSystemKeys::KILLER_WHALE_IN);
    if (name == waterEventName) PlayInHole(ParticleSystemKeys::KILLER_WHALE_OUT);
  });
  // Both clips are played without looping, so the whale needs this to get back to idle. The leap
  // has no case here, since the eating clip is queued behind it and leads to idle in turn.
  Listen(obstacleAnimation->Player().completed, [this](const Clip& clip) {
    if (clip.name == eatingAnimationName || clip.name == boomAnimationName)
      obstacleAnimation->Play(idleAnimationName, true);
  });
}
void KillerWhaleJumpingObstacle::Init(Vec2 position, float maxRightBoundXPosition) {
  KillerWhaleObstacle::Init(position, maxRightBoundXPosition);
  obstacleAnimation->Play(idleAnimationName, true);
  // This must follow the base Init, which switches obstacleCollider on. Until the leap, the flyer
  // can touch neither collider.
  bounceCollider->SetEnabled(false);
  obstacleCollider->SetEnabled(false);
  hasJumped_ = false;
}
void KillerWhaleJumpingObstacle::UpdateObstacle(const RoadStep& step) {
  KillerWhaleObstacle::UpdateObstacle(step);
  const float way = step.flyerPosition.x - headTransform->WorldPosition().x;  // the flyer comes from the right
  // The limit is a time turned into a distance, so a faster flyer sets off the leap from farther
  // away. At an x velocity of -2000 and 0.3 seconds, the whale leaps once the flyer is 600 or less
  // to the right of its head.
  if (hasJumped_ || way > -step.flyerVelocity.x * distanceBetweenKillerWhaleAndFlyingCharacter) return;
  hasJumped_ = true;
  bounceCollider->SetEnabled(true);
  obstacleCollider->SetEnabled(true);
  obstacleAnimation->Play(jumpAnimationName, false);
  obstacleAnimation->Queue(eatingAnimationName, false);
}
void KillerWhaleJumpingObstacle::CollidePreBegin(const CustomCollision2D& currentCollision) {
  KillerWhaleObstacle::CollidePreBegin(currentCollision);
  FlyingCharacter* flyer = FlyerOf(currentCollision);
  // Both colliders go off at the first contact, whatever touched them, so one leap gives one hit
  // at most. They stay off until the next use of the obstacle has its own leap.
  const bool isNose = currentCollision.collider == bounceCollider;
  bounceCollider->SetEnabled(false);
  obstacleCollider->SetEnabled(false);
  if (!flyer) return;
  if (isNose) {
    // The shield is read before the attempt to kill, so the answer is the state at the moment of
    // contact. The fall starts just when there was no shield and the attempt did not kill.
    const bool isShielded = BoostersInventory::Instance()->GetBoosterState(BoosterType::Shield) == BoosterState::Active;
    const bool isKilled = flyer->TryKillCharacter({}, currentCollision.point);
    if (!isShielded && !isKilled)
      flyer->StartDeathFalling(fallingStartVelocity, fallingGravityAcceleration, FlyingCharacterDeathType::KillerWhale);
    obstacleAnimation->Play(boomAnimationName, false);
    AudioManager::Instance()->PlayAudioWithKey(AudioKeys::InGame::KILLER_WHALE_BOOM);
  } else if (std::abs(flyerVelocity_.x) <= maxXVelocityForKillFlyingCharacter) {
    // A body hit at up to 2500 ends in the mouth. A faster flyer gets no reaction here, and the
    // leap plays on.
    Eat(currentCollision, *flyer);
  }
}

// ---- swimming ----

void KillerWhaleSwimmingObstacle::OnEnable() {
  KillerWhaleObstacle::OnEnable();
  Listen(obstacleAnimation->Player().event, [this](const Clip&, const std::string& name) {
    if (name == waterEventName) PlayInHole(ParticleSystemKeys::KILLER_WHALE_OUT);
  });
  Listen(FlyingCharacter::OnFlyingCharacterStateChanged, [this](FlyingCharacter&, FlyingCharacterState state) {
    if (state == FlyingCharacterState::Finish) obstacleAnimation->Play(disappearAnimationName, false);
  });
}
void KillerWhaleSwimmingObstacle::Init(Vec2 position, float maxRightBoundXPosition) {
  KillerWhaleObstacle::Init(position, maxRightBoundXPosition);
  for (std::size_t i = 0; i < idleAnimations.size(); ++i) {
    const bool isLast = i + 1 == idleAnimations.size();
    // The first clip replaces what was playing and the others wait behind it; just the last one
    // loops. With three clips, the first two play once each and the third repeats. An empty list
    // starts nothing.
    i == 0 ? obstacleAnimation->Play(idleAnimations[i], isLast) : obstacleAnimation->Queue(idleAnimations[i], isLast);
  }
}
void KillerWhaleSwimmingObstacle::CollidePreBegin(const CustomCollision2D& currentCollision) {
  obstacleCollider->SetEnabled(false);
  FlyingCharacter* flyer = FlyerOf(currentCollision);
  if (currentCollision.collider != obstacleCollider || !flyer) return;
  // The limit itself still counts as slow: at 1500 either way the flyer is eaten, above it the
  // whale plays its boom clip.
  if (std::abs(flyerVelocity_.x) <= killFlyingCharacterXVelocity) {
    Eat(currentCollision, *flyer);
    return;
  }
  currentSpeedIncreasingVector_ = speedIncreasingVector;
  obstacleAnimation->Play(boomAnimationName, false);
  AudioManager::Instance()->PlayAudioWithKey(AudioKeys::InGame::SWIMMING_KILLER_WHALE_BOOM);
}

/*
 * Lets a flyer dive into a hole, swim under the ice and come out, or be eaten on the way. The hole
 * drives its piranhas from UpdateObstacle, and they report back through two events. Swallow
 * decides the flyer's fate and sends the eating group; their arrivals, counted in reached_, bring
 * on the swimming group and finally the delayed end of the meal. Exit is triggered by the flyer's
 * change of state, not by the piranhas. Init resets the counters and flags, while PreRemove
 * cancels a pending end of the meal.
 */
#include "gameplay/flight/collidables/ice_hole_obstacle.h"

#include "core/audio/audio_manager.h"
#include "core/keys/audio_keys.h"
#include "core/keys/particle_system_keys.h"
#include "core/scheduling/scheduler.h"
#include "core/util/collections.h"
#include "economy/bats/bit_service.h"
#include "engine/scene/services.h"
#include "gameplay/flight/flyer/flying_character.h"
#include "meta/missions/missions_manager.h"

template struct Registered<Piranha>;
template struct Registered<IceHoleObstacle>;

// ---- a piranha ----

void Piranha::OnCreate() { size_ = Random::Range(minSize, maxSize); }
void Piranha::OnEnable() {
  // The trail is created once and replayed on later enables; the second test covers a creation
  // that gave nothing.
  if (!trail_)
    trail_ = ParticleSystemManager::Instance()->CreateSystem(ParticleSystemKeys::TRAIL_PIRANHAS, true, &GetNode());
  if (trail_) trail_->Play();
}

void Piranha::SwimAbout(Vec2 from, Vec2 to) {
  // Clearing hasReached_ here, and not in Rush, is what limits the arrival event to one per hunt:
  // a second Rush in a row raises no second arrival.
  isRushing_ = hasReached_ = false;
  target_ = {};
  from_ = from;
  to_ = to;
  time_ = 0;
  duration_ = Random::Range(minSwimmingDuration, maxSwimmingDuration);
  piranhaAnimation->Play(RandomObject(swimmingAnimations), true);
}
void Piranha::Rush(const Ref<Node>& target, Vec2 offset, float movementTime) {
  isRushing_ = true;
  // The start is fixed in the parent's space, while the end is worked out again each frame from
  // the moving target.
  from_ = GetNode().Position();
  target_ = target;
  to_ = offset;
  time_ = 0;
  duration_ = movementTime;
  piranhaAnimation->Play(killingSlowAnimation, true);
}

Vec2 Piranha::End() const {
  // For a rush to_ is an offset from the target, and the parent's position is taken off to get a
  // local point: target 500, offset 10 and parent 450 give 60. For plain swimming to_ is the local
  // end itself.
  return target_ ? target_->WorldPosition() + to_ - GetNode().Parent()->WorldPosition() : to_;
}

void Piranha::Face(Vec2 way) const {
  Node& node = GetNode();
  const bool isLeft = way.x <= 0;  // as it is drawn
  // The picture faces left, at 180 degrees, so that is subtracted for leftward ways: an angle of
  // 135 becomes -45. Rightward ones are mirrored by the scale and need no correction. Swimming
  // stays level, and a zero way has no angle to take.
  node.SetAngle(isRushing_ && way != Vec2{} ? way.Angle() - (isLeft ? 180 : 0) : 0);
  node.SetScale({isLeft ? size_ : -size_, size_});
}

void Piranha::UpdatePiranha(float deltaTime) {
  // A duration of zero or less skips the move and counts as finished at once, so the division
  // below never sees zero.
  if (time_ < duration_) {
    time_ += deltaTime;
    const Vec2 end = End();
    GetNode().SetPosition(Lerp(from_, end, std::min(1.0f, time_ / duration_)));
    Face(end - from_);
  } else if (!isRushing_) {
    // Swapping the ends sends it back. SwimAbout takes them by value, which matters because it
    // overwrites these same fields.
    SwimAbout(to_, from_);
  } else if (!std::exchange(hasReached_, true)) {
    // The flag is set and the clip started before the event, since a listener may call Rush or
    // SwimAbout on this very piranha and its choice must win.
    piranhaAnimation->Play(killingFastAnimation, true);
    OnPiranhaReached.Raise();
  } else {
    // This branch runs every frame after arrival: it keeps the piranha on its moving target and
    // raises the event again each time.
    if (target_) GetNode().SetPosition(End());
    OnPiranhaKilled.Raise();
  }
}

// ---- the hole ----

void IceHoleObstacle::Construct(Services& services) { bats_ = services.Find<IBitService>(); }

void IceHoleObstacle::OnEnable() {
  ObstacleGeneral::OnEnable();
  Listen(FlyingCharacter::OnFlyingCharacterStateChanged, [this](FlyingCharacter& flyer, FlyingCharacterState state) {
    using enum FlyingCharacterState;
    // The event reports other flyers too, hence the comparison with flyer_. isSwimming_ is cleared
    // in Exit, so a later change of state does not open the hole twice.
    const bool isOut =
        state == Flying || state == AbilityFlying || state == DeathSliding || state == AbilityRizadoZivev;
    if (isSwimming_ && isOut && flyer_.Get() == &flyer) Exit();
  });
}

void IceHoleObstacle::Init(Vec2 position, float maxRightBoundXPosition) {
  ObstacleGeneral::Init(position, maxRightBoundXPosition);
  enterIceHoleCollider->SetEnabled(true);
  isSwimming_ = isEaten_ = false;
  reached_ = killed_ = 0;
  exitIceHole->SetActive(false);
  PlayEffect(ParticleSystemKeys::BACK_SNOW_WATER, true, {}, 0, idleWaterEffectParentTransform.Get(),
             TransformMode::Local);
  cover->ShowImmediately("ice_hole_init");
  Populate(swimming_, swimmingPiranhasCount);
  Populate(eating_, eatingPiranhasCount);
}

void IceHoleObstacle::Populate(std::vector<Ref<Piranha>>& group, int count) {
  while (static_cast<int>(group.size()) < count) group.emplace_back(&CreatePiranha());
  const Vec2 low = bottomLeftSwimmingTransform->Position(), high = topRightSwimmingTransform->Position();
  // Each starts at a random side and swims inwards for half to all of the width. Between -200 and
  // 200, a factor of 0.75 from the right side leads from 200 to -100. Piranhas kept from a former
  // pass are placed anew as well.
  for (const auto& piranha : group) {
    const Vec2 from{Random::Chance(0.5) ? low.x : high.x, Random::Range(low.y, high.y)};
    const float way = (high.x - low.x) * Random::Range(0.5f, 1.0f);
    piranha->SwimAbout(from, {from.x == low.x ? from.x + way : from.x - way, from.y});
  }
}

Piranha& IceHoleObstacle::CreatePiranha() {
  auto& piranha = *GetWorld().Instantiate(*piranhaTemplate, GetNode()).Get<Piranha>();
  // Subscribed at creation and not in Init, as reused piranhas would otherwise be counted several
  // times per arrival.
  Listen(piranha.OnPiranhaReached, &IceHoleObstacle::Piranha_OnReached);
  Listen(piranha.OnPiranhaKilled, &IceHoleObstacle::Piranha_OnKilled);
  return piranha;
}

void IceHoleObstacle::UpdateObstacle(const RoadStep& step) {
  ObstacleGeneral::UpdateObstacle(step);
  for (const auto* group : {&swimming_, &eating_})
    for (const auto& piranha : *group) piranha->UpdatePiranha(step.deltaTime);
}

void IceHoleObstacle::CollidePostBegin(const CustomCollision2D& currentCollision) {
  ObstacleGeneral::CollidePostBegin(currentCollision);
  if (currentCollision.collider != enterIceHoleCollider) return;
  // Switched off at once, so the hole swallows one time per Init.
  enterIceHoleCollider->SetEnabled(false);
  if (FlyingCharacter* flyer = FlyerOf(currentCollision)) Swallow(*flyer);
  PlayEffect(ParticleSystemKeys::PENGUIN_ICE_HOLE_IN, false, {}, 0, iceHoleInTransform.Get(), TransformMode::Local);
  AudioManager::Instance()->PlayAudioWithKey(AudioKeys::InGame::ICE_HOLE_ENTER);
  AudioManager::Instance()->PlayAudioWithKey(AudioKeys::InGame::PIRANHA);
  OnIceHoleEntered.Raise({RightObstaclePosition(), 0}, {LeftObstaclePosition(), 0});
}

void IceHoleObstacle::Swallow(FlyingCharacter& flyer) {
  flyer_ = &flyer;
  isSwimming_ = true;
  const Vec2 velocity = flyer.FlyingVelocity();
  // The minimum keeps a slow flyer moving, and the sign restores its direction.
  const float speed = std::max(std::abs(minSwimmingXVelocity), std::abs(velocity.x));
  const float x = velocity.x < 0 ? -speed : speed;
  const float way = exitIceHole->WorldPosition().x - flyer.GetNode().WorldPosition().x;
  // Time to the exit at the speed left after the road's share: 600 units at 1000 with roadSpeed_
  // 0.4 take 600 / 600 = 1 s.
  const float duration = std::abs(way / (x * (1 - roadSpeed_)));
  // The original speed is compared, not the raised one. Without the service there is no booster,
  // so a slow flyer is eaten.
  isEaten_ =
      std::abs(velocity.x) <= borderKillingXVelocity && !(bats_ && bats_->IsBoosterAvailable(BitBoosterType::UnEaten));
  flyer.StartSwimming({x, ExitVelocity(velocity), duration, RandomObject(swimmingCurves), swimmingDepth,
                       CanFlyingCharacterScaleAfterCollision(), CharacterScalingType()});
  cover->Hide();
  const Ref<Node> target = isEaten_ ? Ref<Node>(&flyer.GetNode()) : fakeKillingTransform;
  const float factor = isEaten_ ? killingDurationRange : 1;
  for (const auto& piranha : eating_) piranha->Rush(target, NearTarget(), duration * (factor - eatingPiranhasRange));
  FlightEvents::OnShake.Raise(enterShakeDuration, enterShakeRadius);
}

Vec2 IceHoleObstacle::NearTarget() const {
  // The square root spreads the points evenly over the disc. A quarter of its area lies within
  // half the radius, and a random 0.25 gives just that half; without the root they would crowd the
  // middle.
  const float radius = eatingPiranhasRadius * std::sqrt(static_cast<float>(Random::Unit()));
  return Vec2{radius, 0}.Turned(Random::Range(0.0f, 360.0f));
}

void IceHoleObstacle::Exit() {
  isSwimming_ = false;
  exitIceHole->SetActive(true);
  PlayEffect(ParticleSystemKeys::PENGUIN_ICE_HOLE_OUT, false, {}, 0, iceHoleOutTransform.Get(), TransformMode::Local);
  const auto audio = AudioManager::Instance();
  audio->PlayAudioWithKey(AudioKeys::InGame::ICE_HOLE_ICE_BREAK);
  audio->PlayAudioWithKey(AudioKeys::InGame::WATER_SPLASH);
  audio->StopAudioWithKey(AudioKeys::InGame::PIRANHA);
  cover->Show("fly_state_change");
  FlightEvents::OnShake.Raise(exitShakeDuration, exitShakeRadius);
}

void IceHoleObstacle::SwimAway() {
  const float width = topRightSwimmingTransform->Position().x - bottomLeftSwimmingTransform->Position().x;
  for (const auto* group : {&swimming_, &eating_})
    for (const auto& piranha : *group) {
      const Vec2 from = piranha->GetNode().Position();
      const float way = width * Random::Range(0.5f, 1.0f);
      // SwimAbout also clears the target and the rush, so this is how piranhas let go. They leave
      // from where they are, without a jump.
      piranha->SwimAbout(from, from + Vec2{Random::Chance(0.5) ? way : -way, 0});
    }
}

void IceHoleObstacle::Piranha_OnReached() {
  if (isEaten_) AudioManager::Instance()->PlayAudioWithKey(AudioKeys::InGame::PIRANHA_BITE);
  // Only the first bite gets here, since foam_ is set from then on.
  if (isEaten_ && !foam_ && flyer_) {
    foam_ = PlayEffect(ParticleSystemKeys::BLOOD_PIRANHAS, true, {}, 0, &flyer_->GetNode(), TransformMode::Local);
    AudioManager::Instance()->StopAudioWithKey(AudioKeys::InGame::PIRANHA);
    AudioManager::Instance()->PlayAudioWithKey(AudioKeys::InGame::PIRANHA);
  }
  ++reached_;
  // The eating group makes up the first arrivals. Their second Rush adds none, so with 3 eating
  // and 5 swimming piranhas the meal is complete at 8.
  if (reached_ == eatingPiranhasCount) {
    if (!isEaten_) return SwimAway();
    for (const auto& piranha : eating_)
      piranha->Rush(&flyer_->GetNode(), NearTarget(), swimmingPiranhasReachDuration);  // they stay with it
    OnFlyingCharacterReached.Raise();
  } else if (reached_ == eatingPiranhasCount + swimmingPiranhasCount && isEaten_) {
    // The task is kept because it uses this object and its flyer, and PreRemove must be able to
    // cancel it.
    endOfMeal_ = Scheduler::Instance().CallMethodWithDelay(
        this,
        [this] {
          SwimAway();
          OnFlyingCharacterKilled.Raise();
          if (foam_) foam_->Stop();
          MissionsManager::Instance()->AddMissionProgress(MissionType::ForFoodFishes, 1);
        },
        finishEatingDelay);
  }
}

void IceHoleObstacle::Piranha_OnKilled() {
  // The event repeats every frame, so the exact comparison lets the swimming group be sent just
  // once. When nobody is eaten, killed_ is not even raised.
  if (!isEaten_ || ++killed_ != eatingPiranhasCount || !flyer_) return;
  for (const auto& piranha : swimming_) piranha->Rush(&flyer_->GetNode(), NearTarget(), 1);
}

void IceHoleObstacle::PreRemove() {
  // Nobody else's penguin is to turn into a skeleton.
  if (endOfMeal_) Scheduler::Instance().UnscheduleTask(std::exchange(endOfMeal_, {}));
  // Dropped so that the next penguin's first bite makes a new effect.
  foam_ = {};
  ObstacleGeneral::PreRemove();
}

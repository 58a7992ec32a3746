/*
 * Shows and hides the trails, particles, shadow and booster animations around the flyer. Clip
 * events and booster changes arrive through the listeners set in OnEnable; other effects are asked
 * for by direct calls. Trails all meet in CheckTrailsVisibility, which picks them from the flyer's
 * state, while SetTrailActive makes each change and may call back into that choice. Particle
 * handles are filled at first use, played again later, and emptied when they go back to the pool.
 * Init has to create the trails before they are used.
 */
#include "gameplay/flight/flyer/flying_character_visuals.h"

#include "core/audio/audio_manager.h"
#include "core/keys/audio_keys.h"
#include "core/keys/particle_system_keys.h"
#include "core/pools/object_pool.h"
#include "economy/boosters/boosters_inventory.h"
#include "engine/time/clock.h"
#include "gameplay/flight/flyer/flying_character.h"

// An explicit instantiation makes the compiler produce the template's static members, though
// nothing here mentions them.
template struct Registered<FlyingCharacterVisuals>;

using Table = FlyingCharacterAnimationCache;

// The flyer must sit on the same node, as the result is dereferenced without a check.
FlyingCharacter& FlyingCharacterVisuals::Flyer() const { return *Get<FlyingCharacter>(); }

void FlyingCharacterVisuals::OnEnable() {
  Listen(Table::OnFarted, [this] {
    PlayFart();
    AudioManager::Instance()->PlayAudioWithKey(AudioKeys::InGame::PENGUIN_FART);
  });
  Listen(Table::OnRainbowStarted,
         [this] { PlayAt(rainbow_, ParticleSystemKeys::PENGUIN_RAINBOW, true, places.rainbow); });
  Listen(Table::OnRainbowEnded, [this] { StopRainbow(); });
  Listen(Table::OnHeartsStart, [this] { PlayAt(hearts_, ParticleSystemKeys::HEARTS, false, places.hearts); });
  Listen(Table::OnTearsStart, [this] {
    // One effect for each place; those already made are kept and PlayAt plays them again.
    tears_.resize(places.tears.size());
    for (std::size_t i = 0; i < tears_.size(); ++i)
      PlayAt(tears_[i], ParticleSystemKeys::TEARS, false, places.tears[i]);
  });
  Listen(Table::OnFlyStarAnimationStateChanged, [this](bool isPlaying) {
    // The star clip leaves this trail only behind a fiery flyer; the end of the clip puts it out
    // in either case.
    SetTrailActive(TrailType::FireStar, isPlaying && Flyer().IsFlyingCharacterFiery());
    if (!isPlaying) CheckTrailsVisibility();
  });
  Listen(Table::OnSexyAnimationStateChanged, [this](bool isPlaying) {
    // The dash shows its own trail, which the clip's hearts must not disturb.
    if (Flyer().CurrentFlyingCharacterState() == FlyingCharacterState::AbilityRizadoZivev) return;
    SetTrailActive(TrailType::Hearts, isPlaying);
    // Hearts end softly, and SetTrailActive chooses no successor for such trails, so it is done
    // here.
    if (!isPlaying) CheckTrailsVisibility();
  });
  Listen(Booster::StateChanged, &FlyingCharacterVisuals::UpdateBoosterVisuals);
}
void FlyingCharacterVisuals::OnDisable() {
  // The sound of a snowball trail still showing would otherwise go on after the flyer is switched
  // off.
  if (const auto audio = AudioManager::InstanceIfExist()) audio->StopAudioWithKey(AudioKeys::InGame::SNOWBALL_ROLLING);
}

void FlyingCharacterVisuals::Init() {
  trailsHelper.CreateTrails();
  SetShadowVisible(false);
  Return(bubbles_);
}

// ---- trails ----
void FlyingCharacterVisuals::SetTrailActive(TrailType trailType, bool isActive) {
  // Besides sparing work, this ends the recursion: stopping a trail calls CheckTrailsVisibility,
  // which calls back here, and a trail already in the wanted state returns at once.
  if (trailsHelper.IsTrailActive(trailType) == isActive) return;
  const bool endsSoftly = trailType == TrailType::Hearts || trailType == TrailType::Ability;
  if (isActive) {
    trailsHelper.PlayTrail(trailType, true);
  } else {
    trailsHelper.StopPlayTrail(trailType, !endsSoftly);
    if (!endsSoftly) CheckTrailsVisibility();
  }
  // The rolling sound lives exactly as long as a change of this trail says, so callers don't start
  // or stop it themselves.
  if (trailType != TrailType::SnowBall) return;
  if (isActive)
    AudioManager::Instance()->PlayAudioWithKey(AudioKeys::InGame::SNOWBALL_ROLLING);
  else
    AudioManager::Instance()->StopAudioWithKey(AudioKeys::InGame::SNOWBALL_ROLLING);
}

bool FlyingCharacterVisuals::IsAirTrailActive() const {
  return trailsHelper.IsTrailActive(TrailType::AirDefault) || trailsHelper.IsTrailActive(TrailType::AirSpeed);
}
void FlyingCharacterVisuals::SetAirTrailActive(bool isActive) {
  // Either air trail counts as on, so a change from slow to fast isn't made here but in
  // RestartAirTrail.
  if (IsAirTrailActive() == isActive) return;
  // Sizes are compared, so direction doesn't matter. Against a target of 1000, a speed of -900
  // gets the default trail and -1000 the fast one.
  const bool isSlow = std::abs(Flyer().FlyingVelocity().x) < std::abs(Flyer().TargetMaxXVelocity());
  const TrailType now = isSlow ? TrailType::AirDefault : TrailType::AirSpeed;
  if (isActive) trailsHelper.PlayTrail(now, true);
  // When switching on, only the other trail is stopped; when switching off, both are.
  for (const TrailType type : {TrailType::AirDefault, TrailType::AirSpeed})
    if (!isActive || type != now) trailsHelper.StopPlayTrail(type, true);
}
void FlyingCharacterVisuals::RestartAirTrail() {
  if (!IsAirTrailActive() || trailsHelper.IsTrailActive(TrailType::Fire)) return;
  // It has to go off first, since SetAirTrailActive(true) does nothing while an air trail is
  // shown.
  SetAirTrailActive(false);
  SetAirTrailActive(true);
}

void FlyingCharacterVisuals::CheckTrailsVisibility() {
  const FlyingCharacterState state = Flyer().CurrentFlyingCharacterState();
  // Fire as of the last collision, not as of now, so the trail changes with hits.
  const bool isFiery = Flyer().WasFieryAtLastCollide();
  const bool isFlying = state == FlyingCharacterState::Flying || state == FlyingCharacterState::SpaceLaunch;
  // The dash's first: while it shows it refuses the others.
  SetTrailActive(TrailType::Ability, state == FlyingCharacterState::AbilityRizadoZivev);
  SetTrailActive(TrailType::Fire, isFiery);
  // Fire and air exclude each other, and outside flight and launch the air trail goes out.
  SetAirTrailActive(isFlying && !isFiery);
}

// ---- effects ----
void FlyingCharacterVisuals::PlayAt(Effect& effect, const char* name, bool isLooped, const Ref<Node>& place) {
  // The effect is created once and stays in the caller's handle. Creation may yield nothing, so
  // the handle is tested again before playing.
  if (!effect) effect = ParticleSystemManager::Instance()->CreateSystem(name, isLooped, place.Get());
  if (effect) effect->Play(true);
}
void FlyingCharacterVisuals::Return(Effect& effect) {
  ObjectPoolHelper::ReturnToPool(effect);
  // An emptied handle makes PlayAt ask for a new effect instead of playing one that the pool now
  // owns.
  effect = {};
}

void FlyingCharacterVisuals::SetDeathSlidingEffectActive(bool isActive) {
  // The flag holds the last request, so asking for the same again neither restarts nor stops the
  // dust.
  if (std::exchange(isDeathSlidingEffectActive_, isActive) == isActive) return;
  if (!deathSliding_)
    deathSliding_ = ParticleSystemManager::Instance()->CreateSystem(
        ParticleSystemKeys::PENGUIN_SLIDE, true, GetNode().WorldPosition(), 0, &GetNode(), TransformMode::World);
  if (!deathSliding_) return;
  if (isActive)
    deathSliding_->Play(true);
  else
    deathSliding_->Stop();
}
void FlyingCharacterVisuals::PlayFart() {
  ParticleSystemManager::Instance()->PlaySystemOnce(ParticleSystemKeys::PENGUIN_FART, places.fart.Get());
}
void FlyingCharacterVisuals::StopRainbow(bool isReturnedToPool) {
  // By default the effect stays in its handle for the next start; only with the flag set does it
  // go to the pool.
  if (!rainbow_) return;
  rainbow_->Stop();
  if (isReturnedToPool) Return(rainbow_);
}
void FlyingCharacterVisuals::StopHearts() {
  if (!hearts_) return;
  hearts_->Stop();
  hearts_->Clear();
}
void FlyingCharacterVisuals::PlaySkeletonBubbles() {
  PlayAt(bubbles_, ParticleSystemKeys::TRAIL_PENGUIN_SKELETON, true, places.bubbles);
}

void FlyingCharacterVisuals::PlayUpgradeJoy() {
  if (Clock::Main().IsPaused()) return;
  StopRainbow();
  auto& animations = Flyer().Animations();
  // A second upgrade during the clip doesn't restart it, but still adds its own hearts below.
  if (animations.CurrentAnimation() != FlyingCharacterAnimationType::UpgradeJoy)
    animations.SetAnimation(FlyingCharacterAnimationType::UpgradeJoy, false);
  // Each call gets a new slot, so bursts overlap. They are held until EndUpgradeJoy gives them
  // back.
  PlayAt(upgradeJoys_.emplace_back(), ParticleSystemKeys::UPGRADE_HEARTS, false, places.upgrade);
}
void FlyingCharacterVisuals::EndUpgradeJoy() {
  // The list is empty before the loop starts, and the loop works on what was taken out of it.
  for (auto& joy : std::exchange(upgradeJoys_, {})) {
    if (!joy) continue;
    joy->Stop();
    joy->Clear();
    Return(joy);
  }
}

// ---- shadow ----
void FlyingCharacterVisuals::SetShadowVisible(bool isVisible) {
  if (shadow.sprite) shadow.sprite->SetEnabled(isVisible);
}
void FlyingCharacterVisuals::UpdateShadow() {
  if (!shadow.sprite || !shadow.sprite->IsSwitchedOn()) return;
  const Pose& flyer = GetNode().WorldPose();
  const float range = shadow.maxShadowHeight - shadow.minShadowHeight;
  // At height 500 with the default range of 0 to 2000, t is 0.25, the alpha 0.8 and the scale
  // 0.85. An empty range gives 0 instead of a division by zero.
  const float t = range == 0 ? 0 : Clamp01((flyer.position.y - shadow.minShadowHeight) / range);
  shadow.sprite->color.a = Lerp(shadow.minShadowAlpha, shadow.maxShadowAlpha, t);
  // Follows the flyer in x only and lies level at a fixed height.
  shadow.sprite->GetNode().SetWorldPose(
      {{flyer.position.x, shadow.shadowYPosition}, flyer.z, 0, Lerp(shadow.minShadowScale, shadow.maxShadowScale, t)});
}

// ---- boosters ----
void FlyingCharacterVisuals::Wear(const Ref<SkeletonAnimation>& animation) {
  animation->GetNode().SetActive(true);
  animation->Play("idle", true);
}
void FlyingCharacterVisuals::CancelHiding(WornBooster& worn) {
  if (worn.hiding) Scheduler::Instance().UnscheduleTask(std::exchange(worn.hiding, {}));
}
void FlyingCharacterVisuals::TakeOff(const Ref<SkeletonAnimation>& animation, WornBooster& worn, const char* clip) {
  // The mark is cleared even if the animation is off, and without the mark nothing happens, so the
  // clip can't play twice for one booster.
  if (!std::exchange(worn.isApplied, false) || !animation->IsEnabled()) return;
  animation->Play(clip, false);
  CancelHiding(worn);
  // Switched off after a delay, to leave the clip time to show. The lambda holds its own copy of
  // the handle, as the parameter is gone by then.
  worn.hiding = Scheduler::Instance().CallMethodWithDelay(
      this, [animation] { animation->GetNode().SetActive(false); }, 1, true);
}

void FlyingCharacterVisuals::UpdateBoosterVisuals(BoosterType boosterType, BoosterState boosterState) {
  const bool isActive = boosterState == BoosterState::Active;
  const auto wear = [&](const Ref<SkeletonAnimation>& animation, WornBooster& worn, const char* destroyClip) {
    if (!isActive) return TakeOff(animation, worn, destroyClip);
    // Without this, a booster put on again during the delay would be hidden by the task left from
    // taking it off.
    CancelHiding(worn);
    worn.isApplied = true;
    Wear(animation);
  };
  switch (boosterType) {
    case BoosterType::Magnet:
      wear(boosters.magnet, magnet_, "disappearing");
      break;
    case BoosterType::Shield:
      wear(boosters.shield, shield_, "destroy");
      break;
    case BoosterType::Bomb:
      // The bomb and the spring have no clip for going away here, so they vanish at once and need
      // no WornBooster.
      if (isActive)
        Wear(boosters.bomb);
      else
        boosters.bomb->GetNode().SetActive(false);
      break;
    case BoosterType::Spring:
      if (isActive)
        Wear(boosters.baseSpring);
      else
        RemoveSpring();
      break;
  }
  if (isActive) PlayUpgradeJoy();
}
void FlyingCharacterVisuals::ApplyActiveBoosters() {
  const auto inventory = BoostersInventory::Instance();
  if (inventory->GetBoosterState(BoosterType::Shield) == BoosterState::Active) {
    // Marks the shield as worn, or TakeOff would ignore its loss. No joy is played, unlike in
    // UpdateBoosterVisuals.
    shield_.isApplied = true;
    Wear(boosters.shield);
  }
  if (inventory->GetBoosterState(BoosterType::Spring) == BoosterState::Active) Wear(boosters.baseSpring);
}
void FlyingCharacterVisuals::RemoveSpring() {
  boosters.baseSpring->GetNode().SetActive(false);
  boosters.useSpring->GetNode().SetActive(false);
}
void FlyingCharacterVisuals::UseSpring() {
  boosters.useSpring->GetNode().SetActive(true);
  boosters.useSpring->Play("destroy", false);
}
void FlyingCharacterVisuals::UseBomb() {
  // Given a world position and no parent, so the explosion stays behind while the flyer moves on.
  ParticleSystemManager::Instance()->PlaySystemOnce(ParticleSystemKeys::BombExplosion, GetNode().WorldPosition(), 0,
                                                    nullptr, TransformMode::World);
  boosters.bomb->GetNode().SetActive(false);
}

/*
 * Plays the actors of a finishing scene: each starts its first animation when enabled, and named
 * events in the clips trigger effects and sounds at the matching moment. The penguins go on to a
 * looped dance when their appear clip completes. NinjaPenguin extends both the landing and the
 * appearance with a trail and an optional turn, then relies on the base class for the rest.
 */
#include "gameplay/level/fatality/fatality_actors.h"

#include "core/audio/audio_manager.h"
#include "core/effects/particle_system_manager.h"
#include "core/keys/audio_keys.h"
#include "core/keys/particle_system_keys.h"
#include "core/scheduling/scheduler.h"

template struct Registered<Shark>;
template struct Registered<TwerkPenguin>;
template struct Registered<NinjaPenguin>;

namespace {
void PlayEffect(const char* name, const Ref<Node>& at) {
  ParticleSystemManager::Instance()->PlaySystemOnce(name, at.Get());
}
Ref<ParticleSystemHandler> StartEffect(const char* name, const Ref<Node>& at) {
  const auto effect = ParticleSystemManager::Instance()->CreateSystem(name, true, at.Get());
  if (effect) effect->Play();
  return effect;
}
}  // namespace

// ---- shark ----

void Shark::OnEnable() {
  auto* body = Get<SkeletonAnimation>();
  // Listening begins before Play so that an event at the very start of the clip is not missed.
  Listen(body->Player().event, [this](const Clip&, const std::string& event) { OnAnimationEvent(event); });
  body->Play(sharkAnimationName, false);
}

void Shark::OnAnimationEvent(const std::string& event) {
  if (event == biteEventName) {
    PlayEffect(ParticleSystemKeys::BLOOD_SHARK, biteEffectTransform);
    AudioManager::Instance()->PlayAudioWithKey(AudioKeys::InGame::SHARK_BITE);
  } else if (event == jumpEventName) {
    PlayEffect(ParticleSystemKeys::FLYING_CHARACTER_COLLISION, jumpEffectTransform);
  } else if (event == goOutEventName) {
    StartEffect(ParticleSystemKeys::SHARK_SLIDE, jumpEffectTransform);
  }
}

// ---- penguins ----

void TwerkPenguin::OnEnable() {
  Listen(Body().Player().event, [this](const Clip&, const std::string& event) { OnAnimationEvent(event); });
  // The name check keeps the completion of another clip from starting the dance again.
  Listen(Body().Player().completed, [this](const Clip& clip) {
    if (clip.name == appearAnimationName) OnAppeared();
  });
  Body().Play(appearAnimationName, false);
}
void TwerkPenguin::OnAppeared() { Body().Play(danceAnimationName, true); }
void TwerkPenguin::OnAnimationEvent(const std::string& event) {
  if (event == landingEventName && isCollisionEffectNeeded)
    PlayEffect(ParticleSystemKeys::FLYING_CHARACTER_COLLISION, jumpEffectTransform);
}

void NinjaPenguin::OnAppeared() {
  if (isTurningNeeded) Body().isMirrored = !Body().isMirrored;
  // This ends a trail that has no timer. With a timer both may call EndTrail, which simply stops
  // the effect again.
  EndTrail();
  TwerkPenguin::OnAppeared();
}
void NinjaPenguin::OnAnimationEvent(const std::string& event) {
  TwerkPenguin::OnAnimationEvent(event);
  // While trail_ is set, a further landing event starts no second trail, and EndTrail does not
  // reset it.
  if (event != landingEventName || !isTrailEffectNeeded || trail_) return;
  trail_ = StartEffect(ParticleSystemKeys::PENGUIN_SLIDE, trailTransform);
  if (trailDestroyTime > 0)
    Scheduler::Instance().CallMethodWithDelay(
        this, [this] { EndTrail(); }, trailDestroyTime);
}
void NinjaPenguin::EndTrail() {
  if (trail_) trail_->Stop();
}

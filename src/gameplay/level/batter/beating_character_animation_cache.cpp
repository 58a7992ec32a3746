/*
 * Plays the bear's clips by meaning and decides what follows when one ends. SetAnimation looks a
 * type up in the map read from the skeleton and hands its clip to the player; when the clip
 * completes, AnimationCompleted turns it back into a type and picks the next one or raises an
 * event. Events inside the clips are matched against names the skeleton gives for their roles.
 * Level and flyer events steer it too, and the bat service decides the skin.
 */
#include "gameplay/level/batter/beating_character_animation_cache.h"

#include "core/audio/audio_manager.h"
#include "core/effects/particle_system_manager.h"
#include "core/keys/audio_keys.h"
#include "core/keys/particle_system_keys.h"
#include "engine/math/random.h"
#include "engine/scene/services.h"
#include "gameplay/flight/flyer/flying_character_animation_cache.h"
#include "gameplay/level/level.h"

template struct Registered<BeatingCharacterAnimationCache>;

using AnimationType = BeatingCharacterAnimationType;

namespace {
// PlaySpecialIdle redraws until it gets something new, so at least two different entries have to
// stay in this list.
constexpr std::array kSpecialIdles = {
    AnimationType::IdleAss,   AnimationType::IdleBat,   AnimationType::IdleBrumwald, AnimationType::IdleIcecream,
    AnimationType::IdleRobot, AnimationType::IdleDisco, AnimationType::IdleKalinka};
// Ties two enums together by number: the bear's DanceHype is 62, so the flyer's matching dance is
// 62 + 305 = 367. Renumbering one side alone would start the wrong clip.
constexpr int kDanceOffset = 305;  // from the flyer's dances to the bear's

// Null means a silent clip. The disco and kalinka idles end up there too, along with everything
// that isn't an idle joke.
const char* SoundOf(AnimationType type) {
  switch (type) {
    case AnimationType::IdleAss:
      return AudioKeys::InGame::BEAR_IDLE_ASS;
    case AnimationType::IdleBat:
      return AudioKeys::InGame::BEAR_IDLE_BAT;
    case AnimationType::IdleBrumwald:
      return AudioKeys::InGame::BEAR_IDLE_BRUMWALD;
    case AnimationType::IdleIcecream:
      return AudioKeys::InGame::BEAR_IDLE_ICECREAM;
    case AnimationType::IdleRobot:
      return AudioKeys::InGame::BEAR_IDLE_ROBOT;
    default:
      return nullptr;
  }
}

// The system is created on first use and kept in the caller's reference, so later calls replay the
// same one. If creation fails, the next call tries again.
void Replay(Ref<ParticleSystemHandler>& effect, const char* name, bool isLooped, Node* parent) {
  if (!effect) effect = ParticleSystemManager::Instance()->CreateSystem(name, isLooped, parent);
  if (effect) effect->Play();
}
}  // namespace

void BeatingCharacterAnimationCache::Construct(Services& services) { bitService_ = services.Find<IBitService>(); }

void BeatingCharacterAnimationCache::OnCreate() {
  CharacterAnimationCache::OnCreate();
  // Has to happen before a clip is asked for, as both Find and TypeOfClip work on this map.
  animations_.Read(*characterAnimation->skeleton);
}

void BeatingCharacterAnimationCache::OnEnable() {
  CharacterAnimationCache::OnEnable();
  Listen(characterAnimation->Player().completed,
         [this](const Clip& clip) { AnimationCompleted(animations_.TypeOfClip(&clip)); });
  Listen(characterAnimation->Player().event, [this](const Clip&, const std::string& name) { AnimationEvent(name); });
  Listen(Level::OnLevelStateChanged, &BeatingCharacterAnimationCache::Level_OnLevelStateChanged);
  Listen(FlyingCharacterAnimationCache::OnSynchronizedAnimationStart,
         &BeatingCharacterAnimationCache::Flyer_OnSynchronizedAnimationStart);
  if (bitService_) Listen(bitService_->OnBitChanged, &BeatingCharacterAnimationCache::SetCurrentSkin);
}

AnimationType BeatingCharacterAnimationCache::CurrentAnimation() const {
  return animations_.TypeOfClip(characterAnimation->Player().Current());
}

// A request is dropped silently when the main animation isn't available or the skeleton has no
// clip for the type, and then no idle sound plays either. Callers can't tell from the outside.
void BeatingCharacterAnimationCache::SetAnimation(AnimationType type, bool isLooped) {
  const Clip* clip = animations_.Find(type);
  if (!IsMainAnimationAvailable() || !clip) return;
  characterAnimation->Player().Set(*clip, isLooped);
  if (const char* sound = SoundOf(type); sound && isIdleAnimationsSoundsAvailable_)
    AudioManager::Instance()->PlayAudioWithKey(sound);
}
// Queues behind the clips already set, under the same conditions, but without the idle sounds.
void BeatingCharacterAnimationCache::AddAnimation(AnimationType type, bool isLooped, float delay) {
  const Clip* clip = animations_.Find(type);
  if (IsMainAnimationAvailable() && clip) characterAnimation->Player().Add(*clip, isLooped, delay);
}

// The bear's chain of states. A wind-up passes into the waiting pose, a hit into StrikeEnd and
// from there into Idle, while the shots and the way back raise events for the owner to act on.
void BeatingCharacterAnimationCache::AnimationCompleted(AnimationType type) {
  using enum BeatingCharacterAnimationType;
  switch (type) {
    case StrikeLower:
    case StrikeMedium:
    case StrikeUpper:
      SetAnimation(StrikeEnd, true);
      break;
    case Idle:
      // Idle is looped, and its rounds are counted here. With a limit of 3 the third one ends in a
      // joke; the count returns to 0 when that joke completes.
      if (++currentIdleAnimationCounter_ >= idleAnimationsCounter) PlaySpecialIdle();
      break;
    case StrikeStart:
      SetAnimation(StrikeIdle, true);
      break;
    case BitShot:
    case BitFirstShot:
      OnShot.Raise();
      break;
    case BitBackIdle:
      OnWhackIdle.Raise();
      break;
    // These either loop or hold until somebody sets another clip, so nothing may follow by itself.
    case None:
    case StrikeIdle:
    case StrikeMiss:
    case BitAim:
    case IdlePoop:
    case Run:
      break;
    // StrikeEnd and StrikeFailed come here as well, which is how the bear calms down after a
    // swing.
    default:  // jokes, dances and reactions
      SetAnimation(Idle, true);
      currentIdleAnimationCounter_ = 0;
  }
}

// Never the same joke twice in a row. At first the last type is None, which isn't in the list, so
// the first draw stands.
void BeatingCharacterAnimationCache::PlaySpecialIdle() {
  AnimationType next = lastSpecialIdleAnimationType_;
  while (next == lastSpecialIdleAnimationType_) next = Random::Pick(kSpecialIdles);
  lastSpecialIdleAnimationType_ = next;
  SetAnimation(next, false);
}

void BeatingCharacterAnimationCache::AnimationEvent(const std::string& name) {
  const auto& skeleton = *characterAnimation->skeleton;
  // The skeleton names the event for a role, and the first name counts. A role without names
  // matches nothing.
  const auto is = [&](const char* role) {
    const auto& names = skeleton.Role(role);
    return !names.empty() && names.front() == name;
  };
  // Separate tests and no else, so one event name can serve several roles.
  if (is("beatEventName")) OnBeat.Raise();
  if (is("whackEventName")) OnWhack.Raise();
  if (is("joyEventName")) OnJoy.Raise();
  if (is("strikeEventName")) OnStrike.Raise();
  if (is("poopSitEventName")) Replay(poopSitEffect_, ParticleSystemKeys::POOP, false, poopEffectParentTransform.Get());
}

void BeatingCharacterAnimationCache::Level_OnLevelStateChanged(LevelState state, Vec2) {
  if (state == LevelState::Flying) isIdleAnimationsSoundsAvailable_ = false;
  // Still in the waiting pose at the finish means the second tap never came, and the bear shows
  // its failure.
  if (state == LevelState::Finish && CurrentAnimation() == AnimationType::StrikeIdle)
    SetAnimation(AnimationType::StrikeFailed, false);
}

void BeatingCharacterAnimationCache::Flyer_OnSynchronizedAnimationStart(FlyingCharacterAnimationType type) {
  if (IsSynchronized(type)) SetAnimation(static_cast<AnimationType>(static_cast<int>(type) - kDanceOffset), false);
}

// Runs at the start and whenever the bat changes; without a bat service the default skin stays.
void BeatingCharacterAnimationCache::SetCurrentSkin() {
  SetSkin(bitService_ ? bitService_->CurrentBitInfo().beatingCharacterSkinName : _defaultSkinName);
}

void BeatingCharacterAnimationCache::PlaySlidingEffect() {
  Replay(slidingEffect_, ParticleSystemKeys::PENGUIN_SLIDE, true, &GetNode());
}
void BeatingCharacterAnimationCache::StopSlidingEffect() {
  if (slidingEffect_) slidingEffect_->Stop();
}
// Stops the systems but keeps the references, so that Replay can use them again.
void BeatingCharacterAnimationCache::StopAllEffects() {
  for (const auto& effect : {poopSitEffect_, slidingEffect_})
    if (effect) effect->Stop();
}

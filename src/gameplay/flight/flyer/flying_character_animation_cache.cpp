/*
 * Turns meanings into clips on one skeleton, and the skeleton's own signals back into game events.
 * OnCreate reads the clips and event names first, since the lookups rest on them; OnEnable then
 * subscribes to the player, the flyer and the best score line. Completed clips drive the idle
 * cycle: plain idle rounds are counted, a special idle is drawn by weight, and its end leads back
 * to the plain idle. The flyer's state decides how many rounds are waited and which pose follows a
 * finish.
 */
#include "gameplay/flight/flyer/flying_character_animation_cache.h"

#include "core/audio/audio_manager.h"
#include "core/keys/audio_keys.h"
#include "engine/math/random.h"
#include "gameplay/flight/flyer/flying_character.h"

template struct Registered<FlyingCharacterAnimationCache>;

using AnimationType = FlyingCharacterAnimationType;
using EventType = FlyingCharacterAnimationEventType;

namespace {
constexpr std::array kAllFly = {AnimationType::Fly, AnimationType::FlyCentrifuge, AnimationType::FlyStar,
                                AnimationType::FlySuperman, AnimationType::FlySexy};
// FlyStar is left out here. Each pool needs two types or more, or the redraw in
// PlayRandomFlyAnimation could go on forever.
constexpr std::array kSpecialFly = {AnimationType::Fly, AnimationType::FlyCentrifuge, AnimationType::FlySuperman,
                                    AnimationType::FlySexy};
constexpr std::array kRearFly = {AnimationType::FlyAss, AnimationType::FlyAssSway};
constexpr std::array kDead = {AnimationType::Dead, AnimationType::WipeIdle, AnimationType::DeadSit,
                              AnimationType::StickAngleIdle};

bool IsRearFly(AnimationType type) { return std::ranges::find(kRearFly, type) != kRearFly.end(); }
// Rests on the enum's order: whatever lies between ResultIdle and ResultAss counts as a result
// pose.
bool IsResult(AnimationType type) { return type >= AnimationType::ResultIdle && type <= AnimationType::ResultAss; }

const char* SoundOf(AnimationType type) {
  switch (type) {
    case AnimationType::IdleJump:
      return AudioKeys::InGame::PENGUIN_IDLE_JUMP;
    case AnimationType::IdleTwerk:
      return AudioKeys::InGame::PENGUIN_IDLE_TWERK;
    case AnimationType::IdleCrap:
      return AudioKeys::InGame::PENGUIN_POOP;
    case AnimationType::Turning:
      return AudioKeys::InGame::PENGUIN_BRAKING_BELLY;
    default:
      return nullptr;
  }
}
}  // namespace

// ---- what the skeleton calls them ----
void FlyingCharacterAnimationCache::OnCreate() {
  const auto& skeleton = *characterAnimation->skeleton;
  animations_.Read(skeleton);
  // Only the first name under a role is kept, and a type without names gets no entry, so
  // RaiseEvent never finds it.
  for (const EventType type : ValuesOf<EventType>())
    if (const auto& names = skeleton.Role(NameOf(type)); !names.empty())
      animationEvents_.emplace_back(names.front(), type);
  idleAnimationsCounter_ = startIdleAnimationsCounter;
}
AnimationType FlyingCharacterAnimationCache::CurrentAnimation() const {
  return animations_.TypeOfClip(characterAnimation->Player().Current());
}
std::string FlyingCharacterAnimationCache::CurrentAnimationName() const {
  const Clip* current = characterAnimation->Player().Current();
  return current ? current->name : "";
}
std::vector<std::string> FlyingCharacterAnimationCache::SpecialDeadAnimations() const {
  std::vector<std::string> names;
  for (const AnimationType type : kDead)
    if (const Clip* clip = animations_.Find(type)) names.push_back(clip->name);
  return names;
}
bool FlyingCharacterAnimationCache::IsFartAnimationAvailable() const {
  const AnimationType current = CurrentAnimation();
  return current == AnimationType::Slide || current == AnimationType::Fart;
}

// ---- playing ----
void FlyingCharacterAnimationCache::SetAnimation(AnimationType type, bool isLooped) {
  if (!isMainAnimationAvailable) return;
  if (const Clip* clip = animations_.Find(type)) characterAnimation->Player().Set(*clip, isLooped);
  // The sound does not depend on the clip: it plays even if the skeleton has none for this type.
  if (const char* sound = SoundOf(type)) AudioManager::Instance()->PlayAudioWithKey(sound);
}
void FlyingCharacterAnimationCache::AddAnimation(AnimationType type, bool isLooped, float delay) {
  if (!isMainAnimationAvailable) return;
  if (const Clip* clip = animations_.Find(type)) characterAnimation->Player().Add(*clip, isLooped, delay);
}

// Picks the next looped flying clip. From a rear clip or AbilityAss it stays within the rear pool
// and may repeat itself; from others it draws until the clip changes.
void FlyingCharacterAnimationCache::PlayRandomFlyAnimation(bool isAnimationAdded, bool isAllAnimationsAvailable) {
  if (!isMainAnimationAvailable) return;
  const AnimationType current = CurrentAnimation();
  AnimationType next = current;
  if (IsRearFly(current) || current == AnimationType::AbilityAss) {
    next = Random::Pick(kRearFly);
  } else {
    std::span<const AnimationType> pool = kSpecialFly;
    if (isAllAnimationsAvailable) {
      pool = kAllFly;
      if (Random::Chance(flyAssAnimationsChance)) pool = kRearFly;
    }
    while (next == current) next = Random::Pick(pool);
  }
  if (isAnimationAdded)
    AddAnimation(next, true);
  else
    SetAnimation(next, true);
}

// Walks down the list and subtracts weights until the draw falls inside one. With weights 1, 1, 2
// and the second left out, a draw of 1.5 fails the first, becomes 0.5 and takes the third; a draw
// of 3.5 becomes 2.5, exceeds 2 and ends as None.
AnimationType FlyingCharacterAnimationCache::CalculateNextAnimation(const AnimationInfos& infos,
                                                                    AnimationType excludedAnimationType) {
  const bool isFinished = currentFlyingCharacterState_ == FlyingCharacterState::Finish;
  // The flag is taken down only once finished, so a line passed in flight waits for the first
  // special idle at rest.
  if (isFinished && std::exchange(canShowHappyAnimation_, false)) return AnimationType::IdleHappy;
  float weights = 0;
  for (const auto& info : idleAnimationsInfos) weights += info.weight;
  // What is left out keeps its share of the draw: then there is no special idle this time.
  float draw = Random::Range(0.f, weights);
  for (const auto& [type, weight] : infos) {
    const bool isExcluded =
        type == excludedAnimationType ||
        (isFinished && std::ranges::find(excludedResultAnimationsTypes, type) != excludedResultAnimationsTypes.end());
    if (isExcluded) continue;
    if (draw <= weight) return type;
    draw -= weight;
  }
  return AnimationType::None;
}

// ---- what the clips tell ----
void FlyingCharacterAnimationCache::OnEnable() {
  canShowHappyAnimation_ = false;
  SkeletonPlayer& player = characterAnimation->Player();
  const auto tellStarAndCharm = [this](const Clip& clip, bool isPlaying) {
    const AnimationType type = animations_.TypeOfClip(&clip);
    if (type == AnimationType::FlyStar) OnFlyStarAnimationStateChanged.Raise(isPlaying);
    if (type == AnimationType::FlySexy) OnSexyAnimationStateChanged.Raise(isPlaying);
  };
  Listen(player.started, [=](const Clip& clip) { tellStarAndCharm(clip, true); });
  Listen(player.ended, [=](const Clip& clip) { tellStarAndCharm(clip, false); });
  Listen(player.completed, [this](const Clip& clip) { AnimationCompleted(animations_.TypeOfClip(&clip)); });
  Listen(player.event, [this](const Clip&, const std::string& name) { RaiseEvent(name); });
  Listen(FlyingCharacter::OnFlyingCharacterStateChanged, [this](FlyingCharacter& flyer, FlyingCharacterState state) {
    if (flyer.CurrentFlyingCharacterState() == state) FlyerStateChanged(state);  // else it went on already
  });
  Listen(FlightEvents::OnBestScoreLineReached, [this] { canShowHappyAnimation_ = true; });
}

void FlyingCharacterAnimationCache::RaiseEvent(const std::string& name) const {
  const auto found = std::ranges::find(animationEvents_, name, [](const auto& entry) { return entry.first; });
  if (found == animationEvents_.end()) return;
  switch (found->second) {
    case EventType::SkeletonReached:
      return OnSkeletonAnimationEnd.Raise();
    case EventType::Fart:
    case EventType::Crap:
      return OnFarted.Raise();
    case EventType::FatalitySharkJump:
      return OnFatalitySharkJump.Raise();
    case EventType::EggReady:
      return OnEggReady.Raise();
    case EventType::RainbowStart:
      return OnRainbowStarted.Raise();
    case EventType::RainbowEnd:
      return OnRainbowEnded.Raise();
    case EventType::DescentFromFlagEnd:
      return OnDescentFromFlagEnded.Raise();
    case EventType::Hearts:
      return OnHeartsStart.Raise();
    case EventType::Tears:
      return OnTearsStart.Raise();
    // Nothing is raised for these; FlyStar is told by the start and end of its clip, in OnEnable.
    case EventType::FlyingStarStarted:
    case EventType::None:
      return;
  }
}

// Decides what follows a clip. The configured special idles are tested before the switch, so a
// type listed there returns to the plain idle and skips its own case.
void FlyingCharacterAnimationCache::AnimationCompleted(AnimationType type) {
  const bool isSpecialIdle =
      std::ranges::find(idleAnimationsInfos, type, &FlyingCharacterAnimationInfo::animationType) !=
      idleAnimationsInfos.end();
  if (isSpecialIdle || IsResult(type)) return PlayIdle();
  switch (type) {
    case AnimationType::Idle:
      // With a limit of 3, the third completed round asks for a special idle. If none is drawn the
      // count stays at the limit or above, so the next round asks again.
      if (++currentIdleAnimationCounter_ >= idleAnimationsCounter_) PlaySpecialIdle();
      return;
    case AnimationType::BitKillImmediately:
    case AnimationType::BitThirdWhack:
      return OnWhackAnimationEnd.Raise();
    case AnimationType::Return:
    case AnimationType::UpgradeJoy:
    case AnimationType::IdleHappy:
      return PlayIdle();
    case AnimationType::CollisionFlagEnter:
      OnFlagMarionEnterEnded.Raise();
      return AudioManager::Instance()->PlayAudioWithKey(AudioKeys::InGame::FLAG_MARIO_DESCENT);
    case AnimationType::CollisionFlagJump:
      return AudioManager::Instance()->PlayAudioWithKey(AudioKeys::InGame::FLAG_MARIO_SNOW_COLLISION);
    default:
      return;
  }
}

void FlyingCharacterAnimationCache::PlayIdle() {
  SetAnimation(AnimationType::Idle, true);
  // Restarting the count here makes each special idle wait the full number of rounds again.
  currentIdleAnimationCounter_ = 0;
}

void FlyingCharacterAnimationCache::PlaySpecialIdle() {
  AnimationType next = lastSpecialIdleAnimationType_;
  // The last one is left out, so a draw does not repeat it. With fewer than two entries nothing is
  // drawn, and next stays None unless one has played before.
  if (idleAnimationsInfos.size() >= 2) next = CalculateNextAnimation(idleAnimationsInfos, next);
  if (next == AnimationType::None) return;  // the next round of the idle tries again
  if (IsSynchronized(next)) OnSynchronizedAnimationStart.Raise(next);
  if (next == AnimationType::IdleCrap) OnCrapStarted.Raise();
  // Looped, yet it lasts one round: AnimationCompleted puts the plain idle in its place.
  SetAnimation(next, true);
  // IdleHappy is remembered as well, so the special idle before it may be drawn again afterwards.
  lastSpecialIdleAnimationType_ = next;
}

void FlyingCharacterAnimationCache::FlyerStateChanged(FlyingCharacterState state) {
  currentFlyingCharacterState_ = state;
  if (state == FlyingCharacterState::BeforeJumpDown) idleAnimationsCounter_ = startIdleAnimationsCounter;
  if (state != FlyingCharacterState::Finish) return;
  idleAnimationsCounter_ = endIdleAnimationsCounter;
  // Read before any result clip is set: the pose the penguin came to rest in decides which one
  // fits.
  const AnimationType current = CurrentAnimation();
  if (current == AnimationType::Turning) return SetAnimation(AnimationType::ResultBelly, false);
  if (current == AnimationType::SlideAss) return SetAnimation(AnimationType::ResultAss, false);
  const bool isLying = current == AnimationType::Dead || current == AnimationType::DeadSit;
  // With 0.2, about one lying penguin in five leaves its pose; the result clip then leads to the
  // plain idle through AnimationCompleted. The others keep lying.
  if (isLying && Random::Chance(resultAnimationsChance)) SetAnimation(AnimationType::ResultIdle, false);
}

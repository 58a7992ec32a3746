/*
 * Runs the bear's part in a kick and its other scenes: the wind-up, the swing, the miss game and
 * the revive. InitCharacter picks the settings of the coming swing and has to come before
 * BeatStart, Beat and the angle queries, which read through that pointer. Beat judges the swing
 * and stores the verdict in isIdealKick_; CalculateBeatVelocity later reads it and turns the
 * penguin's height into a flight. Clips go through the animation cache, whose events come back
 * here and are passed on as static events. Effects begun by StartEffect are collected until
 * ClearParticles gives them back to the pool.
 */
#include "gameplay/level/batter/beating_character.h"

#include "core/audio/audio_manager.h"
#include "core/effects/particle_system_manager.h"
#include "core/keys/audio_keys.h"
#include "core/keys/particle_system_keys.h"
#include "core/pools/object_pool.h"
#include "core/scheduling/scheduler.h"
#include "debug/cheats_service.h"
#include "economy/record/statistics_manager.h"
#include "economy/upgrades/upgrade_manager.h"
#include "engine/animation/sequence.h"
#include "engine/math/random.h"
#include "engine/platform/input.h"
#include "engine/scene/services.h"
#include "engine/time/clock.h"
#include "gameplay/game_manager.h"
#include "gameplay/level/camera/camera_controller.h"
#include "gameplay/level/levels_manager.h"
#include "gameplay/tutorial_manager.h"
#include "meta/missions/missions_manager.h"

template struct Registered<BeatingCharacter>;

namespace {
// Across from the bear's own node; the height of the blow comes from the penguin.
constexpr float kReach = -430;  // of the bat
// Added to the penguin's height, so that an effect bursts at his middle and not at his feet.
constexpr float kHalfPenguin = 139;
}  // namespace

// An empty text means the settings can be used. Sorted here allows equal neighbours: {0, 50, 50,
// 120} passes, and so do four equal heights, which is why BeatingAngleForYPosition guards its
// division.
std::string BeatAnimationSettings::Problem() const {
  return beatYOffsets.size() == 4 && std::ranges::is_sorted(beatYOffsets) ? ""
                                                                          : "beatYOffsets needs four rising heights";
}

// Find may give null for either service, so users test the pointer first; HasBonus does it for the
// boosters.
void BeatingCharacter::Construct(Services& services) {
  bitService_ = services.Find<IBitService>();
  cheats_ = services.Find<ICheatsService>();
}

// The tooltip's scale must be read before EnableTextObject first sets it to zero, as it is the
// size the words grow back to.
void BeatingCharacter::OnCreate() {
  if (!_tooltipObject) return;
  tooltipScale_ = _tooltipObject->Scale();
  _tooltipObject->SetActive(false);
}

// The cache's events belong to one bear, while the ones raised here are static, so listeners
// elsewhere need no reference to the bear.
void BeatingCharacter::OnEnable() {
  auto& cache = *characterAnimationCache;
  Listen(cache.OnBeat, [] { OnBeat.Raise(); });
  Listen(LevelEvents::OnLevelStateChanged, [this](LevelState state, Vec2) {  // the penguin landed before the bat came
    if (state == LevelState::Finish) EndSlowMotion();
  });
  Listen(cache.OnShot, [] { OnShot.Raise(); });
  Listen(cache.OnWhack, [this] {
    OnWhack.Raise();
    VibrationManager::Instance()->PlayVibration(whackVibration);
    CameraController::Instance()->ApplyShakeWithDuration(whackCameraShakeDuration, whackCameraShakeRadius, 0);
  });
  // Back from the miss game, the bear starts over with newly picked settings and a plain idle.
  Listen(cache.OnWhackIdle, &BeatingCharacter::InitCharacter);
  Listen(cache.OnJoy, [this] {
    ParticleSystemManager::Instance()->PlaySystemOnce(ParticleSystemKeys::BAT_UNLOCK,
                                                      batEffectParentTransform->WorldPosition(), 0,
                                                      batEffectParentTransform.Get(), TransformMode::World);
  });
  // blow_ is read when the event comes, not when listening begins, so the burst sits where the
  // latest swing aimed.
  Listen(cache.OnStrike, [this] {
    ParticleSystemManager::Instance()->PlaySystemOnce(ParticleSystemKeys::BEAR_STRIKE_HAMMER, blow_, 0, &GetNode(),
                                                      TransformMode::Local);
  });
}

// The pointer leads into the beatAnimationSettings vector; adding or removing entries there later
// would leave it dangling until the next call.
void BeatingCharacter::InitCharacter() {
  currentBeatSettings_ = &Random::Pick(beatAnimationSettings);
  characterAnimationCache->SetTimeScale(1);
  characterAnimationCache->SetAnimation(AnimationType::Idle, true);
}

Vec2 BeatingCharacter::TutorialPosition() const { return tutorialTransform->WorldPosition(); }

// ---- the kick ----

void BeatingCharacter::BeatStart() {
  characterAnimationCache->SetAnimation(currentBeatSettings_->beatStartAnimationType, false);
}

// Maps the height linearly between the first and last offset onto the angles. With offsets from 0
// to 200 and angles from 10 to 80, a height of 100 gives t = 0.5 and 45 degrees. Outside that
// range there is no angle, which callers take as a miss.
std::optional<float> BeatingCharacter::BeatingAngleForYPosition(float yPosition) const {
  const float low = currentBeatSettings_->beatYOffsets.front(), high = currentBeatSettings_->beatYOffsets.back();
  if (yPosition < low || yPosition > high) return {};
  // Four equal heights pass Problem(), and would divide zero by zero here.
  const float t = low == high ? 0 : (yPosition - low) / (high - low);
  return std::lerp(minBeatAngle, maxBeatAngle, t);
}

// The cheat comes first, then a running hit lesson, which decides by itself whatever the height;
// the angle counts only after both. So a true answer doesn't promise that BeatingAngleForYPosition
// has an angle for the same height.
bool BeatingCharacter::IsIdealKickWithYPosition(float yPosition) const {
  if (cheats_ && cheats_->IsEnabled(CheatType::IsAlwaysIdealKick)) return true;
  const auto tutorial = TutorialManager::Instance();
  if (tutorial->IsHitTutorialActive()) return tutorial->IsAmazingHitTutorialActive();
  float widening = 0;
  // The booster adds its multiplier times half the ideal range on either side. For 40 to 45
  // degrees and a multiplier of 1 that is 2.5 each way, so 37.5 to 47.5 counts as ideal.
  if (HasBonus(BitBoosterType::AmazingKick))
    widening = bitService_->GetBoosterMultiplier(BitBoosterType::AmazingKick) * (maxIdealAngle - minIdealAngle) / 2;
  const auto angle = BeatingAngleForYPosition(yPosition);
  return angle && minIdealAngle - widening <= *angle && *angle <= maxIdealAngle + widening;
}

// A tap during the pause is dropped without a trace. An accepted swing starts the pause again,
// whether it hits or not, and UpdateBeatingCharacter counts it down.
void BeatingCharacter::Beat(float flyingCharacterYPosition) {
  if (delayBeforeKickAvailable_ > 0) return;
  delayBeforeKickAvailable_ = delayBeforeNextKickAfterMissing;
  // Has to be settled before the animation call, which chooses its sounds by it.
  isIdealKick_ = IsIdealKickWithYPosition(flyingCharacterYPosition);
  PlayBeatAnimationForYOffset(flyingCharacterYPosition);
  if (!isIdealKick_) return;
  // Slow motion should begin no later than one frame before the bat arrives. With a start delay of
  // 0.1 and a frame of 0.016, min(0.1, 0.1 - 0.016) gives 0.084, which is then multiplied by the
  // clock's current scale.
  Scheduler::Instance().CallMethodWithDelay(
      this,
      [this] {
        // The level may have moved on during the delay; slowing time then would reach into a state
        // that has nothing to do with this swing.
        if (LevelsManager::Instance()->CurrentLevel()->CurrentLevelState() != LevelState::WaitingKick) return;
        isSlowMotion_ = true;
        GameManager::Instance()->ChangeTimeScale(idealKickTimeScale);
      },
      std::min(idealKickTimeScaleStartDelay, DELAY_BEFORE_BEAT_ANIMATION_EVENT - Clock::Main().UnscaledStep()) *
          Clock::Main().Scale());
}

void BeatingCharacter::PlayBeatAnimationForYOffset(float yPosition) {
  // Effects of an earlier swing go back to the pool before this one adds its own.
  ClearParticles();
  blow_ = {kReach, yPosition + kHalfPenguin};
  const auto& settings = *currentBeatSettings_;
  static constexpr auto kLight = AudioKeys::InGame::BEAR_HIT_LIGHT;  // too flat or too steep to go far
  // Ordered by rising upper limit, since the search below takes the first band that fits. The
  // effect names are references into the current settings, which outlive this call.
  const struct {
    float upTo;
    AnimationType animation;
    const std::string& effect;
    std::string sound;
  } bands[] = {
      {settings.beatYOffsets[0], settings.missAnimationType, settings.missEffectName, AudioKeys::InGame::BEAR_MISS},
      {settings.beatYOffsets[1], settings.beatLowAnimationType, settings.beatLowEffectName, HitSound(kLight)},
      {settings.beatYOffsets[2], settings.beatMediumAnimationType, settings.beatMediumEffectName,
       HitSound(AudioKeys::InGame::BEAR_HIT)},
      {settings.beatYOffsets[3], settings.beatUpAnimationType, settings.beatUpEffectName, HitSound(kLight)}};
  // With offsets {0, 50, 100, 150}, a height of -5 is a miss, 50 still a low swing, 51 a medium
  // one and 120 an upper one. 160 fits no band and falls back to bands[0], the miss.
  const auto found = std::ranges::find_if(bands, [&](const auto& band) { return yPosition <= band.upTo; });
  const auto& band = found == std::end(bands) ? bands[0] : *found;
  characterAnimationCache->SetAnimation(band.animation, false);
  if (!band.effect.empty()) StartEffect(band.effect, &GetNode(), blow_);
  if (isIdealKick_) AudioManager::Instance()->PlayAudioWithKey(AudioKeys::InGame::PENGUIN_IDEAL_KICK);
  // An ideal kick replaces the band's sound, including a bat's own one, but keeps the band's clip
  // and effect.
  AudioManager::Instance()->PlayAudioWithKey(isIdealKick_ ? AudioKeys::InGame::BEAR_HIT_PERFECT : band.sound);
}

// A bat with a sound of its own uses it for light and full hits alike; the passed key serves for
// bats without one, or when there is no bat service.
std::string BeatingCharacter::HitSound(const char* ofPlainBat) const {
  const std::string own = bitService_ ? bitService_->CurrentBitInfo().audioName : "";
  return own.empty() ? ofPlainBat : own;
}

// Upgrade value times booster, the booster counting as 1 when it isn't available. Without upgrade
// info the force is 0, and the kick then counts as a hit with no speed, not as a miss.
float BeatingCharacter::BeatForce() const {
  const auto* upgrade = UpgradeManager::Instance()->GetUpgradeInfo(UpgradeType::BeatForce);
  const float bonus =
      HasBonus(BitBoosterType::BitForce) ? bitService_->GetBoosterMultiplier(BitBoosterType::BitForce) : 1;
  return upgrade ? upgrade->CurrentValue() * bonus : 0;
}

// Call it after Beat, whose verdict it uses. The angle is worked out afresh from the position
// given here, so it can differ from the one Beat judged, and an ideal swing can still end as a
// miss.
std::optional<Vec2> BeatingCharacter::CalculateBeatVelocity(Vec2 targetPosition) {
  const auto level = LevelsManager::Instance()->CurrentLevel();
  const auto angle = BeatingAngleForYPosition(targetPosition.y);
  if (isIdealKick_) {  // also when the swing goes wide after all
    StartEffect(ParticleSystemKeys::BEATING_CHARACTER_IDEAL_KICK, &GetNode(), blow_);
    // A hit keeps time slow for the finish delay; a miss passes 0, as there is nothing to savour.
    // At a clock scale of 0.3, the default 0.6 becomes 0.18.
    Scheduler::Instance().CallMethodWithDelay(
        this, [this] { EndSlowMotion(); }, angle ? idealKickTimeScaleFinishDelay * Clock::Main().Scale() : 0);
  }
  // A miss leaves here, before the statistics, missions, kick events and vibration, none of which
  // should count it.
  if (!angle) {
    level->KickType = BitKickType::MISS;
    return {};
  }
  // The angle is measured from the left-pointing horizontal, as the flight goes left. At 45
  // degrees and a force of 1000 the vector is turned by 135, which makes x about -707.
  Vec2 velocity = Vec2{BeatForce(), 0}.Turned(180 - *angle);
  const auto statistics = StatisticsManager::Instance();
  if (isIdealKick_) {
    level->KickType = BitKickType::AMAZING;
    // The multipliers stack: with 1.15 and a booster of 2, the penguin leaves 2.3 times as fast.
    velocity *= idealKickMultiplier;
    if (HasBonus(BitBoosterType::BitAmazingForce))
      velocity *= bitService_->GetBoosterMultiplier(BitBoosterType::BitAmazingForce);
    MissionsManager::Instance()->AddMissionProgress(MissionType::Catapultator, 1);
    statistics->IdealKicksCount += 1;
    OnIdealKick.Raise();
  } else {
    level->KickType = BitKickType::NORMAL;
    statistics->NormalKicksCount += 1;
    OnNotIdealKick.Raise();
  }
  VibrationManager::Instance()->PlayVibration(isIdealKick_ ? idealKickVibration : kickVibration);
  return velocity;
}

// Landing and the finish delay may both call this. The exchange lets the first call reset time and
// makes later ones do nothing, so a scale set for another reason stays as it is.
void BeatingCharacter::EndSlowMotion() {
  if (std::exchange(isSlowMotion_, false)) GameManager::Instance()->ChangeTimeScale(1);
}

// Takes over the horizontal part of the offset alone, so the bear keeps its height while it is
// carried off. Once it is leftBorderXOffset or more beyond the given right edge it is hidden; with
// 600 and an edge at 1000, that is from 1600 on.
void BeatingCharacter::UpdateBeatingCharacter(float deltaTime, Vec2 offset, float rightCameraXPosition,
                                              bool canUpdatePosition) {
  if (canUpdatePosition) {
    GetNode().SetPosition(GetNode().Position() + Vec2{offset.x, 0});
    if (GetNode().WorldPosition().x - rightCameraXPosition >= leftBorderXOffset) GetNode().SetActive(false);
  }
  // Runs also while the bear stands still, or the next kick would never become available.
  if (delayBeforeKickAvailable_ > 0) delayBeforeKickAvailable_ -= deltaTime;
}

// ---- after a miss ----

void BeatingCharacter::WhackAMoleAim(bool isFirstShot) {
  // The first shot has a clip of its own and no separate aiming before it.
  if (!isFirstShot) characterAnimationCache->SetAnimation(AnimationType::BitAim, false);
}
void BeatingCharacter::WhackAMole(bool isFirstShot) {
  characterAnimationCache->SetAnimation(isFirstShot ? AnimationType::BitFirstShot : AnimationType::BitShot, false);
}
void BeatingCharacter::WhackToIdle() { characterAnimationCache->SetAnimation(AnimationType::BitBackIdle, false); }

// ---- a revive ----

// The level runs these, and a restart may end the bear meanwhile.

Task<> BeatingCharacter::MoveFromRightToPosition(Vec2 target) {
  // The bear can be destroyed while the run is awaited. This reference tells so afterwards, and no
  // member may be touched before it is tested.
  const Ref<BeatingCharacter> self = this;
  auto& cache = *characterAnimationCache;
  // Brings a far-off bear closer but never pushes a near one out. With the view's edge at 1000 and
  // an offset of 200, a bear at 3000 starts from 1200 and one at 1100 from where it is.
  const float start = std::min(GetNode().WorldPosition().x,
                               CameraController::ScreenToWorldPoint({Screen::size.x, 0}).x + _rightBorderXOffset);
  GetNode().SetWorldPosition({start, GetNode().WorldPosition().y});
  GetNode().SetActive(true);
  ClearParticles();
  cache.StopAllEffects();
  // It slides in with the default skin and gets the bat's skin back once it stands.
  cache.SetDefaultSkin();
  cache.PlaySlidingEffect();
  co_await RunTo(target.x + _offsetToEnd).Ended();
  if (!self) co_return;
  cache.SetAnimation(AnimationType::Idle, true);
  cache.SetCurrentSkin();
  cache.StopSlidingEffect();
}

// The run takes _targetTimeAnimations whatever the distance, so a longer way means a faster bear.
// The tween moves x and reads the height anew at each step, leaving vertical changes by others
// intact. Callers await Ended() on the returned sequence.
Sequence BeatingCharacter::RunTo(float x) {
  characterAnimationCache->SetAnimation(AnimationType::Run, true);
  Sequence run(GetNode());
  run.Append(Tween::To<float>([this] { return GetNode().WorldPosition().x; },
                              [this](float to) {
                                GetNode().SetWorldPosition({to, GetNode().WorldPosition().y});
                              },
                              x, _targetTimeAnimations, _curveRun));
  run.Play();
  return run;
}

Task<> BeatingCharacter::RunAway() {
  const Ref<BeatingCharacter> self = this;
  // Mirrored to face the way it runs; the scale is restored before hiding, or the bear would come
  // back mirrored.
  GetNode().SetScale({-1, 1});
  co_await RunTo(CameraController::ScreenToWorldPoint({Screen::size.x, 0}).x + leftBorderXOffset).Ended();
  if (!self) co_return;
  GetNode().SetScale({1, 1});
  GetNode().SetActive(false);
}

// With the default delay the wind-up starts after 0.2 seconds, the strike at 0.7 and the hit
// effects at 0.85. After each wait the bear may be gone, hence the repeated test.
Task<> BeatingCharacter::BeatFromFloor(Vec2 position) {
  const Ref<BeatingCharacter> self = this;
  GetNode().SetActive(true);
  ClearParticles();
  // Relative to the bear, because StartEffect places its systems in the parent's space.
  blow_ = position - GetNode().WorldPosition() + Vec2{0, kHalfPenguin};
  co_await Delay(_reviveHitDelay);
  if (!self) co_return;
  BeatStart();
  co_await Delay(0.5);
  if (!self) co_return;
  characterAnimationCache->SetAnimation(AnimationType::StrikeLower, false);
  characterAnimationCache->AddAnimation(AnimationType::StrikeEnd, false);
  characterAnimationCache->AddAnimation(AnimationType::Idle, true);
  co_await Delay(0.15);
  if (self) PlayBearHit(position);
}

// The bat's effect hangs on the bear and is kept for ClearParticles; the ice bursts at a world
// position without a parent and so stays where the penguin lay.
void BeatingCharacter::PlayBearHit(Vec2 position) {
  if (!currentBeatSettings_->beatLowEffectName.empty())
    StartEffect(currentBeatSettings_->beatLowEffectName, &GetNode(), blow_);
  ParticleSystemManager::Instance()->PlaySystemOnce(ParticleSystemKeys::ICE_DESTROY_SMALL, position, 0, nullptr,
                                                    TransformMode::World);
  AudioManager::Instance()->PlayAudioWithKey(HitSound(AudioKeys::InGame::BEAR_HIT));
}

void BeatingCharacter::EnableTextObject() {
  if (!_tooltipObject) return;
  _tooltipObject->SetActive(true);
  // Starting from zero lets the words pop up again even if an earlier call left them at full size.
  _tooltipObject->SetScale({});
  Sequence grow(*_tooltipObject);
  grow.Append(Tween::ToScale(_tooltipObject, tooltipScale_, 0.25, Ease::backOut));
  grow.Play();
}
void BeatingCharacter::DisableTextObject() {
  if (!_tooltipObject) return;
  _tooltipObject->SetActive(false);
}

// ---- reactions ----

void BeatingCharacter::ReactToCrap() { characterAnimationCache->SetAnimation(AnimationType::CrapReaction, false); }

void BeatingCharacter::PlayUpgradeJoyAnimation() {
  // A second upgrade during the joy doesn't restart the clip, but it does get its own rainbow.
  if (characterAnimationCache->CurrentAnimation() != AnimationType::UpgradeJoy)
    characterAnimationCache->SetAnimation(AnimationType::UpgradeJoy, false);
  StartEffect(ParticleSystemKeys::RAINBOW_COLLISION, upgradeParentTransform.Get());
}

// Clearing the flag makes the joy play once for a new bat, however often this is called.
void BeatingCharacter::ReceiveNewBit() {
  if (!bitService_ || !bitService_->IsNewBitReceived()) return;
  characterAnimationCache->SetAnimation(AnimationType::Joy, false);
  bitService_->SetNewBitReceived(false);
}

void BeatingCharacter::StartEffect(const std::string& name, Node* parent, Vec2 position) {
  const auto effect =
      ParticleSystemManager::Instance()->CreateSystem(name, false, position, 0, parent, TransformMode::Local);
  // No system may come back for the name; then there is nothing to play or to remember.
  if (!effect) return;
  effect->Play();
  usedParticles_.push_back(effect);
}
// The list is emptied before the loop, so an effect goes back to the pool once even if this is
// called again. Returning it twice could hand one system to two users.
void BeatingCharacter::ClearParticles() {
  for (const auto& effect : std::exchange(usedParticles_, {})) {
    if (!effect) continue;
    effect->Stop();
    effect->Clear();
    ObjectPoolHelper::ReturnToPool(effect);
  }
}

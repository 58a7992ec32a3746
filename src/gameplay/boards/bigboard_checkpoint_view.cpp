/*
 * Runs one circle of the league map: its road fill, its labels and the payment of its prize.
 * Initialize has to come first, because the other methods read the league through the pointer it
 * sets. SetFill then puts the view at a known progress without animation, TryOpenCheckpoint
 * celebrates when progress leaves 0, and FillProgress animates the road after that. The steps
 * share progress_, while isRewardOwed_ ties OweReward to whichever call of PayReward comes first.
 */
#include "gameplay/boards/bigboard_checkpoint_view.h"

#include "core/audio/audio_manager.h"
#include "core/effects/particle_system_manager.h"
#include "core/keys/audio_keys.h"
#include "core/keys/particle_system_keys.h"

template struct Registered<BigboardCheckpointView>;

namespace {
constexpr auto kRoadSound = AudioKeys::InGame::PROGRESS_ROAD_FILLING;
constexpr float kLabelDuration = 0.3f;

// Animates towards the wanted state from the opposite one, or just sets the wanted state if no
// animation is asked for or the tween is already there.
void Move(const Ref<TweenScale>& tween, bool isEndState, bool isImmediately) {
  if (!tween) return;
  const bool isThere = isEndState ? tween->IsEndStateSet() : tween->IsBeginStateSet();
  // Equal values pick the end state: either the end is wanted at once (true, true), or the begin
  // is wanted with an animation that has to start from the end (false, false).
  if (isEndState == (isImmediately || isThere))
    tween->SetEndStateImmediately();
  else
    tween->SetBeginStateImmediately();
  if (isImmediately || isThere) return;
  isEndState ? tween->SetEndState() : tween->SetBeginState();
}
void PlayFromStart(const Ref<TweenScale>& tween) {
  if (!tween) return;
  tween->SetBeginStateImmediately();
  tween->SetEndState();
}
}  // namespace

void BigboardCheckpointView::Initialize(const League& league) {
  // Only the address is kept, so the league must outlive its use by this view.
  league_ = &league;
  for (const auto& label : {priceLabelTweenScale, leagueSpriteTweenScale}) {
    if (!label) continue;
    label->duration = kLabelDuration;
    label->SetBeginStateImmediately();
  }
  for (const auto& bounce : {checkpointRootTweenScale, checkpointBackgroundPointTweenScale}) {
    if (!bounce) continue;
    bounce->SetBeginStateImmediately();
    bounce->duration = tweenBounceDuration;
  }
  for (const auto& text : rewardTexts) text->SetText(std::to_string(static_cast<int>(league.leagueGemsReward)));
  SetFill(0);
}

void BigboardCheckpointView::SetFill(float fill) {
  fillRoadImage->fillAmount = fill;
  progress_ = fill;
  Move(checkpointFillSpriteTweenScale, fill > 0, true);
}

Task<> BigboardCheckpointView::FillProgress(float progress) {
  if (progress <= progress_) co_return;
  const float old = std::exchange(progress_, progress);
  // Saved before the animation runs, so a showing that is cut short still keeps the new progress.
  CustomPrefs::SetFloat("checkpoint_current_progress_" + leagueKey, progress, true);
  co_await FillLeagueProgress(old, progress);
}

Task<> BigboardCheckpointView::FillLeagueProgress(float from, float to) {
  AudioManager::Instance()->PlayAudioWithKey(kRoadSound);
  isRoadSounding_ = true;
  Sequence filling(GetNode());
  // A part of the way takes its share of fillingDuration: from 0.25 to 0.75 with 0.4 for the whole
  // way lasts 0.2.
  filling.Append(
      {(to - from) * fillingDuration, [=, this](float t) { fillRoadImage->fillAmount = Lerp(from, to, t); }});
  filling.Play();
  co_await filling.Ended();
  AudioManager::Instance()->StopAudioWithKey(kRoadSound);
  isRoadSounding_ = false;
}

Task<> BigboardCheckpointView::TryOpenCheckpoint(float fromFillProgress, float toFillProgress) {
  // Passes only when progress leaves 0, so a way that was entered earlier is not celebrated again.
  if (fromFillProgress > 0 || toFillProgress <= 0) co_return;
  if (league_->leagueIndex < 0) {  // the start has nothing to give
    checkpointFillSpriteTweenScale->duration = scalingDuration;
    PlayFromStart(checkpointFillSpriteTweenScale);
    co_await Delay(checkpointFillingDelay);
    co_return;
  }
  AudioManager::Instance()->PlayAudioWithKey(AudioKeys::InGame::LEAGUE_REWARD);
  PlayFromStart(checkpointRootTweenScale);
  PlayFromStart(checkpointBackgroundPointTweenScale);
  PlayEffect(ParticleSystemKeys::BOARD_UNLOCK_POINT);
  Move(priceLabelTweenScale, false, false);
  Move(leagueSpriteTweenScale, false, false);
  checkpointFillSpriteTweenScale->SetEndStateImmediately();
  // Paid ahead of the waits, so the gems are given even if the rest of the celebration is cut off.
  PayReward();
  co_await Delay(timeBeforeCupShow);
  PlayEffect(ParticleSystemKeys::COUNTER_GEMS_ADD);
  co_await Delay(rewardGettingDelay);
  co_await Delay(checkpointFillingDelay);
}

void BigboardCheckpointView::OweReward() {
  isRewardOwed_ = true;
  LeagueManager::Instance()->OweGems(league_->leagueGemsReward);
}
void BigboardCheckpointView::PayReward() {
  // The flag is cleared as it is read, so a later call, such as the one in OnDisable, pays
  // nothing.
  if (std::exchange(isRewardOwed_, false)) LeagueManager::Instance()->PayGems(league_->leagueGemsReward);
}

void BigboardCheckpointView::ShowAsNext(bool isImmediately) {
  Move(priceLabelTweenScale, true, isImmediately);
  Move(leagueSpriteTweenScale, true, isImmediately);
}

void BigboardCheckpointView::PlayEffect(const char* name) const {
  ParticleSystemManager::Instance()->PlaySystemOnce(name, fxPointTransform.Get());
}

// ---- where things are ----

Vec2 BigboardCheckpointView::CheckpointSpritePosition() const { return Get<UiRect>()->position; }

float BigboardCheckpointView::RoadStart() const {
  return fillCenterImage->Get<UiRect>()->Size().x / 2 + offsetRoadFromCenter;
}
Vec2 BigboardCheckpointView::PositionOnRoad(float progress) const {
  const Vec2 here = CheckpointSpritePosition();
  if (!nextCheckpointView) return here;
  const Vec2 there = nextCheckpointView->CheckpointSpritePosition();
  const Vec2 direction = (there - here).Normalized();
  // Progress runs between the rims, not the centres. With circles at x 0 and 1000 and a RoadStart
  // of 49 for both, the road spans 49 to 951, and progress 0.25 lands at 274.5.
  return Lerp(here + direction * RoadStart(), there - direction * nextCheckpointView->RoadStart(), Clamp01(progress));
}

void BigboardCheckpointView::OnDisable() {
  // The filling may end before it reaches its own stop call, and the road sound would then go on.
  if (isRoadSounding_) AudioManager::Instance()->StopAudioWithKey(kRoadSound);
  PayReward();
}

/*
 * Shows the size of a combo and keeps it up to date while the announcement runs. The updater has
 * two coroutines side by side: UpdateScore, started by Initialize and stopped by Clear, follows
 * the level frame by frame, and Update merely waits until IsComboActive says no. They meet in
 * currentCollisions_ and timeNoChangeCombo_, which the first writes and the second reads. The view
 * scales word and number apart and adds a hop for each new count.
 */
#include "ui/announcers/combo_announcer.h"

#include "core/audio/audio_manager.h"
#include "core/keys/audio_keys.h"
#include "gameplay/game_manager.h"
#include "gameplay/level/levels_manager.h"
#include "meta/missions/missions_manager.h"

template struct Registered<ComboAnnouncerView>;

// ---- the view ----
void ComboAnnouncerView::OnCreate() {
  AnnouncerView::OnCreate();
  shake_ = Sequence(*this);
  // The hop scales rectTransform, which AnimatedParts leaves out here, so it has a scale apart
  // from the coming and going.
  shake_.Append(ScaleBy(curveShakeText, durationShakeText, {rectTransform}));
}
AnnouncerView::Parts ComboAnnouncerView::AnimatedParts() const {
  Parts parts = rectTransformsCombos;
  parts.push_back(rectTransformText);
  return parts;
}
void ComboAnnouncerView::PrepareShow(Sequence& show) {
  show.AppendInterval(info.announcerShowDelay)
      .Append(ScaleBy(curveShow, info.initialDuration, {rectTransformText}))
      .Insert(info.announcerShowDelay + delayShowNumber,
              ScaleBy(curveShow, info.initialDuration, rectTransformsCombos));
}
Task<> ComboAnnouncerView::Show() {
  shake_.Pause();
  return AnnouncerView::Show();
}
Task<> ComboAnnouncerView::Hide() {
  shake_.Pause();
  return AnnouncerView::Hide();
}
void ComboAnnouncerView::SetValue(int value) {
  constexpr int kMost = 99;
  // Only the label is capped; the updater goes on counting beyond it.
  counter->SetText(std::to_string(std::min(value, kMost)));
}

// ---- the updater ----
void ComboAnnounceUpdater::Initialize(AnnouncerView& view) {
  // A counter may be left from the last run, as HideView skips Clear when the view is on again.
  Clear();
  view_ = dynamic_cast<ComboAnnouncerView*>(&view);
  currentLevel_ = LevelsManager::Instance()->CurrentLevel();
  currentCollisions_ = currentLevel_ ? currentLevel_->CountCollisions() : 0;
  view_->SetValue(currentCollisions_);
  // Counting begins before Show, so hits during the entrance are not lost, and the time without a
  // hit runs from here too.
  updateScoreRoutine_ = UpdateScore();
}
Task<> ComboAnnounceUpdater::Show() {
  MissionsManager::Instance()->AddMissionProgress(MissionType::IBelieveICanFly, 1);
  return view_->Show();
}
// A level count below the shown one means that the combo was broken: with 7 shown and 0 counted,
// it is over at once, without waiting for the time limit.
bool ComboAnnounceUpdater::IsComboActive() const {
  return currentLevel_ && currentLevel_->CurrentLevelState() == LevelState::Flying &&
         timeNoChangeCombo_ < view_->TimeBetweenComboAnnouncer() &&
         currentLevel_->CountCollisions() >= currentCollisions_;
}
Task<> ComboAnnounceUpdater::Update() {
  co_await Until([this] { return !IsComboActive(); });
}

Task<> ComboAnnounceUpdater::UpdateScore() {
  while (currentLevel_ && currentLevel_->CurrentLevelState() == LevelState::Flying) {
    // Waiting comes first, so that each `continue` below costs a frame instead of spinning.
    co_await NextFrame();
    // A paused game adds nothing to the time without a hit.
    if (!currentLevel_ || !view_ || GameManager::Instance()->IsGamePaused()) continue;
    const int collisions = currentLevel_->CountCollisions();
    // A count this low isn't taken over; the old one stays, and IsComboActive can notice the fall.
    if (collisions < Level::MIN_COMBO_COLLIDES_COUNT) continue;
    if (collisions == currentCollisions_) {
      timeNoChangeCombo_ += Clock::Main().Step();
      continue;
    }
    currentCollisions_ = collisions;
    CountHit();
  }
}
void ComboAnnounceUpdater::CountHit() {
  constexpr auto kSound = AudioKeys::InGame::PENGUIN_COLLISION_POSITIVE;
  timeNoChangeCombo_ = 0;
  currentTimeBetweenComboAudio_ += Clock::Main().Step();
  // With the default 3 and 0 seconds, a count of 6 may sound and 7 doesn't. Several hits in one
  // frame can jump over a multiple, as from 5 to 7.
  if (currentCollisions_ % view_->CollisionsCountBetweenSound() == 0 &&
      currentTimeBetweenComboAudio_ >= view_->TimeBetweenComboAudio()) {
    const auto audio = AudioManager::Instance();
    if (!audio->IsPlaying(kSound)) audio->PlayAudioWithKey(kSound);
    // Starts anew even when the sound was still playing and wasn't started again.
    currentTimeBetweenComboAudio_ = 0;
  }
  view_->SetValue(currentCollisions_);
  view_->ShakeText();
}
void ComboAnnounceUpdater::Clear() {
  // Stops the counting but keeps the view and the last count; Initialize sets both afresh.
  updateScoreRoutine_.reset();
  timeNoChangeCombo_ = currentTimeBetweenComboAudio_ = 0;
}

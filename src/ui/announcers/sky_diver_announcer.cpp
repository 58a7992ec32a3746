/*
 * Shows a running time while the penguin flies above the camera's resting top, and may play one
 * sound for it. Initialize() fills the view and starts UpdateScore(), which refreshes the number
 * frame by frame. Update() ends once IsSkyDiver() fails, while the score routine goes on until the
 * flight ends or Clear() drops it.
 */
#include "ui/announcers/sky_diver_announcer.h"

#include "core/audio/audio_manager.h"
#include "core/keys/audio_keys.h"
#include "engine/math/random.h"
#include "gameplay/game_manager.h"
#include "gameplay/level/camera/camera_controller.h"
#include "gameplay/level/levels_manager.h"

template struct Registered<SkyDiverAnnouncerView>;

void SkyDiverAnnouncerView::SetValue(float value) {
  // Longer times stop here: 123.456 is shown as "99.99 s".
  constexpr float kMost = 99.99f;
  counter->SetText(fmt::format("{:.2f} s", std::min(value, kMost)));
}

void SkyDiverAnnounceUpdater::Initialize(AnnouncerView& view) {
  view_ = dynamic_cast<SkyDiverAnnouncerView*>(&view);
  currentLevel_ = LevelsManager::Instance()->CurrentLevel();
  const float time = currentLevel_ ? currentLevel_->SkyDiverValue() : 0;
  // A time already past the delay counts as tried, so the sound doesn't start late.
  isSkyDiverSoundTriedToPlay_ = time > view_->DelayBeforeSkyDiverSound();
  view_->SetValue(time);
  updateScoreRoutine_ = UpdateScore();
}
bool SkyDiverAnnounceUpdater::IsSkyDiver() const {
  return currentLevel_ && currentLevel_->CurrentLevelState() == LevelState::Flying &&
         currentLevel_->CurrentFlyingCharacterPosition().y > CameraController::Instance()->RestingTop();
}
Task<> SkyDiverAnnounceUpdater::Update() {
  co_await Until([this] { return !IsSkyDiver(); });
}

Task<> SkyDiverAnnounceUpdater::UpdateScore() {
  while (currentLevel_ && currentLevel_->CurrentLevelState() == LevelState::Flying) {
    co_await NextFrame();
    if (!view_ || GameManager::Instance()->IsGamePaused() || !IsSkyDiver()) continue;
    const float time = currentLevel_->SkyDiverValue();
    TryPlaySound(time);
    view_->SetValue(time);
  }
}
void SkyDiverAnnounceUpdater::TryPlaySound(float time) {
  const auto audio = AudioManager::Instance();
  if (isSkyDiverSoundTriedToPlay_ || time <= view_->DelayBeforeSkyDiverSound() ||
      audio->IsPlaying(AudioKeys::InGame::PENGUIN_ABILITY_SUPERMAN))
    return;
  // Set before the roll, so a failed chance isn't repeated each frame: with delay 1 and chance 0.5
  // there is one roll just after 1 s. A playing ability sound returns earlier and leaves the try
  // for a later frame.
  isSkyDiverSoundTriedToPlay_ = true;
  if (Random::Chance(view_->SkyDiverSoundPlayChance())) audio->PlayAudioWithKey(view_->SkyDiverSound());
}
void SkyDiverAnnounceUpdater::Clear() {
  updateScoreRoutine_.reset();
  isSkyDiverSoundTriedToPlay_ = false;
}

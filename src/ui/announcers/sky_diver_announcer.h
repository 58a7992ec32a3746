/*
 * Splits the announcement into a view, which holds the label and the sound's settings, and an
 * updater, which reads the level and drives that view. Initialize() comes first, as Show(), Hide()
 * and the score routine use the view it stores.
 */
#pragma once
#include "engine/ui/label.h"
#include "ui/announcers/announcer_updater.h"

class Level;

// How long the penguin has been flying above the view.
class SkyDiverAnnouncerView : public AnnouncerView {
 public:
  REFLECT(SkyDiverAnnouncerView, counter, delayBeforeSkyDiverSound, skyDiverSoundPlayChance, skyDiverSound)
  void SetValue(float value);  // seconds
  float DelayBeforeSkyDiverSound() const { return delayBeforeSkyDiverSound; }
  float SkyDiverSoundPlayChance() const { return skyDiverSoundPlayChance; }
  const std::string& SkyDiverSound() const { return skyDiverSound; }

 private:
  Ref<Label> counter;
  float delayBeforeSkyDiverSound = 1, skyDiverSoundPlayChance = 0.5f;
  std::string skyDiverSound;
};

// Lasts while the penguin stays up there.
class SkyDiverAnnounceUpdater : public IAnnouncerUpdater {
 public:
  void Initialize(AnnouncerView& view) override;
  Task<> Show() override { return view_->Show(); }
  Task<> Update() override;
  Task<> Hide() override { return view_->Hide(); }
  void Clear() override;

 private:
  bool IsSkyDiver() const;
  Task<> UpdateScore();
  void TryPlaySound(float time);

  Ref<SkyDiverAnnouncerView> view_;
  Ref<Level> currentLevel_;
  // Holds the UpdateScore() routine so that Clear() can drop it.
  std::optional<Task<>> updateScoreRoutine_;
  // Spent by the first roll, whether that played the sound or not.
  bool isSkyDiverSoundTriedToPlay_ = false;
};

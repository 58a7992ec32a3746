#pragma once
#include "engine/ui/label.h"
#include "ui/announcers/announcer_updater.h"

class Level;

// A word and the number of hits, which pops up a moment later and hops with each new one.
class ComboAnnouncerView : public AnnouncerView {
 public:
  REFLECT(ComboAnnouncerView, rectTransformText, rectTransformsCombos, curveShakeText, delayShowNumber,
          durationShakeText, counter, collisionsCountBetweenSound, timeBetweenComboAudio, timeBetweenComboAnnouncer)
  void SetValue(int value);
  void ShakeText() { shake_.Restart(); }

  int CollisionsCountBetweenSound() const { return collisionsCountBetweenSound; }
  float TimeBetweenComboAudio() const { return timeBetweenComboAudio; }
  float TimeBetweenComboAnnouncer() const { return timeBetweenComboAnnouncer; }

  Task<> Show() override;
  Task<> Hide() override;
  void OnCreate() override;

 protected:
  Parts AnimatedParts() const override;
  void PrepareShow(Sequence& show) override;

 private:
  Ref<Node> rectTransformText;
  std::vector<Ref<Node>> rectTransformsCombos;
  Curve curveShakeText;
  float delayShowNumber = 0.1f, durationShakeText = 0.25f;
  Ref<Label> counter;
  int collisionsCountBetweenSound = 3;
  float timeBetweenComboAudio = 0, timeBetweenComboAnnouncer = 2;  // seconds
  Sequence shake_;
};

// Follows the level's combo. It ends on the ground, with the flight, or when no new hit comes.
class ComboAnnounceUpdater : public IAnnouncerUpdater {
 public:
  void Initialize(AnnouncerView& view) override;
  Task<> Show() override;
  Task<> Update() override;
  Task<> Hide() override { return view_->Hide(); }
  void Clear() override;

 private:
  bool IsComboActive() const;
  Task<> UpdateScore();
  void CountHit();

  Ref<ComboAnnouncerView> view_;
  Ref<Level> currentLevel_;
  std::optional<Task<>> updateScoreRoutine_;
  int currentCollisions_ = 0;                                       // the count shown
  float timeNoChangeCombo_ = 0, currentTimeBetweenComboAudio_ = 0;  // the second grows with each new hit only
};

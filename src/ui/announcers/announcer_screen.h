#pragma once
#include "ui/announcers/announcer_updater.h"

class StatisticsManager;

// Shows one announcement at a time over the game: it comes, stays and goes, perhaps with a darkened
// game, a sound and a few coins. A new kind takes the place of one that has come to rest.
class AnnouncerScreen : public Component {
 public:
  REFLECT(AnnouncerScreen, announcerViews)
  Event<> AnnouncerShown, AnnouncerHidden;

  void ShowAnnouncer(AnnouncerType type);
  void HideAnnouncer();  // before its time
  bool IsAnnouncerShowing() const { return static_cast<bool>(currentAnnouncer_); }

  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void Tick(float dt) override;

 private:
  AnnouncerView* FindView(AnnouncerType type) const;
  IAnnouncerUpdater& UpdaterOf(const AnnouncerView& view) const;
  Task<> Announce(Ref<AnnouncerView> view);
  Task<> HideView(Ref<AnnouncerView> view);
  void ReplaceCurrent();
  void FadeCamera(const AnnouncerView& view);
  void LiftCameraFade(const AnnouncerView& view);

  std::vector<Ref<AnnouncerView>> announcerViews;
  std::map<AnnouncerType, std::unique_ptr<IAnnouncerUpdater>> updaters_;  // None: of all the others
  Ref<AnnouncerView> currentAnnouncer_;
  std::optional<Task<>> announceUpdateRoutine_;
  bool cameraFaded_ = false;
};

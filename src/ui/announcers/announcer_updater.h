#pragma once
#include "ui/announcers/announcer_view.h"

// Runs a view through an announcement. Each routine is run to its end before the next one starts.
class IAnnouncerUpdater {
 public:
  virtual ~IAnnouncerUpdater() = default;
  virtual void Initialize(AnnouncerView& view) = 0;
  virtual Task<> Show() = 0;
  virtual Task<> Update() = 0;
  virtual Task<> Hide() = 0;
  virtual void Clear() = 0;
};

// Shows a view for its authored time.
class BaseAnnounceUpdater : public IAnnouncerUpdater {
 public:
  void Initialize(AnnouncerView& view) override { view_ = &view; }
  Task<> Show() override { return view_->Show(); }
  Task<> Update() override;
  Task<> Hide() override { return view_->Hide(); }
  void Clear() override {}

 private:
  Ref<AnnouncerView> view_;
};

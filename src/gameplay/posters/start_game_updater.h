#pragma once
#include "gameplay/posters/billboard_updater.h"

class StartPlacement;

// One billboard beside the start. It takes taps until the match begins.
class StartGameUpdater : public BillboardUpdater {
 public:
  REFLECT(StartGameUpdater, (GroundLevel, .remote = "GadsmeStartGroundLevel"))

 protected:
  void PostLoad() override;

 private:
  Task<> Initialize();
  Task<> TryCreate();
  static Rect Room();
  static bool HasRoom();
  void PlaceCurrent();
  Task<> Replace();
  void Release();

  int GroundLevel = 0;
  Ref<StartPlacement> current_;
  float height_ = 0;
};

#pragma once
#include "gameplay/posters/billboard_updater.h"

// One or two billboards that drop beside the result.
class GameOverBillboardUpdater : public BillboardUpdater {
 public:
  REFLECT(GameOverBillboardUpdater, (GadsmeFinishLevel, .remote = "GadsmeFinishLevel"), mapWidth, rankingWidth)

 protected:
  void PostLoad() override;

 private:
  Task<> Create(BoardType board);
  void PlaceAll();

  int GadsmeFinishLevel = 0;
  float mapWidth = 1520, rankingWidth = 1180;  // of the boards between them
  float boardWidth_ = 0;
  int count_ = 2;
  std::vector<IAdvertisingPlacement*> billboards_;
};

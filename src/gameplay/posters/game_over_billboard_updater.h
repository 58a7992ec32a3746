#pragma once
#include "gameplay/posters/billboard_updater.h"

// Two billboards that drop beside the result.
class GameOverBillboardUpdater : public BillboardUpdater {
 public:
  REFLECT(GameOverBillboardUpdater, (GadsmeFinishLevel, .remote = "GadsmeFinishLevel"), mapWidth, rankingWidth,
          billboardWidth)

 protected:
  void PostLoad() override;

 private:
  Task<> Create(BoardType board);
  Vec2 Places(BoardType board, float flyerX) const;  // left and right

  int GadsmeFinishLevel = 0;
  float mapWidth = 1520, rankingWidth = 1180;  // of the boards between them
  float billboardWidth = 325;
  std::vector<IAdvertisingPlacement*> billboards_;
};

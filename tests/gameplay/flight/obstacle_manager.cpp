#include "tests/support/whole_game.h"

#include "gameplay/level/camera_controller.h"

namespace {
using RoadTest = WholeGame;

TEST_F(RoadTest, NeverRunsOutAndLeavesNothingBehind) {
  Open();
  Kick();
  world_.Step();
  const auto road = ObstacleManager::Instance();
  std::set<ObstacleType> kinds;
  for (int i = 0; i < 60 * 30; ++i) {
    world_.Step();
    if (!Is(LevelState::Flying)) break;
    ASSERT_GE(road->ExistedObstacles().size(), 4u);
    ASSERT_LE(road->ExistedMoney().size(), 8u);
    const float end = CameraController::Instance()->View().max.x + 1000;
    for (std::size_t k = 0; k < road->ExistedObstacles().size(); ++k) {
      const auto& obstacle = *road->ExistedObstacles()[k];
      kinds.insert(obstacle.Kind());
      ASSERT_LE(obstacle.LeftObstaclePosition(), end + 200);
      if (k > 0)
        ASSERT_LE(obstacle.GetNode().WorldPosition().x, road->ExistedObstacles()[k - 1]->GetNode().WorldPosition().x);
    }
  }
  EXPECT_GT(kinds.size(), 4u);
  road->ResetGeneration();
  EXPECT_TRUE(road->ExistedObstacles().empty());
  EXPECT_TRUE(road->ExistedMoney().empty());
}
}  // namespace

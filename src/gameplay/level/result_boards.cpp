#include "gameplay/level/result_boards.h"

#include "core/scheduling/scheduler.h"
#include "gameplay/boards/bigboard_map_view.h"
#include "gameplay/boards/score_board_view.h"
#include "gameplay/level/camera_controller.h"
#include "gameplay/level/level.h"

namespace {
constexpr float kScoreDelay = 1;
Vec2 PlaceOnRoad(const Level& level) { return {level.CurrentFlyingCharacterPosition().x, 0}; }
}  // namespace

Node& ResultBoards::Create(Level& level, const Template& from) {
  Node& board = level.GetWorld().Instantiate(from, level.GetNode());
  boards_.emplace_back(&board);
  return board;
}

void ResultBoards::ShowLeagueMap(Level& level) {
  if (!bigboardMapTemplate) return;
  const float x = CameraController::Instance()->RestingCentre(level.CurrentFlyingCharacterPosition().x);
  Create(level, *bigboardMapTemplate).Get<BigboardMapView>()->Show({x, 0}, level.Distance());
}

void ResultBoards::ShowScore(Level& level, bool isRecordBroken) {
  const auto& from = isRecordBroken ? bestScoreBoardTemplate : smallBoardTemplate;
  if (!from) return;
  coming_ = Scheduler::Instance().CallMethodWithDelay(
      &level,
      [this, &level, &from, position = PlaceOnRoad(level), distance = level.Distance()] {
        Create(level, *from).Get<ScoreBoardView>()->Initialize(position, distance);
      },
      kScoreDelay);
}

void ResultBoards::Clear() {
  if (coming_) Scheduler::Instance().UnscheduleTask(std::exchange(coming_, {}));
  for (const auto& board : std::exchange(boards_, {}))
    if (board) board->Destroy();
}

/*
 * Creates the boards shown after a flight and keeps them for removal. The map and the ranking
 * appear at once, the score after a delay. Each goes through Create, which fits it to the window
 * and records it, so that Clear can destroy it.
 */
#include "gameplay/level/result_boards.h"

#include "core/scheduling/scheduler.h"
#include "gameplay/boards/bigboard_map_view.h"
#include "gameplay/boards/leaderboard_view.h"
#include "gameplay/boards/score_board_view.h"
#include "gameplay/level/camera/camera_controller.h"
#include "gameplay/level/level.h"
#include "meta/leaderboard/leaderboard_api_client.h"

namespace {
constexpr float kScoreDelay = 1;
Vec2 MiddleOfView(const Level& level) {  // once the camera has come to rest
  return {CameraController::Instance()->RestingCentre(level.CurrentFlyingCharacterPosition().x), 0};
}
// The score stands in the middle, or makes room for the ranking.
Vec2 PlaceOfScore(const Level& level) {
  if (LeaderboardSettings::Instance().HasServer()) return MiddleOfView(level);
  return {level.CurrentFlyingCharacterPosition().x, 0};
}
}  // namespace

Node& ResultBoards::Create(Level& level, const Template& from) {
  Node& board = level.GetWorld().Instantiate(from, level.GetNode());
  board.SetScale(board.Scale() * FallingBoard::ScaleForWindow());
  boards_.emplace_back(&board);
  return board;
}

void ResultBoards::ShowLeagueMap(Level& level) {
  if (!bigboardMapTemplate) return;
  Create(level, *bigboardMapTemplate).Get<BigboardMapView>()->Show(MiddleOfView(level), level.Distance());
}

void ResultBoards::ShowRanking(Level& level) {
  if (leaderboardTemplate && LeaderboardSettings::Instance().HasServer())
    Create(level, *leaderboardTemplate).Get<LeaderboardView>()->Initialize(MiddleOfView(level));
}

void ResultBoards::ShowScore(Level& level, bool isRecordBroken) {
  const auto& from = isRecordBroken ? bestScoreBoardTemplate : smallBoardTemplate;
  if (!from) return;
  // Position and distance are taken now, the board is made later, so what the level does meanwhile
  // doesn't alter them. The task uses this object when it runs, and coming_ holds one task: call
  // Clear before another ShowScore.
  coming_ = Scheduler::Instance().CallMethodWithDelay(
      &level,
      [this, &level, &from, position = PlaceOfScore(level), distance = level.Distance()] {
        Create(level, *from).Get<ScoreBoardView>()->Initialize(position, distance);
      },
      kScoreDelay);
}

void ResultBoards::Clear() {
  // The waiting score is cancelled first; otherwise its board would still appear after the others
  // have gone.
  if (coming_) Scheduler::Instance().UnscheduleTask(std::exchange(coming_, {}));
  for (const auto& board : std::exchange(boards_, {}))
    if (board) board->Destroy();
}

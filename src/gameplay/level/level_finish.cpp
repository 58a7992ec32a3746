/*
 * Builds a run, ends the throws in it and clears everything for the next. InitLevel sets up the
 * start location, both characters, the tiling background and the road, and RestartLevel tears
 * these down before calling it again. FinishThrow leads to Finish and shows either the results or,
 * without any distance, the whacking screen; from there the handlers for shown and hidden screens
 * decide how play goes on. InitLevel raises run_, so a wait or callback that outlives its run
 * finds its own copy outdated and gives up.
 */
#include "core/gui/gui_screen_manager.h"
#include "economy/record/statistics_manager.h"
#include "engine/time/clock.h"
#include "engine/time/waits.h"
#include "gameplay/flight/flyer/flying_character.h"
#include "gameplay/flight/road/obstacle_manager.h"
#include "gameplay/game_manager.h"
#include "gameplay/level/batter/beating_character.h"
#include "gameplay/level/camera/camera_controller.h"
#include "gameplay/level/content_manager.h"
#include "gameplay/level/fatality/fatality_manager.h"
#include "gameplay/level/level.h"
#include "gameplay/level/locations/background_manager.h"
#include "gameplay/level/locations/start_background.h"
#include "gameplay/level/revive_sequence.h"
#include "gameplay/tutorial_manager.h"
#include "meta/leagues/league_manager.h"

// ---- a run begins and ends ----

void Level::InitLevel() {
  ++run_;
  UpdateScoreMultiplier();
  idleTime_ = 0;
  const auto camera = CameraController::Instance();
  camera->UpdateCameraController(Clock::Main().Step(), {}, {});
  const auto backgrounds = BackgroundManager::Instance();
  auto* start = dynamic_cast<StartBackground*>(
      backgrounds->CreateBackground(BackgroundType::StartLocation, GetNode(), false, true));
  if (start)
    PlaceCharacters(*start);
  else
    CustomDebug::LogWarning("Background with type {} not found", NameOf(BackgroundType::StartLocation));
  // The penguin now stands at its start, so the camera is set to it before the tiling background
  // and the obstacles are made. Without a start location the position is zero.
  camera->UpdateCameraController(Clock::Main().Step(), CurrentFlyingCharacterPosition(), {});
  background_ = backgrounds->CreateBackground(backgrounds->InitialBackgroundType(), GetNode(), true, false);
  ObstacleManager::Instance()->InitObstacles();
  lessons.Init();
  const Vec2 roadSpeed = background_ ? background_->DecalsSpeed() : Vec2{};
  distance_ = 0;
  // startPosition_ comes from PlaceCharacters above, so the marks can only be set up after it.
  marks.Init(*this, roadSpeed, startPosition_.x);
  deadCharacters.Init(*this, roadSpeed);
  // Until the hit tutorial is finished, the run starts ready for the jump and skips the menu.
  SetState(TutorialManager::Instance()->IsAmazingHitTutorialFinished() ? LevelState::MainMenu
                                                                       : LevelState::WaitingJump);
  if (reviveService_) reviveService_->ResetRevivesCount();
}

// Creates both characters and moves each to its element in the start location; if that element is
// missing, the character stays where it was created. startPosition_ is read after the move,
// because ReturnToJump puts the penguin back there after a miss.
void Level::PlaceCharacters(const StartBackground& start) {
  const auto content = ContentManager::Instance();
  const auto place = [&](Node& character, ElementType type) {
    if (const Node* element = start.GetCurrentElementTransform(type))
      character.SetWorldPosition(element->WorldPosition());
  };
  Node& penguin = content->CreateFlyingCharacter(GetNode());
  place(penguin, ElementType::FlyingCharacter);
  penguin_ = penguin.Get<FlyingCharacter>();
  penguin_->InitFlyingCharacter(false);
  Node& bear = content->CreateBeatingCharacter(GetNode());
  place(bear, ElementType::BeatingCharacter);
  bear_ = bear.Get<BeatingCharacter>();
  bear_->InitCharacter();
  tutorialPosition_ = bear_->TutorialPosition();
  startPosition_ = penguin.WorldPosition();
  // Starting from the penguin's own x keeps the first step from counting the way from zero as
  // distance.
  previousX_ = startPosition_.x;
}

void Level::RestartLevel() {
  FatalityManager::Instance()->StopFatality();
  // This has to come before the loop below destroys the penguin's node.
  if (state_ == LevelState::Finish && penguin_) deadCharacters.Remember(*penguin_);
  for (Node* character : {penguin_ ? &penguin_->GetNode() : nullptr, bear_ ? &bear_->GetNode() : nullptr})
    if (character) character->Destroy();
  marks.Clear();
  partnerGoal.Clear();
  resultBoards.Clear();
  ObstacleManager::Instance()->ResetGeneration();
  BackgroundManager::Instance()->ResetBackgrounds();
  CameraController::Instance()->ResetCameraSettings();
  deadCharacters.Clear();
  LoseBoosters();
  InitLevel();
  comboMax_ = 0;
}

// ---- a throw ends ----

Task<> Level::FinishThrow() {
  // A restart during the wait raises run_; going on then would show the old throw's result over
  // the new run.
  const int run = run_;
  if (distance_ > 0) {  // a moment for what has just happened
    co_await Delay(penguin_->DeathType() == FlyingCharacterDeathType::Eaten ? killingPiranhasDelay : finishDelay);
    if (run != run_) co_return;
  }
  if (distance_ > 0) {
    OnFlightEnded.Raise(distance_);
    ShowLeaderBoard();
  }
  CameraController::Instance()->EnableSwimming(false);
  SetState(LevelState::Finish);
  // GUIScreen_OnShow takes the whacking screen only in Finish, so after a miss the screen is
  // requested once the state is set.
  if (distance_ <= 0) ShowLeaderBoard();
}

void Level::ShowLeaderBoard() {
  const auto game = GameManager::Instance();
  if (distance_ <= 0) {
    game->StopGame(GUIScreenType::WhackAMole);
    return;
  }
  game->StopGame(GUIScreenType::LeaderBoard);
  const auto statistics = StatisticsManager::Instance();
  // A copy from before the record is overwritten, as the comparisons below need the old value.
  // With a best of 500, a throw of 620 stores 620 as both previous and maximum distance, one of
  // exactly 500 stores only the previous distance, and one of 400 stores neither.
  const float best = statistics->MaxDistance;
  isRecordBroken_ = distance_ > best;
  const bool isFakeLeague = LeagueManager::Instance()->IsFakeLeague();
  if (isFakeLeague) {
    resultBoards.ShowLeagueMap(*this);
    LeagueManager::Instance()->SetBestUserDistance(best);
  }
  if (distance_ >= best) statistics->PreviousDistance = distance_;
  if (isRecordBroken_) {
    statistics->MaxDistance = distance_;
    statistics->MaxDistancePosition = CurrentFlyingCharacterPosition().x;
  }
  if (!isFakeLeague) {
    resultBoards.ShowRanking(*this);
    resultBoards.ShowScore(*this, isRecordBroken_);
  }
  OnBoardShowed.Raise(isFakeLeague ? BoardType::Score : BoardType::Leaderboard);
}

void Level::StartFatality() {
  if (state_ == LevelState::Finish && penguin_) FatalityManager::Instance()->StartFatality(*penguin_, isRecordBroken_);
}

// In the hit tutorial the game screen comes up first, then the restart, and onMenuShown is never
// called. Otherwise the restart comes first and onMenuShown runs once the menu is shown.
void Level::LeaveResults(const char* tutorialReason, const char* reason, std::function<void()> onMenuShown) {
  const auto game = GameManager::Instance();
  const auto screens = GUIScreenManager::Instance();
  if (TutorialManager::Instance()->IsHitTutorialActive()) {
    screens->HideCurrentAndShow(GUIScreenType::Game, tutorialReason);
    game->RestartGame();
  } else {
    game->RestartGame();
    screens->ShowScreen(GUIScreenType::Menu, reason, [onMenuShown](GUIControl*) {
      // RenewLevel passes no callback, and calling an empty std::function throws.
      if (onMenuShown) onMenuShown();
    });
  }
}
void Level::FinishLevel() {
  LeaveResults("finish_level_with_tutorial", "finish_level", [] { OnFinishedMatchLeft.Raise(); });
}
void Level::RenewLevel() { LeaveResults("renew_level_with_tutorial", "renew_level"); }

// With a chest won, hiding the leader board does nothing yet: the run is left when the roulette is
// hidden.
void Level::GUIScreen_OnHide(GUIScreen& screen) {
  Stored<bool>& hasChest = StatisticsManager::Instance()->IsGameChestGot;
  if (screen.screenType == GUIScreenType::Roulette) {
    if (!hasChest) return RenewLevel();
    FinishLevel();
    // hasChest refers to the stored value, so this clears it for the next match. The test below
    // then returns, since the roulette is not the leader board.
    hasChest = false;
  }
  if (screen.screenType != GUIScreenType::LeaderBoard || hasChest || state_ == LevelState::WhackAMole) return;
  state_ == LevelState::Finish ? FinishLevel() : RenewLevel();
}

// ---- whacking after a miss ----

void Level::GUIScreen_OnShow(GUIScreen& screen) {
  if (screen.screenType != GUIScreenType::WhackAMole || distance_ > 0 || state_ != LevelState::Finish) return;
  SetState(LevelState::WhackAMole);
  StatisticsManager::Instance()->MissKicksCount += 1;
}

void Level::EnterWhackAMole() {
  whacking.Begin(*bear_);
  const auto statistics = StatisticsManager::Instance();
  statistics->SetMissInARowCount(statistics->MissInARowCount() + 1);
}
void Level::WhackAMole() { whacking.Whack(*bear_); }

void Level::FlyingCharacter_OnWhackFinished() {
  const int run = run_;
  // The screen may appear after a restart, when the penguin already belongs to another run.
  GUIScreenManager::Instance()->HideCurrentAndShow(GUIScreenType::Game, "whack_finished", [=, this](GUIControl*) {
    if (run == run_) ReturnToJump();
  });
}

// Gives another throw within the same run: the penguin goes back to its start, while the distance
// marks and obstacles are not set up again.
void Level::ReturnToJump() {
  SetState(LevelState::WaitingJump);
  penguin_->GetNode().SetWorldPosition(startPosition_);
  penguin_->InitFlyingCharacter(false);
  penguin_->ReturnFlyingCharacter();
}

// ---- a revive ----

Task<> Level::ProcessRevive() {
  // The state must be set before the offer, whose last argument calls it off as soon as the state
  // or the run is no longer this one.
  SetState(LevelState::WaitingRevive);
  const int run = run_;
  const ReviveEnd end = co_await OfferRevive(
      bear_, penguin_, [this] { return reviveService_->ProcessRevive(); },
      [=, this] { return run != run_ || state_ != LevelState::WaitingRevive; });
  if (end == ReviveEnd::Declined) {
    Start(bear_->RunAway());
    co_await FinishThrow();
  }
  // Any other end than a revive stops here, including a declined offer whose throw has just been
  // finished above.
  if (end != ReviveEnd::Revived) co_return;
  // Revived lasts only until the next line, so UpdateLevel goes straight on with Flying.
  SetState(LevelState::Revived);
  SetState(LevelState::Flying);
}

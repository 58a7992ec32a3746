/*
 * Puts one billboard beside the start and gives it back when the run has left it behind. A restart
 * runs TryCreate, which looks for an obtainable kind and places it; a resolution change runs
 * Replace, which fits the held one again or releases it. current_ is the single placement held,
 * and height_ above 0 marks the balloon.
 */
#include "gameplay/posters/start_game_updater.h"

#include "engine/time/waits.h"
#include "gameplay/game_manager.h"
#include "gameplay/level/levels_manager.h"
#include "gameplay/posters/billboards.h"
#include "services/remote_config/remote_config_service.h"

template struct Registered<StartGameUpdater>;

void StartGameUpdater::PostLoad() {
  remote_->Bind(*this);
  if (GroundLevel < 1) return;
  Listen(Level::OnDistanceChanged, [this] {
    Cancel();
    // Released when it is more than its own width beyond the right edge: with the edge at 1000 and
    // a width of 300, past 1300.
    if (current_ && current_->GetNode().WorldPosition().x - WidestView().max.x > current_->Size().x) Release();
  });
  Listen(Level::OnBoardShowed, [this] { Release(); });
  Listen(Level::OnLevelStateChanged, [this](LevelState state, Vec2) {
    if (state == LevelState::WhackAMole && height_ > 0) Release();  // a title comes where the balloon hangs
  });
  Listen(GameManager::OnGameStart, [this] {
    if (current_) current_->SetInteractable(false);  // a tap there would cost the throw
  });
  Listen(GameManager::OnGameRestart, [this] { Start(TryCreate()); });
  Listen(CameraController::ResolutionChanged, [this](Vec2) { Start(Replace()); });
  Start(Initialize());
}
Task<> StartGameUpdater::Initialize() {
  co_await Fill<StartBillboardPlacement>(IsPosterLevelReached(GroundLevel), 1);
  co_await Fill<StartBillboardVideoPlacement>(IsPosterLevelReached(GroundLevel), 1);
  co_await Fill<StartAirBalloonBannerPlacement>(IsPosterLevelReached(GroundLevel), 1);
}

// Whichever kind is there, beginning with any.
Task<> StartGameUpdater::TryCreate() {
  constexpr int kKinds = 3;
  const std::stop_token request = Renew();
  co_await NextFrame();  // the camera moves first
  // Checked after the frame because Room reads the camera's view. A billboard still held from
  // before is kept.
  if (current_ || !IsPosterLevelReached(GroundLevel) || !HasRoom()) co_return;
  // With Chance() at 0.5 the first kind is 1, and the order is 1, 2, 0. The remainder below also
  // keeps a result of 3 in range.
  const int first = static_cast<int>(Chance() * kKinds);
  for (int i = 0; i < kKinds && !current_ && !request.stop_requested(); ++i) {
    const int kind = (first + i) % kKinds;
    StartPlacement* billboard = nullptr;
    if (kind == 0) billboard = co_await placements_->TryGetPlacement<StartAirBalloonBannerPlacement>(request, true);
    if (kind == 1) billboard = co_await placements_->TryGetPlacement<StartBillboardVideoPlacement>(request, true);
    if (kind == 2) billboard = co_await placements_->TryGetPlacement<StartBillboardPlacement>(request, true);
    if (!billboard) continue;  // perhaps because a later request has replaced this one
    current_ = billboard;
    constexpr float kHigh = 1300;
    // Must be set before PlaceCurrent, which reads it.
    height_ = kind == 0 ? kHigh : 0;
    PlaceCurrent();
    current_->SetInteractable(true);
  }
}

// Between the buttons and the penguin.
Rect StartGameUpdater::Room() {
  constexpr float kButtons = 256, kHalfPenguin = 150;
  const float penguin = LevelsManager::Instance()->CurrentLevel()->CurrentFlyingCharacterPosition().x;
  const float left = CameraController::Instance()->View().min.x + kButtons;
  // With the left edge at -900 and the penguin at 0 the room runs from -644 to -150, which is 494
  // wide.
  return {{left, 0}, {penguin - kHalfPenguin, 0}};
}
bool StartGameUpdater::HasRoom() {
  constexpr float kSmallest = 250;
  return Room().Width() >= kSmallest;
}
void StartGameUpdater::PlaceCurrent() {
  const Rect room = Room();
  // A billboard 600 wide in a room of 400 is shrunk to two thirds and fills it; a narrower one
  // keeps its scale and stands at the left end.
  const float width = std::min(current_->Size().x, room.Width());
  current_->SetScale(width / current_->Size().x);
  Place(*current_, {room.min.x + width / 2, height_});
}
Task<> StartGameUpdater::Replace() {
  co_await NextFrame();  // the camera moves first
  const auto level = LevelsManager::Instance()->CurrentLevel();
  // Once the run has covered some distance the billboard stays as it is.
  if (!current_ || !level || level->Distance() > 0) co_return;
  HasRoom() ? PlaceCurrent() : Release();
}
void StartGameUpdater::Release() {
  if (current_) placements_->Release(*current_);
  current_ = {};
}

#include "gameplay/posters/start_game_updater.h"

#include "gameplay/game_manager.h"
#include "gameplay/posters/billboards.h"
#include "services/analytics/remote_config_service.h"

template struct Registered<StartGameUpdater>;

void StartGameUpdater::PostLoad() {
  remote_->Bind(*this);
  if (GroundLevel < 1) return;
  Listen(Level::OnDistanceChanged, [this] {
    Cancel();
    if (current_ && current_->GetNode().WorldPosition().x - WidestView().max.x > current_->Size().x) Release();
  });
  Listen(Level::OnBoardShowed, [this] { Release(); });
  Listen(GameManager::OnGameStart, [this] {
    if (current_) current_->SetInteractable(false);  // a tap there would cost the throw
  });
  Listen(GameManager::OnGameRestart, [this] { Start(TryCreate()); });
  Start(Initialize());
}
Task<> StartGameUpdater::Initialize() {
  co_await Fill<StartBillboardPlacement>(IsPosterLevelReached(GroundLevel), 1);
  co_await Fill<StartBillboardVideoPlacement>(IsPosterLevelReached(GroundLevel), 1);
  co_await Fill<StartAirBalloonBannerPlacement>(IsPosterLevelReached(GroundLevel), 1);
}

// Whichever kind is there, beginning with any.
Task<> StartGameUpdater::TryCreate() {
  constexpr float kFromLeft = 256;  // room for a button
  constexpr int kKinds = 3;
  const std::stop_token request = Renew();
  if (current_ || !IsPosterLevelReached(GroundLevel)) co_return;
  const int first = static_cast<int>(Chance() * kKinds);
  for (int i = 0; i < kKinds && !current_ && !request.stop_requested(); ++i) {
    const int kind = (first + i) % kKinds;
    if (kind == 0) current_ = co_await placements_->TryGetPlacement<StartAirBalloonBannerPlacement>(request, true);
    if (kind == 1) current_ = co_await placements_->TryGetPlacement<StartBillboardVideoPlacement>(request, true);
    if (kind == 2) current_ = co_await placements_->TryGetPlacement<StartBillboardPlacement>(request, true);
    if (!current_) continue;
    constexpr float kHigh = 1300;
    const float left = CameraController::Instance()->View().min.x;
    Place(*current_, {left + current_->Size().x / 2 + kFromLeft, kind == 0 ? kHigh : 0});
    current_->SetInteractable(true);
  }
}
void StartGameUpdater::Release() {
  if (current_) placements_->Release(*current_);
  current_ = {};
}

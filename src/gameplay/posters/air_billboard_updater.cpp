/*
 * Brings a plane or a balloon into the sky during a high, level flight. DistanceChanged drives it:
 * it starts Create when no billboard is there or on its way, then releases the current one if it
 * has left the view, or moves it along with the flyer. Requests run through the stop source of the
 * base class, so a new flight or a restart can cancel them. current_ holds the placement until
 * Release gives it back.
 */
#include "gameplay/posters/air_billboard_updater.h"

#include "engine/time/clock.h"
#include "gameplay/flight/flyer/flying_character.h"
#include "gameplay/game_manager.h"
#include "gameplay/level/levels_manager.h"
#include "gameplay/posters/billboards.h"

template struct Registered<AirBillboardUpdater>;

void AirBillboardUpdater::PostLoad() {
  const auto level = LevelsManager::Instance()->CurrentLevel();
  if (!level || !level->AreAirPostersEnabled()) return;
  Listen(Level::OnDistanceChanged, [this] { DistanceChanged(); });
  Listen(Level::OnFlyingStart, [this] { Cancel(); });
  // A stop that comes while the game is paused keeps the billboard in place.
  Listen(GameManager::OnGameStop, [this] {
    if (!GameManager::Instance()->IsGamePaused()) Release();
  });
  Listen(GameManager::OnGameRestart, [this] {
    Release();
    Cancel();
  });
  Start(Initialize());
}
Task<> AirBillboardUpdater::Initialize() {
  const auto level = LevelsManager::Instance()->CurrentLevel();
  co_await Fill<AirPlaneBannerPlacement>(level->IsAirplaneActive(), 1);
  co_await Fill<AirBalloonBannerPlacement>(level->IsAirBalloonActive(), 1);
}

void AirBillboardUpdater::DistanceChanged() {
  const auto level = LevelsManager::Instance()->CurrentLevel();
  if (GameManager::Instance()->IsGamePaused() || !level || level->CurrentLevelState() == LevelState::Finish) return;
  const FlyingCharacter* flyer = level->CurrentFlyingCharacter();
  if (!flyer) return;
  const bool isWanted = level->CurrentLevelState() == LevelState::Flying && !current_ && !isCreating_ && IsInAirZone();
  if (isWanted) Start(Create());
  if (current_) ReleasePassed(*flyer);
  // Tested again because ReleasePassed may just have cleared current_.
  if (current_) Follow(*flyer);
}

// High up, and flying almost level.
bool AirBillboardUpdater::IsInAirZone() const {
  constexpr float kSteepest = std::numbers::pi_v<float> / 18;  // 10 degrees
  const auto level = LevelsManager::Instance()->CurrentLevel();
  if (!level || !level->IsFlyingInAirBillboardZone()) return false;
  const Vec2 velocity = level->CurrentFlyingCharacter()->FlyingVelocity();
  // Flight goes towards negative x, so x is negated to make level flight 0: a velocity of (-10, 1)
  // gives about 6 degrees and passes. Zero is tested first, since atan2(0, -0.0) is pi and would
  // count as steep.
  return velocity == Vec2{} || std::abs(std::atan2(velocity.y, -velocity.x)) <= kSteepest;
}

Task<> AirBillboardUpdater::Create() {
  constexpr float kPlaneChance = 0.5f;
  // Keeps DistanceChanged from starting a second request while this one waits.
  isCreating_ = true;
  const std::stop_token request = Renew();
  const auto level = LevelsManager::Instance()->CurrentLevel();
  AirPlacement* billboard = nullptr;
  if (Chance() <= kPlaneChance && level->IsAirplaneActive())
    billboard = co_await placements_->TryGetPlacement<AirPlaneBannerPlacement>(request, true);
  // Also reached when the plane was chosen but none could be had, so the balloon is the fallback.
  if (!billboard && level->IsAirBalloonActive())
    billboard = co_await placements_->TryGetPlacement<AirBalloonBannerPlacement>(request, true);
  isCreating_ = false;
  if (!billboard) co_return;
  current_ = billboard;
  // The flyer may have left the zone during the waits; the placement is already held and has to be
  // given back.
  if (!IsInAirZone()) co_return Release();
  const Rect view = CameraController::Instance()->View();
  // Just outside the upper left corner, which is ahead of the flyer, so it doesn't pop up in
  // sight.
  Place(*billboard, {view.min.x - billboard->Size().x, view.max.y + billboard->Size().y});
  offsetFromFlyer_ = billboard->GetNode().WorldPosition().x - level->CurrentFlyingCharacterPosition().x;
}

void AirBillboardUpdater::ReleasePassed(const FlyingCharacter& flyer) {
  constexpr float kFarBehind = 1000, kUpward = 90;  // degrees
  const Rect view = CameraController::Instance()->View();
  const Vec2 position = current_->GetNode().WorldPosition(), size = current_->Size();
  // With the view's right edge at 500 and a width of 200 it is released beyond x = 1700. One above
  // the view is kept while the flyer's angle is 90 or more.
  if (position.x - view.max.x > size.x + kFarBehind || (position.y - size.y > view.max.y && flyer.Angle() < kUpward))
    Release();
}

// It comes down to the penguin while that flies level, and drifts back past it.
void AirBillboardUpdater::Follow(const FlyingCharacter& flyer) {
  constexpr float kDrift = 25, kSteep = 350;  // units a step; degrees
  offsetFromFlyer_ += kDrift;
  const Rect view = CameraController::Instance()->View();
  const float height = current_->GetNode().WorldPosition().y, high = view.max.y + current_->Size().y;
  float target = height;
  // At 355 degrees the target is halfway between above the view and its centre, at 360 the centre
  // itself. From 10 to 350 the billboard keeps its height.
  if (flyer.Angle() > kSteep) target = Lerp(high, view.Centre().y, Clamp01((flyer.Angle() - kSteep) / 10));
  // At 5 degrees the target is a quarter of the way up from its present height, at 0 that height
  // itself.
  if (flyer.Angle() < 10) target = Lerp(height, high, Clamp01(flyer.Angle() / 20));
  // A step of 0.02 s covers a tenth of the remaining height; the clamp keeps a long step from
  // overshooting.
  current_->GetNode().SetPosition(
      {flyer.GetNode().WorldPosition().x + offsetFromFlyer_, Lerp(height, target, Clamp01(Clock::Main().Step() * 5))});
}

void AirBillboardUpdater::Release() {
  if (current_) placements_->Release(*current_);
  current_ = {};
}

/*
 * Keeps billboards standing at intervals along the road. PostLoad binds the remote values, wires
 * the level and game events and starts the first fill. A distance change in flight runs TryCreate,
 * which may start the Create coroutine, and then ReleasePassed; after that the billboards in the
 * list are shifted with the background. A placement obtained through Get stays in billboards_
 * until ReleasePassed, Hide or ReleaseAll takes it out to be handed back to placements_.
 */
#include "gameplay/posters/road_billboard_updater.h"

#include "gameplay/game_manager.h"
#include "gameplay/level/levels_manager.h"
#include "gameplay/level/locations/background.h"
#include "gameplay/posters/billboards.h"
#include "services/remote_config/remote_config_service.h"

template struct Registered<RoadBillboardUpdater>;

namespace {
constexpr float kOutside = 550;  // half a billboard and a little
}

void RoadBillboardUpdater::PostLoad() {
  remote_->Bind(*this);
  // One level of 1 or more is enough to go on; with both below 1 nothing is listened to and no
  // billboard is ever requested.
  if (BillboardVideoMinLevel < 1 && BillboardBannerMinLevel < 1) return;
  Listen(Level::OnDistanceChanged, &RoadBillboardUpdater::DistanceChanged);
  Listen(GameManager::OnGameStart, [this] { showBillboardDistance_ = DistanceBetweenBillboards; });
  Listen(GameManager::OnGameStop, &RoadBillboardUpdater::Hide);
  Listen(Level::OnLevelStateChanged, [this](LevelState state, Vec2) {
    if (state == LevelState::WaitingRevive) Hide();  // the question stands before them
  });
  Listen(GameManager::OnGameRestart, &RoadBillboardUpdater::ReleaseAll);
  Start(Initialize());
}
Task<> RoadBillboardUpdater::Initialize() {
  if (BillboardBannerMinLevel >= 1)
    co_await Fill<RoadBillboardBannerPlacement>(IsPosterLevelReached(BillboardBannerMinLevel), 2);
  if (BillboardVideoMinLevel >= 1)
    co_await Fill<RoadBillboardVideoPlacement>(IsPosterLevelReached(BillboardVideoMinLevel), 2);
}

void RoadBillboardUpdater::DistanceChanged(float distance) {
  const auto level = LevelsManager::Instance()->CurrentLevel();
  if (GameManager::Instance()->IsGamePaused() || !level || level->CurrentLevelState() == LevelState::Finish) return;
  if (level->CurrentLevelState() == LevelState::Flying) {
    TryCreate(*level, distance);
    ReleasePassed();
  }
  // The same shift applies to every billboard, also outside flight, so they stay with the
  // background's decals; without a background they stand still.
  const Vec2 way =
      level->CurrentBackground() ? level->CameraOffset() * level->CurrentBackground()->DecalsSpeed() : Vec2{};
  for (const auto& billboard : billboards_)
    if (billboard) billboard->GetNode().SetPosition(billboard->GetNode().Position() + way);
}

void RoadBillboardUpdater::TryCreate(const Level& level, float distance) {
  constexpr float kTooHigh = 6000;
  // While he is too high or absent the due place is pushed ahead on each change. With an interval
  // of 500 and the last such change at 1200, the next one is due at 1700 and not at once when he
  // comes down.
  if (!level.CurrentFlyingCharacter() || level.CurrentFlyingCharacterPosition().y > kTooHigh) {
    Cancel();
    isCreating_ = false;
    showBillboardDistance_ = distance + DistanceBetweenBillboards;
  } else if (!isCreating_ && distance >= showBillboardDistance_) {
    Start(Create());
  }
}
Task<> RoadBillboardUpdater::Create() {
  isCreating_ = true;
  const std::stop_token request = Renew();
  Billboard* billboard = co_await Get(request);
  if (billboard) {
    // Starts beyond the left edge, so it is not seen to appear: with the edge at 200 it stands at
    // -350.
    Place(*billboard, {CameraController::Instance()->View().min.x - kOutside, 0});
    billboards_.emplace_back(billboard);
  }
  // A cancelled request leaves the due distance and the flag alone, since whoever cancelled it has
  // set them. That is why TryCreate and ReleaseAll reset isCreating_ themselves after Cancel.
  if (request.stop_requested()) co_return;
  // Counts from the due place and not from the present distance, also when no billboard came: due
  // at 500 and reached at 520, the next is due at 1000 with an interval of 500.
  showBillboardDistance_ += DistanceBetweenBillboards;
  isCreating_ = false;
}
Task<RoadBillboardUpdater::Billboard*> RoadBillboardUpdater::Get(std::stop_token request) {
  constexpr float kVideoChance = 0.33f;
  // One kind is drawn per place. If its level is not reached the other is not tried, and the place
  // stays empty.
  if (Chance() <= kVideoChance) {
    if (!IsPosterLevelReached(BillboardVideoMinLevel)) co_return nullptr;
    co_return co_await placements_->TryGetPlacement<RoadBillboardVideoPlacement>(request, true);
  }
  if (!IsPosterLevelReached(BillboardBannerMinLevel)) co_return nullptr;
  co_return co_await placements_->TryGetPlacement<RoadBillboardBannerPlacement>(request, true);
}

void RoadBillboardUpdater::ReleasePassed() {
  // The margin matches the one Create places with; a smaller one here could release a new
  // billboard before it was seen.
  const Rect widest = WidestView().Grown(kOutside);
  std::erase_if(billboards_, [&](const auto& billboard) {
    if (!billboard) return true;
    const float x = billboard->GetNode().WorldPosition().x;
    const bool isPassed = x > widest.max.x || x < widest.min.x;
    if (isPassed) placements_->Release(*billboard);
    return isPassed;
  });
}

// They crouch and jump out of the picture.
void RoadBillboardUpdater::Hide() {
  const auto level = LevelsManager::Instance()->CurrentLevel();
  if (GameManager::Instance()->IsGamePaused() || !level || level->Distance() <= 0 || billboards_.empty()) return;
  const float top = CameraController::Instance()->View().max.y + 1500;
  hiding_.Complete();
  hiding_ = Sequence(*level);
  // The list is emptied before the animation, so DistanceChanged no longer moves or releases
  // these; the callback at the end does the release.
  for (const auto& billboard : std::exchange(billboards_, {})) {
    if (!billboard) continue;
    const Ref<Node> node = &billboard->GetNode();
    const Vec2 full = node->Scale();
    // Squashed for 0.5 seconds, then the climb runs from 0.5 to 2 while the full scale returns by
    // 0.75. The release at 2 falls on the end of the climb.
    hiding_.Insert(0, Tween::ToScale(node, full * Vec2{1.1f, 0.9f}, 0.5, Ease::quartOut))
        .Insert(0.5, Tween::ToHeight(node, top, 1.5, Ease::quartOut))
        .Insert(0.5, Tween::ToScale(node, full, 0.25, Ease::elasticOut))
        .InsertCallback(2, [this, billboard] {
          if (billboard) placements_->Release(*billboard);
        });
  }
  hiding_.SetUnscaled().Play();
}
void RoadBillboardUpdater::ReleaseAll() {
  Cancel();
  isCreating_ = false;
  hiding_.Complete();  // in its own size it goes back, before the next match gets it
  for (const auto& billboard : std::exchange(billboards_, {}))
    if (billboard) placements_->Release(*billboard);
}

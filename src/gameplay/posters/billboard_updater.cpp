/*
 * Gives billboard updaters their services, a cancellable request, their own random numbers and
 * placing. PostLoad runs from OnGamePostLoad, after the seeding, so Chance can be used there.
 */
#include "gameplay/posters/billboard_updater.h"

#include "engine/scene/services.h"
#include "gameplay/game_manager.h"
#include "services/remote_config/remote_config_service.h"

void BillboardUpdater::Construct(Services& services) {
  placements_ = &services.Get<AdvertisingPlacementService>();
  remote_ = &services.Get<RemoteConfigService>();
}
void BillboardUpdater::OnCreate() {
  Listen(GameManager::OnGamePostLoad, [this] {
    // The same number of finished matches gives the same series of chances.
    random_.seed(static_cast<unsigned>(StatisticsManager::Instance()->MatchesFinished));
    PostLoad();
  });
}

std::stop_token BillboardUpdater::Renew() {
  Cancel();
  // A stopped source stays stopped, so the next request needs a new one.
  pending_ = {};
  return pending_.get_token();
}
float BillboardUpdater::Chance() { return std::uniform_real_distribution<float>(0, 1)(random_); }

void BillboardUpdater::Place(Component& billboard, Vec2 position, float z) {
  Node& node = billboard.GetNode();
  node.SetParent(GetNode());
  node.SetLocal({.position = position, .z = z, .scale = node.Scale()});
}
Rect BillboardUpdater::WidestView() {
  const Rect view = CameraController::Instance()->View();
  const Vec2 widest = CameraController::MaxCameraZoomFlyingSize();
  // A view of 1000 by 600 and a widest of 1600 by 500 give 1600 by 600.
  return Rect::At(view.Centre(), {std::max(view.Width(), widest.x), std::max(view.Height(), widest.y)});
}

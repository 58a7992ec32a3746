#pragma once
#include <random>

#include "gameplay/level/camera/camera_controller.h"
#include "gameplay/level/level.h"
#include "gameplay/posters/poster_level.h"
#include "services/ads/posters/advertising_placement_service.h"

class RemoteConfigService;

// What those share that bring billboards into view.
class BillboardUpdater : public Component {
 public:
  REFLECT(BillboardUpdater)
  void Construct(Services& services) override;
  void OnCreate() override;

 protected:
  virtual void PostLoad() = 0;  // the game is there

  // Drops what is still being asked for.
  std::stop_token Renew();
  void Cancel() { pending_.request_stop(); }
  template <class T>
  Task<> Fill(bool isActive, int count) {
    co_await placements_->Initialize<T>(count);
    if (isActive) Start(placements_->Preload<T>(count, pending_.get_token()));
  }
  void Place(Component& billboard, Vec2 position, float z = 0);  // below this node, which lies at the origin
  float Chance();                                                // 0 to 1
  static Rect WidestView();                                      // of all zooms: what leaves it never comes back

  AdvertisingPlacementService* placements_ = nullptr;
  RemoteConfigService* remote_ = nullptr;

 private:
  std::stop_source pending_;
  std::mt19937 random_;  // its own: posters must not change a throw
};

/*
 * Declares the road's updater with its three remote settings, the billboards it holds and the
 * state of the next request.
 */
#pragma once
#include "engine/animation/sequence.h"
#include "gameplay/posters/billboard_updater.h"
#include "services/ads/posters/placement_behaviour.h"

// Billboards at regular distances along the road.
class RoadBillboardUpdater : public BillboardUpdater {
 public:
  REFLECT(RoadBillboardUpdater, (DistanceBetweenBillboards, .remote = "GadsmeGroundDistanceInterval"),
          (BillboardVideoMinLevel, .remote = "GadsmeGround16x9Level"),
          (BillboardBannerMinLevel, .remote = "GadsmeGround300x250Level"))

 protected:
  void PostLoad() override;

 private:
  using Billboard = GadsmeAdvertisingPlacementBehaviour;
  Task<> Initialize();
  void DistanceChanged(float distance);
  void TryCreate(const Level& level, float distance);
  Task<> Create();
  Task<Billboard*> Get(std::stop_token request);
  void ReleasePassed();
  void Hide();
  void ReleaseAll();

  float DistanceBetweenBillboards = 0;
  int BillboardVideoMinLevel = 0, BillboardBannerMinLevel = 0;
  // The billboards on the road now; a Ref in it may have become empty, so users check before
  // touching it.
  std::vector<Ref<Billboard>> billboards_;
  float showBillboardDistance_ = 0;  // where the next one is due
  // Set while a request is pending, so that further distance changes do not start a second one.
  bool isCreating_ = false;
  Sequence hiding_;
};

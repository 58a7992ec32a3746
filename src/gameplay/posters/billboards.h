/*
 * Declares the kinds of billboard and a factory for each. Start and air placements share a base
 * with their common behaviour, while the concrete types below them add no members. Their types
 * still matter, as the updaters name them when they fill, request and receive placements. Game
 * over placements add a fall that their updater starts.
 */
#pragma once
#include "engine/animation/skeleton_animation.h"
#include "services/ads/posters/placement_behaviour.h"

class BillboardFallAnimator;

// One that takes taps while the menu is open. It drops in when it is handed out, and topples over when tapped.
class StartPlacement : public GadsmeAdvertisingPlacementBehaviour {
 public:
  REFLECT(StartPlacement, size, carrier, picture)
  Vec2 Size() const { return size; }
  // Runs the base class's selection first, then starts the drop.
  void Select() override;
  // Subscribes to the picture's taps, so picture must be set by then.
  void OnCreate() override;

 private:
  Vec2 size;
  // Its skeleton needs clips named appear, idle and hit.
  Ref<SkeletonAnimation> carrier;
  Ref<GadsmePlacement> picture;
};
struct StartBillboardPlacement : StartPlacement {
  REFLECT(StartBillboardPlacement)
};
struct StartBillboardVideoPlacement : StartPlacement {
  REFLECT(StartBillboardVideoPlacement)
};
struct StartAirBalloonBannerPlacement : StartPlacement {
  REFLECT(StartAirBalloonBannerPlacement)
};

struct RoadBillboardBannerPlacement : GadsmeAdvertisingPlacementBehaviour {
  REFLECT(RoadBillboardBannerPlacement)
};
struct RoadBillboardVideoPlacement : GadsmeAdvertisingPlacementBehaviour {
  REFLECT(RoadBillboardVideoPlacement)
};

// PlayAnimation isn't part of the general placement interface, so the updater casts its placements
// back to this type before it calls it.
class GameOverBillboardPlacement : public GadsmeAdvertisingPlacementBehaviour {
 public:
  REFLECT(GameOverBillboardPlacement, animator)
  void PlayAnimation(Vec2 from, Vec2 to, float delay, float duration);

 private:
  Ref<BillboardFallAnimator> animator;
};

// What hangs in the sky.
class AirPlacement : public GadsmeAdvertisingPlacementBehaviour {
 public:
  REFLECT(AirPlacement, size)
  Vec2 Size() const { return size; }

 private:
  // Decides where the billboard enters and when it counts as gone. If it were smaller than the
  // picture, the billboard would appear or vanish in sight.
  Vec2 size;
};
// Plane and balloon both convert to AirPlacement, so AirBillboardUpdater keeps either in one
// reference and moves them alike.
struct AirPlaneBannerPlacement : AirPlacement {
  REFLECT(AirPlaneBannerPlacement)
};
struct AirBalloonBannerPlacement : AirPlacement {
  REFLECT(AirBalloonBannerPlacement)
};

// Each concrete placement above has one such factory, and billboards.cpp registers both; a new
// kind needs the same set.
struct StartBillboardFactory : MonoPlacementFactoryTyped<StartBillboardPlacement> {
  REFLECT(StartBillboardFactory)
};
struct StartBillboardVideoFactory : MonoPlacementFactoryTyped<StartBillboardVideoPlacement> {
  REFLECT(StartBillboardVideoFactory)
};
struct StartAirBalloonBannerFactory : MonoPlacementFactoryTyped<StartAirBalloonBannerPlacement> {
  REFLECT(StartAirBalloonBannerFactory)
};
struct RoadBillboardBannerFactory : MonoPlacementFactoryTyped<RoadBillboardBannerPlacement> {
  REFLECT(RoadBillboardBannerFactory)
};
struct RoadBillboardVideoFactory : MonoPlacementFactoryTyped<RoadBillboardVideoPlacement> {
  REFLECT(RoadBillboardVideoFactory)
};
struct GameOverBillboardFactory : MonoPlacementFactoryTyped<GameOverBillboardPlacement> {
  REFLECT(GameOverBillboardFactory)
};
struct AirPlaneBannerFactory : MonoPlacementFactoryTyped<AirPlaneBannerPlacement> {
  REFLECT(AirPlaneBannerFactory)
};
struct AirBalloonBannerFactory : MonoPlacementFactoryTyped<AirBalloonBannerPlacement> {
  REFLECT(AirBalloonBannerFactory)
};

/*
 * Animates the placements and registers them with their factories. A start placement plays appear
 * and then idle when selected; a tap in idle plays hit and brings it back the same way. The game
 * over placement leaves its fall to its animator.
 */
#include "gameplay/posters/billboards.h"

#include "gameplay/posters/billboard_fall_animator.h"

template struct Registered<StartBillboardPlacement>;
template struct Registered<StartBillboardVideoPlacement>;
template struct Registered<StartAirBalloonBannerPlacement>;
template struct Registered<RoadBillboardBannerPlacement>;
template struct Registered<RoadBillboardVideoPlacement>;
template struct Registered<GameOverBillboardPlacement>;
template struct Registered<AirPlaneBannerPlacement>;
template struct Registered<AirBalloonBannerPlacement>;
template struct Registered<StartBillboardFactory>;
template struct Registered<StartBillboardVideoFactory>;
template struct Registered<StartAirBalloonBannerFactory>;
template struct Registered<RoadBillboardBannerFactory>;
template struct Registered<RoadBillboardVideoFactory>;
template struct Registered<GameOverBillboardFactory>;
template struct Registered<AirPlaneBannerFactory>;
template struct Registered<AirBalloonBannerFactory>;

void StartPlacement::OnCreate() {
  Listen(picture->Interacted, [this] {
    const Clip* clip = carrier->Player().Current();
    // Both clip chains end in idle, which opens the billboard for taps again; a chain without it
    // would leave it deaf. With no clip playing, a tap does nothing either.
    if (!clip || clip->name != "idle") return;  // it is falling already
    carrier->Play("hit", false);
    carrier->Queue("appear", false, 0.5f);
    carrier->Queue("idle", true);
  });
}
void StartPlacement::Select() {
  GadsmeAdvertisingPlacementBehaviour::Select();
  // Play begins the chain and Queue adds to it, so idle has to come last.
  carrier->Play("appear", false);
  carrier->Queue("idle", true);
}

void GameOverBillboardPlacement::PlayAnimation(Vec2 from, Vec2 to, float delay, float duration) {
  animator->Play(from, to, delay, duration);
}

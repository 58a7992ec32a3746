/*
 * Widens the two trails and shifts their nodes while the booster is active, and puts them back
 * otherwise. The looks read on creation are the way back; later switches come from the booster
 * event, and enabling asks the inventory for the present state.
 */
#include "gameplay/flight/flyer/shield_booster_trail_effect_adjuster.h"

#include "economy/boosters/boosters_inventory.h"

template struct Registered<ShieldBoosterTrailEffectAdjuster>;

ShieldBoosterTrailEffectAdjuster::Look ShieldBoosterTrailEffectAdjuster::Look::Of(const Trail& trail) {
  return {trail.width, trail.GetNode().Position()};
}
void ShieldBoosterTrailEffectAdjuster::Look::ApplyTo(Trail& trail) const {
  trail.width = width;
  trail.GetNode().SetPosition(position);
}

void ShieldBoosterTrailEffectAdjuster::OnCreate() {
  // Has to run before the first Adjust, or the wide look would be kept as the usual one.
  usual1_ = Look::Of(*_trailRenderer1);
  usual2_ = Look::Of(*_trailRenderer2);
  Listen(Booster::StateChanged, [this](BoosterType type, BoosterState state) {
    if (type == _shieldBoosterType) Adjust(state == BoosterState::Active);
  });
}
void ShieldBoosterTrailEffectAdjuster::OnEnable() {
  const auto boosters = BoostersInventory::Instance();
  Adjust(boosters->GetBoosterState(_shieldBoosterType) == BoosterState::Active);
}
void ShieldBoosterTrailEffectAdjuster::Adjust(bool isShielded) {
  static constexpr Look kWide1{170, {-25, 0}}, kWide2{230, {-25, 0}};
  (isShielded ? kWide1 : usual1_).ApplyTo(*_trailRenderer1);
  (isShielded ? kWide2 : usual2_).ApplyTo(*_trailRenderer2);
}

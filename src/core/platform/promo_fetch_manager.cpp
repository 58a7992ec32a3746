#include "core/platform/promo_fetch_manager.h"

#include "core/prefs/custom_prefs.h"

template struct RegisteredSettings<PromoFetchUnits>;

namespace {
KxPromoFetcherUnit activePromo;

KxPromoFetcherUnit UnvisitedPromo(KxPromoPlacementType placement) {
  const auto& units = PromoFetchUnits::Instance().promoUnits;
  const auto found = std::ranges::find_if(units, [&](const KxPromoFetcherUnit& unit) {
    return unit.placement == placement && !unit.promoURL.empty() && !CustomPrefs::GetBool(unit.promoURL);
  });
  return found == units.end() ? KxPromoFetcherUnit() : *found;
}
void MarkPromosAsUnvisited(KxPromoPlacementType placement) {
  for (const auto& unit : PromoFetchUnits::Instance().promoUnits)
    if (unit.placement == placement && !unit.promoURL.empty()) CustomPrefs::SetBool(unit.promoURL, false);
}
}  // namespace

KxPromoFetcherUnit KxPromoFetchManager::PromoFetcherActiveUnit(KxPromoPlacementType placement) {
  activePromo = UnvisitedPromo(placement);
  if (activePromo.promoURL.empty()) {
    MarkPromosAsUnvisited(placement);
    activePromo = UnvisitedPromo(placement);
  }
  return activePromo;
}
void KxPromoFetchManager::VisitActiveUnit(KxPromoVisitType visitType) {
  if (visitType == KxPromoVisitType::Opened && !activePromo.promoURL.empty())
    CustomPrefs::SetBool(activePromo.promoURL, true);
}

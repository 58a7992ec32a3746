#pragma once
#include <string>
#include <vector>

#include "core/singletons/settings_singleton.h"
#include "engine/reflect/enum.h"

ENUM(KxPromoPlacementType, PeriodicalShow = 0, ElementOpen = 1)
ENUM(KxPromoType, Like = 0, Comment = 1, Subscription = 2)
ENUM(KxPromoVisitType, Opened = 0, Skipped = 1)

struct KxPromoFetcherUnit {
  std::string promoURL;  // empty: there is nothing to offer
  KxPromoType promoType = KxPromoType::Like;
  KxPromoPlacementType placement = KxPromoPlacementType::PeriodicalShow;
  REFLECT(KxPromoFetcherUnit, promoURL, promoType, placement)
};

// The pages that players are sent to, in the order of their offer.
struct PromoFetchUnits : SettingsSingleton<PromoFetchUnits> {
  std::vector<KxPromoFetcherUnit> promoUnits;
  REFLECT(PromoFetchUnits, promoUnits)
};

// Chooses the page to offer next: none comes again before all of its placement have been visited. The
// visits are remembered under the address of the page.
namespace KxPromoFetchManager {
KxPromoFetcherUnit PromoFetcherActiveUnit(KxPromoPlacementType placement);
void VisitActiveUnit(KxPromoVisitType visitType);  // the one that was asked for last
}  // namespace KxPromoFetchManager

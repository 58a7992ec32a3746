#pragma once
#include <memory>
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

// Where the pages and the player's visits come from.
class IPromoFetchUnitsProvider {
 public:
  virtual ~IPromoFetchUnitsProvider() = default;
  virtual const std::vector<KxPromoFetcherUnit>& GetUnits() const = 0;
  virtual KxPromoFetcherUnit GetUnvisitedPromo(KxPromoPlacementType placement) const = 0;
  virtual void MarkPromosAsUnvisited(KxPromoPlacementType placement) = 0;
  virtual bool WasLinkVisited(const std::string& link) const = 0;
  virtual void SetLinkVisitedStatus(const std::string& link, bool wasVisited) = 0;
};
// From the settings; a visit is remembered under the address of the page.
class OfflinePromoFetchUnitsProvider : public IPromoFetchUnitsProvider {
 public:
  const std::vector<KxPromoFetcherUnit>& GetUnits() const override { return PromoFetchUnits::Instance().promoUnits; }
  KxPromoFetcherUnit GetUnvisitedPromo(KxPromoPlacementType placement) const override;
  void MarkPromosAsUnvisited(KxPromoPlacementType placement) override;
  bool WasLinkVisited(const std::string& link) const override;
  void SetLinkVisitedStatus(const std::string& link, bool wasVisited) override;
};

// Chooses the page to offer next: none comes again before all of its placement have been visited.
namespace KxPromoFetchManager {
void Initialize(std::unique_ptr<IPromoFetchUnitsProvider> provider);  // in place of the offline one
KxPromoFetcherUnit PromoFetcherActiveUnit(KxPromoPlacementType placement);
void VisitActiveUnit(KxPromoVisitType visitType);              // the one that was asked for last
KxPromoPlacementType GetPlacementType(std::string_view name);  // "periodical_show" or "element_open"
}  // namespace KxPromoFetchManager

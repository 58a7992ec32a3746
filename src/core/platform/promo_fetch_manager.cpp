#include "core/platform/promo_fetch_manager.h"

#include "core/prefs/custom_prefs.h"

template struct RegisteredSettings<PromoFetchUnits>;

namespace {
KxPromoFetcherUnit activePromo;
std::unique_ptr<IPromoFetchUnitsProvider> unitsProvider = std::make_unique<OfflinePromoFetchUnitsProvider>();
}  // namespace

KxPromoFetcherUnit OfflinePromoFetchUnitsProvider::GetUnvisitedPromo(KxPromoPlacementType placement) const {
  const auto found = std::ranges::find_if(GetUnits(), [&](const KxPromoFetcherUnit& unit) {
    return unit.placement == placement && !unit.promoURL.empty() && !WasLinkVisited(unit.promoURL);
  });
  return found == GetUnits().end() ? KxPromoFetcherUnit() : *found;
}
void OfflinePromoFetchUnitsProvider::MarkPromosAsUnvisited(KxPromoPlacementType placement) {
  for (const auto& unit : GetUnits())
    if (unit.placement == placement) SetLinkVisitedStatus(unit.promoURL, false);
}
bool OfflinePromoFetchUnitsProvider::WasLinkVisited(const std::string& link) const {
  return CustomPrefs::GetBool(link);
}
void OfflinePromoFetchUnitsProvider::SetLinkVisitedStatus(const std::string& link, bool wasVisited) {
  if (!link.empty()) CustomPrefs::SetBool(link, wasVisited);
}

void KxPromoFetchManager::Initialize(std::unique_ptr<IPromoFetchUnitsProvider> provider) {
  unitsProvider = std::move(provider);
}
KxPromoFetcherUnit KxPromoFetchManager::PromoFetcherActiveUnit(KxPromoPlacementType placement) {
  activePromo = unitsProvider->GetUnvisitedPromo(placement);
  if (activePromo.promoURL.empty()) {
    unitsProvider->MarkPromosAsUnvisited(placement);
    activePromo = unitsProvider->GetUnvisitedPromo(placement);
  }
  return activePromo;
}
void KxPromoFetchManager::VisitActiveUnit(KxPromoVisitType visitType) {
  if (visitType == KxPromoVisitType::Opened && !activePromo.promoURL.empty())
    unitsProvider->SetLinkVisitedStatus(activePromo.promoURL, true);
}
KxPromoPlacementType KxPromoFetchManager::GetPlacementType(std::string_view name) {
  if (name == "element_open") return KxPromoPlacementType::ElementOpen;
  if (name != "periodical_show") CustomDebug::LogWarning("Wrong placement name {}", name);
  return KxPromoPlacementType::PeriodicalShow;
}

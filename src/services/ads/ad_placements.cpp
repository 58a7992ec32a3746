/*
 * Decides whether an ad may come at a named place. Rules go into AdAvailabilityParametersLib
 * first, AddPlacement copies the ones a model names into a spec, and
 * IsAdModuleByPlacementAvailable asks that spec. Since specs hold copies, a rule or base placement
 * replaced later doesn't change the placements already built from it.
 */
#include "services/ads/ad_placements.h"

#include "core/logging/custom_debug.h"

void AdAvailabilityParametersLib::Add(const AdAvailabilityParameter& rule) {
  const auto [place, isNew] = rules_[rule.ParameterModule].insert_or_assign(rule.ParameterName, rule);
  if (!isNew)
    CustomDebug::LogWarning("Update {} placement {} availability", NameOf(rule.ParameterModule), rule.ParameterName);
}
const AdAvailabilityParameter& AdAvailabilityParametersLib::GetAdAvailabilityParameter(AdModule module,
                                                                                       const std::string& name) const {
  const auto rules = rules_.find(module);
  if (rules == rules_.end() || !rules->second.contains(name))
    throw std::out_of_range(fmt::format("no condition {} for {}", name, NameOf(module)));
  return rules->second.at(name);
}

// all_of stops at the first refusal, so the checker is asked only when every rule has passed. A
// spec with neither rules nor checker is available.
bool AdPlacementSpec::IsAvailable() const {
  return std::ranges::all_of(AdAvailabilityParameters,
                             [&](const auto& rule) { return rule.IsAvailable(PlacementName); }) &&
         (!PlacementAvailabilityChecker || PlacementAvailabilityChecker(PlacementName));
}

void AdPlacementsController::AddPlacement(const AdPlacementModel& model, const AdAvailabilityParametersLib& rules) {
  const auto& [module, name, existed, keys, checker] = model;
  AdPlacementSpec placement{module, name, {}, checker};
  auto& own = placement.AdAvailabilityParameters;
  for (const auto& key : keys) own.push_back(rules.GetAdAvailabilityParameter(module, key));
  if (!existed.empty()) {
    const AdPlacementSpec* base = Find(module, existed);
    if (!base)
      throw std::invalid_argument(fmt::format("{} placement with name {} doesn't exist", NameOf(module), name));
    own.insert(own.end(), base->AdAvailabilityParameters.begin(), base->AdAvailabilityParameters.end());
    if (!checker)
      placement.PlacementAvailabilityChecker = base->PlacementAvailabilityChecker;
    else if (base->PlacementAvailabilityChecker)
      placement.PlacementAvailabilityChecker = [checker,
                                                inherited = base->PlacementAvailabilityChecker](const auto& p) {
        // Both checkers run even when the first one refuses, so neither misses a call.
        const bool isAllowed = checker(p);
        return inherited(p) && isAllowed;
      };
  }
  // The sort is stable: at equal priority a placement's own rules come before the inherited ones.
  // Own priorities 1, 0 and an inherited 0 end up as own 0, inherited 0, own 1.
  std::ranges::stable_sort(own, {}, &AdAvailabilityParameter::Priority);
  // The lookups that throw come before this, so a refused model leaves placements_ as it was.
  placements_[module].insert_or_assign(name, placement);
}

const AdPlacementSpec* AdPlacementsController::Find(AdModule module, const std::string& name) const {
  const auto ofModule = placements_.find(module);
  if (ofModule == placements_.end()) return nullptr;
  const auto found = ofModule->second.find(name);
  return found == ofModule->second.end() ? nullptr : &found->second;
}

bool AdPlacementsController::IsAdModuleByPlacementAvailable(AdModule module, const std::string& name) {
  if (const auto* placement = Find(module, name)) return placement->IsAvailable();
  const bool isKnown = placements_.contains(module);
  if (isKnown && module == AdModule::Interstitial)
    CustomDebug::LogWarning("Can't find {} placement for {}. Default placements configuration will be used",
                            NameOf(module), name);
  if (!Find(module, AdPlacementType::DefaultPlacement)) {
    CustomDebug::LogError("Can't find {} placement for {}", NameOf(module),
                          isKnown ? AdPlacementType::DefaultPlacement : name);
    return false;
  }
  // No keys are given, so the empty library is never searched. The new spec is kept, which lets
  // later calls find it at once.
  AddPlacement({module, name, AdPlacementType::DefaultPlacement}, {});
  return Find(module, name)->IsAvailable();
}

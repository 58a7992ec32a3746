#pragma once
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "services/ads/ad_types.h"

struct AdPlacementType {
  static constexpr auto BeforeResult = "BeforeResult", AfterResult = "AfterResult", InGameRestart = "InGameRestart",
                        DefaultPlacement = "Default",
                        DefaultPlacementWithoutTimeAndMinLevelLimit = "Default_WithoutTimeAndMinLevelLimit",
                        DefaultCrossPromoPlacement = "DefaultCrossPromo";
};

using AdCheck = std::function<bool(const std::string& placement)>;

// A named condition for ads of one kind.
struct AdAvailabilityParameter {
  AdModule ParameterModule;
  std::string ParameterName;
  AdCheck IsAvailable;
  int Priority = 0;  // lower ones are asked first
};

class AdAvailabilityParametersLib {
 public:
  void Add(const AdAvailabilityParameter& rule);  // takes the place of one with the same name
  const AdAvailabilityParameter& GetAdAvailabilityParameter(AdModule module, const std::string& name) const;

 private:
  std::map<AdModule, std::map<std::string, AdAvailabilityParameter>> rules_;
};

// A place in the game where an ad may come: as others describe it, and with its conditions.
struct AdPlacementModel {
  AdModule PlacementModule;
  std::string PlacementName;
  std::string ExistedPlacementName = {};  // whose conditions it takes over
  std::vector<std::string> AvailabilityParametersKeys = {};
  AdCheck PlacementAvailabilityChecker = {};
};
struct AdPlacementSpec {
  AdModule PlacementModule;
  std::string PlacementName;
  std::vector<AdAvailabilityParameter> AdAvailabilityParameters;
  AdCheck PlacementAvailabilityChecker;  // the last word
  bool IsAvailable() const;
};

class AdPlacementsController {
 public:
  void AddPlacement(const AdPlacementModel& model, const AdAvailabilityParametersLib& rules);
  // A placement that nobody described is like its kind's "Default".
  bool IsAdModuleByPlacementAvailable(AdModule module, const std::string& name);

 private:
  const AdPlacementSpec* Find(AdModule module, const std::string& name) const;
  std::map<AdModule, std::map<std::string, AdPlacementSpec>> placements_;
};

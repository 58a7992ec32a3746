#pragma once
#include "engine/time/task.h"
#include "services/analytics/apps_flyer_attribution.h"

struct InGameAbTestData;

// The pace of interstitials for players who came from some source.
struct MediaSourceConfig {
  struct Pace {
    bool IsActive = false;
    float FirstInterstitialDelay = 0, InterstitialCooldown = 0;  // seconds
    REFLECT(Pace, IsActive, (FirstInterstitialDelay, .min = 0, .max = 1e6),
            (InterstitialCooldown, .min = 0, .max = 1e6))
  };
  std::string MediaSourceName;
  Pace AndroidInterstitialConfig;  // of this platform; the list has one for another too
  REFLECT(MediaSourceConfig, MediaSourceName, AndroidInterstitialConfig)
};
struct MediaSourcesConfig {
  std::string MediaSourceConfigsJson;
  REFLECT(MediaSourcesConfig, (MediaSourceConfigsJson, .remote = "MediaSourceConfigs"))
  std::vector<MediaSourceConfig> MediaSourceConfigs() const;  // none while the text makes no sense
};

// Finds out where the player came from, and sets the pace for those.
class AdDataOverrides {
 public:
  static constexpr auto AttributionDataKey = "attribution_data";
  AdDataOverrides(const AppsFlyerAttribution& attribution, InGameAbTestData& adSettings,
                  const MediaSourcesConfig& mediaSources)
      : attribution_(attribution), adSettings_(adSettings), mediaSources_(mediaSources) {}

  Task<> Initialize();  // waits for the answer of the attribution service, if need be for ever

 private:
  void MergeAttributionAndSave();
  void ApplyAdOverrides(const MediaSourceConfig& entry) const;
  const AppsFlyerAttribution& attribution_;
  InGameAbTestData& adSettings_;
  const MediaSourcesConfig& mediaSources_;
  AttributionData attributionData_;  // of all launches together
};

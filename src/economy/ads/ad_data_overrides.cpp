/*
 * Sets the pace of interstitials by the media source that brought the player. Initialize loads the
 * saved attribution, waits for the service, merges and saves, and only then looks for the source's
 * entry in the remote list. Without a matching, active entry the ad settings stay untouched.
 */
#include "economy/ads/ad_data_overrides.h"

#include "core/prefs/custom_prefs.h"
#include "economy/ads/in_game_ab_test_data.h"
#include "engine/reflect/outside_text.h"
#include "engine/time/waits.h"

std::vector<MediaSourceConfig> MediaSourcesConfig::MediaSourceConfigs() const {
  std::vector<MediaSourceConfig> configs;
  if (!ReadOutsideText("MediaSourceConfigs", MediaSourceConfigsJson, configs)) configs.clear();
  return configs;
}

Task<> AdDataOverrides::Initialize() {
  // Loaded before the merge, so that what earlier launches saved takes part in it.
  attributionData_ = CustomPrefs::GetObjectValue(AttributionDataKey, attributionData_);
  co_await Until([this] { return attribution_.HasReceivedAttribution(); });
  MergeAttributionAndSave();
  const auto configs = mediaSources_.MediaSourceConfigs();
  const auto found = std::ranges::find(configs, attributionData_.mediaSource, &MediaSourceConfig::MediaSourceName);
  if (found != configs.end()) ApplyAdOverrides(*found);
}
void AdDataOverrides::MergeAttributionAndSave() {
  attributionData_.Merge(attribution_);
  CustomPrefs::SetObjectValue(AttributionDataKey, attributionData_);
}
void AdDataOverrides::ApplyAdOverrides(const MediaSourceConfig& entry) const {
  const auto& pace = entry.AndroidInterstitialConfig;
  if (!pace.IsActive) return;
  // Fractions of a second are cut off: 30.9 becomes 30.
  adSettings_.InterstitialsCooldownOverride = std::trunc(pace.InterstitialCooldown);
  adSettings_.FirstInterstitialDelay = std::trunc(pace.FirstInterstitialDelay);
  adSettings_.IsMediaSourceConfigApplied = true;
}

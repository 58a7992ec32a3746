/*
 * Turns what is known of an ad and its revenue into one line of JSON, with the keys in the order
 * written here.
 */
#include "services/ads/max_utils.h"

#include <nlohmann/json.hpp>

#include "core/platform/build_version.h"

std::string MaxUtils::GetRevenueInfo(AdModule adModule, const SdkAd& ad, const std::string& countryCode) {
  const nlohmann::ordered_json info{{"ad_format", NameOf(adModule)},
                                    {"country_code", countryCode},
                                    {"id", ad.creativeId},
                                    {"max_ad_unit_id", ad.adUnitId},
                                    {"network_name", ad.networkName},
                                    {"revenue", fmt::format("{}", ad.revenue.value_or(0))},
                                    {"third_party_ad_placement_id", ad.placement},
                                    {"app_version", kBuildVersion}};
  // A broken UTF-8 sequence in one of the texts is replaced; by default dump would throw.
  return info.dump(-1, ' ', false, nlohmann::ordered_json::error_handler_t::replace);
}

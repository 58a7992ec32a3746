#pragma once
#include "services/ads/ads_sdk.h"

namespace MaxUtils {
// What an ad has earned, as JSON whose values are all texts.
std::string GetRevenueInfo(AdModule adModule, const SdkAd& ad, const std::string& countryCode);
}  // namespace MaxUtils

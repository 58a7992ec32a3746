#include "services/ads/ads_sdk.h"

#include "services/outside_service.h"

Task<bool> LocalAdsSdk::Initialize(Start) { co_return co_await Outside::Ask(OutsideService::Ads); }

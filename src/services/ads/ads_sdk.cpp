/*
 * Plays a local video where an ad is asked for and turns how it ended into an AdActionResultType.
 */
#include "services/ads/ads_sdk.h"

#include "core/util/outside_service.h"
#include "engine/scene/node.h"
#include "services/ads/local_video.h"

Task<bool> LocalAdsSdk::Initialize(Start) { co_return co_await Outside::Ask(OutsideService::Ads); }

Task<AdActionResultType> LocalAdsSdk::ShowRewardedVideo(std::string) {
  constexpr double kPatience = 5;
  if (!(co_await Within(kPatience, Outside::Ask(OutsideService::Ads))).value_or(false))
    co_return AdActionResultType::NotAvailable;
  const Ref<LocalVideo> video = LocalVideo::Open();
  // The video can also vanish during the wait; that ends it and counts as Error.
  co_await Until([&] { return !video || video->IsOver(); });
  if (!video) co_return AdActionResultType::Error;
  const bool isWatched = video->IsWatched();
  video->GetNode().Destroy();
  co_return isWatched ? AdActionResultType::Success : AdActionResultType::Skip;
}

/*
 * Decides whether the player may be asked for a rating, and opens the store page. A new
 * application version allows the request again and clears its count, while a page that opened ends
 * it. The request also depends on the session, the matches finished and a running ad.
 */
#include "ui/offers/rate_me_manager.h"

#include "core/game_events.h"
#include "core/platform/store_page.h"
#include "economy/ads/custom_advertising_manager.h"
#include "economy/record/statistics_manager.h"
#include "engine/platform/links.h"
#include "engine/scene/services.h"
#include "services/remote_config/remote_config_service.h"

template struct Registered<RateMeManager>;

void RateMeManager::Construct(Services& services) {
  customAdvertisingManager_ = services.Find<CustomAdvertisingManager>();
  remoteConfigService_ = services.Find<RemoteConfigService>();
}
void RateMeManager::OnEnable() {
  if (remoteConfigService_) remoteConfigService_->Bind(*this);
  Listen(GameEvents::OnApplicationVersionChanged, [this] {
    isRateMeAvailable_ = true;
    StatisticsManager::Instance()->RateUsShownCount = 0;
  });
  IsRateUsShownInSession = false;
}
void RateMeManager::OnDisable() {
  // Pairs with the Bind in OnEnable.
  if (remoteConfigService_) remoteConfigService_->Unbind(this);
}

bool RateMeManager::IsRateMeAvailable() const {
  const auto record = StatisticsManager::Instance();
  const int shown = record->RateUsShownCount;
  // Without an advertising manager no ad counts as showing, so the request stays possible.
  const bool isAdShowing = customAdvertisingManager_ && customAdvertisingManager_->IsFullScreenAdShowing();
  if (!StorePage::IsKnown() || !isRateMeAvailable_ || shown >= RateUsShownCountMax || IsRateUsShownInSession ||
      isAdShowing)
    return false;
  // The first request waits for a total of finished matches. Once it has been shown, only the
  // matches of this session count.
  return shown > 0 ? record->SessionMatchesFinished >= MinMatchesForShowingRateUsInSession
                   : record->MatchesFinished >= RateUsPopupLevel;
}
void RateMeManager::RateAppAction() {
  // If the link can't be opened, the request stays available.
  if (Links::Open(StorePage::Instance().storePageLink)) isRateMeAvailable_ = false;
}

/*
 * Joins the game's requests for ads to the controllers that carry them out. InitializeService
 * reads the tuned data, hands the services to the controllers, fills the rules and placements, and
 * only then starts the services. A request passes the network and availability checks before a
 * full-screen ad is shown; the controllers' events come back through Controller_OnAdShow and
 * Controller_OnAdHide. The wish for a banner is kept apart from its being on the screen, and
 * UpdateBanner brings the two together after locks, unlocks and full-screen ads.
 */
#include "services/ads/advertising_manager.h"

#include "core/platform/network_reachability_handler.h"
#include "engine/time/clock.h"
#include "services/ads/inactivity_timer.h"
#include "services/ads/rewarded_video_placements.h"
#include "services/consent/user_consent_manager.h"

using enum AdModule;

namespace {
bool IsKnown(AdModule module) {
  // Compared for equality, so None, or several kinds joined in one value, is refused too.
  const bool isKnown = module == RewardedVideo || module == Interstitial || module == Banner;
  if (!isKnown) CustomDebug::LogError("{} is not implemented!", NameOf(module));
  return isKnown;
}
}  // namespace

// The handlers capture this, so the manager must stay at its address. subscriptions_ is the last
// member and so is destroyed first, while the controllers it refers to still exist.
AdvertisingManager::AdvertisingManager(AdvertisingManagerSettings settings) : settings_(std::move(settings)) {
  for (AdvertisingController* controller :
       std::initializer_list<AdvertisingController*>{&interstitials_, &banners_, &videos_, &crossPromo_}) {
    subscriptions_.push_back(controller->OnAdShow.Subscribe(
        [this](AdModule module, const AdReport& report) { Controller_OnAdShow(module, report); }));
    subscriptions_.push_back(controller->OnAdHide.Subscribe(
        [this](AdModule module, const AdReport& report) { Controller_OnAdHide(module, report); }));
  }
}

// ---- start ----
Task<> AdvertisingManager::InitializeService() {
  if (!settings_.AdvertisingInfo) {
    CustomDebug::LogError("Advertising Manager initialization failed!");
    co_return;
  }
  // Subscribed before the start at the end of this method, so that its outcome is heard.
  subscriptions_.push_back(OnInitialized.Subscribe([](InitializationStatus status) {
    if (status == InitializationStatus::Failed)
      return CustomDebug::LogError("Advertising Manager initialization failed!");
    if (status != InitializationStatus::Warning) CustomDebug::Log("Advertising Manager initialized!");
  }));
  // Hiding by this path also clears isNeedShowBanner_, so the next UpdateBanner does not bring the
  // banner back; it takes a new request.
  subscriptions_.push_back(Info().OnPersonalDataDeletingDetect.Subscribe([this] { TryHideAdByModule(Banner); }));
  subscriptions_.push_back(
      Info().OnPlayerLevelUpdate.Subscribe([this] { TryShowAdByModule(Banner, AdPlacementType::DefaultPlacement); }));
  ReadAbTestData();

  std::vector<IAdvertisingService*> services;
  std::ranges::copy_if(settings_.AdServices, std::back_inserter(services),
                       &IAdvertisingService::IsSupportedByCurrentPlatform);
  // The controllers get the services before these are started, as they gather the modules of
  // services that have started.
  interstitials_.Initialize(services);
  banners_.Initialize(services);
  videos_.Initialize(services);
  crossPromo_.Initialize(services);

  FillPreDefinedAvailabilityParameters();
  // AddPlacement below is given rules_, so the predefined rules and those from the settings go in
  // first.
  for (const auto& rule : settings_.AdAvailabilityParameters) rules_.Add(rule);
  FillPreDefinedPlacements();
  for (const auto& placement : settings_.AdvertisingPlacements) placements_.AddPlacement(placement, rules_);
  co_await Initialize({services.begin(), services.end()});
}

void AdvertisingManager::ReadAbTestData() {
  for (auto* data : settings_.AbTestData) {
    // Separate checks, not a chain of else, because one object may be of several kinds. Of two
    // in-game or cross-promo sources the later one wins, but a placement with two reward settings
    // throws. Running this a second time would throw as well if there are any reward settings.
    if (auto* inGame = dynamic_cast<IInGameAdvertisingAbTestData*>(data)) inGameData_ = inGame;
    if (auto* crossPromo = dynamic_cast<ICrossPromoAdvertisingAbTestData*>(data)) crossPromoData_ = crossPromo;
    if (const auto* rewards = dynamic_cast<const IAbTestRewardSettingsData*>(data))
      for (const auto& [placement, schedule] : rewards->GetRewardsSettings())
        if (!rewardsSettings_.emplace(placement, schedule).second)
          throw std::invalid_argument(fmt::format("two reward settings for {}", placement));
  }
}
IAdvertisingNecessaryInfo& AdvertisingManager::Info() const {
  if (settings_.AdvertisingInfo) return *settings_.AdvertisingInfo;
  throw std::logic_error("Empty value for advertisingNecessaryInfo. You should call Initialize before use them.");
}
IInGameAdvertisingAbTestData& AdvertisingManager::InGameData() const {
  if (inGameData_) return *inGameData_;
  throw std::logic_error("Empty value for inGameAdvertisingAbTestData.");
}
ICrossPromoAdvertisingAbTestData& AdvertisingManager::CrossPromoData() const {
  if (crossPromoData_) return *crossPromoData_;
  throw std::logic_error("Empty value for advertisingAbTestData.");
}

bool AdvertisingManager::IsConsentAvailable() const { return UserConsentManager::Instance().GdprConsent(); }
void AdvertisingManager::AvailableServicesChanged(IInitializable& service, bool added) {
  // This is the concrete class of the object, so GetService finds a service by its exact type and
  // not by a base. For the same reason two services of one class cannot be told apart, and the
  // second throws.
  const std::type_index type = typeid(service);
  if (!added)
    availableServices_.erase(type);
  else if (!availableServices_.emplace(type, &service).second)
    throw std::logic_error(fmt::format("a second service of type {}", TypeName(typeid(service))));
}

// ---- requests ----
bool AdvertisingManager::IsFullScreenAdShowing() const {
  // Banners are left out, so one on the screen does not stop a full-screen ad from being asked
  // for.
  return interstitials_.IsShowing() || videos_.IsShowing() || crossPromo_.IsShowing();
}
bool AdvertisingManager::IsAdModuleByPlacementAvailable(AdModule module, const std::string& placement) {
  return IsKnown(module) && !IsFullScreenAdShowing() && placements_.IsAdModuleByPlacementAvailable(module, placement);
}
RewardedVideoPlacementSettings AdvertisingManager::GetPlacementSettings(const std::string& placement) const {
  return RewardedVideoPlacements::GetSettings(rewardsSettings_, placement, Info().CurrentPlayerLevel());
}

void AdvertisingManager::TryShowAdByModule(AdModule module, const std::string& placement, const AdCallback& callback) {
  if (module == Banner) ShowAdByModule(module, placement, callback);
  // Asked before availability, so that a player without a network hears NoInternet and not
  // NotAvailable.
  if (!NetworkReachabilityHandler::IsOnline()) {
    ReportOffline(module, placement);
    if (callback) callback(AdActionResultType::NoInternet);
  } else if (IsAdModuleByPlacementAvailable(module, placement)) {
    ShowAdByModule(module, placement, callback);
  } else if (callback) {
    callback(AdActionResultType::NotAvailable);
  }
}
void AdvertisingManager::ShowAdByModule(AdModule module, const std::string& placement, const AdCallback& callback) {
  OnAdBeforeShow.Raise(module);
  if (module == Banner) {
    // Stays set even if the banner is not allowed now, and the placement is kept with it: a later
    // UpdateBanner needs both to bring the banner up without a new request.
    isNeedShowBanner_ = true;
    banners_.SetPlacement(placement);
    return UpdateBanner(placement, callback);
  }
  // Only the view goes; isNeedShowBanner_ is untouched, so the banner can return when the
  // full-screen ad ends or fails.
  banners_.HideBanner({});
  if (module == RewardedVideo)
    videos_.ShowVideo(placement, callback);
  else
    interstitials_.ShowInterstitial(placement, callback);
}
void AdvertisingManager::ReportOffline(AdModule module, const std::string& placement) {
  // Reports only when the placement differs from the last one reported: asking for A, A, B, A
  // sends three reports, all but the second. Other kinds of ads stop at the first test and leave
  // the remembered placement alone.
  if (module == RewardedVideo && std::exchange(lastOfflinePlacement_, placement) != placement)
    videos_.SendAdAvailabilityCheck(placement, false);
}

void AdvertisingManager::TryHideAdByModule(AdModule module, const AdCallback& callback) {
  if (!IsKnown(module)) return;
  if (module == Banner) {
    isNeedShowBanner_ = false;
    return banners_.HideBanner(callback);
  }
  // The callback is told before the throw, since nothing after it would run.
  if (callback) callback(AdActionResultType::Error);
  throw std::logic_error(module == RewardedVideo ? "HideRewardedVideo method for IRewardedVideo not implemented"
                                                 : "HideInterstitial method for IInterstitial not implemented");
}

void AdvertisingManager::LockAd(AdModule module, const std::string& reason) {
  lockReasons_.at(module).push_back(reason);
  if (module == Banner) UpdateBanner(banners_.AdvertisingPlacement());
}
void AdvertisingManager::UnlockAd(AdModule module, const std::string& reason) {
  auto& reasons = lockReasons_.at(module);
  // Removes one entry, so a reason given twice still holds after one call. An unknown reason
  // changes nothing, but a module without a list makes at() throw.
  if (const auto found = std::ranges::find(reasons, reason); found != reasons.end()) reasons.erase(found);
  if (module == Banner) UpdateBanner(banners_.AdvertisingPlacement());
}
void AdvertisingManager::UpdateBanner(const std::string& placement, const AdCallback& callback) {
  if (isNeedShowBanner_ && IsAdModuleByPlacementAvailable(Banner, placement))
    banners_.ShowBanner(placement, callback);
  else
    banners_.HideBanner({});
}

// ---- what the ads tell ----
void AdvertisingManager::Controller_OnAdShow(AdModule module, const AdReport& report) {
  OnAdShow.Raise(module, report.result);
  if (module == Interstitial && report.result == AdActionResultType::Success) ++interstitialTimesShown_;
  // A full-screen show hid the banner beforehand, so a failed one has to bring it back here.
  // UpdateBanner refuses while IsFullScreenAdShowing() is true, so the banner returns only if the
  // controller has cleared its flag before raising the event.
  if (module != Banner && report.result == AdActionResultType::Error) UpdateBanner(banners_.AdvertisingPlacement());
}
void AdvertisingManager::Controller_OnAdHide(AdModule module, const AdReport& report) {
  // The banner's own hiding is left out, because UpdateBanner may itself call HideBanner and the
  // two could go round in a circle.
  if (module != Banner) UpdateBanner(banners_.AdvertisingPlacement());
  OnAdHide.Raise(module, report.result);
  const double now = Clock::Main().RealNow();
  // Taken when the ad closes, so its own length does not use up the time counted from here. Before
  // the first one the value is minus infinity, which makes the time passed infinite.
  if (module == RewardedVideo) lastVideo_ = now;
  if (module != Interstitial) return;
  // The controller keeps the placement of its last show, so it can still be read after the ad has
  // ended.
  if (interstitials_.AdvertisingPlacement() == AdPlacementType::AfterResult) lastAfterResult_ = now;
  if (interstitials_.AdvertisingPlacement() == AdPlacementType::InGameRestart) lastInGameRestart_ = now;
}

void AdvertisingManager::CreateInactivityTimer(std::function<bool()> checkCondition) {
  InactivityTimer::Instance()->UpdateTimerCondition = std::move(checkCondition);
}
float AdvertisingManager::InactivityTime() {
  // Looks without creating: until CreateInactivityTimer or other code has made the timer, the idle
  // time is 0.
  const auto timer = InactivityTimer::InstanceIfExist();
  return timer ? timer->InactivityTime() : 0;
}

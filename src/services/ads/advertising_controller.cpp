/*
 * Connects requests for ads to the modules of the services and brings the outcome back. Initialize
 * subscribes to the services, and a module joins modules_ only when its service then reports
 * success. A request stores its placement and callback, sets isShowing_ and calls a ready module.
 * The module's events later clear that flag and reach the caller through Answer: a banner answers
 * at its show, the other kinds at their hide or at a failed show.
 */
#include "services/ads/advertising_controller.h"

#include "core/logging/custom_debug.h"
#include "core/prefs/custom_prefs.h"
#include "engine/platform/preferences.h"
#include "engine/time/clock.h"
#include "services/analytics/common_events.h"

namespace {
// Analytics hears of banners only what they earn.
bool IsTold(const IAdvertisingService& service, AdModule module) {
  // Whatever their kind, hides and clicks of crosspromo are left out too; impression data doesn't
  // pass this check.
  return service.ServiceName() != "crosspromo" && module != AdModule::Banner;
}
}  // namespace

void AdvertisingController::Initialize(const std::vector<IAdvertisingService*>& services) {
  for (auto* service : services) {
    const auto modules = service->SupportedAdsModules();
    const auto found = std::ranges::find_if(modules, [this](const auto* module) { return IsMine(*module); });
    if (found == modules.end()) continue;
    // Only the first fitting module of a service is used. The lambda below holds a reference to
    // it, so the module must outlive the subscription.
    EventAdsImplementor& module = **found;
    auto& kept = subscriptions_[service];
    kept.push_back(
        service->OnServiceInitialized.Subscribe([this, &module](IInitializable&, InitializationStatus status) {
          if (status != InitializationStatus::Success || std::ranges::find(modules_, &module) != modules_.end()) return;
          LogInfo("[AdvertisingController]: Success!");
          modules_.push_back(&module);
        }));
    kept.push_back(module.OnAdClick.Subscribe([this](auto&&... event) { Module_OnAdClick(event...); }));
    kept.push_back(module.OnAdShow.Subscribe([this](auto&&... event) { Module_OnAdShow(event...); }));
    kept.push_back(module.OnAdHide.Subscribe([this](auto&&... event) { Module_OnAdHide(event...); }));
    kept.push_back(module.OnImpressionDataReceive.Subscribe([](AdModule, const AdImpression& ad) {
      CommonEvents::SendImpressionData(ad.networkName, ad.impressionJsonData, ad.adIdentifier, ad.revenue);
    }));
  }
}

// A refusal leaves placement_ and callback_ to the ad that is running, so the caller then has to
// answer its own callback directly. After true, the reply goes through Answer.
bool AdvertisingController::Begin(const std::string& placement, const AdCallback& callback) {
  if (isShowing_ || modules_.empty()) return false;
  placement_ = placement;
  callback_ = callback;
  return true;
}
void AdvertisingController::Answer(AdActionResultType result) {
  // The callback is taken out before it runs, so it can ask for a new ad without losing the new
  // callback, and a second Answer does nothing.
  if (const auto callback = std::exchange(callback_, nullptr)) callback(result);
}

void AdvertisingController::Module_OnAdShow(IAdvertisingService& service, AdModule module, const AdReport& report) {
  // Only a failed show ends the request here; after a good one the answer waits for the hide.
  // isShowing_ is cleared first so that the callback can start another ad.
  if (report.result == AdActionResultType::Error) {
    isShowing_ = false;
    Answer(report.result);
  }
  CustomDebug::Log("On {} AdShow: AdType = {}; AdId = {}; Result = {}; Error: {}; Delay = {}", service.ServiceName(),
                   NameOf(module), report.adIdentifier, NameOf(report.result), report.error, report.delay);
  OnAdShow.Raise(module, report);
}
void AdvertisingController::Module_OnAdHide(IAdvertisingService& service, AdModule module, const AdReport& report) {
  // Comes before the answer, whose callback may start a new ad and overwrite placement_.
  if (IsTold(service, module)) CommonEvents::SendAdHide(module, report.result, placement_, report.data);
  isShowing_ = false;
  CustomDebug::Log("On {} AdHide: AdType = {}; AdId = {}; Result = {}; Error: {};", service.ServiceName(),
                   NameOf(module), report.adIdentifier, NameOf(report.result), report.error);
  OnAdHide.Raise(module, report);
  Answer(report.result);
}
void AdvertisingController::Module_OnAdClick(IAdvertisingService& service, AdModule module,
                                             const AdReport& report) const {
  if (IsTold(service, module)) CommonEvents::SendAdClick(module, placement_, report.data);
  CustomDebug::Log("On {} AdClick: AdType = {}; AdId = {};", service.ServiceName(), NameOf(module),
                   report.adIdentifier);
}

// ---- interstitials ----
bool InterstitialController::IsMine(const EventAdsImplementor& module) const {
  return dynamic_cast<const InterstitialModuleImplementor*>(&module);
}
void InterstitialController::ShowInterstitial(const std::string& placement, const AdCallback& callback) {
  auto* ready = FindReady(&InterstitialModuleImplementor::IsInterstitialAvailable);
  if (!Begin(placement, callback)) {
    if (callback) callback(AdActionResultType::NotAvailable);
    return;
  }
  if (!ready) return Answer(AdActionResultType::NotAvailable);
  // Set before the module is called: one that reports failure at once, inside ShowInterstitial,
  // clears the flag, and setting it afterwards would block later ads.
  isShowing_ = true;
  ready->ShowInterstitial(placement);
  CustomPrefs::SetBool(IsFirstInterstitialShownKey, true);
  CommonEvents::SendAdShow(AdModule::Interstitial, AdActionResultType::Success, placement,
                           InterstitialDataContainer::Data);
}

// ---- rewarded videos ----
bool RewardedVideoController::IsMine(const EventAdsImplementor& module) const {
  return dynamic_cast<const RewardedVideoModuleImplementor*>(&module);
}
void RewardedVideoController::SendAdAvailabilityCheck(const std::string& placement, bool isAdAvailable) const {
  if (!modules_.empty()) CommonEvents::SendAdAvailabilityCheck(AdModule::RewardedVideo, isAdAvailable, placement);
}
void RewardedVideoController::ShowVideo(const std::string& placement, const AdCallback& callback) {
  auto* ready = FindReady(&RewardedVideoModuleImplementor::IsVideoAvailable);
  const bool isSamePlacement = std::exchange(lastPlacement_, placement) == placement;
  // The first failed try at a new placement isn't reported, the second in a row is, and further
  // ones stay quiet. If "shop" follows "menu" and fails three times, only the second try sends a
  // check with false. Another placement or a started video begins this anew.
  notAvailableSent_ = notAvailableSent_ && isSamePlacement;
  const bool isFree = Begin(placement, callback);
  if (isFree && ready) {
    isShowing_ = true;
    SendAdAvailabilityCheck(placement, true);
    ready->ShowVideo(placement);
    CommonEvents::SendAdShow(AdModule::RewardedVideo, AdActionResultType::Success, placement,
                             RewardedDataContainer::Data);
    notAvailableSent_ = false;
    return;
  }
  if (isSamePlacement && !std::exchange(notAvailableSent_, true)) SendAdAvailabilityCheck(placement, false);
  if (isFree) return Answer(AdActionResultType::NotAvailable);
  if (callback) callback(AdActionResultType::NotAvailable);
}

// ---- banners ----
bool BannerController::IsMine(const EventAdsImplementor& module) const {
  return dynamic_cast<const BannerModuleImplementor*>(&module);
}
void BannerController::ShowBanner(const std::string& placement, const AdCallback& callback) {
  if (!placement.empty()) placement_ = placement;
  callback_ = callback;
  if (isShowing_) return Answer(AdActionResultType::Success);
  active_ = FindReady(&BannerModuleImplementor::IsBannerAvailable);
  if (!active_) return Answer(AdActionResultType::NotAvailable);
  isShowing_ = true;
  active_->ShowBanner(placement_);
}
void BannerController::HideBanner(const AdCallback& callback) {
  // ShowBanner sets active_ whenever it sets isShowing_, so the pointer can be used if the flag
  // was true. Hiding when no banner is up is a Success as well.
  if (std::exchange(isShowing_, false)) std::exchange(active_, nullptr)->HideBanner();
  if (callback) callback(AdActionResultType::Success);
}
void BannerController::Module_OnAdShow(IAdvertisingService& service, AdModule module, const AdReport& report) {
  AdvertisingController::Module_OnAdShow(service, module, report);
  // Answers at the show, since a banner stays up. After an Error the base has already used the
  // stored callback.
  Answer(report.result);
}

// ---- ads for other games ----
namespace {
constexpr auto kShownKey = "interstitialTimesShown", kFirstShownKey = "interstitialFirstShown";
int UnixSeconds() {
  return static_cast<int>(
      std::chrono::duration_cast<std::chrono::seconds>(Clock::Main().UtcNow().time_since_epoch()).count());
}
}  // namespace

bool CrossPromoController::IsMine(const EventAdsImplementor& module) const {
  return dynamic_cast<const CrossPromoModuleImplementor*>(&module);
}
int CrossPromoController::CountInterstitialShownPerDay() const { return Preferences::Main().GetInt(kShownKey, 0); }
void CrossPromoController::UpdateInterstitialDailyData() {
  constexpr std::int64_t kDay = 86400;
  // The day counts from the first ad shown and not from midnight: exactly 86400 seconds later the
  // count still stands, and one second more clears it. With no time stored, -1 makes the gap huge
  // and the count 0. Subtracting in 64 bits can't overflow here.
  if (std::int64_t{UnixSeconds()} - Preferences::Main().GetInt(kFirstShownKey, -1) > kDay)
    Preferences::Main().SetInt(kShownKey, 0);
}
bool CrossPromoController::IsInterstitialAvailable() {
  UpdateInterstitialDailyData();
  return FindReady(&CrossPromoModuleImplementor::IsInterstitialAvailable);
}
void CrossPromoController::ShowInterstitial(const std::string& placement, const AdCallback& callback) {
  if (!Begin(placement, callback)) {
    if (callback) callback(AdActionResultType::NotAvailable);
    return;
  }
  if (!IsInterstitialAvailable()) return Answer(AdActionResultType::NotAvailable);
  Preferences::Main().SetInt(kShownKey, CountInterstitialShownPerDay() + 1);
  isShowing_ = true;
  // Asks FindReady directly, because IsInterstitialAvailable would repeat the daily reset. When a
  // new day begins the stored first time is still the old one, so the count just set to 1 would
  // fall back to 0 and Module_OnAdShow would not store the new time.
  FindReady(&CrossPromoModuleImplementor::IsInterstitialAvailable)->ShowInterstitial();
}
void CrossPromoController::Module_OnAdShow(IAdvertisingService& service, AdModule module, const AdReport& report) {
  AdvertisingController::Module_OnAdShow(service, module, report);
  if (CountInterstitialShownPerDay() == 1) Preferences::Main().SetInt(kFirstShownKey, UnixSeconds());
}

#pragma once
#include <typeindex>

#include "core/logging/custom_debug.h"
#include "engine/reflect/type_name.h"
#include "services/ads/ad_placements.h"
#include "services/ads/advertising_controller.h"
#include "services/ads/advertising_info.h"

// Whom the advertising manager works with.
struct AdvertisingManagerSettings {
  std::vector<IAdvertisingService*> AdServices = {};
  IAdvertisingNecessaryInfo* AdvertisingInfo = nullptr;
  std::vector<IAdvertisingAbTestData*> AbTestData = {};
  std::vector<AdAvailabilityParameter> AdAvailabilityParameters = {};
  std::vector<AdPlacementModel> AdvertisingPlacements = {};
};

// Starts the services that serve ads and answers every request for one: whether it may come now, who has one ready,
// how it ended. Keeps the banner on the screen while it is wanted and allowed.
class AdvertisingManager : public ServicesInitializer {
 public:
  explicit AdvertisingManager(AdvertisingManagerSettings settings);

  Event<AdModule> OnAdBeforeShow;
  Event<AdModule, AdActionResultType> OnAdShow, OnAdHide;

  Task<> InitializeService();  // also ends while the services still start

  void TryShowAdByModule(AdModule module, const std::string& placement, const AdCallback& callback = {});
  void TryHideAdByModule(AdModule module, const AdCallback& callback = {});  // only the banner can be hidden
  bool IsAdModuleByPlacementAvailable(AdModule module, const std::string& placement);
  RewardedVideoPlacementSettings GetPlacementSettings(const std::string& placement) const;
  // No ad of that kind comes while there is a reason against it. One given twice is to be taken back twice.
  void LockAd(AdModule module, const std::string& reason);
  void UnlockAd(AdModule module, const std::string& reason);
  bool IsFullScreenAdShowing() const;

  template <class T>
  T* GetService() const {  // one that has started
    const auto found = availableServices_.find(typeid(T));
    if (found != availableServices_.end()) return static_cast<T*>(found->second);
    CustomDebug::LogError("Service with type {} is empty", TypeName(typeid(T)));
    return nullptr;
  }

  static void CreateInactivityTimer(std::function<bool()> checkCondition);
  static float InactivityTime();
  float InactivityTimeInterstitials() const { return InGameData().delayBetweenInactivityInterstitials; }

 protected:
  bool IsConsentAvailable() const override;
  void AvailableServicesChanged(IInitializable& service, bool added) override;

  virtual void FillPreDefinedAvailabilityParameters();
  virtual void Controller_OnAdShow(AdModule module, const AdReport& report);
  virtual void Controller_OnAdHide(AdModule module, const AdReport& report);

  void AddRule(AdModule module, const std::string& name, AdCheck isAvailable, int priority = 0) {
    rules_.Add({module, name, std::move(isAvailable), priority});
  }
  bool IsBannerAvailable() const;
  static constexpr int kLast = std::numeric_limits<int>::max();

 private:
  void ReadAbTestData();
  void FillInterstitialRules();
  void FillPreDefinedPlacements();
  IAdvertisingNecessaryInfo& Info() const;
  IInGameAdvertisingAbTestData& InGameData() const;
  ICrossPromoAdvertisingAbTestData& CrossPromoData() const;

  bool IsFree(AdModule module) const;  // nothing covers the screen, and no lock
  bool IsInterstitialAvailable(const std::string& placement) const;
  bool IsCrossPromoTurn() const;
  bool IsRewardedCooldownOver() const;

  void ShowAdByModule(AdModule module, const std::string& placement, const AdCallback& callback);
  void ReportOffline(AdModule module, const std::string& placement);
  void UpdateBanner(const std::string& placement, const AdCallback& callback = {});

  AdvertisingManagerSettings settings_;
  IInGameAdvertisingAbTestData* inGameData_ = nullptr;
  ICrossPromoAdvertisingAbTestData* crossPromoData_ = nullptr;
  std::map<std::string, AbTestRvSettings> rewardsSettings_;
  std::map<std::type_index, IInitializable*> availableServices_;
  std::map<AdModule, std::vector<std::string>> lockReasons_{
      {AdModule::Banner, {}}, {AdModule::Interstitial, {}}, {AdModule::RewardedVideo, {}}};

  AdAvailabilityParametersLib rules_;
  AdPlacementsController placements_;
  InterstitialController interstitials_;
  BannerController banners_;
  RewardedVideoController videos_;
  CrossPromoController crossPromo_;

  bool isNeedShowBanner_ = false;  // it is wanted, though perhaps not allowed now
  std::string lastOfflinePlacement_;
  int interstitialTimesShown_ = 0;
  // Real seconds: no change of the calendar's clock moves them.
  static constexpr double kNever = -std::numeric_limits<double>::infinity();
  double lastVideo_ = kNever, lastAfterResult_ = kNever, lastInGameRestart_ = kNever;
  std::vector<Subscription> subscriptions_;
};

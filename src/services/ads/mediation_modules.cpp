/*
 * Wraps one ads library in a module for each kind of ad, turning the library's callbacks into the
 * events that the game listens to. A module subscribes in its constructor and is then driven by
 * those callbacks: a load that succeeds or fails, an ad that appears, is clicked, pays or goes
 * away. The two full-screen kinds share a cycle of load, show and load again, with a time limit
 * for ads that don't appear. The banner shares only the common base and is loaded, shown and
 * hidden on request.
 */
#include "services/ads/mediation_modules.h"

#include "core/scheduling/scheduler.h"
#include "engine/log.h"
#include "engine/time/clock.h"
#include "services/ads/max_settings.h"
#include "services/ads/max_utils.h"

namespace {
nlohmann::ordered_json ExtractInfo(const SdkAd& ad) {
  nlohmann::ordered_json info{{"network", ad.networkName}, {"creo_id", ad.creativeId}};
  // Left out when the library doesn't know it, so that unknown isn't taken for zero.
  if (ad.revenue) info["revenue"] = *ad.revenue;
  return info;
}

// What all kinds have in common: it knows when the library last answered, and passes on clicks and earnings.
template <class Base>
class SdkModule : public Base {
 public:
  SdkModule(IAdvertisingService& service, const SdkFamily& family, std::string adUnitId)
      : Base(service), family_(family), adUnitId_(std::move(adUnitId)) {
    // Callbacks() needs family_ and On needs subscriptions_; both are ready, since the members are
    // initialised before this body runs.
    On(Callbacks().loaded, [this](const SdkAd& ad) {
      Responded();
      // A success ends the row of failures, so the next failure is counted as the first again.
      retryAttempt_ = 0;
      OnLoaded(ad);
    });
    On(Callbacks().loadFailed, [this](const SdkAdError&) {
      Responded();
      // Counted before OnLoadFailed, which takes its pause from it: the first failure gives
      // RetryPause(1).
      ++retryAttempt_;
      OnLoadFailed();
    });
    On(Callbacks().revenuePaid,
       [this](const SdkAd& ad) { OnRevenuePaid(ad, static_cast<float>(ad.revenue.value_or(0))); });
  }

 protected:
  IAdsSdk& Sdk() const { return family_.sdk; }
  IAdsSdk::Callbacks& Callbacks() const { return Sdk().Of(this->Module()); }
  template <class T, class F>
  void On(Event<const T&>& event, F handler) {
    subscriptions_.push_back(event.Subscribe(std::move(handler)));
  }
  void Responded() { responseDate_ = Clock::Main().RealNow(); }
  // Milliseconds from the library's last answer to a load until now: answered at 10 s and shown at
  // 12.5 s gives 2500.
  int ShowDelay() const { return static_cast<int>(std::lrint((Clock::Main().RealNow() - responseDate_) * 1000)); }

  virtual void OnLoaded(const SdkAd&) {}
  virtual void OnLoadFailed() {}
  virtual void OnRevenuePaid(const SdkAd& ad, double told) {
    this->OnImpressionDataReceive.Raise(
        this->Module(),
        {ad.networkName, MaxUtils::GetRevenueInfo(this->Module(), ad, Sdk().CountryCode()), ad.adUnitId, told});
  }

  const SdkFamily family_;
  const std::string adUnitId_;
  int retryAttempt_ = 0;  // loads that failed in a row

 private:
  // Until the first answer comes, delays count from the making of the module.
  double responseDate_ = Clock::Main().RealNow();
  std::vector<Subscription> subscriptions_;
};

// Loads an ad, again and again until there is one, and anew after each show.
template <class Base>
class FullScreenModule : public SdkModule<Base> {
 public:
  FullScreenModule(IAdvertisingService& service, const SdkFamily& family, std::string adUnitId)
      : SdkModule<Base>(service, family, std::move(adUnitId)) {
    auto& told = this->Callbacks();
    this->On(told.displayed, [this](const SdkAd& ad) {
      // The ad has appeared, so the pending withdrawal must go, or it would end a show that is
      // going well.
      EndPatience();
      this->Invoke(this->OnAdShow, {.delay = this->ShowDelay(), .adIdentifier = ad.adUnitId});
    });
    this->On(told.displayFailed, [this](const SdkAdError& error) { OnDisplayFailed(error); });
    this->On(told.clicked, [this](const SdkAd& ad) {
      this->Invoke(this->OnAdClick, {.adIdentifier = ad.adUnitId, .data = ExtractInfo(ad)});
    });
    this->On(told.hidden, [this](const SdkAd& ad) {
      // The next ad is asked for before the game hears that this one has gone.
      Load();
      OnHidden(ad);
    });
  }

 protected:
  virtual void Load() = 0;
  virtual void OnHidden(const SdkAd& ad) = 0;
  void TellHidden(const SdkAd& ad, AdActionResultType result) {
    this->Invoke(this->OnAdHide, {.result = result, .adIdentifier = ad.adUnitId, .data = ExtractInfo(ad)});
  }
  void OnLoadFailed() override {
    Scheduler::Instance().CallMethodWithDelay(
        this, [this] { Load(); }, static_cast<float>(RetryPause(this->retryAttempt_)));
  }
  // An ad that doesn't appear soon never will: the game, silent and deaf meanwhile, must go on.
  void Show(const std::string& placementName) {
    constexpr float kPatience = 5;
    const bool isReady = this->Sdk().IsReady(this->Module());
    if (isReady) this->Sdk().Show(this->Module(), this->family_.isTold ? placementName : "");
    // An ad that isn't ready isn't shown, but goes through the same task with a delay of 0, so the
    // caller still gets its OnAdShow, with an error.
    patience_ = Scheduler::Instance().CallMethodWithDelay(
        this,
        [this] {
          // Withdrawn before the failure is told, since the game goes on after that.
          this->Sdk().Withdraw(this->Module());
          OnDisplayFailed({this->adUnitId_, "the ad didn't appear", "withdrawn"});
        },
        isReady ? kPatience : 0, true);
  }

 private:
  void EndPatience() {
    if (const auto task = std::exchange(patience_, nullptr)) Scheduler::Instance().UnscheduleTask(task);
  }
  // Ends a show that failed, whether the library said so or the patience ran out. The game hears
  // of it as OnAdShow with an error and gets no OnAdHide from here, so whoever waits for the end
  // of an ad must listen to both.
  void OnDisplayFailed(const SdkAdError& error) {
    EndPatience();
    Load();
    this->Invoke(this->OnAdShow, {.result = AdActionResultType::Error,
                                  .delay = this->ShowDelay(),
                                  .error = error.message + " Info: " + error.info,
                                  .adIdentifier = error.adUnitId});
  }
  std::shared_ptr<SchedulerTask> patience_;
};

class MediationInterstitialModule : public FullScreenModule<InterstitialModuleImplementor> {
 public:
  using FullScreenModule::FullScreenModule;
  bool IsInterstitialAvailable() const override { return Sdk().IsReady(Module()); }
  void ShowInterstitial(const std::string& placementName) override { Show(placementName); }
  void LoadInterstitial() override {
    LogInfo("[{}InterstitialModuleImplementor - LoadInterstitial] {}", family_.name, adUnitId_);
    Sdk().Load(Module(), adUnitId_);
  }

 private:
  void Load() override { LoadInterstitial(); }
  void OnLoaded(const SdkAd& ad) override { InterstitialDataContainer::Data = ExtractInfo(ad); }
  // There is no reward to earn here, so the end of an interstitial is told as Skip each time.
  void OnHidden(const SdkAd& ad) override { TellHidden(ad, AdActionResultType::Skip); }
  void OnRevenuePaid(const SdkAd& ad, double) override {
    LogInfo("---> Inter1 revenue paid {}", ad.revenue.value_or(0));
    // Passes on the revenue in full precision instead of the value told, which went through a
    // float.
    FullScreenModule::OnRevenuePaid(ad, ad.revenue.value_or(0));
  }
};

class MediationRewardedAdModule : public FullScreenModule<RewardedVideoModuleImplementor> {
 public:
  MediationRewardedAdModule(IAdvertisingService& service, const SdkFamily& family, std::string adUnitId)
      : FullScreenModule(service, family, std::move(adUnitId)) {
    On(Callbacks().rewardReceived, [this](const SdkAd& ad) {
      // The reward is told as a success at once, without waiting for the video to be hidden; the
      // flag then keeps OnHidden from telling the end a second time.
      isWatched_ = true;
      TellHidden(ad, AdActionResultType::Success);
    });
  }
  bool IsVideoAvailable() const override { return Sdk().IsReady(Module()); }
  void ShowVideo(const std::string& placementName) override {
    // Cleared before the show, or the reward of the last video would keep OnHidden silent when
    // this one is broken off.
    isWatched_ = false;
    Show(placementName);
    LogInfo("[{}RewardedAdModuleImplementor]: ShowVideo({})", family_.name, placementName);
  }
  void LoadRewardedAd() override {
    LogInfo("[{}RewardedAdModuleImplementor]: LoadRewardedAdWithId()", family_.name);
    Sdk().Load(Module(), adUnitId_);
  }

 private:
  void Load() override { LoadRewardedAd(); }
  void OnLoaded(const SdkAd& ad) override {
    RewardedDataContainer::Data = ExtractInfo(ad);
    LogInfo("[{}RewardedAdModuleImplementor]: OnRewardedAdLoadedEvent", family_.name);
  }
  void OnHidden(const SdkAd& ad) override {
    if (!isWatched_) TellHidden(ad, AdActionResultType::Skip);
  }
  void OnRevenuePaid(const SdkAd& ad, double told) override {
    LogInfo("---> Rewarded1 revenue {}", ad.revenue.value_or(0));
    FullScreenModule::OnRevenuePaid(ad, told);
  }
  bool isWatched_ = false;
};

class MediationBannerModule : public SdkModule<BannerModuleImplementor> {
 public:
  MediationBannerModule(IAdvertisingService& service, const SdkFamily& family, std::string adUnitId)
      : SdkModule(service, family, std::move(adUnitId)) {
    On(Callbacks().clicked, [this](const SdkAd& ad) { Invoke(OnAdClick, {.adIdentifier = ad.adUnitId}); });
  }
  bool IsBannerAvailable() const override { return isAvailable_; }
  void LoadBanner() override {
    const auto& settings = KxMaxSettings::Instance();
    isAvailable_ = false;
    LogInfo("[{}BannerModuleImplementor - LoadBanner] {}", family_.name, adUnitId_);
    // A library that isn't told how banners should look gets only the place; the settings below
    // are skipped.
    if (!family_.isTold) return Sdk().CreateBanner(adUnitId_, settings.MeticaBannerPosition);
    const auto set = [this](const char* key, bool isOn) {
      Sdk().SetBannerExtraParameter(key, isOn ? "true" : "false");
    };
    Sdk().SetBannerExtraParameter("ad_refresh_seconds", fmt::format("{}", settings.BannerRefreshInterval));
    const int width = Sdk().IsTablet() ? settings.TabletBannerWidth : settings.PhoneBannerWidth;
    // A width of 0 or less isn't passed on.
    if (width > 0) Sdk().SetBannerWidth(width);
    set("adaptive_banner", settings.EnableAdaptiveBanners);
    set("force_banner", settings.ForceBanners);
    set("should_stop_auto_refresh_on_ad_expand", settings.ShouldStopAutoRefreshOnAdExpand);
    // Comes last, so that the parameters and the width are set by the time the banner is made.
    Sdk().CreateBanner(adUnitId_, settings.BannerPosition);
  }
  void ShowBanner(const std::string&) override {
    Sdk().ShowBanner();
    // Told at once, without waiting for the library to confirm that the banner is there.
    Invoke(OnAdShow, {.delay = ShowDelay(), .adIdentifier = adUnitId_});
  }
  void HideBanner() override {
    Sdk().HideBanner();
    Invoke(OnAdHide, {.adIdentifier = adUnitId_});
  }

 private:
  // A load that fails later doesn't clear this; only LoadBanner does.
  void OnLoaded(const SdkAd&) override { isAvailable_ = true; }
  bool isAvailable_ = false;
};
}  // namespace

std::unique_ptr<BannerModuleImplementor> MakeBannerModule(IAdvertisingService& service, const SdkFamily& family) {
  // The id isn't checked here or in the two functions below; InitModules leaves out a kind whose
  // id is empty.
  return std::make_unique<MediationBannerModule>(service, family, KxMaxSettings::Instance().BannerId);
}
std::unique_ptr<InterstitialModuleImplementor> MakeInterstitialModule(IAdvertisingService& service,
                                                                      const SdkFamily& family) {
  return std::make_unique<MediationInterstitialModule>(service, family, KxMaxSettings::Instance().InterstitialId);
}
std::unique_ptr<RewardedVideoModuleImplementor> MakeRewardedAdModule(IAdvertisingService& service,
                                                                     const SdkFamily& family) {
  return std::make_unique<MediationRewardedAdModule>(service, family, KxMaxSettings::Instance().RewardedId);
}

/*
 * Simulates an ad service with timers and the editor canvas. A module marks its ad available after
 * a delay, the canvas shows it and reports when it is hidden, and that report starts the next
 * delay. The service creates the modules that the settings support and starts them after
 * announcing its own initialization. Modules turn the canvas's callbacks into the events that real
 * ad modules raise.
 */
#include "services/ads/editor_advertising_service.h"

#include "core/scheduling/scheduler.h"
#include "services/ads/advertising_editor_canvas.h"
#include "services/ads/max_settings.h"

namespace {
// Lets the service start its modules through one interface, though it keeps them as
// EventAdsImplementor and their template bases differ.
class IAdsInitializer {
 public:
  virtual ~IAdsInitializer() = default;
  virtual void Initialize() = 0;
};

// "Loads" an ad some time after the start and after each show.
template <class Base>
class EditorModule : public Base, public IAdsInitializer {
 public:
  EditorModule(IAdvertisingService& service, const AdvertisingEditorSettings& settings, const AdModuleSettings& own)
      : Base(service), settings_(settings), own_(own) {}
  void Initialize() override {
    // The canvas event is shared by the modules, so each one filters by its own kind. Listeners of
    // OnAdHide run before the next load is scheduled, and so still find no ad available.
    hidden_ = AdvertisingEditorCanvas::OnEditorAdHide.Subscribe([this](AdModule module, AdActionResultType result) {
      if (module != this->Module()) return;
      this->Invoke(this->OnAdHide, {.result = result, .adIdentifier = kAd});
      Load(own_.reloadDelay);
    });
    Load(own_.firstLoadDelay);
  }

 protected:
  void Load(int delay) {
    Scheduler::Instance().CallMethodWithDelay(
        this,
        [this] {
          // Set before the event, so that a listener which asks at once is told that the ad is
          // there. A banner becomes available without any OnAdRespond.
          isAvailable_ = true;
          if (this->Module() != AdModule::Banner) this->Invoke(this->OnAdRespond, {.adIdentifier = kAd});
        },
        static_cast<float>(delay));
  }
  void ShowFullScreen(const std::string& placement, float closeButtonDelay) {
    const auto& video = settings_.videoSettings;
    AdvertisingEditorCanvas::Instance().Show({.module = this->Module(),
                                              .placement = placement,
                                              .duration = video.fullScreenAdDuration,
                                              .closeButtonDelay = closeButtonDelay,
                                              .isUnscaled = video.shouldUseUnscaledDeltaTime,
                                              .hotKeys = own_.hotKeys},
                                             [this] { OnShown(); });
  }
  // Passed to the canvas as a callback for both banners and full-screen ads. Availability is
  // cleared before OnAdShow is raised, and stays so until the canvas reports the hiding and the
  // reload delay has passed.
  void OnShown() {
    isAvailable_ = false;
    this->Invoke(this->OnAdShow, {.adIdentifier = kAd});
  }
  static constexpr auto kAd = "adIdentifier";
  const AdvertisingEditorSettings& settings_;
  const AdModuleSettings& own_;
  bool isAvailable_ = false;

 private:
  Subscription hidden_;
};

class AdvertisingEditorBannerModuleImplementor : public EditorModule<BannerModuleImplementor> {
 public:
  using EditorModule::EditorModule;
  bool IsBannerAvailable() const override { return isAvailable_; }
  void ShowBanner(const std::string& placementName) override {
    // Only two orientations are told apart, by the window's shape; a square window counts as
    // landscape.
    const auto orientation =
        Screen::size.y > Screen::size.x ? DeviceOrientation::Portrait : DeviceOrientation::LandscapeLeft;
    AdvertisingEditorCanvas::Instance().Show({.text = "BANNER: " + placementName,
                                              .link = "",
                                              .layout = BannerLayout::Of(settings_.customBannerSettings, orientation),
                                              .hotKeys = own_.hotKeys},
                                             [this] { OnShown(); });
  }
  // Raises no event itself: OnAdHide, and the load after it, come by way of the canvas's
  // OnEditorAdHide.
  void HideBanner() override {
    AdvertisingEditorCanvas::Instance().HideAdView(AdModule::Banner, AdActionResultType::Success);
  }
  // Nothing to do on request, since the timers in EditorModule make the banner available.
  void LoadBanner() override {}
};

class AdvertisingEditorInterstitialModuleImplementor : public EditorModule<InterstitialModuleImplementor> {
 public:
  using EditorModule::EditorModule;
  bool IsInterstitialAvailable() const override { return isAvailable_; }
  void ShowInterstitial(const std::string& placementName) override {
    ShowFullScreen(placementName, settings_.videoSettings.interstitialCloseButtonDelay);
  }
};

class AdvertisingEditorRewardedVideoModuleImplementor : public EditorModule<RewardedVideoModuleImplementor> {
 public:
  using EditorModule::EditorModule;
  bool IsVideoAvailable() const override { return isAvailable_; }
  // A delay of 0 for the close button, where interstitials take theirs from the settings.
  void ShowVideo(const std::string& placementName) override { ShowFullScreen(placementName, 0); }
};
}  // namespace

// The modules keep references to settings and to their own part of it, so the settings must
// outlive this service. The type_identity argument only carries the class to create, letting the
// lambda deduce T.
EditorAdvertisingServiceImplementor::EditorAdvertisingServiceImplementor(const AdvertisingEditorSettings& settings) {
  const auto add = [&]<class T>(std::type_identity<T>, AdModule module, const AdModuleSettings& own) {
    if (Has(settings.supportedModules, module)) modules_.push_back(std::make_unique<T>(*this, settings, own));
  };
  add(std::type_identity<AdvertisingEditorBannerModuleImplementor>(), AdModule::Banner, settings.customBannerSettings);
  add(std::type_identity<AdvertisingEditorInterstitialModuleImplementor>(), AdModule::Interstitial,
      settings.interstitialModuleSettings);
  add(std::type_identity<AdvertisingEditorRewardedVideoModuleImplementor>(), AdModule::RewardedVideo,
      settings.rewardedVideoModuleSettings);
}
bool EditorAdvertisingServiceImplementor::IsSupportedByCurrentPlatform() const {
  return KxMaxSettings::Instance().SdkKey.empty();
}
// The pointers stay owned by modules_ and are valid as long as the service lives.
std::vector<EventAdsImplementor*> EditorAdvertisingServiceImplementor::SupportedAdsModules() const {
  std::vector<EventAdsImplementor*> modules;
  for (const auto& module : modules_) modules.push_back(module.get());
  return modules;
}
void EditorAdvertisingServiceImplementor::SetReady() { CustomDebug::Log("Advertising service ready called! "); }
// Success is announced first, so whoever subscribes to the modules in answer to it does so before
// their first loads are scheduled. The cast throws if a module lacks IAdsInitializer; those added
// by the constructor get it from EditorModule.
void EditorAdvertisingServiceImplementor::Initialize() {
  OnServiceInitialized.Raise(*this, InitializationStatus::Success);
  for (const auto& module : modules_) dynamic_cast<IAdsInitializer&>(*module).Initialize();
}

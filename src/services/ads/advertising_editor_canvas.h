#pragma once
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "services/ads/banner_layout.h"

struct SimpleTimer {
  float RemainingTime = 0;
  std::function<void()> OnComplete;
  void ResetTimer(float duration, std::function<void()> onComplete = {});
  void CustomUpdate(float delta);
};

// What the player sees of ads, over everything else: a banner, or a dance with a countdown that ends by its close
// button. Like a real ad it hears taps although the game's own input is blocked.
class AdvertisingEditorCanvas : public Component {
 public:
  struct FullScreenAd {
    AdModule module;
    std::string placement, text = {}, link = {};  // a tap opens the link
    float duration = 0, closeButtonDelay = 0;     // seconds
    bool isUnscaled = true;
    std::vector<AdCloseStatusHotKey> hotKeys = {};
  };
  struct Banner {
    std::string text, link;
    BannerLayout layout;
    std::vector<AdCloseStatusHotKey> hotKeys = {};
  };
  REFLECT(AdvertisingEditorCanvas, fullScreenView, titleLabel, countdownLabel, detailsLabel, progress, closeButton,
          bannerView, bannerLabel)
  static AdvertisingEditorCanvas& Instance();  // made on first use, outlives scenes
  static bool IsScreenCovered();               // by a full-screen ad

  static inline Event<AdModule, AdActionResultType> OnEditorAdHide;
  static inline Event<AdModule> OnEditorAdClick;  // a link was opened

  void Show(const FullScreenAd& ad, std::function<void()> shown = {});  // told in the next frame
  void Show(const Banner& ad, std::function<void()> shown = {});
  void HideAdView(AdModule module, AdActionResultType result);

  void OnEnable() override;
  void Tick(float dt) override;

 private:
  void OnTap(Vec2 point);
  void OnKey(Key key);
  void Close();
  void ShowRemainingTime();
  void InNextFrame(std::function<void()> call);

  static inline Ref<AdvertisingEditorCanvas> instance_;
  Ref<UiRect> fullScreenView;
  Ref<Label> titleLabel, countdownLabel, detailsLabel;
  Ref<Image> progress;
  Ref<UiRect> closeButton, bannerView;
  Ref<Label> bannerLabel;

  FullScreenAd ad_{};
  Banner banner_;
  AdModule currentModule_ = AdModule::None;
  SimpleTimer adTimer_, closeButtonTimer_;
};

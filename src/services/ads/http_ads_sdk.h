#pragma once
#include "engine/reflect/reflect.h"
#include "services/ads/ad_server_client.h"
#include "services/ads/ads_sdk.h"

// The library as a client of an ad server, whose address the settings name. Each request is a POST of a JSON object to
// ADDRESS/WHAT with "sdk", "user", "has_user_consent", "do_not_sell" and more; a status other than 2xx refuses.
//   start   "sdk_key", "api_key", "app_id", "extra"        answers {"country_code"}
//   load    "format", "ad_unit"                            answers an Offer
//   show    "format", "ad_unit", "creative_id", "placement": the ad appears unless refused
//   event   the same and "event": displayed, clicked, rewarded or hidden
class HttpAdsSdk : public IAdsSdk {
 public:
  explicit HttpAdsSdk(std::string name);

  Task<bool> Initialize(Start start) override;
  std::string CountryCode() const override { return countryCode_; }
  bool HasUserConsent() const override { return hasUserConsent_; }
  void SetHasUserConsent(bool hasConsent) override { hasUserConsent_ = hasConsent; }
  void SetDoNotSell(bool doNotSell) override { doNotSell_ = doNotSell; }

  void Load(AdModule module, const std::string& adUnitId) override;
  bool IsReady(AdModule module) const override;
  void Show(AdModule module, const std::string& placement) override;
  void Withdraw(AdModule module) override;

  void SetBannerExtraParameter(const std::string& key, const std::string& value) override;
  void SetBannerWidth(int width) override { bannerWidth_ = width; }
  void CreateBanner(const std::string& adUnitId, int position) override;
  void ShowBanner() override;
  void HideBanner() override;
  bool IsTablet() const override { return true; }  // a desktop's window has room

 private:
  struct Offer {
    std::string network_name, creative_id, text, link;
    std::optional<double> revenue;
    float seconds = 15, close_after = 0;  // until it is watched, and until it may be closed
    REFLECT(Offer, network_name, creative_id, text, link, revenue, (seconds, .min = 0, .max = 120),
            (close_after, .min = 0, .max = 30))
  };
  struct Unit {
    std::string id;
    std::optional<Offer> offer;
    SdkAd ad = {};
    bool isTold = false;  // that a banner has been displayed
    int show = 0;         // grows with each show and withdrawal
  };
  nlohmann::json About(AdModule module) const;
  void Tell(AdModule module, const std::string& event);
  Task<> LoadAd(AdModule module);
  Task<> PlayAd(AdModule module, std::string placement);
  Task<> LoadFirstBanner();
  Task<> RefreshBanner();
  void DrawBanner();

  const std::string name_;
  std::string userId_, countryCode_;
  bool hasStarted_ = false, hasUserConsent_ = false, doNotSell_ = false;
  std::map<AdModule, Unit> units_;
  std::map<std::string, std::string> bannerParameters_;
  int bannerWidth_ = 728, bannerPosition_ = 7;
  AdServerClient server_;
};

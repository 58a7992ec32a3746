#pragma once
#include <memory>
#include <optional>

#include "engine/reflect/reflect.h"
#include "engine/render/camera.h"
#include "engine/render/texture.h"
#include "services/ads/ad_server_client.h"

class GadsmePlacement;

// What fits on a billboard: a picture of that size, or one of a video's proportions.
ENUM(AdFormatKind, Banner, Video)
struct AdFormat {
  using Kind = AdFormatKind;
  std::string name;
  Kind kind = Kind::Banner;
  float width = 0, height = 0;
  float Ratio() const { return width / height; }
  static AdFormat FromText(std::string_view name);  // "300x250" or "16x9"
  REFLECT(AdFormat, name)
};

// The ad on a billboard, or one of the game's own posters, which has no creative_id.
struct PlacedAd {
  std::string creative_id, picture, link, line_item_type, country_code, currency;
  double net_revenue = 0;
  std::shared_ptr<const Texture> texture;
  bool IsPoster() const { return creative_id.empty(); }
  REFLECT(PlacedAd, creative_id, picture, link, line_item_type, country_code, currency, net_revenue)
};

// The library behind the billboards, as a client of an ad server, whose address the settings name. Each request is a
// POST of a JSON object with "has_user_consent", "placement" and "format"; a status other than 2xx refuses.
//   load    "width", "height"               answers a PlacedAd, whose "picture" is the address of a PNG of that format
//   event   "creative_id" and "event": visible, viewable or clicked
class GadsmeSdk {
 public:
  struct Impression {
    std::string countryCode, currency, lineItemType, adFormat;
    double netRevenue = 0;
  };
  // Of all billboards, with the kind of deal that filled it.
  using ContentEvent = Event<const GadsmePlacement&, const std::string&>;
  static inline ContentEvent ContentLoaded, ContentFailed, ContentVisible, ContentViewable, ContentClicked;
  static inline Event<const GadsmePlacement&, const Impression&> ImpressionReported;

  GadsmeSdk();
  void Start() { isStarted_ = true; }
  bool IsStarted() const { return isStarted_; }
  void SetHasUserConsent(bool hasConsent) { hasUserConsent_ = hasConsent; }
  void SetTargetCamera(const Camera* camera) { camera_ = camera; }
  const Camera* TargetCamera() const { return camera_.Get(); }

  bool HasServer() const;
  Task<std::optional<PlacedAd>> LoadAd(std::string placementId, AdFormat format);
  Task<std::optional<PlacedAd>> NextPoster(AdFormat format);  // of the game's own
  void Tell(const std::string& placementId, const AdFormat& format, const PlacedAd& ad, const std::string& event);

 private:
  bool isStarted_ = false, hasUserConsent_ = false;
  Ref<const Camera> camera_;
  std::map<std::string, std::weak_ptr<const Texture>> posters_;  // those that hang somewhere
  std::map<std::string, std::size_t> nextPoster_;                // by format
  AdServerClient server_;
};

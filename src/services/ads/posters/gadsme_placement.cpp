/*
 * Loads the picture of a billboard, draws it and measures whether it is being seen. LateTick
 * drives this: it starts the first load, compares the board with the camera's view, and reports
 * the ad first as visible and then, after a second in view, as viewable with its impression.
 * OnDisable fetches the next ad if this one has been looked at. Posters take the same path, but
 * are not reported as visible, viewable or clicked.
 */
#include "services/ads/posters/gadsme_placement.h"

#include "engine/platform/links.h"
#include "engine/render/camera.h"
#include "engine/render/painter.h"
#include "engine/scene/node.h"
#include "engine/scene/services.h"
#include "engine/time/waits.h"
#include "services/ads/posters/gadsme_placement_extensions.h"

template struct Registered<GadsmePlacement>;

namespace {
std::vector<GadsmePlacement*>& Enabled() {
  static std::vector<GadsmePlacement*> all;
  return all;
}
}  // namespace
const std::vector<GadsmePlacement*>& GadsmePlacement::All() { return Enabled(); }

const Camera* GadsmePlacement::TargetCamera() const { return sdk_ ? sdk_->TargetCamera() : nullptr; }

void GadsmePlacement::Construct(Services& services) { sdk_ = services.Find<GadsmeSdk>(); }
void GadsmePlacement::OnEnable() {
  Drawable::OnEnable();
  Enabled().push_back(this);
  isTried_ = false;
  EnableChanged.Raise(true);
}
void GadsmePlacement::OnDisable() {
  Drawable::OnDisable();
  std::erase(Enabled(), this);
  isVisible_ = false;
  EnableChanged.Raise(false);
  // An ad that wasn't looked at for long enough is kept for the next time.
  if (isLookedAt_ && !isLoading_) Start(Load());  // the next one is there when it stands again
}

Task<> GadsmePlacement::Load() {
  constexpr double kPatience = 5;  // seconds for the server
  isLoading_ = true;
  std::optional<PlacedAd> ad;
  const bool isAsked = sdk_->HasServer();
  // A timeout and a server without an ad both end up as an empty ad here, and then a poster is
  // tried.
  if (isAsked) ad = (co_await Within(kPatience, sdk_->LoadAd(id, format))).value_or(std::nullopt);
  const bool isServed = ad.has_value();
  if (!ad) ad = co_await sdk_->NextPoster(format);
  isLoading_ = false;
  // With neither, the old ad and what is known of its views stay.
  if (ad) {
    ad_ = std::move(*ad);
    isTold_ = isLookedAt_ = false;
    seconds_ = 0;
  }
  (ad ? ContentLoaded : ContentFailed).Raise();
  // Tells only of the server: if it failed and a poster came, the placement raises ContentLoaded
  // but the library ContentFailed.
  if (isAsked) (isServed ? GadsmeSdk::ContentLoaded : GadsmeSdk::ContentFailed).Raise(*this, ad_.line_item_type);
}

void GadsmePlacement::LateTick() {
  if (!sdk_ || !sdk_->IsStarted()) return;
  if (!ad_.texture && !isLoading_ && !std::exchange(isTried_, true)) Start(Load());
  const Camera* camera = TargetCamera();
  if (!ad_.texture || !camera) return;

  constexpr float kShare = 0.5f, kSeconds = 1;
  const Rect all = Bounds(), view = camera->View();
  // Negative when they don't meet. A board from x 0 to 4 and a view from 3 to 13 overlap by min(4,
  // 13) - max(0, 3) = 1.
  const float width = std::min(all.max.x, view.max.x) - std::max(all.min.x, view.min.x);
  const float height = std::min(all.max.y, view.max.y) - std::max(all.min.y, view.min.y);
  const bool isVisible = width > 0 && height > 0;
  if (std::exchange(isVisible_, isVisible) != isVisible) RenderChanged.Raise(isVisible);
  const bool isSeen = isVisible && !GadsmePlacementExtensions::IsWorldCovered();
  if (isSeen && !std::exchange(isTold_, true)) {
    // Being seen once is enough for a poster, so LookedAt isn't called for it and OnDisable
    // fetches another.
    isLookedAt_ = ad_.IsPoster();  // nobody pays by the second for those
    Tell(GadsmeSdk::ContentVisible, "visible");
  }
  const bool isViewed = isSeen && width * height >= kShare * all.Width() * all.Height();
  // The second must be unbroken: after 0.6 s in view, one frame out of it starts the count from 0
  // again.
  seconds_ = isViewed ? seconds_ + Clock::Main().UnscaledStep() : 0;
  if (seconds_ >= kSeconds && !std::exchange(isLookedAt_, true)) LookedAt();
}
void GadsmePlacement::LookedAt() {
  Tell(GadsmeSdk::ContentViewable, "viewable");
  GadsmeSdk::ImpressionReported.Raise(*this, {.countryCode = ad_.country_code,
                                              .currency = ad_.currency,
                                              .lineItemType = ad_.line_item_type,
                                              .adFormat = NameOf(format.kind),
                                              .netRevenue = ad_.net_revenue});
}
void GadsmePlacement::Tell(const GadsmeSdk::ContentEvent& event, const char* name) {
  if (ad_.IsPoster()) return;
  sdk_->Tell(id, format, ad_, name);
  event.Raise(*this, ad_.line_item_type);
}
void GadsmePlacement::Interact() {
  if (!ad_.link.empty()) Links::Open(ad_.link);
  // Raised for posters too, whereas Tell leaves them out.
  Interacted.Raise();
  Tell(GadsmeSdk::ContentClicked, "clicked");
}

void GadsmePlacement::Draw(Painter& painter) {
  const Texture* texture = GetTexture();
  if (!texture) return;
  const Rect& area = texture->Area();
  // Works from right to left: centre the picture, scale it, place it on the board. An area of 200
  // by 100 on a board of 4 by 2 is scaled by 0.02.
  painter.Picture(*texture,
                  Affine::Of(GetNode().WorldPose()) * Affine::Stretch({size.x / area.Width(), size.y / area.Height()}) *
                      Affine::Move(-area.Centre()),
                  color);
}
Rect GadsmePlacement::Bounds() const { return BoundsOf(Affine::Of(GetNode().WorldPose()), Rect::At({}, size)); }

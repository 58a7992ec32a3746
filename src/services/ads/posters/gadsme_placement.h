#pragma once
#include "engine/render/drawable.h"
#include "services/ads/posters/gadsme_sdk.h"

// The picture on a billboard. It finds something to show by itself as soon as it can be seen, and something new each
// time it has been looked at and left.
class GadsmePlacement : public Drawable {
 public:
  REFLECT(GadsmePlacement, id, format, size, fallback, color, isClickable)
  Event<> ContentLoaded, ContentFailed, Interacted;
  Event<bool> EnableChanged, RenderChanged;  // the latter: it came into view or left it

  const std::string& PlacementId() const { return id; }
  const AdFormat& Format() const { return format; }
  const Texture* GetTexture() const { return ad_.texture ? ad_.texture.get() : fallback.Get(); }
  const Texture* FallbackTexture() const { return fallback.Get(); }
  const Camera* TargetCamera() const;  // through which it is seen
  bool IsClickable() const { return isClickable; }
  void SetClickable(bool is) { isClickable = is; }
  void Interact();  // as a tap on it

  void Construct(Services& services) override;
  void OnEnable() override;
  void OnDisable() override;
  void LateTick() override;
  void Draw(Painter& painter) override;
  Rect Bounds() const override;
  static const std::vector<GadsmePlacement*>& All();  // the enabled ones

 private:
  Task<> Load();
  void Tell(const GadsmeSdk::ContentEvent& event, const char* name);
  void LookedAt();

  std::string id;
  AdFormat format;
  Vec2 size;
  Asset<Texture> fallback;
  Color color;
  bool isClickable = false;

  GadsmeSdk* sdk_ = nullptr;
  PlacedAd ad_;
  bool isLoading_ = false, isVisible_ = false;
  bool isTried_ = false;  // once for each time it is shown
  // Of this ad:
  bool isTold_ = false;      // that it came into view
  bool isLookedAt_ = false;  // for long enough
  float seconds_ = 0;        // that half of it or more has been in view
};

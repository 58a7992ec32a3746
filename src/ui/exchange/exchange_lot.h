#pragma once
#include "economy/exchange/exchange_lots_data.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "ui/exchange/pop_in.h"

class CustomAdvertisingManager;

// How a deal is drawn, and what the merchant does for it.
struct IconSettings {
  int id = 0;
  Asset<Texture> sprite;
  float sizeMultiplier = 1;
  std::string animationId;
  REFLECT(IconSettings, id, sprite, sizeMultiplier, animationId)
};

// One deal on the merchant's stall. While it rests it shows for how long, and a video brings it back at once.
class ExchangeLot : public Component {
 public:
  REFLECT(ExchangeLot, container, background, openPicture, restingPicture, timerPanel, timerText, countText, priceText,
          claimButton, refreshButton, icon, restingIconColor, appearance)
  Event<ExchangeLot&> Claimed;  // the player wants it

  void Init(const LotConfig& config, const IconSettings& iconSettings);
  const LotConfig& Config() const { return config_; }
  const std::string& AnimationId() const { return animationId_; }
  void ShowAnimation() { appearance.Play(*container); }
  void Refresh();
  void Refuse() { claimButton->Shake(); }  // it is too dear

  void Construct(Services& services) override;
  void OnCreate() override { container->SetScale({}); }
  void OnEnable() override;

 private:
  void ShowReward();
  Ref<Node> container;
  Ref<Image> background;
  Asset<Texture> openPicture, restingPicture;
  Ref<Node> timerPanel;
  Ref<Label> timerText, countText, priceText;
  Ref<Button> claimButton, refreshButton;
  Ref<Image> icon;
  Color restingIconColor;
  PopIn appearance;

  LotConfig config_;
  std::string animationId_;
  double claimedAt_ = -1;
  ExchangeLotsData* data_ = nullptr;
  CustomAdvertisingManager* customAdvertisingManager_ = nullptr;
};

/*
 * Declares a popup that offers one sum of coins in two sizes, plain and multiplied, both kept in
 * protected fields that derived popups share. How the sum is worked out, how it is forgotten and
 * what the two claim buttons do are virtual, so a derived popup can give another reward and still
 * use the video and payment helpers. The multipliers are a reflected list of type and factor
 * pairs.
 */
#pragma once
#include "engine/animation/skeleton_animation.h"
#include "ui/offers/proposal_manager.h"
#include "ui/widgets/looping_effect.h"
#include "ui/widgets/ui_text_counter.h"

struct CoinsMultiplierInfo {
  GUIMoneyPopupMultiplierType type = GUIMoneyPopupMultiplierType::None;
  // A factor of 1 leaves the sum as it is, so an entry that sets nothing does no harm.
  int multiplier = 1;
  REFLECT(CoinsMultiplierInfo, type, multiplier)
};

// Pays coins for the time that the player was away, or several times as many for a video.
class MoneyOfflinePopup : public GUIPopup {
 public:
  // These names must match the fields declared below. A field that is renamed has to be renamed
  // here too.
  REFLECT(MoneyOfflinePopup, claimButton, claimXButton, claimLabel, claimXLabel, multiplierLabel, multipliersInfos,
          isNeedToStoreReward, popupAnimation, popupAnimationEffectTransform, popupAnimationEffectEvent,
          sparkleEffectParentTransform, videoMark)

  using GUIPopup::Hide;
  using GUIPopup::Show;
  void Show(const ShowRequest& request) override;
  void Hide(const HideRequest& request) override;
  // The call is virtual, so a derived popup that overrides the claim handler changes what closing
  // does as well.
  void CloseButton_OnClick() override { ClaimButton_OnClick(); }
  void Construct(Services& services) override;
  void OnEnable() override;

 protected:
  virtual int CalculateCoins() const;
  virtual void ForgetReward() const;  // what is stored of it
  virtual void ClaimXButton_OnClick();
  virtual void ClaimButton_OnClick();
  void ShowVideo(const std::map<GUIMoneyPopupMultiplierType, std::string>& placements,
                 const std::function<void()>& watched);
  // Nothing is paid twice.
  bool PayReward(int coins, const std::string& reason);
  void GetVideoReward(const std::string& reason);

  int Coins = 0, MultipliedCoins = 0;
  bool IsAdFreePopup = false;
  CustomAdvertisingManager* customAdvertisingManager_ = nullptr;
  const InGameAbTestData* inGameAbTestData_ = nullptr;

 private:
  void InitializeMultipliedCoins();
  const CoinsMultiplierInfo* FindMultiplier(GUIMoneyPopupMultiplierType type) const;
  void SetSkippedMoney(int value, GUIMoneyPopupMultiplierType multiplierType) const;
  void KeepRewardForLater();
  Task<> HideAfterCoins();

  Ref<Button> claimButton, claimXButton;
  Ref<UITextCounter> claimLabel;
  Ref<Label> claimXLabel, multiplierLabel;
  std::vector<CoinsMultiplierInfo> multipliersInfos;
  bool isNeedToStoreReward = false;
  Ref<SkeletonAnimation> popupAnimation;
  Ref<Node> popupAnimationEffectTransform;
  std::string popupAnimationEffectEvent;
  Ref<Node> sparkleEffectParentTransform, videoMark;

  GUIMoneyPopupMultiplierType multiplierType_ = GUIMoneyPopupMultiplierType::None;
  int skippedBefore_ = 0;  // left by an earlier start
  bool isRewardClaimed_ = false;
  LoopingEffect sparkles_;
};

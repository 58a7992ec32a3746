/*
 * Declares the menu cell that sells an upgrade. MenuScreen creates it, gives it an upgrade type
 * and then shows it; from there on it follows the coins by itself and reports each level gained
 * through OnUpgradeBought. Its state is the upgrade, two tutorial flags and whether the coins
 * suffice, and the button's action is derived from these each time instead of being stored.
 */
#pragma once
#include "core/gui/tweens.h"
#include "economy/record/vibration_manager.h"
#include "economy/upgrades/upgrade_info.h"
#include "engine/ui/label.h"
#include "ui/menu/gui_moving_menu_control.h"

class CustomAdvertisingManager;

// Sells the levels of one upgrade: for coins, for a video, or free when one was won.
class GUIUpgradeControl : public GUIMovingMenuControl {
 public:
  REFLECT(GUIUpgradeControl, foldAnimation, iconUpgradeAnimation, tutorialHand, _upgradeButton,
          _availableUpgradeButtonBackgroundSprite, _unavailableUpgradeButtonBackgroundSprite,
          _availableUpgradeButtonLabelColor, _unavailableUpgradeButtonLabelColor, _upgradeButtonTopLabel,
          _upgradeButtonBottomLabel, _actionButtonVideoGlyph, _availableUpgradeButtonLabelKey,
          _lockedUpgradeButtonLabelKey, _completeUpgradeButtonLabelKey, _videoFreeUpgradeButtonBottomLabelKey,
          upgradeNameLabel, upgradeDescriptionLabel, levelLabel, notificationAlert, upgradeVibrationType)
  static inline Event<UpgradeType> OnUpgradeBought;

  // Draws nothing by itself; a Show or Refresh has to follow.
  void SetCurrentUpgradeInfo(UpgradeType upgradeType);
  void EnableTutorialMode(bool isTutorialEnabled, UpgradeType tutorialUpgradeType);
  bool IsPurchaseAvailable() const { return isPurchaseAvailable_; }  // enough coins for the next level
  // False without an upgrade or for a finished one, even if a free level is still held for that
  // type.
  bool IsFreeUpgradeAvailable() const;

  using GUIMovingMenuControl::Show;
  void Show(const ShowRequest& request) override;
  void Initialize(float size, float foldedSize, bool isVisible) override;
  void MarkVisible(bool isVisible, bool isImmediately) override;
  // How far the cell slides is set in Initialize, so that has to come before the first Fold.
  void Fold() override { foldAnimation->SetEndState(); }
  void Unfold() override { foldAnimation->SetBeginState(); }
  void Refresh() override { UpdateLayout(); }

  void Construct(Services& services) override;
  void OnEnable() override;

 private:
  // None hides the lower text and ignores taps, while Blocked shows the price and shakes the
  // button.
  enum class Action { None, Buy, Free, Video, Blocked };
  bool IsVideoUpgradeAvailable() const;
  Action CurrentAction() const;
  void UpdateLayout();
  void UpdateButton();
  void UpdateTexts();
  void UpdateAlert();
  void UpdateTutorialHand();
  void UpgradeButton_OnClick();
  void BuyForVideo();
  void ApplyLevel(const std::string& unlockType, float price);
  void CelebrateLevel();

  // Its end position is computed from the sizes in Initialize and replaces whatever was set in the
  // data.
  Ref<TweenPosition> foldAnimation;
  Animation iconUpgradeAnimation;
  Ref<Node> tutorialHand;
  Ref<Button> _upgradeButton;
  Asset<Texture> _availableUpgradeButtonBackgroundSprite, _unavailableUpgradeButtonBackgroundSprite;
  Color _availableUpgradeButtonLabelColor, _unavailableUpgradeButtonLabelColor;  // of the letters' rims
  Ref<Label> _upgradeButtonTopLabel, _upgradeButtonBottomLabel;
  Ref<Node> _actionButtonVideoGlyph;
  std::string _availableUpgradeButtonLabelKey, _lockedUpgradeButtonLabelKey, _completeUpgradeButtonLabelKey,
      _videoFreeUpgradeButtonBottomLabelKey;
  Ref<Label> upgradeNameLabel, upgradeDescriptionLabel;
  Ref<Label> levelLabel;  // seen while only the icon is
  Ref<Node> notificationAlert;
  HapticType upgradeVibrationType = HapticType::Success;

  // Null if there is no such service; BuyForVideo then does nothing.
  CustomAdvertisingManager* customAdvertisingManager_ = nullptr;
  // Empty until SetCurrentUpgradeInfo, which is why UpdateLayout and CurrentAction test it.
  Ref<UpgradeInfo> currentUpgradeInfo_;
  // The second flag matters only while the first is set.
  bool isTutorialActivated_ = false, isUpgradeForTutorial_ = false;
  // As fresh as the last UpdateLayout, which also runs when coins change.
  bool isPurchaseAvailable_ = false;
};

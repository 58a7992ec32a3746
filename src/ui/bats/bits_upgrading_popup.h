/*
 * Declares the popup that sells the next bat and the one that explains it the first time. Both get
 * the bat service in Construct(), which has to come before Show(). Levels and prices aren't kept
 * here: the widgets are refilled from the service, so a change there shows only after a refresh.
 */
#pragma once
#include "core/gui/gui_popup.h"
#include "core/gui/screen_events.h"
#include "economy/bats/bit_service.h"
#include "engine/render/particle_emitter.h"
#include "ui/bats/bit_modification_view.h"

// The bear's bat beside the next one on the track, with what it would add and its price.
class BitsUpgradingPopup : public GUIPopup, public BitsUpgradingPopupEvents {
 public:
  REFLECT(BitsUpgradingPopup, currentBitImage, nextBitImage, currentLevelText, plusLevelText, arrow, glow, checkmark,
          comingSoonBitSprite, modificationInfos, upgradeBitButton, comingSoonButton, skipAnimationButton,
          priceUpgradeLevelText, currencyImage, currencyPictures, alertPurchase, upgradeParticle,
          multiplierAnimationSpeed)
  using GUIPopup::Hide;
  using GUIPopup::Show;
  void Show(const ShowRequest& request) override;
  void Hide(const HideRequest& request) override;
  void CloseButton_OnClick() override;
  void Construct(Services& services) override;
  void OnEnable() override;

 private:
  void InitializeFields();
  void ShowNextBit();
  void RefreshAlert();
  void UpgradeButton_OnClick();
  void PlayUpgradeAnimation();

  Ref<Image> currentBitImage, nextBitImage;
  Ref<Label> currentLevelText, plusLevelText;
  Ref<Image> arrow, glow, checkmark;
  Asset<Texture> comingSoonBitSprite;
  // Each view names its bonus type, by which InitializeFields() finds the percentages.
  std::vector<Ref<BitModificationView>> modificationInfos;
  Ref<Button> upgradeBitButton, comingSoonButton, skipAnimationButton;
  Ref<Label> priceUpgradeLevelText;
  Ref<Image> currencyImage;
  // A currency missing here leaves the last picture in place.
  std::map<BitUnlockType, Asset<Texture>> currencyPictures;
  Ref<Node> alertPurchase;
  Ref<ParticleEmitter> upgradeParticle;
  float multiplierAnimationSpeed = 10;  // when the player is in a hurry

  // Also serves as the lock: while it plays, the close button and the upgrade button do nothing.
  Sequence upgrade_;
  // Borrowed from the services, null until Construct().
  IUpgradableBitService* bats_ = nullptr;
};

// Explains the track to who knew the collection.
class BitsUpgradingTutorialInfoPopup : public GUIPopup {
 public:
  REFLECT(BitsUpgradingTutorialInfoPopup)
  using GUIPopup::Show;
  void Show(const ShowRequest& request) override;
  void Construct(Services& services) override;

 private:
  IUpgradableBitService* bats_ = nullptr;
};

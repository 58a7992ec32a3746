#pragma once
#include "core/gui/gui_control.h"
#include "core/gui/tweens.h"
#include "engine/ui/button.h"

ENUM(GUIPopupType, None = 0, NoInternet = 1, NoVideo = 2, RateUs = 3, Invite = 5, SecondChest = 8, Like = 9,
     Comment = 10, MoneyOffline = 11, Bit = 12, MoneyFlying = 13, BitsChoosingPopup = 18, Settings = 19, Pause = 20,
     ErrorMessage = 25, GameChest = 26, DailyMissionsPopup = 27, History = 28, Tutorial = 29, ResultHistory = 30,
     EndGame = 31, WarningInterstitial = 33, GDPR = 34, Zoridud = 36, BoosterAcquire = 37, BoosterAcquireTutorial = 38,
     PreviewScreens = 40, ForceUpdatePopup = 41, BitsUpgradingPopup = 42, BitsUpgradingTutorialInfoPopup = 43,
     ExchangeIntroductionPopup = 54, ZbdInfoPopup = 65, RemoveAccount = 66, RemoveFailed = 67)

// A dialog over the screens. `ResultPopUp` tells how it was closed; subclasses set it before hiding.
class GUIPopup : public GUIControl {
 public:
  GUIPopupType popupType = GUIPopupType::None;
  bool isAffectMusicAndSoundsVolume = true;
  std::string ResultPopUp = "close";
  REFLECT(GUIPopup, popupType, isAffectMusicAndSoundsVolume, (_closeButton, .optional = true),
          (faderAnimation, .optional = true), appearSeconds)

  static inline Event<GUIPopup&> OnShowStart, OnShow, OnHide;
  static inline Event<GUIPopupType, const std::string&, const std::string&> PopupShowed;  // reason, source
  static inline Event<GUIPopupType, const std::string&, const std::string&> PopupClosed;  // reason, result

  using GUIControl::Hide;
  using GUIControl::Show;
  void Show(const ShowRequest& request) override;
  void Hide(const HideRequest& request) override;
  virtual void CloseButton_OnClick() { Hide(); }

  void OnCreate() override;
  void OnEnable() override;   // subclasses extend both
  void OnDisable() override;  // whatever ended it, input is free again

 protected:
  Ref<Button> _closeButton;

 private:
  Ref<Tweener> faderAnimation;  // of the backdrop
  float appearSeconds = 0.18f;
  Ref<TweenAppear> appearAnimation_;  // of all; alone it lets the popup go
};

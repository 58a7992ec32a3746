#pragma once
#include "core/gui/gui_popup.h"
#include "engine/ui/toggle.h"

class DebugTool;
class IAuthenticationService;
class UserProfileService;

// The player's switches, and what belongs to the account.
class SettingsPopup : public GUIPopup {
 public:
  REFLECT(SettingsPopup, soundsButton, soundsButtonLabel, musicButton, musicButtonLabel, vibrationButton,
          vibrationButtonLabel, rateUsButton, gdprButton, gdprButtonLabel, gameCenterButton, gameCenterButtonLabel,
          removeAccountButton, versionLabel, panel, guest)

  using GUIPopup::Hide;
  using GUIPopup::Show;
  void Show(const ShowRequest& request) override;
  void Hide(const HideRequest& request) override;
  void Construct(Services& services) override;
  void OnEnable() override;

 private:
  void SoundsButton_OnClick(bool isOn);
  void MusicButton_OnClick(bool isOn);
  void VibrationButton_OnClick(bool isOn);
  void UpdateLabels();
  void ShowPrivacySettings();
  void RateUsButton_OnClick();
  void UpdateGameCenterButtonVisibility();
  void ArrangeButtons();  // no gaps where one is missing
  void FitPanel(int buttons);
  Task<> OnGameCenterButtonClicked();
  void OnRemoveAccountButtonClicked();

  Ref<Toggle> soundsButton, musicButton, vibrationButton;
  Ref<Label> soundsButtonLabel, musicButtonLabel, vibrationButtonLabel;
  Ref<Button> rateUsButton, gdprButton, gameCenterButton, removeAccountButton;
  Ref<Label> gdprButtonLabel, gameCenterButtonLabel, versionLabel;
  IAuthenticationService* _authenticationService = nullptr;
  DebugTool* _debugTool = nullptr;
  UserProfileService* _userProfileService = nullptr;
  Ref<UiRect> panel, guest;           // the guest looks over its edge
  std::vector<float> buttonHeights_;  // their places, from the top
  Vec2 saved_;                        // how much smaller the panel is than drawn
};

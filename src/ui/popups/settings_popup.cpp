/*
 * Switches sounds, music and vibration, and leads to rating, privacy, sign-in and account removal.
 * Show reads the present state from the managers and services at each opening, then brings up the
 * base popup once all is in place. The layout follows from which nodes are active: ArrangeButtons
 * closes the gaps between the buttons and passes their number on to FitPanel, which sizes the
 * panel. After a sign-in attempt the same path runs again.
 */
#include "ui/popups/settings_popup.h"

#include "backend/profile/user_profile_service.h"
#include "core/audio/audio_manager.h"
#include "core/gui/gui_popup_manager.h"
#include "core/keys/localization_keys.h"
#include "core/platform/build_version.h"
#include "core/platform/store_page.h"
#include "core/util/localization_manager.h"
#include "debug/debug_tool.h"
#include "economy/record/statistics_manager.h"
#include "economy/record/vibration_manager.h"
#include "engine/scene/services.h"
#include "gameplay/game_manager.h"
#include "meta/auth/authentication_service.h"
#include "services/consent/user_consent_manager.h"

template struct Registered<SettingsPopup>;

namespace {
void Report(const std::string& action) { GameManager::Instance()->SendSettingsAction(action); }
void Report(const std::string& setting, bool isOn) { Report(setting + (isOn ? "_on" : "_off")); }
}  // namespace

void SettingsPopup::Construct(Services& services) {
  _authenticationService = &services.Get<IAuthenticationService>();
  _debugTool = &services.Get<DebugTool>();
  _userProfileService = &services.Get<UserProfileService>();
}
void SettingsPopup::OnEnable() {
  GUIPopup::OnEnable();
  Listen(soundsButton->changed, &SettingsPopup::SoundsButton_OnClick);
  Listen(musicButton->changed, &SettingsPopup::MusicButton_OnClick);
  Listen(vibrationButton->changed, &SettingsPopup::VibrationButton_OnClick);
  Listen(rateUsButton->clicked, &SettingsPopup::RateUsButton_OnClick);
  Listen(gdprButton->clicked, &SettingsPopup::ShowPrivacySettings);
  Listen(gameCenterButton->clicked, [this] { Start(OnGameCenterButtonClicked()); });
  Listen(removeAccountButton->clicked, &SettingsPopup::OnRemoveAccountButtonClicked);
}

void SettingsPopup::Show(const ShowRequest& request) {
  soundsButton->SetOn(AudioManager::Instance()->IsSoundsEnabled());
  musicButton->SetOn(AudioManager::Instance()->IsMusicEnabled());
  vibrationButton->SetOn(VibrationManager::Instance()->IsEnabledVibration());
  // The whole row goes, not just the switch, and FitPanel later reads this same parent node to see
  // whether the row is there.
  vibrationButton->GetNode().Parent()->SetActive(VibrationManager::Instance()->IsSupported());
  UpdateLabels();
  rateUsButton->GetNode().SetActive(StatisticsManager::Instance()->RateUsShownCount > 0 && StorePage::IsKnown());
  removeAccountButton->GetNode().SetActive(_userProfileService->HasAccount());
  // Has to come after the vibration, rating and removal nodes are set, because it also arranges
  // the buttons and fits the panel. Any earlier, it would measure the rows of the previous
  // opening.
  UpdateGameCenterButtonVisibility();
  gdprButtonLabel->SetText("<u>" + LocalizationManager::GetTextByKey(LocalizationKeys::POPUP_CMP_PRIVACY) + "</u>");
  gameCenterButtonLabel->SetText(_authenticationService->GetSignInText());
  versionLabel->SetText(LocalizationManager::GetTextByKey(LocalizationKeys::SETTINGS_VERSION) + " " + kBuildVersion);
  GUIPopup::Show(request);
  // On only while the popup is up: Hide turns it off again.
  _debugTool->EnableTouchSequence();
}
void SettingsPopup::Hide(const HideRequest& request) {
  GUIPopup::Hide(request);
  _debugTool->DisableTouchSequence();
}

// ---- switches ----
void SettingsPopup::UpdateLabels() {
  const auto audio = AudioManager::Instance();
  soundsButtonLabel->SetText(
      LocalizationManager::GetToggleText(LocalizationKeys::BUTTON_SOUNDS, audio->IsSoundsEnabled()));
  musicButtonLabel->SetText(
      LocalizationManager::GetToggleText(LocalizationKeys::BUTTON_MUSIC, audio->IsMusicEnabled()));
  vibrationButtonLabel->SetText(LocalizationManager::GetToggleText(LocalizationKeys::BUTTON_VIBRATION,
                                                                   VibrationManager::Instance()->IsEnabledVibration()));
}
// Sets the manager to the switch's new value instead of flipping what the manager holds, so the
// two agree afterwards. The labels are read back from the manager and therefore come after the
// change.
void SettingsPopup::SoundsButton_OnClick(bool isOn) {
  const auto audio = AudioManager::Instance();
  isOn ? audio->EnableSounds() : audio->DisableSounds();
  UpdateLabels();
  Report("sounds", isOn);
}
void SettingsPopup::MusicButton_OnClick(bool isOn) {
  const auto audio = AudioManager::Instance();
  isOn ? audio->EnableMusic() : audio->DisableMusic();
  UpdateLabels();
  Report("music", isOn);
}
void SettingsPopup::VibrationButton_OnClick(bool isOn) {
  VibrationManager::Instance()->SetEnabledVibration(isOn);
  UpdateLabels();
  Report("vibration", isOn);
}

// ---- the other buttons ----
void SettingsPopup::ShowPrivacySettings() {
  // Runs on its own, so the report below doesn't wait for the player to finish there.
  Detach(UserConsentManager::Instance().ShowPrivacySettings());
  Report("gdpr");
}
void SettingsPopup::RateUsButton_OnClick() {
  Hide();
  GUIPopupManager::Instance()->ShowPopup(GUIPopupType::RateUs, "click_rate_us_settings", {.isOverlayedPopup = true});
  Report("rate_us");
}

void SettingsPopup::UpdateGameCenterButtonVisibility() {
  // Offered only while the player isn't signed in and signing in by hand is enabled.
  gameCenterButton->GetNode().SetActive(!_authenticationService->IsAuthenticated() &&
                                        _authenticationService->IsManualAuthenticateEnabled());
  ArrangeButtons();
}
void SettingsPopup::ArrangeButtons() {
  const std::array buttons = {rateUsButton, gameCenterButton, gdprButton};
  // The drawn heights are noted once, before any button has been moved. Read again later, they
  // would be the heights of an earlier arrangement.
  if (buttonHeights_.empty())
    for (const auto& button : buttons) buttonHeights_.push_back(button->Get<UiRect>()->position.y);
  // Each active button takes the next free height, in the order of the array. With the rating
  // button hidden, the sign-in button gets the first height and the privacy button the second, and
  // FitPanel is told 2. There are as many heights as buttons, so the iterator can't run past the
  // end.
  auto height = buttonHeights_.begin();
  for (const auto& button : buttons)
    if (button->GetNode().IsActive()) button->Get<UiRect>()->position.y = *height++;
  FitPanel(static_cast<int>(height - buttonHeights_.begin()));
}
// Alone, the switches stand in the middle.
void SettingsPopup::FitPanel(int buttons) {
  constexpr float kColumn = 676, kRow = 150;
  // The third row is needed if either side fills it: a third button or the vibration switch.
  const bool hasThirdRow = buttons == 3 || vibrationButton->GetNode().Parent()->IsActive();
  // Between 0 and 2 rows are saved. With no removal button, no vibration and two buttons it is 2,
  // which makes the panel 300 lower.
  const int rowsSaved = (removeAccountButton->GetNode().IsActive() ? 0 : 1) + (hasThirdRow ? 0 : 1);
  const Vec2 wanted{buttons ? 0 : kColumn, kRow * static_cast<float>(rowsSaved)};
  // Just the difference from the last fit is applied, so fitting twice with the same rows changes
  // nothing. Going from two saved rows to one gives 150 - 300 = -150, and the panel grows by 150.
  const Vec2 change = wanted - std::exchange(saved_, wanted);
  panel->size = panel->size - change;
  guest->position = guest->position - change / 2;
  // With no buttons the panel is 676 narrower and each switch moves 338 to the right. When a
  // button comes back, the change is negative and takes them back.
  for (const auto& toggle : {soundsButton, musicButton, vibrationButton})
    toggle->GetNode().Parent()->Get<UiRect>()->position.x += change.x / 2;
}
Task<> SettingsPopup::OnGameCenterButtonClicked() {
  // Nothing happens on a click when the player is already signed in or a login is still running,
  // so two logins can't overlap from here.
  if (_authenticationService->IsAuthenticated() || _authenticationService->IsLoginProcess()) co_return;
  co_await _authenticationService->Login({}, "tap_play_games", "settings");
  // After a successful login the button goes, and those below it move up.
  UpdateGameCenterButtonVisibility();
}
void SettingsPopup::OnRemoveAccountButtonClicked() {
  GUIPopupManager::Instance()->ShowPopup(GUIPopupType::RemoveAccount, "click_remove_account_settings",
                                         {.isOverlayedPopup = true});
}

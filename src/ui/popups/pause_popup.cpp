/*
 * Holds the game paused while the popup is up, and switches music, sounds and vibration. Show
 * takes the pause with the popup itself as its holder, and it has to be given back under the same
 * pointer: by Hide or OnDisable, or by LeaveMatch on the way to the menu. That way runs in steps,
 * each started by the callback of the one before: the popup hides, the menu screen comes up, and
 * only then is the match restarted.
 */
#include "ui/popups/pause_popup.h"

#include "core/audio/audio_manager.h"
#include "core/gui/gui_manager.h"
#include "core/gui/gui_screen_manager.h"
#include "core/keys/localization_keys.h"
#include "core/util/localization_manager.h"
#include "economy/ads/custom_advertising_manager.h"
#include "economy/record/statistics_manager.h"
#include "economy/record/vibration_manager.h"
#include "engine/scene/services.h"
#include "gameplay/game_manager.h"
#include "gameplay/level/levels_manager.h"

template struct Registered<PausePopup>;

namespace {
// Takes the popup as a plain pointer because it serves only as the name under which the pause was
// taken.
void LeaveMatch(const Component* pause, Ref<GUIControl> menu, CustomAdvertisingManager& ads) {
  const auto game = GameManager::Instance();
  StatisticsManager::Instance()->IsGameChestGot = false;
  game->PauseGame(false, pause);
  game->RestartGame();
  if (const auto level = LevelsManager::Instance()->CurrentLevel()) level->SendFinish(true);
  // Input is shut before the ad is asked for, because the callback is what opens it again. The
  // other way round, a callback that came at once would be undone and the menu would stay shut.
  GUIManager::InputDisable(menu.Get());
  ads.ShowInterstitial("InGameRestart", [menu] { GUIManager::InputEnable(menu.Get()); });
}
void SendSetting(const std::string& name, bool isOn) {
  GameManager::Instance()->SendSettingsAction(name + (isOn ? "_on" : "_off"));
}
}  // namespace

void PausePopup::Construct(Services& services) {
  customAdvertisingManager_ = &services.Get<CustomAdvertisingManager>();
}
void PausePopup::OnEnable() {
  GUIPopup::OnEnable();
  Listen(menuButton->clicked, &PausePopup::OnMenuButtonClicked);
  Listen(soundsButton->changed, [this](bool) { OnSoundsButtonClicked(); });
  Listen(vibrationButton->changed, [this](bool) { OnVibrationButtonClicked(); });
}
void PausePopup::OnDisable() {
  GUIPopup::OnDisable();
  // A popup that is disabled without Hide still gives its pause back here. On the way to the menu
  // it must not, since LeaveMatch does that later. The manager may already be gone, hence the
  // test.
  if (const auto game = GameManager::InstanceIfExist(); game && !isLeaving_) game->PauseGame(false, this);
}

void PausePopup::Show(const ShowRequest& request) {
  GUIPopup::Show(request);
  GameManager::Instance()->PauseGame(true, this);
  RenewLabels();
  soundsButton->SetOn(AudioManager::Instance()->IsSoundsEnabled());
  vibrationButton->SetOn(VibrationManager::Instance()->IsEnabledVibration());
  OfferVibration(VibrationManager::Instance()->IsSupported());
}
void PausePopup::OfferVibration(bool isSupported) {
  constexpr float kRow = 136;
  vibrationButton->GetNode().Parent()->SetActive(isSupported);
  // Only the difference from the last opening is applied, so showing the popup again doesn't
  // shrink it twice. Without vibration the first Show gives 136 - 0, so the panel loses 136 and
  // the guest moves by 68. The next gives 136 - 136 and moves nothing. If vibration came back, the
  // change would be -136 and restore both.
  const float wanted = isSupported ? 0 : kRow, change = wanted - std::exchange(saved_, wanted);
  panel->size.y -= change;
  guest->position.y -= change / 2;
}
void PausePopup::Hide(const HideRequest& request) {
  GameManager::Instance()->PauseGame(false, this);
  GUIPopup::Hide(request);
}

void PausePopup::RenewLabels() {
  soundsLabel->SetText(
      LocalizationManager::GetToggleText(LocalizationKeys::BUTTON_SOUNDS, AudioManager::Instance()->IsSoundsEnabled()));
  vibrationLabel->SetText(LocalizationManager::GetToggleText(LocalizationKeys::BUTTON_VIBRATION,
                                                             VibrationManager::Instance()->IsEnabledVibration()));
}

void PausePopup::OnSoundsButtonClicked() {
  const auto audio = AudioManager::Instance();
  // The switch's own value isn't used: each setting is flipped from its present state. The reports
  // follow the flips, so they name the new state.
  audio->IsMusicEnabled() ? audio->DisableMusic() : audio->EnableMusic();
  SendSetting("music", audio->IsMusicEnabled());
  audio->IsSoundsEnabled() ? audio->DisableSounds() : audio->EnableSounds();
  SendSetting("sounds", audio->IsSoundsEnabled());
  RenewLabels();
}
void PausePopup::OnVibrationButtonClicked() {
  const auto vibration = VibrationManager::Instance();
  vibration->SetEnabledVibration(!vibration->IsEnabledVibration());
  SendSetting("vibration", vibration->IsEnabledVibration());
  RenewLabels();
}

// The match stays paused until the menu covers it.
void PausePopup::OnMenuButtonClicked() {
  // Set before hiding, so that an OnDisable on the way leaves the pause alone.
  isLeaving_ = true;
  // This is the base class's Hide on purpose, as the popup's own would end the pause at once.
  GUIPopup::Hide({.onFinished = [self = Ref<PausePopup>(this), ads = customAdvertisingManager_](GUIControl*) {
    GUIScreenManager::Instance()->HideCurrentAndShow(GUIScreenType::Menu, "click_menu_button",
                                                     [=](GUIControl* menu) { LeaveMatch(self.Get(), menu, *ads); },
                                                     {.isNeedSwitchPlane = true});
  }});
}

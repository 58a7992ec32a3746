/*
 * Opens the boosters menu that the configuration picks, holds the game still beneath it and lets
 * it go on afterwards. Show() pauses if a level is under way and then instantiates the variant.
 * Leaving runs through HideBoostersMenu() to GoOn(), which waits, releases the pause and hides the
 * screen.
 */
#include "ui/boosters/boosters_menu_screen.h"

#include "core/audio/audio_manager.h"
#include "core/gui/gui_popup_manager.h"
#include "core/gui/gui_screen_manager.h"
#include "core/keys/audio_keys.h"
#include "engine/scene/services.h"
#include "engine/scene/template.h"
#include "engine/time/waits.h"
#include "gameplay/game_manager.h"
#include "gameplay/level/levels_manager.h"
#include "services/remote_config/remote_config_service.h"

template struct Registered<BoostersMenuScreen>;

bool BoostersMenuScreen::IsOpen() {
  return GUIScreenManager::Instance()->ScreenByType(GUIScreenType::BoostersMenu) != nullptr;
}

// The remote config is optional: Show() checks for null before using it.
void BoostersMenuScreen::Construct(Services& services) { remoteConfigService_ = services.Find<RemoteConfigService>(); }
void BoostersMenuScreen::OnEnable() {
  Listen(_hideBoostersMenuButton->clicked, &BoostersMenuScreen::HideBoostersMenu);
  // The tick follows the animation's events, so sound and picture stay together.
  Listen(_countdownAnimation->Player().event, [](const Clip&, const std::string&) {
    AudioManager::Instance()->PlayAudioWithKey(AudioKeys::UI::COUNTER_TICK);
  });
}
void BoostersMenuScreen::OnDisable() {
  GUIScreen::OnDisable();
  // Releases the pause even when the screen goes without GoOn(). The singletons may be gone
  // already at shutdown, hence InstanceIfExist().
  if (const auto game = GameManager::InstanceIfExist()) game->PauseGame(false, this);
  if (const auto inventory = BoostersInventory::InstanceIfExist()) inventory->SelectedBoosterType.reset();
}

const BoostersMenuScreen::BoostersMenuVariant& BoostersMenuScreen::Variant() const {
  const auto [side, type] = BoostersMenuConfig::Read(BoostersMenuConfigJSON);
  for (const auto& variant : _boostersMenuVariants)
    if (variant.BoostersMenuType == type && variant.BoostersMenuSide == side) return variant;
  LogWarning("No BoostersMenu for type: {} and side: {} found!", NameOf(type), NameOf(side));
  // An unknown pair falls back to the first variant, so the list must not be empty.
  return _boostersMenuVariants.front();
}

void BoostersMenuScreen::Show(const ShowRequest& request) {
  // Comes before Variant(), so that a value bound here is there when BoostersMenuConfigJSON is
  // read.
  if (remoteConfigService_) remoteConfigService_->Bind(*this);
  GUIScreen::Show(request);
  // Away from the main menu something would happen beneath this one.
  const LevelState state = LevelsManager::Instance()->CurrentLevelState();
  if (state != LevelState::None && state != LevelState::MainMenu) GameManager::Instance()->PauseGame(true, this);
  const auto& variant = Variant();
  if (variant.BoostersMenuSide == BoostersMenuSide::Left)
    for (const auto& rect : _besideMenu) {
      // Moves the widgets to the right edge, out of the left menu's way; an x of 40 becomes -40,
      // the same distance inward.
      rect->anchor.min.x = rect->anchor.max.x = 1;
      rect->position.x = -rect->position.x;
    }
  menu_ = GetWorld().Instantiate(*variant.BoostersMenuTemplate, *_boostersMenuContainer).Get<BoostersMenu>();
  menu_->Show();
  ShowContinueLabel();
}

void BoostersMenuScreen::HideBoostersMenu() {
  // A second tap must not start GoOn() again.
  if (std::exchange(isLeaving_, true)) return;
  menu_->Hide();
  if (const auto open = GUIPopupManager::Instance()->GetLastOpenPopup();
      open && open->popupType == GUIPopupType::BoosterAcquire)
    open->Hide();
  HideContinueLabel();
  Start(GoOn());
}
Task<> BoostersMenuScreen::GoOn() {
  // A paused level gets a countdown of 3 s, except before the jump, where 0.5 s is enough, as when
  // nothing was paused. The waits are unscaled so that the pause doesn't hold them up.
  if (GameManager::Instance()->IsGamePaused() &&
      LevelsManager::Instance()->CurrentLevelState() != LevelState::WaitingJump) {
    _countdownAnimation->Play("count", false);
    co_await UnscaledDelay(3);
  } else {
    co_await UnscaledDelay(0.5);
  }
  GameManager::Instance()->PauseGame(false, this);
  GUIScreenManager::Instance()->HideScreen(GUIScreenType::BoostersMenu, {}, {});
}

/*
 * Keeps the top bar in step with the game by listening to events of the level, the screens and the
 * popups. A starting screen picks its entry in changeSettings, which sets the back button and the
 * bitcoins button. A popup takes most of the bar away and either lifts the balances above itself
 * or hides them, and its closing undoes this unless another popup still needs it. Construct has to
 * run before OnEnable, which uses the services it stores.
 */
#include "ui/screens/universal_screen.h"

#include "core/audio/audio_manager.h"
#include "core/effects/particle_system_manager.h"
#include "core/gui/gui_popup_manager.h"
#include "core/gui/gui_screen_manager.h"
#include "core/keys/audio_keys.h"
#include "core/keys/particle_system_keys.h"
#include "economy/record/statistics_manager.h"
#include "economy/upgrades/upgrade_manager.h"
#include "engine/scene/services.h"
#include "gameplay/flight/collidables/pickups.h"
#include "gameplay/level/batter/beating_character.h"
#include "gameplay/level/levels_manager.h"
#include "gameplay/tutorial_manager.h"
#include "meta/rewards/zbd_service.h"
#include "services/remote_config/remote_config_service.h"
#include "ui/boosters/boosters_menu_screen.h"
#include "ui/screens/gui_screen_back_button.h"

template struct Registered<UniversalScreen>;

namespace {
constexpr int kBehindPopups = 5, kAbovePopups = 20;  // the popups' own canvas lies between

bool IsBitPopup(GUIPopupType type) {
  return type == GUIPopupType::BitsChoosingPopup || type == GUIPopupType::BitsUpgradingPopup;
}
// The player spends or earns in it: the balances stay in sight.
bool IsCurrencyPopup(GUIPopupType type) {
  return IsBitPopup(type) || type == GUIPopupType::MoneyFlying || type == GUIPopupType::MoneyOffline ||
         type == GUIPopupType::DailyMissionsPopup || type == GUIPopupType::BoosterAcquire ||
         type == GUIPopupType::BoosterAcquireTutorial;
}
bool HidesBoosters(GUIPopupType type) { return type == GUIPopupType::Tutorial || type == GUIPopupType::Pause; }

// Calls the control only when it isn't in the wanted state yet, so repeated requests don't start
// it again. The two checks are not opposites: a control that reports neither shown nor hidden
// still gets the call.
void SetShown(GUIControl& control, bool isShown, bool isImmediately = false, const std::string& reason = "") {
  if (isShown && !control.IsShown()) control.Show({.showReason = reason, .immediately = isImmediately});
  if (!isShown && !control.IsHidden()) control.Hide({.immediately = isImmediately});
}
}  // namespace

void UniversalScreen::Construct(Services& services) {
  remoteConfigService_ = &services.Get<RemoteConfigService>();
  zbdService_ = &services.Get<IZbdService>();
  zbdSettings_ = &services.Get<ZbdSettings>();
  // Find, unlike the Get calls above, may leave this null, so the bitcoins button checks it before
  // each use.
  zbdPresenter_ = services.Find<IZbdPresenter>();
}
void UniversalScreen::OnEnable() {
  remoteConfigService_->Bind(*this);
  ListenToGame();
  ListenToInterface();
  ConnectBitcoins();
}
void UniversalScreen::OnDisable() {
  GUIScreen::OnDisable();
  remoteConfigService_->Unbind(this);
}

void UniversalScreen::ListenToGame() {
  Listen(StatisticsManager::OnCoinsChanged, [this](float, bool isAdded) { StatisticsManager_OnCoinsChanged(isAdded); });
  Listen(StatisticsManager::OnGemsChanged, [this](float, bool isAdded) { StatisticsManager_OnGemsChanged(isAdded); });
  // Show keeps the balances hidden while no match has been counted; the first change of the count
  // brings them in without a new Show.
  Listen(StatisticsManager::OnMatchesCountChanged, [this] { SetShown(*currenciesMoveControl, true); });
  Listen(Level::OnLevelStateChanged, [this](LevelState state, Vec2) { Level_OnLevelStateChanged(state); });
  Listen(Level::OnCollisionWithObstacle, &UniversalScreen::Level_OnCollisionWithObstacle);
  Listen(Level::SkyDiverChanged, [this] {
    constexpr float kSeconds = 1;  // a short hop is no feat, and the praise for the kick is read to its end
    const auto level = LevelsManager::Instance()->CurrentLevel();
    if (level && level->SkyDiverValue() >= kSeconds) announcerScreen->ShowAnnouncer(AnnouncerType::SkyDiver);
  });
  Listen(Level::OnBestScoreLineReached, [this] { announcerScreen->ShowAnnouncer(AnnouncerType::HighScore); });
  Listen(Level::OnLeagueLineReached, [this] { announcerScreen->ShowAnnouncer(AnnouncerType::NewLeague); });
  Listen(BeatingCharacter::OnIdealKick, [this] {
    announcerScreen->ShowAnnouncer(AnnouncerType::AmazingKick);
    AudioManager::Instance()->PlayAudioWithKey(AudioKeys::InGame::BEAR_IDLE_ASS);
  });
  Listen(BeatingCharacter::OnNotIdealKick, &UniversalScreen::BeatingCharacter_OnNotIdealKick);
  Listen(UpgradeManager::OnUpgradeLeveledUp, [this](UpgradeType type) {
    // Only upgrades in the menu's order are praised; the others level up silently.
    const auto& sold = UpgradeManager::Instance()->MenuUpgradesOrder();
    if (std::ranges::find(sold, type) != sold.end()) ShowRandomAnnouncer(upgradesAnnouncersType);
  });
  Listen(ChestObstacle::OnChestOpened, [this] {
    // The effect is created for the first chest and kept, so later chests replay the same one.
    // Creation may give nothing, hence the second check before Play.
    if (!showChestEffect_)
      showChestEffect_ = ParticleSystemManager::Instance()->CreateSystem(
          ParticleSystemKeys::CHEST_SHOW, true, chestEffectContainer->WorldPosition(), 0, chestEffectContainer.Get(),
          TransformMode::World);
    chestTransform->SetActive(true);
    chestEffectContainer->SetActive(true);
    if (showChestEffect_) showChestEffect_->Play();
  });
}

void UniversalScreen::ListenToInterface() {
  Listen(GUIScreen::OnShowStart, &UniversalScreen::GUIScreen_OnShowStart);
  Listen(GUIScreen::OnShow, [this](GUIScreen& screen) {
    if (screen.screenType == GUIScreenType::Menu) HideChest();
  });
  Listen(GUIScreen::OnHide, &UniversalScreen::GUIScreen_OnHide);
  Listen(GUIPopup::OnShowStart, &UniversalScreen::GUIPopup_OnShowStart);
  Listen(GUIPopup::OnShow, [this] { _touchBlocker->SetActive(true); });
  Listen(GUIPopup::OnHide, &UniversalScreen::GUIPopup_OnHide);
  Listen(backButton->clicked, [this] {
    // The tap goes to the last screen that had settings. The cast gives null when there is none or
    // when it has no back action, and the tap is then ignored.
    if (auto* screen = dynamic_cast<IGUIScreenBackButton*>(appliedSettingsScreen_.Get())) screen->ApplyBackAction();
  });
  Listen(bitcoinsButton->clicked, [this] {
    if (zbdPresenter_) zbdPresenter_->ShowModal();
  });
}

void UniversalScreen::Show(const ShowRequest& request) {
  GUIScreen::Show(request);
  // The end state is the visible one: popups move this tweener to its begin state and back.
  _commonCanvas->SetEndStateImmediately();
  const auto record = StatisticsManager::Instance();
  SetShown(*currenciesMoveControl, record->MatchesCount() > 0, true, "show_control");
  ShowCoins();
  _gemsCounter->UpdateCoins(static_cast<int>(record->Gems()));
  SetShown(*backButtonAppearControl, TutorialManager::Instance()->IsAmazingHitTutorialFinished(), true, "show_control");
}
void UniversalScreen::Hide(const HideRequest& request) {
  GUIScreen::Hide(request);
  announcerScreen->HideAnnouncer();
}

// ---- screens ----
void UniversalScreen::SetAbovePopups(bool isAbove) { currenciesCanvas->order = isAbove ? kAbovePopups : kBehindPopups; }
// Runs on each change of the level's state and when a popup closes, so the button goes away for
// the revive offer and returns afterwards if the screen wants it.
void UniversalScreen::UpdateBackButton() {
  SetShown(*backButtonAppearControl,
           isBackButtonActive_ && LevelsManager::Instance()->CurrentLevelState() != LevelState::WaitingRevive);
}
void UniversalScreen::HideChest() {
  chestTransform->SetActive(false);
  chestEffectContainer->SetActive(false);
  if (showChestEffect_) showChestEffect_->Stop();
}

void UniversalScreen::ApplySettings(const CoinsScreenChangeSettings& settings) {
  // An open boosters menu overrides the settings and keeps the button off.
  bitcoinsButton->SetInteractable(settings.isCoinsButtonAvailable && !BoostersMenuScreen::IsOpen());
  isBackButtonActive_ = settings.isBackButtonActive;
  // Without a sprite the icon of the former screen stays.
  if (settings.backButtonIconSprite) backButtonIconImage->texture = settings.backButtonIconSprite;
  SetShown(*backButtonAppearControl,
           settings.isBackButtonActive && TutorialManager::Instance()->IsAmazingHitTutorialFinished(),
           settings.isHideImmediately);
}
void UniversalScreen::GUIScreen_OnShowStart(GUIScreen& screen) {
  const auto type = screen.screenType;
  const auto settings = std::ranges::find(changeSettings, type, &CoinsScreenChangeSettings::screenType);
  // A screen without an entry changes nothing here: the former settings stay, and back taps still
  // go to the former screen.
  if (settings != changeSettings.end()) {
    appliedSettingsScreen_ = &screen;
    ApplySettings(*settings);
  }
  if (type == GUIScreenType::DailyGift || type == GUIScreenType::Roulette || TapHint::IsTrade(type))
    tapHint->SwitchOff();
  if (type == GUIScreenType::LeaderBoard || type == GUIScreenType::BoostersMenu || TapHint::IsTrade(type))
    HideBoostersMenuButton();
  if (type == GUIScreenType::BoostersMenu) {
    // The balances are lifted above the popups' canvas until this screen hides.
    SetAbovePopups(true);
    bitcoinsButton->SetInteractable(false);
  }
}
void UniversalScreen::GUIScreen_OnHide(GUIScreen& screen) {
  if (screen.screenType == GUIScreenType::Roulette) tapHint->SwitchOff();
  const bool isTrade = TapHint::IsTrade(screen.screenType), isGift = screen.screenType == GUIScreenType::DailyGift;
  // The hint returns only if the menu is what the player comes back to. EnableMiniHelp asks the
  // same manager and would refuse while a trade screen is the last active one.
  if ((isTrade || isGift) && GUIScreenManager::Instance()->LastActiveScreenType() == GUIScreenType::Menu) {
    tapHint->EnableMiniHelp(true);  // the same match still waits
    if (isTrade) ShowBoostersMenuButton();
  }
  if (screen.screenType == GUIScreenType::LeaderBoard) HideChest();
  if (screen.screenType != GUIScreenType::BoostersMenu) return;
  SetAbovePopups(false);
  // In the other level states the button stays off after the boosters menu closes.
  if (LevelsManager::Instance()->CurrentLevelState() == LevelState::MainMenu) bitcoinsButton->SetInteractable(true);
  ShowBoostersMenuButton();
}

// ---- popups ----
void UniversalScreen::GUIPopup_OnShowStart(GUIPopup& popup) {
  const auto type = popup.popupType;
  // These cases leave the bar as it is. GUIPopup_OnHide has the same two conditions, so what isn't
  // taken away here isn't brought back there.
  if (type == GUIPopupType::NoInternet || BoostersMenuScreen::IsOpen()) return;
  SetShown(*backButtonAppearControl, false);
  if (IsCurrencyPopup(type))
    SetAbovePopups(true);
  else
    SetShown(*currenciesMoveControl, false);
  if (IsBitPopup(type)) bitcoinsButton->SetInteractable(false);
  // Moves the rest of the bar out; SetEndState in GUIPopup_OnHide brings it back.
  _commonCanvas->SetBeginState();
  if (HidesBoosters(type)) HideBoostersMenuButton();
}
void UniversalScreen::GUIPopup_OnHide(GUIPopup& popup) {
  _touchBlocker->SetActive(false);
  const auto type = popup.popupType;
  // Another popup may still be open when this one closes, and what returns depends on both of
  // them. With none open the type is None, which belongs to no group.
  const Ref<GUIPopup> open = GUIPopupManager::Instance()->GetLastOpenPopup();
  const auto openType = open ? open->popupType : GUIPopupType::None;
  // Has to come before the return below: a currency popup such as DailyMissionsPopup, uncovered by
  // a closing Pause, needs its balances although the rest of the bar stays away.
  if (IsCurrencyPopup(openType)) SetShown(*currenciesMoveControl, true);
  // A remaining popup keeps the bar away, except a bit popup, for which the code goes on.
  if (type == GUIPopupType::NoInternet || (open && !IsBitPopup(openType)) || BoostersMenuScreen::IsOpen()) return;
  UpdateBackButton();
  if (IsCurrencyPopup(type))
    SetAbovePopups(IsBitPopup(openType));
  else
    SetShown(*currenciesMoveControl, true);
  // During a flight the bitcoins button stays off.
  if (IsBitPopup(type) && LevelsManager::Instance()->CurrentLevelState() != LevelState::Flying)
    bitcoinsButton->SetInteractable(true);
  _commonCanvas->SetEndState();
  if (HidesBoosters(type)) ShowBoostersMenuButton();
}

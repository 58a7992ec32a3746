/*
 * Runs the main menu: its buttons and alerts, the content that comes and goes around popups and
 * other screens, and the popups that wait for the player's return. Construct fetches the services
 * before OnEnable subscribes to them. Show restores the panel, and Hide either plays the content
 * out before closing or, when a game starts, leaves the moving parts behind and closes at once.
 * ShowContent and HideContent are driven by popup and screen events and test the current state
 * themselves, so they may be called repeatedly.
 */
#include "ui/menu/menu_screen.h"

#include "core/audio/audio_manager.h"
#include "core/gui/gui_manager.h"
#include "core/gui/gui_popup_manager.h"
#include "core/gui/gui_screen_manager.h"
#include "core/keys/audio_keys.h"
#include "core/platform/network_reachability_handler.h"
#include "core/util/common_utility.h"
#include "economy/bats/bit_service.h"
#include "economy/exchange/exchange_lots_data.h"
#include "economy/record/statistics_manager.h"
#include "economy/upgrades/upgrade_manager.h"
#include "engine/scene/services.h"
#include "gameplay/game_manager.h"
#include "gameplay/tutorial_manager.h"
#include "meta/missions/missions_manager.h"
#include "meta/rewards/zbd_cash_out_prompt_service.h"
#include "meta/rewards/zbd_service.h"
#include "meta/rewards/zivazad_analytics_sender.h"
#include "meta/rewards/zivazad_handler.h"
#include "services/ads/posters/gadsme_placement_extensions.h"
#include "ui/boosters/boosters_menu_screen.h"
#include "ui/missions/daily_missions_popup.h"
#include "ui/screens/universal_screen.h"

template struct Registered<MenuScreen>;

namespace {
constexpr int kMatchesForContent = 3;
constexpr float kQuickly = 0.3f;  // of the time in which the content comes

// Nothing happens while nobody has made that popup.
void OpenPopup(GUIPopupType type, const std::string& reason, const PopupRequest& request = {}) {
  if (const auto popups = GUIPopupManager::Instance(); popups->HasPopup(type)) popups->ShowPopup(type, reason, request);
}
}  // namespace

void MenuScreen::Construct(Services& services) {
  // Services got with Find are optional and tested before use; those got with Get are used without
  // a test.
  bitService_ = services.Find<IBitService>();
  exchangeLotsData_ = &services.Get<ExchangeLotsData>();
  exchangeLotsData_->Init();
  zbdSettings_ = &services.Get<ZbdSettings>();
  zbdCashOutPromptService_ = services.Find<IZbdCashOutPromptService>();
  zivazadHandler_ = services.Find<ZivazadHandler>();
  zivazadAnalyticsSender_ = services.Find<ZivazadAnalyticsSender>();
}

void MenuScreen::OnEnable() {
  // May be empty, so its uses are guarded.
  universalScreen_ = GUIScreenManager::Instance()->ScreenByType<UniversalScreen>(GUIScreenType::Universal);
  ListenToButtons();
  Listen(GUIPopup::OnShow, [this](GUIPopup& popup) {
    // The content makes way for a popup and returns through OnHide below.
    HideContent();
    if (popup.popupType == GUIPopupType::BitsChoosingPopup) RefreshBitAlert();
  });
  Listen(GUIPopup::OnHide, [this] {
    ShowContent();
    RefreshDailyMissionAlert();
    RefreshBitAlert();
  });
  Listen(GUIScreen::OnShowStart, [this](GUIScreen& screen) {
    // The universal screen is left out because it accompanies the menu and holds the boosters
    // button that this class switches.
    if (&screen != this && screen.screenType != GUIScreenType::Universal) HideContent();
  });
  Listen(GUIScreen::OnHide, [this](GUIScreen& screen) {
    if (&screen != this && screen.screenType != GUIScreenType::Universal) ShowContent();
  });
  Listen(MissionsManager::OnMissionReached, &MenuScreen::RefreshDailyMissionAlert);
  Listen(DailyMissionsPopup::OnNotificationStateChanged, &MenuScreen::RefreshDailyMissionAlert);
  Listen(MissionsManager::OnMissionsGenerated, [this] {
    // With the missions popup open the player already sees the new missions, so they need no
    // alert.
    if (GUIPopupManager::Instance()->IsPopupActive(GUIPopupType::DailyMissionsPopup))
      MissionsManager::Instance()->SetNewMissionsNotificationNeeded(false);
    RefreshDailyMissionAlert();
  });
  // Read in Hide, to tell a visit with a purchase from a skipped one.
  Listen(UpgradeManager::OnUpgradeLeveledUp, [this] { wasUpgradeBought_ = true; });
  Listen(TutorialManager::OnUpgradeTutorialFinished, [this] {
    EnableUpgradeTutorial(false);
    // The fader's node is switched off only when the fade is over; doing so at once would cut it
    // short.
    faderAnimation->SetBeginState(0, [](Tweener& fader) { fader.GetNode().SetActive(false); });
  });
  Listen(StatisticsManager::OnCoinsChanged, [this] { RefreshBitAlert(); });
  Listen(StatisticsManager::OnGemsChanged, [this] {
    // Gems spent inside the bits popup don't touch the alert behind it; closing the popup
    // refreshes it.
    if (!GUIPopupManager::Instance()->IsPopupActive(GUIPopupType::BitsChoosingPopup)) RefreshBitAlert();
  });
  Listen(exchangeLotsData_->TimersChecked, &MenuScreen::RefreshExchangeButtonNotification);
  if (zbdCashOutPromptService_) Listen(zbdCashOutPromptService_->PromptPending, &MenuScreen::TryShowZbdCashOutPopup);
}

void MenuScreen::ListenToButtons() {
  // Whether the press hit a poster is noted on the way down and used by the click. A press that
  // never becomes a click does no harm to the next one, which overwrites the note.
  Listen(startButtonPointer->PointerDown,
         [this] { isPosterTapped_ = GadsmePlacementExtensions::IsPlacementHit(Input::pointerPosition); });
  Listen(startButtonPointer->PointerClick, &MenuScreen::StartButton_OnClick);
  Listen(_dailyMissionSideButton->onClick(),
         [] { OpenPopup(GUIPopupType::DailyMissionsPopup, "click_daily_mission", {.isDuplicationAllowed = true}); });
  Listen(_shopSideButton->onClick(), [this] {
    if (bitService_) bitService_->ShowWindow("click_choose_bits");
  });
  Listen(_exchangeButton->onClick(), &MenuScreen::ExchangeButton_OnClick);
  Listen(GUIMovingMenuControl::OnIconButtonClick, [this](GUIMovingMenuControl& cell) {
    // A tap on the icon of the open cell changes nothing.
    if (!cell.IsVisible()) ActivateCell(cell);
  });
}
void MenuScreen::StartButton_OnClick() {
  // A tap on a poster is used up here and doesn't start the game.
  if (std::exchange(isPosterTapped_, false)) return;
  // Tells Hide that it was called from within StartGame. The flag falls when StartGame returns, so
  // a later Hide takes the ordinary way.
  isStartingGame_ = true;
  GameManager::Instance()->StartGame(false);
  isStartingGame_ = false;
}
void MenuScreen::ExchangeButton_OnClick() {
  // Until the exchange has been visited, the button opens the introduction instead.
  if (exchangeLotsData_->IsExchangeScreenVisited)
    GUIScreenManager::Instance()->HideCurrentAndShow(
        GUIScreenType::Exchanger, "tap", {},
        {.isNeedSwitchPlane = true, .isNeedDestroyScreen = false, .isHideBeforeSwitchPlane = true});
  else
    OpenPopup(GUIPopupType::ExchangeIntroductionPopup, "first_launch");
}
void MenuScreen::ApplyBackAction() { OpenPopup(GUIPopupType::Settings, "click_back", {.isDuplicationAllowed = true}); }

void MenuScreen::Show(const ShowRequest& request) {
  GUIScreen::Show(request);
  // ShowContent returns early while the boosters screen is open, so the universal screen's button
  // is handled here for that case.
  if (universalScreen_ && StatisticsManager::Instance()->MatchesFinished >= kMatchesForContent &&
      BoostersMenuScreen::IsOpen())
    universalScreen_->ShowBoostersMenuButton();
  RefreshButtons();
  // Hide speeds this tween up, so its normal pace is restored before ShowContent can play it.
  bottomPanelAppearAnimation->scaleDuration = 1;
  ShowContent();
  // Coming back from another screen leaves the running theme alone instead of starting it over.
  if (const auto audio = AudioManager::Instance(); !audio->IsPlaying(AudioKeys::Music::MAIN_MENU_THEME))
    audio->PlayAudioWithKey(AudioKeys::Music::MAIN_MENU_THEME);
  TryShowZbdCashOutPopup();
  exchangeLotsData_->LandGems();  // he left the trade, or the game, before they had landed
  TryShowZivazadPopup();
}
void MenuScreen::Hide(const HideRequest& request) {
  // Counts a visit as skipped if an upgrade was affordable when the cells were made and none was
  // levelled up since.
  if (isUpgradesPurchaseAvailable_ && !wasUpgradeBought_) StatisticsManager::Instance()->UpgradesSkippedCount += 1;
  bottomPanelAppearAnimation->scaleDuration = kQuickly;
  if (isStartingGame_) {
    // The panel and the content's tweens are detached before the screen hides, as they would
    // otherwise disappear with it.
    LeaveBehind(*bottomPanelAppearAnimation);
    for (const auto& data : showHideControl->tweensData) LeaveBehind(*data.tween);
    return GUIScreen::Hide(request);
  }
  GUIManager::InputDisable(this);  // also while the content goes, before the screen itself does
  request.immediately ? bottomPanelAppearAnimation->SetBeginStateImmediately()
                      : bottomPanelAppearAnimation->SetBeginState();
  if (universalScreen_) universalScreen_->HideBoostersMenuButton();
  // The screen itself is hidden only when the content has gone. The request is captured by copy,
  // since the reference may be dead by then.
  showHideControl->Hide(
      {.onFinished = [this, request](GUIControl*) { GUIScreen::Hide(request); }, .immediately = request.immediately});
}
// The penguin jumps at once. What the tween moves stays to be seen leaving, and keeps a second tap from
// swinging the bat.
void MenuScreen::LeaveBehind(Tweener& tween) {
  // Moved up to the screen's parent, so that hiding the screen doesn't hide it too.
  tween.GetNode().SetParent(*GetNode().Parent());
  GUIManager::InputDisable(&tween);
  tween.scaleDuration = kQuickly;
  // The node destroys itself at the end, so this menu can't use the tween again afterwards.
  tween.SetBeginState(0, [](Tweener& left) { left.GetNode().Destroy(); });
}

// ---- what comes and goes as a whole ----
void MenuScreen::ShowContent() {
  // When one of several popups closes, the content waits for the last.
  if (GUIPopupManager::Instance()->IsAnyPopupActive()) return;
  // Stands before the tests below, so the bottom cells are set up even for a player with too few
  // matches for the side content.
  InitializeMovingControls();
  const auto tutorial = TutorialManager::Instance();
  // The upgrade tutorial takes place in this menu, so unlike the others it doesn't hold the
  // content back.
  const bool isTaught = tutorial->IsAnyTutorialActive() && !tutorial->IsUpgradeTutorialActive();
  // With two finished matches the side content stays away; from the third on it comes, if nothing
  // else prevents it. The IsHidden test keeps repeated events from restarting the animation.
  if (StatisticsManager::Instance()->MatchesFinished < kMatchesForContent || isTaught || BoostersMenuScreen::IsOpen() ||
      !showHideControl->IsHidden())
    return;
  showHideControl->Show("");
  if (universalScreen_) universalScreen_->ShowBoostersMenuButton();
  SetSideButtonsInteractable(true);
}
void MenuScreen::HideContent() {
  // A second popup opening over the first finds nothing left to hide.
  if (!showHideControl->IsShown()) return;
  // Switched off before the animation, so that buttons on their way out don't take taps.
  SetSideButtonsInteractable(false);
  showHideControl->Hide();
  if (universalScreen_) universalScreen_->HideBoostersMenuButton();
}
void MenuScreen::SetSideButtonsInteractable(bool on) {
  _dailyMissionSideButton->SetInteractable(on);
  _shopSideButton->SetInteractable(on);
}

void MenuScreen::RefreshButtons() {
  // The missions button stays hidden during the hit tutorial even if missions have started.
  _dailyMissionSideButton->GetNode().SetActive(MissionsManager::Instance()->IsMissionsStarted() &&
                                               !TutorialManager::Instance()->IsHitTutorialActive());
  _exchangeButton->GetNode().SetActive(exchangeLotsData_->ExchangeSystemAvailable());
  RefreshDailyMissionAlert();
  RefreshBitAlert();
  RefreshExchangeButtonNotification();
}
void MenuScreen::RefreshDailyMissionAlert() {
  const auto missions = MissionsManager::Instance();
  // Lit for a reached mission not yet dealt with, or for newly generated ones.
  _dailyMissionNotificationAlert->SetActive(missions->MissionsCountWithProgress(MissionProgressType::Reached) > 0 ||
                                            missions->IsNewMissionsNotificationNeeded());
}
void MenuScreen::RefreshBitAlert() {
  _shopButtonNotificationAlert->SetActive(bitService_ && bitService_->IsNeedShowBitNotification());
}
void MenuScreen::RefreshExchangeButtonNotification() {
  // Also lit until the first visit to the exchange, whatever its timers say.
  _exchangeNotification->SetActive(exchangeLotsData_->IsExchangeNotificationActive ||
                                   !exchangeLotsData_->IsExchangeScreenVisited);
}

// ---- what waits for the player's return ----
void MenuScreen::TryShowZivazadPopup() {
  const bool isOnline = NetworkReachabilityHandler::IsOnline();
  // Each condition has to hold, a connection included. When one fails the request flag stays set,
  // so a later Show tries again.
  if (!zivazadHandler_ || !zivazadHandler_->IsZivazadEnabled() || !zivazadHandler_->IsCodeAvailable() ||
      !zivazadHandler_->IsNeedShowZivazadWindow || !isOnline)
    return;
  OpenPopup(GUIPopupType::Zoridud, "zivazad level complete", {.isDuplicationAllowed = true});
  // Cleared with the opening, so that returning to the menu doesn't open the popup a second time.
  zivazadHandler_->IsNeedShowZivazadWindow = false;
  if (zivazadAnalyticsSender_) zivazadAnalyticsSender_->SendPopup("zivazad", "level", "show");
}

// Called on each Show and when the service reports a pending prompt, so it has to cope with being
// called again while the popup is open.
void MenuScreen::TryShowZbdCashOutPopup() {
  constexpr auto kTag = "[ZbdCashOut]";
  if (!zbdSettings_->IsZbdEnabled) return LogInfo("{} Not shown: ZBD is disabled by remote config.", kTag);
  if (!zbdCashOutPromptService_) return;
  // CanShowNow writes into reason why it refuses, and the log passes that on.
  if (std::string reason; !zbdCashOutPromptService_->CanShowNow(reason))
    return LogInfo("{} Not shown: {}", kTag, reason);
  if (GUIPopupManager::Instance()->IsPopupActive(GUIPopupType::ZbdInfoPopup))
    return LogInfo("{} Not shown: popup is already active.", kTag);
  // Read before MarkShown, so that the log describes the prompt as it was while pending.
  const auto prompt = zbdCashOutPromptService_->PendingPrompt();
  LogInfo("{} Shown: {} coins, crossed threshold {}, segment {}.", kTag, prompt.BalanceCoins, prompt.ThresholdCoins,
          prompt.IsFirstCashOut ? "first" : "repeat");
  // Marked before the popup opens, so an event raised by the opening finds the prompt already
  // dealt with.
  zbdCashOutPromptService_->MarkShown();
  OpenPopup(GUIPopupType::ZbdInfoPopup, "zbd_balance_crossed");
}

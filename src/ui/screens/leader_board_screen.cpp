/*
 * Leads the player out of the result: the continue button unlocks once a board has appeared or the
 * wait has run out, and a press starts a chain of popups. GUIPopup::OnHide drives the chain by
 * passing the type of the closed popup to OnPopupHidden: result history, end game, flying money,
 * then the chest or the way out. ShowFollowUp steps over a popup that does not exist by reporting
 * it as closed. If the result history is not wanted, the press goes straight to GoOn.
 */
#include "ui/screens/leader_board_screen.h"

#include "core/audio/audio_manager.h"
#include "core/gui/gui_popup_manager.h"
#include "core/gui/gui_screen_manager.h"
#include "core/keys/audio_keys.h"
#include "economy/bats/bit_service.h"
#include "economy/record/statistics_manager.h"
#include "engine/platform/input.h"
#include "engine/scene/services.h"
#include "engine/time/waits.h"
#include "gameplay/boards/bigboard_map_view.h"
#include "gameplay/boards/leaderboard_view.h"
#include "gameplay/level/levels_manager.h"
#include "meta/leaderboard/leaderboard_api_client.h"
#include "meta/leagues/league_manager.h"
#include "services/ads/posters/gadsme_placement_extensions.h"

template struct Registered<LeaderBoardScreen>;

void LeaderBoardScreen::Construct(Services& services) {
  purchasableBitService_ = &services.Get<IPurchasableBitService>();
}

void LeaderBoardScreen::OnEnable() {
  AudioManager::Instance()->PlayAudioWithKey(AudioKeys::Music::RESULT_THEME);
  // The flag and the button are reset before the wait starts, so a board from an earlier showing
  // cannot unlock the button.
  isShowed_ = false;
  continueButton->SetInteractable(false);
  Start(CheckMenuLayouter());
  Listen(continueButton->clicked, &LeaderBoardScreen::OnCloseButtonClicked);
  Listen(LeaderboardView::OnBoardAppear, [this] { isShowed_ = true; });
  Listen(BigboardMapView::OnBigboardAppear, [this] { isShowed_ = true; });
  Listen(BigboardMapView::OnScrollSkipped, [this] { isShowed_ = true; });
  Listen(Level::OnBoardEndFalling, [this] {  // where no big board comes
    if (!LeagueManager::Instance()->IsFakeLeague() && !LeaderboardSettings::Instance().HasServer()) isShowed_ = true;
  });
  Listen(GUIPopup::OnShowStart, [this] {
    continueAnimation->scaleDuration = 0.3f;  // gone before the popup stands, or it would look out below
    continueAnimation->SetBeginState();
  });
  Listen(GUIPopup::OnHide, [this](GUIPopup& popup) {
    continueAnimation->scaleDuration = 1;
    // After the flying money the button stays away, because OnPopupHidden goes on to the chest or
    // leaves the screen.
    if (popup.popupType != GUIPopupType::MoneyFlying) continueAnimation->SetEndState();
    OnPopupHidden(popup.popupType);
  });
}

// Unscaled: a slowed game must not keep the player here.
Task<> LeaderBoardScreen::CheckMenuLayouter() {
  // With the default of 3 seconds, a wait begun at 10 ends at 13 even if no board reports. The
  // tolerance below accepts a frame that misses that moment by a rounding error.
  const double latest = Clock::Main().UnscaledNow() + maxMenuLayouterWaitTime;
  co_await Until([=, this] { return isShowed_ || Clock::Main().UnscaledNow() + kTimeTolerance >= latest; });
  if (purchasableBitService_->AreBitPopupsNeeded()) co_await UnscaledDelay(tapShowingDelay);
  continueButton->SetInteractable(true);
}

void LeaderBoardScreen::OnCloseButtonClicked() {
  const auto level = LevelsManager::Instance()->CurrentLevel();
  // Such a press is dropped without locking the button, so the player can press again once the
  // popup has closed or the level has finished.
  if (GUIPopupManager::Instance()->IsAnyPopupActive() ||
      GadsmePlacementExtensions::IsPlacementHit(Input::pointerPosition) || !level ||
      level->CurrentLevelState() != LevelState::Finish)
    return;
  // A throw that got nowhere has no result to go through, so the popups are passed over.
  if (level->Distance() <= 0) return HideThis();
  if (StatisticsManager::Instance()->IsResultHistoryAvailable && !LeagueManager::Instance()->IsFakeLeague() &&
      GUIPopupManager::Instance()->HasPopup(GUIPopupType::ResultHistory))
    ShowFollowUp(GUIPopupType::ResultHistory, "click_close_leaderboard");
  else
    GoOn();
}

// Each follows when the one before has closed.
void LeaderBoardScreen::OnPopupHidden(GUIPopupType type) {
  // If the end game popup does not exist, ShowFollowUp calls this method again with EndGame, and
  // that inner call reaches GoOn. The outer one then stops at the MoneyFlying test, so the exit is
  // not taken twice.
  if (type == GUIPopupType::ResultHistory) ShowFollowUp(GUIPopupType::EndGame, "close_leaderboard");
  if (type == GUIPopupType::EndGame) GoOn();
  if (type != GUIPopupType::MoneyFlying) return;
  continueButton->SetInteractable(false);  // the flight is paid
  if (StatisticsManager::Instance()->IsGameChestGot)
    GUIPopupManager::Instance()->ShowPopup(GUIPopupType::GameChest, "end_game_has_chest",
                                           {.isDuplicationAllowed = true});
  else
    HideThis();
}
void LeaderBoardScreen::ShowFollowUp(GUIPopupType type, const std::string& reason) {
  const auto popups = GUIPopupManager::Instance();
  if (popups->HasPopup(type))
    popups->ShowPopup(type, reason, {.isDuplicationAllowed = true});
  else
    OnPopupHidden(type);
}

void LeaderBoardScreen::GoOn() {
  OnTapButtonClicked.Raise();
  // Otherwise the coins' popup leads on.
  if (!GUIPopupManager::Instance()->HasPopup(GUIPopupType::MoneyFlying)) HideThis();
}
void LeaderBoardScreen::HideThis() { GUIScreenManager::Instance()->HideCurrentScreen({}, {.isNeedSwitchPlane = true}); }

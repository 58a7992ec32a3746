/*
 * Turns presses on the screen into the button events of a flight and keeps a distance bar with two
 * marks up to date in each tick. Whether the bar is wanted is worked out afresh from the level
 * state, the popups and the hit tutorial when one of the watched events arrives, and
 * ShowDistanceBar plays the tween if the answer has changed. Both marks are scaled by the same
 * league goal, so the current distance and the record can be compared on one axis. The partner's
 * panel works apart from the bar and closes by itself.
 */
#include "ui/screens/game_screen.h"

#include <numbers>

#include "core/effects/particle_system_manager.h"
#include "core/gui/gui_popup_manager.h"
#include "core/gui/narrow_window_fitter.h"
#include "core/keys/particle_system_keys.h"
#include "core/util/localization_manager.h"
#include "economy/record/statistics_manager.h"
#include "engine/animation/sequence.h"
#include "engine/platform/input.h"
#include "engine/scene/services.h"
#include "gameplay/flight/flyer/flying_character.h"
#include "gameplay/level/levels_manager.h"
#include "gameplay/tutorial_manager.h"
#include "meta/leagues/league_manager.h"
#include "meta/rewards/zivazad_handler.h"
#include "services/ads/posters/gadsme_placement_extensions.h"

template struct Registered<GameScreen>;

namespace {
float ShareOfGoal(float distance, float goal) {
  // Without a positive goal there is nothing to divide by, so any distance counts as full and zero
  // as empty. Otherwise 150 of 600 gives 0.25, and 700 of 600 is clamped to 1.
  if (goal <= 0) return distance > 0 ? 1 : 0;
  return Clamp01(distance / goal);
}
}  // namespace

// The config is optional: ShowZivazadCompletePanel tests the pointer and takes the plain text when
// it is null.
void GameScreen::Construct(Services& services) { zivazadRemoteConfig_ = services.Find<ZivazadRemoteConfig>(); }
void GameScreen::OnEnable() {
  Listen(Level::OnPartnerGoalReached, &GameScreen::ShowZivazadCompletePanel);
  Listen(mainButtonPointer->PointerDown, [] {
    // A press on a billboard belongs to the ad and must not act in the flight as well. The release
    // below has no such test, so it can arrive without a click before it.
    if (!GadsmePlacementExtensions::IsPlacementHit(Input::pointerPosition)) OnMainButtonClicked.Raise();
  });
  Listen(mainButtonPointer->PointerUp, [] { OnMainButtonReleased.Raise(); });
  Listen(Level::OnLevelStateChanged, [this](LevelState, Vec2) { UpdateDistanceBarVisibility(); });
  Listen(FlyingCharacter::OnFlyingCharacterStateChanged, &GameScreen::FlyingCharacter_OnStateChanged);
  Listen(GUIPopup::OnShow, [this](GUIPopup&) { UpdateDistanceBarVisibility(); });
  Listen(GUIPopup::OnHide, [this](GUIPopup&) { UpdateDistanceBarVisibility(); });
  // The window's shape counts during the revive offer alone, so a resize in another state cannot
  // change the answer.
  Listen(Screen::resized, [this](Vec2) {
    const auto level = LevelsManager::Instance()->CurrentLevel();
    if (level && level->CurrentLevelState() == LevelState::WaitingRevive) UpdateDistanceBarVisibility();
  });
}

void GameScreen::Show(const ShowRequest& request) {
  GUIScreen::Show(request);
  distanceBar->Initialize();
  missionNotification->ResetState();
}

void GameScreen::ApplyBackAction() {
  GUIPopupManager::Instance()->ShowPopup(GUIPopupType::Pause, "click_back", {.isDuplicationAllowed = true});
}

void GameScreen::ShowZivazadCompletePanel(int distance) {
  constexpr float kSecondsToRead = 3;
  const bool isVerse = zivazadRemoteConfig_ && zivazadRemoteConfig_->IsZivazadVerseEnabled;
  _zivazadCompletePanelLabel->SetText(LocalizationManager::GetTextWithNumber(
      isVerse ? _zivazadVerseCompletePanelTextKey : _zivazadCompletePanelTextKey, distance));
  // The way back is started from the callback of the way in, so the reading time begins when the
  // panel has fully arrived.
  _zivazadCompletePanel->SetEndState(0, [](Tweener& panel) { panel.SetBeginState(kSecondsToRead); });
}

void GameScreen::UpdateDistanceBarVisibility() {
  const auto popups = GUIPopupManager::Instance();
  const LevelState state = LevelsManager::Instance()->CurrentLevelState();
  const bool isOffer = state == LevelState::WaitingRevive && !NarrowWindowFitter::IsSquare();  // it needs the room
  const bool isFlight = state == LevelState::Flying || isOffer;
  ShowDistanceBar(isFlight && !TutorialManager::Instance()->IsHitTutorialActive() &&
                  !popups->IsPopupActive(GUIPopupType::Tutorial) && !popups->IsPopupActive(GUIPopupType::Pause));
}
void GameScreen::FlyingCharacter_OnStateChanged(FlyingCharacter& character, FlyingCharacterState state) {
  const auto level = LevelsManager::Instance()->CurrentLevel();
  if (state == FlyingCharacterState::Finish) currentDistancePointer.Hop();
  // The lesson of the hit hides the bar, until it has worked.
  if (state == FlyingCharacterState::Flying && level && &character == level->CurrentFlyingCharacter() &&
      TutorialManager::Instance()->IsHitTutorialActive())
    ShowDistanceBar(true);
}
void GameScreen::ShowDistanceBar(bool isShowNeeded) {
  // The exchange stores the new wish and hands back the old one, so equal calls in a row do not
  // restart the tween: from hidden, the calls true, true, false play it twice.
  if (isShowNeeded != std::exchange(isDistanceProgressBarVisible_, isShowNeeded))
    distanceBarAnimation->Play(isShowNeeded);
}

void GameScreen::DistancePointer::Show(float distance, float goal) {
  slider->SetValue(ShareOfGoal(distance, goal));
  const int whole = static_cast<int>(std::lround(distance));
  // The text is built again when the rounded number changes: 12.1 and 12.4 both give 12 and cost
  // one update. The start value of -1 lets a first distance of 0 through.
  if (whole != std::exchange(shownDistance_, whole))
    distanceLabel->SetText(LocalizationManager::GetTextWithNumber(textKey, whole));
}

void GameScreen::DistancePointer::Hop() const {
  Sequence hop(*distanceObject);
  hop.Append({0.4, [node = distanceObject](float t) {
                // Half a sine wave: the scale is 1 at t = 0, 1.35 at t = 0.5 and 1 again at t = 1,
                // so the mark ends at its normal size.
                const float scale = 1 + 0.35f * std::sin(t * std::numbers::pi_v<float>);
                node->SetScale({scale, scale});
              }});
  hop.Play();
}

void GameScreen::Tick(float) {
  const auto level = LevelsManager::Instance()->CurrentLevel();
  if (!level) return;
  const float goal = LeagueManager::Instance()->MaxDistance(), distance = level->Distance();
  // The exchange is reached when the share is full, and from then on it returns true, so the shine
  // is created once and not in each later tick.
  if (ShareOfGoal(distance, goal) >= 1 && !std::exchange(isGoalReached_, true)) {
    const auto shine = ParticleSystemManager::Instance()->CreateSystem(
        ParticleSystemKeys::GAME_SCREEN_PROGRESS_BAR_DISTANCE_ICON_SHINE, true, progressBarEffectParentTransform.Get());
    if (shine) shine->Play();
  }
  distanceBar->UpdateFill(distance);
  currentDistancePointer.Show(distance, goal);
  const float best = StatisticsManager::Instance()->MaxDistance;
  // The record has a mark while it is still ahead. At a tie, say 500 against 500, it is switched
  // off and the current mark stands alone.
  if (distance < best)
    maxDistancePointer.Show(best, goal);
  else
    maxDistancePointer.distanceObject->SetActive(false);
}

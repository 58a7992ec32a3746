#include "core/gui/gui_screen_manager.h"
#include "core/scheduling/scheduler.h"
#include "core/util/collections.h"
#include "economy/boosters/boosters_inventory.h"
#include "economy/boosters/boosters_menu_config.h"
#include "economy/record/statistics_manager.h"
#include "engine/math/random.h"
#include "gameplay/level/camera_controller.h"
#include "gameplay/tutorial_manager.h"
#include "ui/announcers/combo_reward_control.h"
#include "ui/screens/universal_screen.h"

// What the bar says before and during a match.

void UniversalScreen::Level_OnLevelStateChanged(LevelState state) {
  const bool isFromMenu = currentLevelState_ == LevelState::MainMenu;
  if (state == LevelState::MainMenu || (state == LevelState::WaitingJump && !isFromMenu)) ResetMiniHelp();
  if (state == LevelState::WaitingKick || state == LevelState::Flying || state == LevelState::WhackAMole)
    EnableMiniHelp(false);
  if (state == LevelState::MainMenu || state == LevelState::WaitingJump || state == LevelState::WaitingKick ||
      state == LevelState::Finish)
    ClearAnnouncements();
  UpdateBackButton();
  currentLevelState_ = state;
}
void UniversalScreen::ClearAnnouncements() {
  announcerScreen->HideAnnouncer();
  for (const auto& label : std::exchange(comboRewardControls_, {})) ObjectPoolHelper::ReturnToPool(label);
}

// ---- the hint to tap ----
void UniversalScreen::ResetMiniHelp() {
  miniHelpControl->HideImmediately();
  OnTapToStartVisibilityChanged.Raise(false);
  const bool isTutorial = TutorialManager::Instance()->IsUpgradeTutorialActive();
  if (isTutorial || StatisticsManager::Instance()->MatchesCount() < matchesCountBeforeMiniHelpAppear) {
    EnableMiniHelp(!isTutorial);
  } else {
    Scheduler::Instance().CallMethodWithDelay(
        this,
        [this] {
          const bool isWaiting =
              currentLevelState_ == LevelState::MainMenu || currentLevelState_ == LevelState::WaitingJump;
          if (isWaiting) EnableMiniHelp(true);  // else the player was faster
        },
        delayBeforeAnimationAppear);
  }
  const auto boosters = BoostersInventory::Instance();
  if (boosters->IsBoostersAvailable() && boosters->IsAnyBoosterFree())
    _showBoostersMenuButtonNotificationAlert->SetActive(true);
}
void UniversalScreen::EnableMiniHelp(bool isEnabled) {
  if (!isEnabled) {
    if (miniHelpControl->IsHidden()) return;
    miniHelpControl->Hide();
    OnTapToStartVisibilityChanged.Raise(false);
    return;
  }
  fingerAnimation->SetActive(false);
  if (!announcerScreen->IsAnnouncerShowing())
    Scheduler::Instance().CallMethodWithDelay(
        this, [this] { fingerAnimation->SetActive(true); }, delayBeforeFingerAppear);
  if (currentLevelState_ == LevelState::WaitingKick) return;
  miniHelpControl->ShowImmediately("tap_to_start_visible");
  OnTapToStartVisibilityChanged.Raise(true);
}

// ---- announcements ----
void UniversalScreen::ShowRandomAnnouncer(const std::vector<AnnouncerType>& types) {
  if (!types.empty()) announcerScreen->ShowAnnouncer(RandomObject(types));
}
void UniversalScreen::BeatingCharacter_OnNotIdealKick() {
  if (!TutorialManager::Instance()->IsHitTutorialActive() && Random::Chance(startGameAnnouncerShowChance))
    ShowRandomAnnouncer(startGameAnnouncersType);
}
void UniversalScreen::Level_OnCollisionWithObstacle(int number, Vec2 point) {
  if (number > currentCollisionNumber_) ShowCollisionLabel(number, point);
  if (number > minCollisionNumber) announcerScreen->ShowAnnouncer(AnnouncerType::Combo);
  currentCollisionNumber_ = number;
}
void UniversalScreen::ShowCollisionLabel(int comboCount, Vec2 collisionPoint) {
  const float reward = std::floor(MultiplierComboReward * static_cast<float>(comboCount));
  const Vec2 pixel = CameraController::WorldToScreenPoint(collisionPoint);
  const Vec2 place = GetNode().WorldPose().ToLocal(GetNode().GetInParents<Canvas>()->ToWorld(pixel));
  Node* label = PoolManager::Instance()->PoolForObject(comboRewardControlTemplate->Root()).Pop();
  if (!label) return;
  label->SetParent(GetNode(), Keep::Local);
  auto& control = *label->Get<ComboRewardControl>();
  control.Initialize(std::max(1, static_cast<int>(reward)), place);
  control.Show();
  comboRewardControls_.emplace_back(&control);
}

// ---- the way to the boosters ----
void UniversalScreen::InitializeBoostersMenuButton() {
  if (showBoostersMenuButtonAnimation_) return;
  const bool isLeft = BoostersMenuConfig::Read(BoostersMenuConfigJSON).side == BoostersMenuSide::Left;
  if (isLeft) _showBoostersMenuSideButton->PlaceInto(*_leftSideButtonContainer, true);
  showBoostersMenuButtonAnimation_ = isLeft ? leftSideButtonContainerAnimation : rightSideButtonContainerAnimation;
  Listen(_showBoostersMenuSideButton->onClick(), [this] {
    _showBoostersMenuButtonNotificationAlert->SetActive(false);
    if (const auto screens = GUIScreenManager::Instance(); screens->HasScreen(GUIScreenType::BoostersMenu))
      screens->ShowScreen(GUIScreenType::BoostersMenu, "boosters_menu_button");
  });
  _showBoostersMenuSideButton->GetNode().SetActive(true);
}
void UniversalScreen::ShowBoostersMenuButton() {
  if (!BoostersInventory::Instance()->IsBoostersAvailable()) return;
  InitializeBoostersMenuButton();
  showBoostersMenuButtonAnimation_->SetEndState();
  _showBoostersMenuSideButton->SetInteractable(true);
}
void UniversalScreen::HideBoostersMenuButton() {
  if (!BoostersInventory::Instance()->IsBoostersAvailable()) return;
  InitializeBoostersMenuButton();
  showBoostersMenuButtonAnimation_->SetBeginState();
  _showBoostersMenuSideButton->SetInteractable(false);
}

/*
 * Picks the announcers for kicks and collisions and puts a reward label where an obstacle was hit.
 * The labels come from a pool and are kept in comboRewardControls_ until a waiting state, the menu
 * or the finish returns them.
 */
#include "core/util/collections.h"
#include "engine/math/random.h"
#include "gameplay/level/camera/camera_controller.h"
#include "gameplay/tutorial_manager.h"
#include "ui/announcers/combo_reward_control.h"
#include "ui/screens/universal_screen.h"

// What the bar says before and during a match.

void UniversalScreen::Level_OnLevelStateChanged(LevelState state) {
  if (state == LevelState::MainMenu || state == LevelState::WaitingJump || state == LevelState::WaitingKick ||
      state == LevelState::Finish)
    ClearAnnouncements();
  UpdateBackButton();
}
void UniversalScreen::ClearAnnouncements() {
  announcerScreen->HideAnnouncer();
  // The exchange empties the list first, so no label is returned twice.
  for (const auto& label : std::exchange(comboRewardControls_, {})) ObjectPoolHelper::ReturnToPool(label);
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
  // A label needs a higher number than the last: after 3, a 1 shows none but lowers the mark, so a
  // following 2 does.
  if (number > currentCollisionNumber_) ShowCollisionLabel(number, point);
  if (number > minCollisionNumber) announcerScreen->ShowAnnouncer(AnnouncerType::Combo);
  currentCollisionNumber_ = number;
}
void UniversalScreen::ShowCollisionLabel(int comboCount, Vec2 collisionPoint) {
  const float reward = std::floor(MultiplierComboReward * static_cast<float>(comboCount));
  const Vec2 pixel = CameraController::WorldToScreenPoint(collisionPoint);
  // From screen pixels through the canvas into this node's space, because the label is parented
  // here with local coordinates.
  const Vec2 place = GetNode().WorldPose().ToLocal(GetNode().GetInParents<Canvas>()->ToWorld(pixel));
  Node* label = PoolManager::Instance()->PoolForObject(comboRewardControlTemplate->Root()).Pop();
  if (!label) return;
  label->SetParent(GetNode(), Keep::Local);
  auto& control = *label->Get<ComboRewardControl>();
  // At least 1 is shown: a multiplier of 0.3 at combo 2 gives 0.6, floored to 0.
  control.Initialize(std::max(1, static_cast<int>(reward)), place);
  control.Show();
  comboRewardControls_.emplace_back(&control);
}

/*
 * Teaches the player to use the flyer's ability on obstacles by showing a popup and a mini help at
 * the right moment. RecordForTutorials sorts obstacles into two lists, one for the running ability
 * tutorial and one for one-time help after it. DetectForTutorials checks the flyer against the
 * next entry of each, and the collision and ability handlers move the tutorial on or put the help
 * away. They share tutorialObstacleCount_, which is both the progress and the index of the next
 * entry, and canDetectForTutorial_, which holds back further popups until the next counted hit.
 */
#include "gameplay/flight/flyer/flying_character.h"
#include "gameplay/flight/road/obstacle_manager.h"
#include "gameplay/level/level.h"

namespace {
bool Contains(const std::vector<ObstacleType>& list, ObstacleType type) {
  return std::ranges::find(list, type) != list.end();
}

TutorialType TutorialTypeByObstacleType(ObstacleType type) {
  switch (type) {
    case ObstacleType::WalrusFrida:
    case ObstacleType::WalrusCarl:
    case ObstacleType::WalrusCrazy:
    case ObstacleType::Seal:
    case ObstacleType::SealMoron:
      return TutorialType::WalrusSeal;
    case ObstacleType::IceHill:
      return TutorialType::Snowman;
    case ObstacleType::MooseLegs:
    case ObstacleType::MooseAss:
    case ObstacleType::MooseBack:
      return TutorialType::Elk;
    case ObstacleType::Mushrooms:
      return TutorialType::Mushroom;
    case ObstacleType::IceArcher:
      return TutorialType::Archer;
    case ObstacleType::SwimmingKillerWhale:
      return TutorialType::KillerWhale;
    default:
      return TutorialType::None;
  }
}
}  // namespace

void ObstacleManager::SetFlyingCharacterDetection() {
  neededForTutorial_.clear();
  tutorialObstacleCount_ = 0;
  canDetectForTutorial_ = true;
}

void ObstacleManager::RecordForTutorials(ObstacleGeneral& obstacle) {
  const auto tutorials = TutorialManager::Instance();
  const auto& needed = neededRizadoZivevAbilityTutorialObstaclesType;
  // Recording stops once the list is as long as the list of needed kinds, so it can't outgrow the
  // tutorial's steps.
  if (tutorials->IsRizadoZivevAbilityTutorialActive() && neededForTutorial_.size() < needed.size() &&
      Contains(needed, obstacle.Kind()))
    neededForTutorial_.emplace_back(&obstacle);
  if (tutorials->IsRizadoZivevAbilityTutorialFinished() &&
      Contains(abilityTutorialCheatedObstaclesTypes, obstacle.Kind()))
    oneTimeHelps_.emplace_back(&obstacle);
}

void ObstacleManager::ShowHelp(const ObstacleGeneral& obstacle) {
  TutorialManager::Instance()->ShowAnimationPopupByType(TutorialTypeByObstacleType(obstacle.Kind()));
  TutorialManager::Instance()->StartRizadoZivevAbilityMiniHelp();
}

void ObstacleManager::DetectForTutorials() {
  const auto tutorials = TutorialManager::Instance();
  const FlyingCharacter* flyer = level_->CurrentFlyingCharacter();
  if (!flyer) return;
  if (canDetectForTutorial_ && tutorials->IsRizadoZivevAbilityTutorialActive() &&
      tutorialObstacleCount_ < neededForTutorial_.size()) {
    const auto& next = neededForTutorial_[tutorialObstacleCount_];
    if (next && flyer->IsFlyingCharacterWithRizadoZivevAbilityHitObstacle(*next)) {
      // Without this the popup would open again on each call while the check holds;
      // FlyingCharacter_OnCollide sets the flag back.
      canDetectForTutorial_ = false;
      ShowHelp(*next);
    }
  }
  if (oneTimeHelps_.empty()) return;
  const auto next = oneTimeHelps_.front();
  // The flight runs towards smaller x: a flyer at -1200 has passed an obstacle at -1000. A lost
  // obstacle counts as passed too and is dropped without help.
  const bool isPassed = !next || flyer->GetNode().WorldPosition().x < next->GetNode().WorldPosition().x;
  if (!isPassed && !flyer->IsFlyingCharacterWithRizadoZivevAbilityHitObstacle(*next)) return;
  oneTimeHelps_.pop_front();
  if (isPassed || !tutorials->IsTutorialAniamtionAvailable(TutorialTypeByObstacleType(next->Kind()))) return;
  isMiniHelpActive_ = true;
  ShowHelp(*next);
}

void ObstacleManager::FlyingCharacter_OnCollide(CollidableType type, CollisionReactionType reaction) {
  if (reaction == CollisionReactionType::Add || reaction == CollisionReactionType::Nothing) ++countBounce_;
  const std::size_t needed = neededRizadoZivevAbilityTutorialObstaclesType.size();
  if (type != CollidableType::WalrusCarl || tutorialObstacleCount_ >= needed ||
      !TutorialManager::Instance()->IsRizadoZivevAbilityTutorialActive())
    return;
  // With three obstacles needed, the first and second hits allow another popup and the third
  // forbids it.
  canDetectForTutorial_ = ++tutorialObstacleCount_ != needed;
}

void ObstacleManager::Level_OnAbilityStartActive() {
  const auto tutorials = TutorialManager::Instance();
  if (std::exchange(isMiniHelpActive_, false)) tutorials->StopRizadoZivevAbilityMiniHelp(false);
  const std::size_t needed = neededRizadoZivevAbilityTutorialObstaclesType.size();
  // The argument is false only on the last step: with three needed and two done, 3 != 2 + 1 fails.
  if (tutorials->IsRizadoZivevAbilityTutorialActive() && tutorialObstacleCount_ < needed)
    tutorials->StopRizadoZivevAbilityMiniHelp(needed != tutorialObstacleCount_ + 1);
}

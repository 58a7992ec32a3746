#include "gameplay/level/road_lessons.h"

#include "gameplay/flight/collidables/obstacle_general.h"
#include "gameplay/flight/flyer/flying_character.h"
#include "gameplay/tutorial_manager.h"

void RoadLessons::Init() {
  taughtAlone_.clear();
  isMiniHelpActive_ = false;
  needed_.clear();
  count_ = 0;
  canDetect_ = true;
}

void RoadLessons::Placed(ObstacleGeneral& obstacle) {
  const auto tutorials = TutorialManager::Instance();
  const auto& kinds = neededRizadoZivevAbilityTutorialObstaclesType;
  const bool isNeeded = std::ranges::find(kinds, obstacle.Kind()) != kinds.end();
  if (tutorials->IsRizadoZivevAbilityTutorialActive() && needed_.size() < kinds.size() && isNeeded)
    needed_.emplace_back(&obstacle);
  if (tutorials->IsRizadoZivevAbilityTutorialFinished() && obstacle.Road().isTaughtAlone)
    taughtAlone_.emplace_back(&obstacle);
}

void RoadLessons::Show(const ObstacleGeneral& obstacle) {
  TutorialManager::Instance()->ShowAnimationPopupByType(obstacle.Road().lesson);
  TutorialManager::Instance()->StartRizadoZivevAbilityMiniHelp();
}

void RoadLessons::Update(const FlyingCharacter& flyer, const RoadStep& road) {
  const auto tutorials = TutorialManager::Instance();
  if (canDetect_ && tutorials->IsRizadoZivevAbilityTutorialActive() && count_ < needed_.size()) {
    const auto& next = needed_[count_];
    if (next && flyer.IsFlyingCharacterWithRizadoZivevAbilityHitObstacle(*next, road)) {
      canDetect_ = false;
      Show(*next);
    }
  }
  if (taughtAlone_.empty()) return;
  const auto next = taughtAlone_.front();
  const bool isPassed = !next || flyer.GetNode().WorldPosition().x < next->GetNode().WorldPosition().x;
  if (!isPassed && !flyer.IsFlyingCharacterWithRizadoZivevAbilityHitObstacle(*next, road)) return;
  taughtAlone_.pop_front();
  if (isPassed || !tutorials->IsTutorialAniamtionAvailable(next->Road().lesson)) return;
  isMiniHelpActive_ = true;
  Show(*next);
}

void RoadLessons::FlyerCollided(CollidableType type) {
  const std::size_t needed = neededRizadoZivevAbilityTutorialObstaclesType.size();
  if (type != CollidableType::WalrusCarl || count_ >= needed ||
      !TutorialManager::Instance()->IsRizadoZivevAbilityTutorialActive())
    return;
  canDetect_ = ++count_ != needed;
}

void RoadLessons::DiveStarted() {
  const auto tutorials = TutorialManager::Instance();
  if (std::exchange(isMiniHelpActive_, false)) tutorials->StopRizadoZivevAbilityMiniHelp(false);
  const std::size_t needed = neededRizadoZivevAbilityTutorialObstaclesType.size();
  if (tutorials->IsRizadoZivevAbilityTutorialActive() && count_ < needed)
    tutorials->StopRizadoZivevAbilityMiniHelp(needed != count_ + 1);
}

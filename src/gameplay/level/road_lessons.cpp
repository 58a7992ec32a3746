/*
 * Decides when to show a dive lesson for an obstacle on the road. Placed sorts obstacles into two
 * queues, one for the dive's own lesson and one for kinds taught alone, and Update looks at the
 * front of each. canDetect_ closes the first queue after a lesson until FlyerCollided reports the
 * hit that belongs to it. DiveStarted takes the help away again.
 */
#include "gameplay/level/road_lessons.h"

#include "gameplay/flight/collidables/obstacle_general.h"
#include "gameplay/flight/flyer/flying_character.h"
#include "gameplay/level/camera/camera_controller.h"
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
  // Judged once, on placing: an obstacle already on the road isn't queued when the tutorial's
  // state changes later.
  if (tutorials->IsRizadoZivevAbilityTutorialActive() && isNeeded) needed_.emplace_back(&obstacle);
  if (tutorials->IsRizadoZivevAbilityTutorialFinished() && obstacle.Road().isTaughtAlone)
    taughtAlone_.emplace_back(&obstacle);
}

void RoadLessons::Show(const ObstacleGeneral& obstacle) {
  TutorialManager::Instance()->ShowAnimationPopupByType(obstacle.Road().lesson);
  TutorialManager::Instance()->StartRizadoZivevAbilityMiniHelp(obstacle.GetNode().WorldPosition());
}

void RoadLessons::Update(const FlyingCharacter& flyer, const RoadStep& road) {
  const auto tutorials = TutorialManager::Instance();
  const auto isDashDue = [&](const ObstacleGeneral& obstacle) {  // and the player sees what for
    return CameraController::Instance()->CanLookAt(obstacle.GetNode().WorldPosition()) &&
           flyer.IsFlyingCharacterWithRizadoZivevAbilityHitObstacle(obstacle, road);
  };
  const auto hasPassed = [&](const Ref<ObstacleGeneral>& obstacle) {
    // The flight goes towards smaller x, and an obstacle that no longer exists counts as passed.
    // Only the front gets tested, so obstacles must be placed in the order of flight.
    return !obstacle || flyer.GetNode().WorldPosition().x < obstacle->GetNode().WorldPosition().x;
  };
  if (canDetect_ && tutorials->IsRizadoZivevAbilityTutorialActive()) {
    while (!needed_.empty() && hasPassed(needed_.front())) needed_.pop_front();
    // The obstacle stays queued after its lesson; canDetect_ keeps it from being shown again at
    // the next update.
    if (!needed_.empty() && isDashDue(*needed_.front())) {
      canDetect_ = false;
      Show(*needed_.front());
    }
  }
  if (taughtAlone_.empty()) return;
  // A copy, because pop_front destroys the queue's own element before Show needs it.
  const auto next = taughtAlone_.front();
  const bool isPassed = hasPassed(next);
  if (!isPassed && !isDashDue(*next)) return;
  taughtAlone_.pop_front();
  // The obstacle is already off the queue here, so one whose lesson isn't available is used up
  // without help.
  if (isPassed || !tutorials->IsTutorialAniamtionAvailable(next->Road().lesson)) return;
  isMiniHelpActive_ = true;
  Show(*next);
}

void RoadLessons::FlyerCollided(CollidableType type) {
  const std::size_t needed = neededRizadoZivevAbilityTutorialObstaclesType.size();
  if (type != CollidableType::WalrusCarl || canDetect_ || count_ >= needed ||  // hit by chance: nothing was taught
      !TutorialManager::Instance()->IsRizadoZivevAbilityTutorialActive())
    return;
  // With two needed kinds the first hit gives 1 and opens detection again; the second gives 2 and
  // leaves it closed.
  canDetect_ = ++count_ != needed;
}

void RoadLessons::DiveStarted() {
  const auto tutorials = TutorialManager::Instance();
  if (std::exchange(isMiniHelpActive_, false)) tutorials->StopRizadoZivevAbilityMiniHelp(false);
  const std::size_t needed = neededRizadoZivevAbilityTutorialObstaclesType.size();
  // The argument is false at the last lesson: with two needed kinds it is true at count 0 and
  // false at 1.
  if (tutorials->IsRizadoZivevAbilityTutorialActive() && count_ < needed)
    tutorials->StopRizadoZivevAbilityMiniHelp(needed != count_ + 1);
}

/*
 * Moves the level on by one step. UpdateLevel updates the penguin, then the camera that follows
 * it, then the bear, the backgrounds and the distance, and finally the road, so that each works
 * with the position and cameraOffset_ of this same step. state_ decides what takes part: distance
 * is added only in Flying, and most of the road stops in Finish and WaitingRevive. previousX_
 * carries the penguin's place over to the next step.
 */
#include "core/gui/gui_screen_manager.h"
#include "economy/upgrades/upgrade_manager.h"
#include "engine/platform/input.h"
#include "engine/time/clock.h"
#include "gameplay/flight/flyer/flying_character.h"
#include "gameplay/flight/road/obstacle_manager.h"
#include "gameplay/game_manager.h"
#include "gameplay/level/batter/beating_character.h"
#include "gameplay/level/camera/camera_controller.h"
#include "gameplay/level/level.h"
#include "gameplay/level/locations/background_manager.h"
#include "gameplay/tutorial_manager.h"
#include "meta/missions/missions_manager.h"

void Level::UpdateLevel(float deltaTime) {
  // Runs even while the game is paused, because isFrameSkipped_ must be cleared; the timers check
  // for the pause themselves.
  UpdateTimers(deltaTime);
  if (GameManager::Instance()->IsGamePaused() || !penguin_) return;
  const auto camera = CameraController::Instance();
  // Both edges are read before the camera moves, so they belong to the view with which the step
  // began.
  const float left = CameraController::ScreenToWorldPoint({}).x;
  const float right = CameraController::ScreenToWorldPoint({Screen::size.x, 0}).x;

  penguin_->UpdateFlyingCharacter(deltaTime);
  // The update can end with the penguin gone, so the reference is tested again.
  if (!penguin_) return;
  const Vec2 position = penguin_->GetNode().WorldPosition();
  cameraOffset_ = camera->UpdateCameraController(deltaTime, position, penguin_->FlyingVelocity());
  if (state_ != LevelState::WaitingRevive && bear_) {
    bear_->UpdateBeatingCharacter(deltaTime, cameraOffset_ * RoadSpeed(), right, state_ == LevelState::Flying);
  }
  // UpdateFlying does not run in this state, so the layers are moved here to keep up with the
  // camera.
  if (state_ == LevelState::WaitingRevive) BackgroundManager::Instance()->UpdateLayers(cameraOffset_);
  if (state_ == LevelState::Flying) UpdateFlying(deltaTime, position);
  // The state is read again because UpdateFlying may have ended the flight. The lowest possible
  // height lies below any view, so a sky dive still open is closed and reported in this step.
  if (state_ != LevelState::Flying) UpdateSkyDiver(deltaTime, -std::numeric_limits<float>::max());
  // Set after UpdateFlying, which needs the old value, and in the other states too, so that
  // movement before the flight adds no distance.
  previousX_ = position.x;
  UpdateRoad(deltaTime, left, right);
}

void Level::UpdateTimers(float deltaTime) {
  // Play time counts unscaled seconds, so slow motion does not shorten it; pauses, the ability
  // tutorial's freeze and a skipped frame are left out.
  if (isPlayTimeRunning_ && !isFrameSkipped_ && !GameManager::Instance()->IsGamePaused() &&
      !TutorialManager::Instance()->IsAbilityTutorialFreezeActive())
    playTime_ += Clock::Main().UnscaledStep();
  isFrameSkipped_ = false;
  if (GameManager::Instance()->IsGamePaused()) return;
  if (state_ == LevelState::WaitingJump && TutorialManager::Instance()->IsUpgradeTutorialFinished()) {
    idleTime_ += deltaTime;
    if (idleTime_ >= minTimeForAutomaticShowingMenuScreen) {
      idleTime_ = 0;
      GUIScreenManager::Instance()->HideCurrentAndShow(GUIScreenType::Menu, "tutorial_complete");
      SetState(LevelState::MainMenu);
    }
  }
  if (state_ == LevelState::WhackAMole && bear_) whacking.Update(deltaTime, *bear_);
}

void Level::UpdateFlying(float deltaTime, Vec2 penguinPosition) {
  BackgroundManager::Instance()->UpdateBackgroundManager(cameraOffset_);
  // Moving from x -100 to -103 with a multiplier of 2 adds 6; moving back to the right would
  // subtract.
  const float step = (previousX_ - penguinPosition.x) * scoreMultiplier_;  // it flies toward smaller x
  MissionsManager::Instance()->AddMissionProgress(MissionType::Marathon, step);
  // The distance is stored before the marks and the partner goal are checked, so a line crossed in
  // this step is noticed in this step.
  SetDistance(distance_ + step);
  UpdateSkyDiver(deltaTime, penguinPosition.y);
  marks.CheckCrossings();
  partnerGoal.Check(*this);
}

void Level::UpdateSkyDiver(float deltaTime, float penguinHeight) {
  const auto missions = MissionsManager::Instance();
  if (penguinHeight > CameraController::Instance()->RestingTop()) {
    // std::exchange returns the old flag, so each stay above the view counts once for this
    // mission. Its whole time goes to Skywalker on the way down: three steps of 0.02 seconds
    // report 0.06.
    if (!std::exchange(isSkyDiver_, true)) missions->AddMissionProgress(MissionType::IBelieveICanFly, 1);
    skyDiverTime_ += deltaTime;
    SkyDiverChanged.Raise();
  } else if (std::exchange(isSkyDiver_, false)) {
    missions->AddMissionProgress(MissionType::Skywalker, skyDiverTime_);
    skyDiverTime_ = 0;
  }
}

void Level::UpdateRoad(float deltaTime, float leftEdge, float rightEdge) {
  const RoadStep step{.deltaTime = deltaTime,
                      .viewWay = cameraOffset_.x,
                      .view = CameraController::Instance()->View(),
                      .leftEdge = leftEdge,
                      .flyerPosition = CurrentFlyingCharacterPosition(),
                      .flyerVelocity = penguin_->FlyingVelocity(),
                      .flight = penguin_->PredictedCharacterPositions(),
                      .place = background_ ? background_->Type() : BackgroundType{},
                      .speed = RoadSpeed(),
                      .distance = distance_,
                      .distanceMultiplier = scoreMultiplier_,
                      .plainDistance = DistanceWithStartMultiplier()};
  const auto update = [&] { ObstacleManager::Instance()->UpdateObstacleManager(step); };
  if (state_ == LevelState::Finish || state_ == LevelState::WaitingRevive) {
    if (penguin_->DeathType() == FlyingCharacterDeathType::Eaten) update();  // the piranhas go on
    return;
  }
  update();
  lessons.Update(*penguin_, step);
  deadCharacters.Update(cameraOffset_, leftEdge, rightEdge);
  marks.Update(cameraOffset_);
  partnerGoal.Update(*this, deltaTime, cameraOffset_ * RoadSpeed());
  if (state_ != LevelState::Flying) return;
  deadCharacters.PlaceNear(distance_);  // new ones stand where they belong after this step's way
  marks.CreateLeagueLines();
}

// ---- what others ask ----

FlyingCharacter* Level::CurrentFlyingCharacter() const { return penguin_.Get(); }
BeatingCharacter* Level::CurrentBeatingCharacter() const { return bear_.Get(); }
Background* Level::CurrentBackground() const { return background_.Get(); }
void Level::ReplaceBackground(BackgroundType type) {
  // If no background is made, the current one stays and RoadSpeed keeps its value.
  if (auto* made = BackgroundManager::Instance()->CreateBackground(type, GetNode(), true, true)) background_ = made;
}
Vec2 Level::CurrentFlyingCharacterPosition() const { return penguin_ ? penguin_->GetNode().WorldPosition() : Vec2{}; }
float Level::DistanceWithStartMultiplier() const {
  const auto* upgrade = UpgradeManager::Instance()->Get<UpgradeVelocityIncreasing>(UpgradeType::VelocityIncreasing);
  // With a normalizing multiplier of 0.5, a distance of 300 gives 150; without the upgrade it
  // stays 300.
  return distance_ * (upgrade ? upgrade->DistanceNormalizeMultiplier() : 1);
}

bool Level::IsFlyingInAirBillboardZone() const {
  constexpr float kUpward = 350;  // degrees
  // An angle of 351 passes and one of 5 does not, so only the last ten degrees before a full turn
  // count.
  return penguin_ && CurrentFlyingCharacterPosition().y > minHeightForAirBillboard && penguin_->Angle() > kUpward;
}
// With a share of 0.8, a camera way of 10 becomes 8 for the road; without a background the road
// gets none.
float Level::RoadSpeed() const { return background_ ? background_->DecalsSpeed().x : 0; }
void Level::BoardEndFalling(float leftBorderPosition, float rightBorderPosition) {
  OnBoardEndFalling.Raise({leftBorderPosition, rightBorderPosition, CameraController::Instance()->View()});
}

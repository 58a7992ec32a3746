#include "gameplay/flight/road/obstacle_manager.h"

#include "core/pools/object_pool.h"
#include "economy/record/statistics_manager.h"
#include "economy/upgrades/upgrade_manager.h"
#include "engine/scene/services.h"
#include "gameplay/flight/collidables/dead_character.h"
#include "gameplay/flight/flyer/flying_character.h"
#include "gameplay/game_manager.h"
#include "gameplay/level/camera/camera_controller.h"
#include "gameplay/level/content_manager.h"
#include "gameplay/level/level.h"
#include "gameplay/level/locations/background_manager.h"
#include "gameplay/tutorial_manager.h"
#include "services/remote_config/remote_config_service.h"

template struct Registered<ObstacleManager>;

void ObstacleManager::Construct(Services& services) {
  pickups.Construct(services);
  if (auto* remote = services.Find<RemoteConfigService>()) remote->Bind(*this);
}
void ObstacleManager::RegisterInstance() {
  SingletonComponent::RegisterInstance();
  pickups.ApplyRemoteConfigs();
}

void ObstacleManager::OnEnable() {
  Listen(GameManager::OnGameSuspend, [this](bool isEnteredBackground, bool, TimeSpan away) {
    if (!isEnteredBackground) RecalculateCheatedGenerationAvailability(SecondsOf(away));
  });
  Listen(StatisticsManager::OnMatchesCountChanged, [this] {
    CheckChestGenerationConditions();
    RecalculateCheatedGenerationAvailability(-1);
  });
  Listen(UpgradeManager::OnUpgradeLeveledUp, [this](UpgradeType type) {
    const auto& counted = boughtUpgradesTypesForCheatedGeneration;
    if (std::ranges::find(counted, type) != counted.end()) ++boughtUpgradesForCheatedGeneration_;
    if (type == UpgradeType::Generation)
      currentGenerationInfo_ = UpgradeManager::Instance()->Get<UpgradeGeneration>(type)->CurrentGenerationValue();
    RecalculateCheatedGenerationAvailability(-1);
  });
  Listen(Level::OnAbilityStartActive, [this] { lessons.DiveStarted(); });
  Listen(FlyingCharacter::OnCollide, [this](CollidableType type, CollisionReactionType reaction) {
    if (reaction == CollisionReactionType::Add || reaction == CollisionReactionType::Nothing) ++countBounce_;
    lessons.FlyerCollided(type);
  });
  Listen(BackgroundManager::OnBackgroundChanged, [this](BackgroundType type) { currentBackgroundType_ = type; });
}

// ---- a match ----

void ObstacleManager::InitObstacles() {
  positiveRows_ = WorkingList(RoadList::Good);
  negativeRows_ = WorkingList(RoadList::Bad);
  if (const auto* upgrade = UpgradeManager::Instance()->Get<UpgradeGeneration>(UpgradeType::Generation))
    currentGenerationInfo_ = upgrade->CurrentGenerationValue();
  CheckChestGenerationConditions();
  pickups.Init();
  isChestCreated_ = false;
  DrawChestThreshold();
  lessons.Init();
  WarmUp();
}

// Fills the pools of common kinds, so that none is made in flight.
void ObstacleManager::WarmUp() {
  using enum ObstacleType;
  std::vector<ObstacleGeneral*> taken;
  for (const ObstacleType type : {Seal, WalrusCarl, WalrusFrida, Chest, Stone, Coin})
    if (auto* obstacle = Take(type)) taken.push_back(obstacle);
  for (ObstacleGeneral* obstacle : taken) ObjectPoolHelper::ReturnToPool(obstacle->GetNode());
}

void ObstacleManager::ResetGeneration() {
  while (!obstacles_.empty()) RemoveObstacle(*obstacles_.back());
  while (!pickups.OnRoad().empty()) RemoveObstacle(*pickups.OnRoad().back());
  lastX_.clear();
  isGeneratingObstaclesEnabled_ = isCheatedGenerationActive_ = isChestCreated_ = false;
  countBounce_ = boughtUpgradesForCheatedGeneration_ = 0;
  lastLandingX_ = 0;
  preGeneratedObstacles_.clear();
}

void ObstacleManager::RemoveObstacle(ObstacleGeneral& obstacle) {
  if (std::erase(obstacles_, Ref<ObstacleGeneral>(&obstacle)) == 0 && !pickups.Forget(obstacle)) return;
  obstacle.PreRemove();
  ObjectPoolHelper::ReturnToPool(obstacle.GetNode());
}

// ---- each step ----

void ObstacleManager::UpdateObstacleManager(float deltaTime, float offset, const Level& currentLevel,
                                            Vec2 currentFlyingCharacterVelocity, float cameraLeftXPosition) {
  if (!isGeneratingObstaclesEnabled_) return;
  level_ = &currentLevel;
  leftEdge_ = cameraLeftXPosition;
  const auto tutorials = TutorialManager::Instance();
  if (!tutorials->IsHitTutorialActive() || tutorials->IsAmazingHitTutorialActive())
    TrySpawnRandomObstacles();
  else if (!currentLevel.FlyingCharacterPositions().empty())
    TrySpawnObstacles(currentLevel.FlyingCharacterPositions().back().x);
  lessons.Update(currentLevel);
  pickups.Update(*this, currentLevel, leftEdge_);
  const ObstacleStep step{deltaTime, offset, currentLevel.CurrentFlyingCharacterPosition(),
                          currentFlyingCharacterVelocity, cameraLeftXPosition};
  UpdateAll(obstacles_, step);
  UpdateAll(pickups.OnRoad(), step);
}

void ObstacleManager::UpdateAll(const std::vector<Ref<ObstacleGeneral>>& list, const ObstacleStep& step) {
  const float end = CameraController::Instance()->View().max.x + additionalDistanceForDeleting;
  for (const auto& obstacle : std::vector(list)) {
    obstacle->UpdateObstacle(step);
    if (obstacle->LeftObstaclePosition() > end) RemoveObstacle(*obstacle);
  }
}

void ObstacleManager::TrySpawnRandomObstacles() {
  // Kinds without a template place nothing and are drawn again, though not for ever.
  for (int draws = 0; draws < 50 && obstacles_.size() < ObstaclesGeneratingBufferSize; ++draws) {
    const float x = obstacles_.empty() ? 0 : obstacles_.back()->LeftObstaclePositionDuvivuMode();
    currentGeneratedObstacleXPosition_ = x;
    if (auto* placed = Place(GenerateObstacle(level_->DistanceWithStartMultiplier()), x)) lessons.Placed(*placed);
  }
}

// Where the flyer will land next, there is something.
void ObstacleManager::TrySpawnObstacles(float landingX) {
  const float x = landingX - level_->GetXOffsetForParallax(landingX);
  const float last = obstacles_.empty() ? 0 : obstacles_.back()->LeftObstaclePosition();
  if (x >= lastLandingX_ || x > leftEdge_ || x > last) return;
  currentGeneratedObstacleXPosition_ = x;
  if (Place(GenerateObstacle(level_->DistanceWithStartMultiplier()), x)) lastLandingX_ = x;
}

ObstacleGeneral* ObstacleManager::Place(ObstacleType type, float x) {
  ObstacleGeneral* taken = Take(type);
  if (!taken) return nullptr;
  ObstacleGeneral& obstacle = *taken;
  obstacle.Init({PlaceOf(type, x), 0}, std::min(leftEdge_, x));
  const float placedX = obstacle.GetNode().WorldPosition().x;
  lastX_[type] = placedX - level_->GetXOffsetForMeetWithObject(placedX);
  for (const auto& dead : level_->GetDeadCharacters().OnRoad()) obstacle.RecalculateDeadFlyingCharacterPosition(*dead);
  const auto behind = std::ranges::upper_bound(obstacles_, -placedX, {},
                                               [](const auto& other) { return -other->GetNode().WorldPosition().x; });
  obstacles_.insert(behind, &obstacle);
  return &obstacle;
}

float ObstacleManager::PlaceOf(ObstacleType type, float x) const {
  if (type != ObstacleType::JumpingKillerWhale) return x;
  const auto& way = level_->FlyingCharacterPositions();
  const auto high = std::find_if(way.rbegin(), way.rend(), [](Vec2 p) { return p.y >= KillerWhaleYOffset; });
  return high == way.rend() ? x : std::min(x, high->x - level_->GetXOffsetForParallax(high->x));
}

ObstacleGeneral* ObstacleManager::Take(ObstacleType type) {
  const Template* look = ContentManager::Instance()->ObstacleTemplateByType(type);
  if (!look) return nullptr;
  Node* node = PoolManager::Instance()->PoolForObject(look->Root()).Pop();
  node->SetParent(GetNode(), Keep::Local);
  return node->Get<ObstacleGeneral>();
}

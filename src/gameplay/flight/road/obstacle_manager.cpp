#include "gameplay/flight/road/obstacle_manager.h"

#include "core/pools/object_pool.h"
#include "economy/record/statistics_manager.h"
#include "economy/upgrades/upgrade_manager.h"
#include "engine/scene/services.h"
#include "gameplay/flight/collidables/dead_character.h"
#include "gameplay/flight/flyer/flying_character.h"
#include "gameplay/game_manager.h"
#include "gameplay/level/camera_controller.h"
#include "gameplay/level/content_manager.h"
#include "gameplay/level/level.h"
#include "gameplay/level/locations/background_manager.h"
#include "meta/rewards/zbd_service.h"
#include "services/analytics/remote_config_service.h"

template struct Registered<ObstacleManager>;

void ObstacleManager::Construct(Services& services) {
  zbdService_ = services.Find<IZbdService>();
  zbdSettings_ = services.Find<ZbdSettings>();
  if (auto* remote = services.Find<RemoteConfigService>()) remote->Bind(*this);
}
void ObstacleManager::RegisterInstance() {
  SingletonComponent::RegisterInstance();
  ApplyRemoteConfigs();
}

void ObstacleManager::OnEnable() {
  Listen(GameManager::OnGameSuspend, [this](bool isEnteredBackground, bool, TimeSpan away) {
    if (!isEnteredBackground) RecalculateCheatedGenerationAvailability(away.count());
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
  Listen(Level::OnAbilityStartActive, &ObstacleManager::Level_OnAbilityStartActive);
  Listen(FlyingCharacter::OnCollide, &ObstacleManager::FlyingCharacter_OnCollide);
  Listen(BackgroundManager::OnBackgroundChanged, [this](BackgroundType type) { currentBackgroundType_ = type; });
}

// ---- a match ----

void ObstacleManager::InitObstacles() {
  positiveRows_ = WorkingList(positiveRandomObstaclesGenerationSettingsDuvivuMode);
  negativeRows_ = WorkingList(negativeRandomObstaclesGenerationSettingsDuvivuMode);
  if (const auto* upgrade = UpgradeManager::Instance()->Get<UpgradeGeneration>(UpgradeType::Generation))
    currentGenerationInfo_ = upgrade->CurrentGenerationValue();
  CheckChestGenerationConditions();
  InitMoney();
  isChestCreated_ = false;
  DrawChestThreshold();
  oneTimeHelps_.clear();
  neededForTutorial_.clear();
  tutorialObstacleCount_ = 0;
  canDetectForTutorial_ = TutorialManager::Instance()->IsRizadoZivevAbilityTutorialActive();
  isMiniHelpActive_ = false;
  WarmUp();
}

// Fills the pools of common kinds, so that none is made in flight.
void ObstacleManager::WarmUp() {
  using enum ObstacleType;
  std::vector<ObstacleGeneral*> taken;
  for (const ObstacleType type : {Seal, WalrusCarl, WalrusFrida, Chest, Stone, Coin})
    if (const Template* look = ContentManager::Instance()->ObstacleTemplateByType(type))
      taken.push_back(GetAvailableObject(*look));
  for (ObstacleGeneral* obstacle : taken) ObjectPoolHelper::ReturnToPool(obstacle->GetNode());
}

void ObstacleManager::ResetGeneration() {
  for (auto* list : {&obstacles_, &pickups_})
    while (!list->empty()) RemoveObstacle(*list->back());
  for (auto& info : obstaclesDistanceGenerationInfo) info.lastX = 0;
  isGeneratingObstaclesEnabled_ = isCheatedGenerationActive_ = isChestCreated_ = false;
  countBounce_ = boughtUpgradesForCheatedGeneration_ = 0;
  lastLandingX_ = lastBitcoinDistance_ = 0;
  preGeneratedObstacles_.clear();
}

void ObstacleManager::RemoveObstacle(ObstacleGeneral& obstacle) {
  for (auto* list : {&obstacles_, &pickups_}) {
    const auto found = std::ranges::find_if(*list, [&](const auto& other) { return other.Get() == &obstacle; });
    if (found == list->end()) continue;
    list->erase(found);
    obstacle.PreRemove();
    ObjectPoolHelper::ReturnToPool(obstacle.GetNode());
    return;
  }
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
  DetectForTutorials();
  TrySpawnMoney();
  const ObstacleStep step{deltaTime, offset, currentLevel.CurrentFlyingCharacterPosition(),
                          currentFlyingCharacterVelocity, cameraLeftXPosition};
  UpdateAll(obstacles_, step);
  UpdateAll(pickups_, step);
}

void ObstacleManager::UpdateAll(std::vector<Ref<ObstacleGeneral>>& list, const ObstacleStep& step) {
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
    if (auto* placed = Place(GenerateObstacle(level_->DistanceWithStartMultiplier()), x)) RecordForTutorials(*placed);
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
  const Template* look = ContentManager::Instance()->ObstacleTemplateByType(type);
  if (!look) return nullptr;
  ObstacleGeneral& obstacle = *GetAvailableObject(*look);
  obstacle.Init({PlaceOf(type, x), 0}, std::min(leftEdge_, x));
  const float placedX = obstacle.GetNode().WorldPosition().x;
  if (auto* info = DistanceInfoOf(type)) info->lastX = placedX - level_->GetXOffsetForMeetWithObject(placedX);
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

ObstacleGeneral* ObstacleManager::GetAvailableObject(const Template& look) {
  Node* node = PoolManager::Instance()->PoolForObject(look.Root()).Pop();
  node->SetParent(GetNode(), Keep::Local);
  return node->Get<ObstacleGeneral>();
}

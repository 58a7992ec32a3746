/*
 * Keeps obstacles standing ahead of the flyer and takes them away once they are far behind.
 * InitObstacles prepares a match, SetGenerationObstaclesAvailability opens generation, and each
 * UpdateObstacleManager call then places new obstacles, updates the pickups and what stands, and
 * pools what was passed; ResetGeneration clears the road. Placing takes a pooled object of the
 * drawn kind, sorts it into obstacles_ and raises Placed. Events for matches, upgrades and
 * collisions feed the counters that the drawing reads.
 */
#include "gameplay/flight/road/obstacle_manager.h"

#include "core/game_events.h"
#include "core/pools/object_pool.h"
#include "economy/record/statistics_manager.h"
#include "economy/upgrades/upgrade_manager.h"
#include "engine/scene/services.h"
#include "gameplay/flight/flyer/flying_character.h"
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
std::string ObstacleManager::Problem() const {
  for (const auto& candidate : obstaclesTemplates) {
    // WorkingList and TemplateOf use this component without a check, so a template lacking one has
    // to be reported here.
    const auto* obstacle = candidate ? candidate->Root().Get<ObstacleGeneral>() : nullptr;
    if (candidate && (!obstacle || obstacle->Kind() == ObstacleType::None))
      return candidate.Path() + " is no obstacle, or has no obstacleType";
  }
  return "";
}

void ObstacleManager::OnEnable() {
  Listen(GameEvents::OnGameSuspend, [this](bool isEnteredBackground, bool, TimeSpan away) {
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
  // These bounces count towards the chest threshold.
  Listen(FlyingCharacter::OnCollide, [this](CollidableType, CollisionReactionType reaction) {
    if (reaction == CollisionReactionType::Add || reaction == CollisionReactionType::Nothing) ++countBounce_;
  });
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
  // The seal is made once and kept outside obstacles_, so ResetGeneration leaves it alone.
  if (!seal_) {
    seal_ = GetWorld().Instantiate(*sealObstacle, GetNode()).Get<ObstacleGeneral>();
    seal_->GetNode().SetActive(false);
  }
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
  // isCheatedGenerationAvailable_ is left as it is, so a cheated generation not yet used carries
  // over.
  isGeneratingObstaclesEnabled_ = isCheatedGenerationActive_ = isChestCreated_ = false;
  countBounce_ = boughtUpgradesForCheatedGeneration_ = 0;
  lastLandingX_ = 0;
  preGeneratedObstacles_.clear();
}

void ObstacleManager::RemoveObstacle(ObstacleGeneral& obstacle) {
  // An obstacle on neither list is ignored, so removing it a second time can't return its node to
  // the pool twice.
  if (std::erase(obstacles_, Ref<ObstacleGeneral>(&obstacle)) == 0 && !pickups.Forget(obstacle)) return;
  obstacle.PreRemove();
  ObjectPoolHelper::ReturnToPool(obstacle.GetNode());
}

// ---- each step ----

void ObstacleManager::UpdateObstacleManager(const RoadStep& step) {
  if (!isGeneratingObstaclesEnabled_) return;
  // Borrowed from the caller; drawing and placing read it, so it must be set before they run.
  step_ = &step;
  if (lesson_ != Lesson::Hit)
    TrySpawnRandomObstacles();
  else if (!step.flight.empty())
    TrySpawnObstacles(step.flight.back().x);
  pickups.Update(*this, step);
  UpdateAll(obstacles_);
  UpdateAll(pickups.OnRoad());
}

void ObstacleManager::UpdateAll(const std::vector<Ref<ObstacleGeneral>>& list) {
  const float end = step_->view.max.x + additionalDistanceForDeleting;
  // Loops over a copy, since RemoveObstacle erases from the list itself.
  for (const auto& obstacle : std::vector(list)) {
    obstacle->UpdateObstacle(*step_);
    if (obstacle->LeftObstaclePosition() > end) RemoveObstacle(*obstacle);
  }
}

void ObstacleManager::TrySpawnRandomObstacles() {
  const float gapFactor = OffsetMultiplierOf(backgroundsOffsetMultiplierSettings, step_->place);
  // Kinds without a template place nothing and are drawn again, though not for ever.
  for (int draws = 0; draws < 50 && obstacles_.size() < ObstaclesGeneratingBufferSize; ++draws) {
    const float x = obstacles_.empty() ? 0 : obstacles_.back()->LeftObstaclePositionDuvivuMode(step_->place, gapFactor);
    // IsEligible reads this, so it has to be set before the draw.
    currentGeneratedObstacleXPosition_ = x;
    Place(GenerateObstacle(step_->plainDistance), x);
  }
}

// Where the flyer will land next, there is something.
void ObstacleManager::TrySpawnObstacles(float landingX) {
  // The road will carry the obstacle to the landing: with the flyer at 0, the landing at -1000 and
  // speed 0.5 the drift is -500, so it is placed at -500.
  const float x = landingX - step_->DriftUntil(landingX);
  const float last = obstacles_.empty() ? 0 : obstacles_.back()->LeftObstaclePosition();
  // The place must lie farther than the last one used, out of view, and no nearer than the
  // farthest obstacle. lastLandingX_ moves only after a success, so a draw that placed nothing can
  // be tried again next step.
  if (x >= lastLandingX_ || x > step_->leftEdge || x > last) return;
  currentGeneratedObstacleXPosition_ = x;
  if (Place(GenerateObstacle(step_->plainDistance), x)) lastLandingX_ = x;
}

ObstacleGeneral* ObstacleManager::Place(ObstacleType type, float x) {
  ObstacleGeneral* taken = Take(type);
  if (!taken) return nullptr;
  ObstacleGeneral& obstacle = *taken;
  obstacle.Init({PlaceOf(type, x), 0}, std::min(step_->leftEdge, x));
  // Read back after Init, so that order and gaps rest on where the obstacle really stands.
  const float placedX = obstacle.GetNode().WorldPosition().x;
  lastX_[type] = placedX - step_->DriftUntilMeeting(placedX);
  // The list runs from large x to small, so both sides are negated for an ascending search: -700
  // goes between -500 and -900.
  const auto behind = std::ranges::upper_bound(obstacles_, -placedX, {},
                                               [](const auto& other) { return -other->GetNode().WorldPosition().x; });
  obstacles_.insert(behind, &obstacle);
  Placed.Raise(obstacle);
  return &obstacle;
}

float ObstacleManager::PlaceOf(ObstacleType type, float x) const {
  if (type != ObstacleType::JumpingKillerWhale) return x;
  const auto way = step_->flight;
  // Searches from the far end for the last point that is high enough, then allows for the drift
  // until the flyer gets there. The min keeps the whale from standing nearer than x, and a flight
  // without such a point leaves x unchanged.
  const auto high = std::find_if(way.rbegin(), way.rend(), [](Vec2 p) { return p.y >= KillerWhaleYOffset; });
  return high == way.rend() ? x : std::min(x, high->x - step_->DriftUntil(high->x));
}

ObstacleGeneral* ObstacleManager::Take(ObstacleType type) {
  const Template* look = TemplateOf(type);
  if (!look) return nullptr;
  Node* node = PoolManager::Instance()->PoolForObject(look->Root()).Pop();
  node->SetParent(GetNode(), Keep::Local);
  return node->Get<ObstacleGeneral>();
}

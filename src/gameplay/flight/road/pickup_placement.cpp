#include "core/logging/custom_debug.h"
#include "core/pools/object_pool.h"
#include "engine/math/random.h"
#include "engine/reflect/json.h"
#include "gameplay/flight/road/obstacle_manager.h"
#include "gameplay/level/camera_controller.h"
#include "gameplay/level/content_manager.h"
#include "gameplay/level/level.h"
#include "meta/rewards/zbd_service.h"

namespace {
template <class T>
void Replace(T& current, const std::string& json, const char* key) {
  if (json.empty()) return;
  JsonSource source{.file = key, .strict = false};
  const T told = FromJson<T>(json, source);
  if (source.problems.empty())
    current = told;
  else
    CustomDebug::LogError("{} is not used: {}", key, source.problems.front());
}
}  // namespace

void ObstacleManager::ApplyRemoteConfigs() {
  Replace(money, ObstacleGenerationConfigJson, "ObstacleGenerationConfig");
  Replace(bitcoins, PenguinCoinGenerationConfigJson, "PenguinCoinGenerationConfig");
}

void ObstacleManager::InitMoney() {
  distanceBetweenMoney_ = Random::Range(money.MinDistanceBetweenMoney, money.MaxDistanceBetweenMoney);
  lastCheatedGemX_ = 0;
  lastBitcoinDistance_ = 0;
  nextBitcoinDistance_ =
      Random::Range(bitcoins.MinDistanceBetweenPeriodicBitcoins, bitcoins.MaxDistanceBetweenPeriodicBitcoins);
}

void ObstacleManager::NextPickup(bool isSpacingDrawn) {
  if (isSpacingDrawn)
    distanceBetweenMoney_ = Random::Range(money.MinDistanceBetweenMoney, money.MaxDistanceBetweenMoney);
  nextPickup_ = Random::Unit() < money.CoinsGenerationChance ? ObstacleType::Coin : ObstacleType::Gem;
}

ObstacleGeneral* ObstacleManager::TakePickup(ObstacleType type) {
  const Template* look = ContentManager::Instance()->ObstacleTemplateByType(type);
  return look ? GetAvailableObject(*look) : nullptr;
}

std::optional<float> ObstacleManager::HeightAt(float x) const {
  const auto& way = level_->FlyingCharacterPositions();
  if (way.empty()) return {};
  const auto found = std::ranges::find_if(way, [=](Vec2 point) { return point.x < x; });
  return found == way.end() ? way.back().y : found->y;
}

void ObstacleManager::TrySpawnMoney() {
  const float lastX = pickups_.empty() ? leftEdge_ : pickups_.back()->LeftObstaclePosition();
  const float x = lastX - distanceBetweenMoney_, bound = std::min(lastX, leftEdge_);
  const bool hasRoom = static_cast<int>(pickups_.size()) < money.MaxMoneyCount && x < leftEdge_;
  if (hasRoom && level_->Distance() - lastBitcoinDistance_ >= nextBitcoinDistance_ && zbdSettings_ &&
      zbdSettings_->IsZbdEnabled && zbdService_ && zbdService_->IsInitialized() && SpawnBitcoin(x, bound))
    return;
  const float spacing = money.DistanceBetweenCheatedGems / std::max(level_->ScoreCoefficient(), 0.001f);
  if (lastX - (lastCheatedGemX_ - spacing) <= money.MaxDistanceBetweenMoney &&
      level_->CurrentFlyingCharacterPosition().y >= money.MinGemsYPosition)
    return GenerateCheatedGem();
  if (hasRoom) nextPickup_ == ObstacleType::Gem ? SpawnGem(lastX) : SpawnCoin(x, bound);
}

void ObstacleManager::SpawnCoin(float x, float bound) {
  const auto height = HeightAt(x);
  ObstacleGeneral* coin = height ? TakePickup(ObstacleType::Coin) : nullptr;
  if (!coin) return;
  const bool isOnWay = money.MinCoinsYPosition <= *height && *height <= money.MaxCoinsYPosition;
  coin->Init({x, isOnWay ? *height : Random::Range(money.MinCoinsYPosition, money.MaxCoinsYPosition)}, bound);
  pickups_.emplace_back(coin);
  NextPickup(true);
}

bool ObstacleManager::SpawnBitcoin(float x, float bound) {
  const auto height = HeightAt(x);
  ObstacleGeneral* coin = height ? TakePickup(ObstacleType::Bitcoin) : nullptr;
  if (!coin) return false;
  const bool isOnWay = bitcoins.MinBitcoinYPosition <= *height && *height <= bitcoins.MaxBitcoinYPosition;
  coin->Init({x, isOnWay ? *height : Random::Range(bitcoins.MinBitcoinYPosition, bitcoins.MaxBitcoinYPosition)}, bound);
  pickups_.emplace_back(coin);
  lastBitcoinDistance_ = level_->Distance();
  nextBitcoinDistance_ =
      Random::Range(bitcoins.MinDistanceBetweenPeriodicBitcoins, bitcoins.MaxDistanceBetweenPeriodicBitcoins);
  NextPickup(true);
  return true;
}

void ObstacleManager::SpawnGem(float lastX) {
  const auto& way = level_->FlyingCharacterPositions();
  const auto roadX = [this](Vec2 point) { return point.x - level_->GetXOffsetForParallax(point.x); };
  auto point = std::ranges::find_if(
      way, [&](Vec2 p) { return roadX(p) < leftEdge_ && lastX - roadX(p) >= distanceBetweenMoney_; });
  if (point == way.end() && pickups_.empty() && !way.empty()) point = std::prev(way.end());
  if (point == way.end()) return;
  ObstacleGeneral* gem = TakePickup(ObstacleType::Gem);
  if (!gem) return NextPickup(false);
  const bool isInRange = money.MinGemsYPosition <= point->y && point->y <= money.MaxGemsYPosition;
  float y = isInRange ? point->y : Random::Range(money.MinGemsYPosition, money.MaxGemsYPosition);
  const bool isOnLine = Random::Unit() < money.GemsGenerationOnTrajectoryLineChance;
  if (!isOnLine)
    y += Random::Unit() < money.GemsGenerationUpperTrajectoryLineChance ? money.GemsTrajectoryLineOffset
                                                                        : -money.GemsTrajectoryLineOffset;
  gem->Init({roadX(*point), y}, std::min(lastX, leftEdge_));
  pickups_.emplace_back(gem);
  NextPickup(!isOnLine);
}

// While the flyer is high up, gems lie exactly on its way.
void ObstacleManager::GenerateCheatedGem() {
  const float threshold =
      lastCheatedGemX_ - money.DistanceBetweenCheatedGems / std::max(level_->ScoreCoefficient(), 0.001f);
  const float top = CameraController::Instance()->View().max.y;
  const auto& way = level_->FlyingCharacterPositions();
  const auto roadX = [this](Vec2 point) { return point.x - level_->GetXOffsetForParallax(point.x); };
  const auto point = std::ranges::find_if(way, [&](Vec2 p) {
    return roadX(p) < leftEdge_ && p.x < threshold && p.y <= top && p.y >= money.MinGemsYPosition;
  });
  ObstacleGeneral* gem = point == way.end() ? nullptr : TakePickup(ObstacleType::Gem);
  if (!gem) return;
  gem->Init({roadX(*point), point->y}, 0);
  const auto overlaps = [&](const Ref<ObstacleGeneral>& other) {
    return other->LeftObstaclePosition() < gem->RightObstaclePosition() &&
           other->RightObstaclePosition() > gem->LeftObstaclePosition();
  };
  const float x = gem->GetNode().WorldPosition().x;
  auto place = std::ranges::find_if(
      pickups_, [&](const auto& other) { return overlaps(other) || other->GetNode().WorldPosition().x <= x; });
  const bool isFree = place != pickups_.end() && (!overlaps(*place) || (*place)->RightObstaclePosition() < leftEdge_);
  if (!isFree) {
    gem->PreRemove();
    ObjectPoolHelper::ReturnToPool(gem->GetNode());
    return;
  }
  const auto index = place - pickups_.begin();
  if (overlaps(*place)) RemoveObstacle(**place);  // nobody has seen it yet
  pickups_.insert(pickups_.begin() + index, gem);
  lastCheatedGemX_ = point->x;
}

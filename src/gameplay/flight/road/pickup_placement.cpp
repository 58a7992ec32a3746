/*
 * Keeps a row of coins, gems and bitcoins ahead of a flyer that moves towards smaller x. Each
 * Update hangs at most one pickup: a due bitcoin comes first, then a gem on the way of a high
 * flight, then the coin or gem drawn beforehand. Init has to run before a match, since it draws
 * the first spacing and bitcoin distance. Update stores the road and the step for the helpers,
 * which must not run outside it. onRoad_ is ordered from the nearest to the farthest, and the
 * spacing is measured from its last entry.
 */
#include "gameplay/flight/road/pickup_placement.h"

#include "core/logging/custom_debug.h"
#include "core/pools/object_pool.h"
#include "engine/math/random.h"
#include "engine/reflect/outside_text.h"
#include "engine/scene/services.h"
#include "gameplay/flight/road/obstacle_manager.h"
#include "meta/rewards/zbd_service.h"

void PickupPlacement::Construct(Services& services) {
  zbdService_ = services.Find<IZbdService>();
  zbdSettings_ = services.Find<ZbdSettings>();
}
void PickupPlacement::ApplyRemoteConfigs() {
  // The text is read into a separate object, so one that can't be read leaves the current settings
  // whole.
  const auto replace = [](auto& current, const std::string& text, const char* key) {
    std::remove_reference_t<decltype(current)> told;
    if (ReadOutsideText(key, text, told)) current = told;
  };
  replace(money, ObstacleGenerationConfigJson, "ObstacleGenerationConfig");
  replace(bitcoins, PenguinCoinGenerationConfigJson, "PenguinCoinGenerationConfig");
}

void PickupPlacement::Init() {
  spacing_ = Random::Range(money.MinDistanceBetweenMoney, money.MaxDistanceBetweenMoney);
  lastGemOnWayX_ = 0;
  lastBitcoinDistance_ = 0;
  DrawNextBitcoin();
}
bool PickupPlacement::Forget(ObstacleGeneral& pickup) { return std::erase(onRoad_, Ref<ObstacleGeneral>(&pickup)) > 0; }

void PickupPlacement::DrawNext(bool isSpacingDrawn) {
  if (isSpacingDrawn) spacing_ = Random::Range(money.MinDistanceBetweenMoney, money.MaxDistanceBetweenMoney);
  next_ = Random::Unit() < money.CoinsGenerationChance ? ObstacleType::Coin : ObstacleType::Gem;
}
void PickupPlacement::DrawNextBitcoin() {
  nextBitcoinDistance_ =
      Random::Range(bitcoins.MinDistanceBetweenPeriodicBitcoins, bitcoins.MaxDistanceBetweenPeriodicBitcoins);
}
float PickupPlacement::DistanceBetweenGemsOnWay() const {
  // A higher multiplier brings the gems closer: 5000 at a multiplier of 2 gives 2500. The floor of
  // 0.001 prevents a division by zero.
  return money.DistanceBetweenCheatedGems / std::max(step_->distanceMultiplier, 0.001f);
}
float PickupPlacement::RoadX(Vec2 point) const { return point.x - step_->DriftUntil(point.x); }

void PickupPlacement::Update(ObstacleManager& road, const RoadStep& step) {
  road_ = &road;
  step_ = &step;
  const float lastX = onRoad_.empty() ? step.leftEdge : onRoad_.back()->LeftObstaclePosition();
  // With lastX at -4000, a spacing of 1500 and the left edge at -5000, x is -5500: beyond the
  // edge, so there is room. At a spacing of 800 it would be -4800 and the pickup has to wait.
  const float x = lastX - spacing_, bound = std::min(lastX, step.leftEdge);
  const bool hasRoom = static_cast<int>(onRoad_.size()) < money.MaxMoneyCount && x < step.leftEdge;
  const bool isBitcoinDue = step.distance - lastBitcoinDistance_ >= nextBitcoinDistance_ && zbdSettings_ &&
                            zbdSettings_->IsZbdEnabled && zbdService_ && zbdService_->IsInitialized();
  // When no bitcoin can be hung, its distances stay as they are, so it remains due and the
  // ordinary pickups get their turn.
  if (hasRoom && isBitcoinDue &&
      HangCoin(ObstacleType::Bitcoin, x, bound, {bitcoins.MinBitcoinYPosition, bitcoins.MaxBitcoinYPosition})) {
    lastBitcoinDistance_ = step.distance;
    DrawNextBitcoin();
    return;
  }
  // With the last such gem at -10000 and 5000 between them, the next belongs beyond -15000. A row
  // ending at -12000 is 3000 short of that, within the default 5000, so ordinary placement stops
  // here. This comes before the hasRoom test, so MaxMoneyCount doesn't limit these gems.
  if (lastX - (lastGemOnWayX_ - DistanceBetweenGemsOnWay()) <= money.MaxDistanceBetweenMoney &&
      step.flyerPosition.y >= money.MinGemsYPosition)
    return HangGemOnWay();
  if (!hasRoom) return;
  if (next_ == ObstacleType::Gem)
    HangGem(lastX);
  else
    HangCoin(ObstacleType::Coin, x, bound, {money.MinCoinsYPosition, money.MaxCoinsYPosition});
}

// On the way of the flight where that is neither too low nor too high.
bool PickupPlacement::HangCoin(ObstacleType type, float x, float bound, Heights heights) {
  const auto way = step_->flight;
  // An empty way is ruled out before anything is taken from the road, and way.back() below relies
  // on that.
  ObstacleGeneral* coin = way.empty() ? nullptr : road_->Take(type);
  if (!coin) return false;
  const auto there = std::ranges::find_if(way, [=](Vec2 point) { return point.x < x; });
  const float height = there == way.end() ? way.back().y : there->y;
  const bool isOnWay = heights.lowest <= height && height <= heights.highest;
  const float y = isOnWay ? height : Random::Range(heights.lowest, heights.highest);
  coin->Init({x, y}, bound);
  if (type == ObstacleType::Bitcoin) LogBitcoin({x, y}, there - way.begin(), isOnWay);
  onRoad_.emplace_back(coin);
  DrawNext(true);
  return true;
}

void PickupPlacement::LogBitcoin(Vec2 position, std::ptrdiff_t found, bool isOnWay) const {
  const auto way = step_->flight;
  // A search that found nothing passes the count itself, so 40 of 40 becomes index 39, the point
  // whose height was used.
  const auto count = std::ssize(way), index = std::min(found, count - 1);
  const Vec2 point = way[static_cast<std::size_t>(index)];
  CustomDebug::Log(
      "[ZBD] SpawnBitcoin: obstacleX={:.0f}, trajCount={}, minCoinY={:.0f}, maxCoinY={:.0f}, minBitcoinY={:.0f}, "
      "maxBitcoinY={:.0f}",
      position.x, count, money.MinCoinsYPosition, money.MaxCoinsYPosition, bitcoins.MinBitcoinYPosition,
      bitcoins.MaxBitcoinYPosition);
  CustomDebug::Log("[ZBD] Found traj point: i={}/{}, trajX={:.0f}, trajY={:.2f}, condition={}", index, count, point.x,
                   point.y, found < count ? "X<obstX" : "lastElement");
  if (isOnWay)
    CustomDebug::Log("[ZBD] Using trajectory Y: {:.2f}", position.y);
  else
    CustomDebug::Log("[ZBD] Trajectory Y {:.2f} out of range [{:.0f}-{:.0f}], using random: {:.2f}", point.y,
                     bitcoins.MinBitcoinYPosition, bitcoins.MaxBitcoinYPosition, position.y);
  CustomDebug::Log("[ZBD] Bitcoin spawned at ({:.0f}, {:.2f})", position.x, position.y);
}

void PickupPlacement::HangGem(float lastX) {
  const auto way = step_->flight;
  auto point =
      std::ranges::find_if(way, [&](Vec2 p) { return RoadX(p) < step_->leftEdge && lastX - RoadX(p) >= spacing_; });
  // On an empty road a way too short for the spacing still gives a gem, at its last point.
  if (point == way.end() && onRoad_.empty() && !way.empty()) point = std::prev(way.end());
  if (point == way.end()) return;
  ObstacleGeneral* gem = road_->Take(ObstacleType::Gem);
  // The kind is drawn again so that a coin may come instead, while the gap already waited for
  // stays the same.
  if (!gem) return DrawNext(false);
  const bool isInRange = money.MinGemsYPosition <= point->y && point->y <= money.MaxGemsYPosition;
  float y = isInRange ? point->y : Random::Range(money.MinGemsYPosition, money.MaxGemsYPosition);
  const bool isOnLine = Random::Unit() < money.GemsGenerationOnTrajectoryLineChance;
  if (!isOnLine)
    y += Random::Unit() < money.GemsGenerationUpperTrajectoryLineChance ? money.GemsTrajectoryLineOffset
                                                                        : -money.GemsTrajectoryLineOffset;
  gem->Init({RoadX(*point), y}, std::min(lastX, step_->leftEdge));
  onRoad_.emplace_back(gem);
  // A gem on the line keeps the spacing for the next pickup; one beside it draws a new one.
  DrawNext(!isOnLine);
}

// While the flyer is high up, gems lie exactly on its way.
void PickupPlacement::HangGemOnWay() {
  // Compared with p.x and not RoadX(p), because lastGemOnWayX_ holds a point of the way, without
  // the drift.
  const float threshold = lastGemOnWayX_ - DistanceBetweenGemsOnWay();
  const float top = step_->view.max.y;
  const auto way = step_->flight;
  const auto point = std::ranges::find_if(way, [&](Vec2 p) {
    return RoadX(p) < step_->leftEdge && p.x < threshold && p.y <= top && p.y >= money.MinGemsYPosition;
  });
  ObstacleGeneral* gem = point == way.end() ? nullptr : road_->Take(ObstacleType::Gem);
  if (!gem) return;
  gem->Init({RoadX(*point), point->y}, 0);
  const auto overlaps = [&](const Ref<ObstacleGeneral>& other) {
    return other->LeftObstaclePosition() < gem->RightObstaclePosition() &&
           other->RightObstaclePosition() > gem->LeftObstaclePosition();
  };
  const float x = gem->GetNode().WorldPosition().x;
  // Finds the first entry that the gem overlaps or that lies at or beyond it; inserting there
  // keeps the row in order. With no such entry the gem is given back, so it never becomes the
  // farthest one.
  auto place = std::ranges::find_if(
      onRoad_, [&](const auto& other) { return overlaps(other) || other->GetNode().WorldPosition().x <= x; });
  const bool isFree =
      place != onRoad_.end() && (!overlaps(*place) || (*place)->RightObstaclePosition() < step_->leftEdge);
  if (!isFree) {
    gem->PreRemove();
    ObjectPoolHelper::ReturnToPool(gem->GetNode());
    return;
  }
  // Kept as an index because an iterator would not survive RemoveObstacle erasing the entry from
  // onRoad_.
  const auto index = place - onRoad_.begin();
  if (overlaps(*place)) road_->RemoveObstacle(**place);  // nobody has seen it yet
  onRoad_.insert(onRoad_.begin() + index, gem);
  lastGemOnWayX_ = point->x;
}

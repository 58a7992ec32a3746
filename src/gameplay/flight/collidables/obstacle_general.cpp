/*
 * Moves a pooled obstacle along with the road, ends its collisions after a hit and works out the
 * velocity that the flyer leaves with. Init must run before each use, as it clears what the last
 * use left: the hit, the vanished and holding flags and the list of effects. UpdateObstacle then
 * shifts the node at each road step and decides whether it is active. A board that lands on it can
 * make it vanish, unless it holds the flyer.
 */
#include "gameplay/flight/collidables/obstacle_general.h"

#include "core/util/common_utility.h"
#include "economy/upgrades/automatic_upgrades.h"
#include "economy/upgrades/upgrade_manager.h"
#include "engine/animation/skeleton_animation.h"
#include "engine/math/random.h"
#include "gameplay/flight/collidables/dead_character.h"
#include "gameplay/flight/flyer/flying_character.h"

template struct Registered<ObstacleGeneral>;

namespace {
constexpr float MAX_DISTANCE_BETWEEN_OBSTACLE_AND_CAMERA = 500;
}  // namespace

void ObstacleGeneral::OnCreate() {
  CollidableObject::OnCreate();
  currentSpeedIncreasingVector_ = speedIncreasingVector;  // also of one that never stands on the road
}
void ObstacleGeneral::OnEnable() {
  Listen(FlightEvents::OnBoardEndFalling, [this](const LandedBoard& board) {
    if (!holdsFlyer_) Level_OnBoardEndFalling(board);
  });
}

void ObstacleGeneral::Init(Vec2 position, float maxRightBoundXPosition) {
  hasVanished_ = holdsFlyer_ = false;
  GetNode().SetActive(true);
  currentSpeedIncreasingVector_ = speedIncreasingVector;
  isCollidableAvailable_ = true;
  // Shifts the obstacle left by just as much as its right border would pass the bound. With x
  // 1000, a border offset of 200 and a bound of 1100, it moves by 100 to 900; one that fits stays
  // put.
  position.x -= std::max(0.0f, position.x + rightBorderOffset - maxRightBoundXPosition);
  GetNode().SetWorldPosition(position);
  if (obstacleCollider) obstacleCollider->SetEnabled(true);
  // Effects of the last use are let go, or the road steps of this one would go on moving them.
  leftBehind_.clear();
}

void ObstacleGeneral::UpdateObstacle(const RoadStep& step) {
  roadSpeed_ = step.speed;
  const Vec2 way{step.speed * step.viewWay, 0};
  GetNode().SetWorldPosition(GetNode().WorldPosition() + way);
  // These effects have no parent, so the move of the node does not carry them and they need the
  // same shift. Empty entries are skipped.
  for (const auto& effect : leftBehind_)
    if (effect) effect->GetNode().SetWorldPosition(effect->GetNode().WorldPosition() + way);
  // The node is set again at each step, so hasVanished_ has to be part of the test, or a vanished
  // obstacle would reappear. Otherwise it stays active until its right border is more than 500
  // left of the view's edge: with the edge at -1000, that is beyond -1500.
  GetNode().SetActive(!hasVanished_ &&
                      RightObstaclePosition() >= step.leftEdge - MAX_DISTANCE_BETWEEN_OBSTACLE_AND_CAMERA);
}
void ObstacleGeneral::Vanish() {
  hasVanished_ = true;
  GetNode().SetActive(false);
}

void ObstacleGeneral::CollidePostBegin(const CustomCollision2D& currentCollision) {
  isCollidableAvailable_ = false;
  if (obstacleCollider) obstacleCollider->SetEnabled(false);
  CollidableObject::CollidePostBegin(currentCollision);
}

// The upgrade scales the x part alone: {300, 500} with a multiplier of 1.5 gives {450, 500}.
// Without an upgrade, or when this obstacle ignores it, the factor is 1.
Vec2 ObstacleGeneral::CurrentSpeedIncreasingVector() const {
  const auto* upgrade = UpgradeManager::Instance()->Get<UpgradeVelocityIncreasing>(UpgradeType::VelocityIncreasing);
  const bool isAffected = isSpeedIncreasingAffectedByUpgrade && upgrade;
  return {currentSpeedIncreasingVector_.x *
              (isAffected ? upgrade->CurrentVelocityIncreasingValue().xVelocityMultiplier : 1),
          currentSpeedIncreasingVector_.y};
}

Bounce ObstacleGeneral::RecalculateFlyingVelocity(Vec2 currentVelocity, Vec2 additionalVelocity) {
  const Vec2 reflected = CollidableObject::RecalculateFlyingVelocity(currentVelocity, additionalVelocity).velocity;
  const Vec2 boost = CurrentSpeedIncreasingVector();
  // Sizes are added without their signs and the reflected direction is put back afterwards, so a
  // boost cannot turn the flyer round. Reflected {-800, 400} with boost {300, 200} and an
  // additional y of 100 gives {-1100, 700} before the limits.
  const Vec2 strength{std::abs(reflected.x) + std::abs(boost.x),
                      std::abs(additionalVelocity.y) + std::abs(reflected.y) + std::abs(boost.y)};
  using CommonUtility::ClampMagnitude;
  return {{ClampMagnitude(std::copysign(strength.x, reflected.x), minResultVelocity.x, maxResultVelocity.x),
           ClampMagnitude(std::copysign(strength.y, reflected.y), minResultVelocity.y, maxResultVelocity.y)}};
}

// The minimum applies but the maximum does not. A flyer at {-900, -300} with boost {200, 100} and
// minimum {1000, 500} leaves at {-1100, 500}.
Vec2 ObstacleGeneral::ExitVelocity(Vec2 flyerVelocity) const {
  const Vec2 boost = CurrentSpeedIncreasingVector();
  return {std::copysign(std::max(std::abs(minResultVelocity.x), std::abs(flyerVelocity.x) + std::abs(boost.x)),
                        flyerVelocity.x),
          std::max(std::abs(minResultVelocity.y), std::abs(flyerVelocity.y) + std::abs(boost.y))};
}

float ObstacleGeneral::LeftObstaclePositionDuvivuMode(BackgroundType place, float gapFactor) const {
  const float multiplier = OffsetMultiplierOf(backgroundOffsetMultipliersSettings, place) * gapFactor;
  auto t = static_cast<float>(Random::Unit());
  if (!leftBorderOffsetFactorCurve.IsEmpty()) t = leftBorderOffsetFactorCurve(t);
  const float spread = leftBorderMaxOffsetDuvivuMode - leftBorderOffsetDuvivuMode;
  // The factors widen the random part alone, not the least gap. With the default 600 and 1400, t
  // at 0.5 and a multiplier of 1, the gap is 600 + 800 * 0.5 = 1000; a multiplier of 2 makes it
  // 1400.
  return X() - (leftBorderOffsetDuvivuMode + multiplier * spread * t);
}

void ObstacleGeneral::RecalculateDeadFlyingCharacterPosition(DeadCharacter& deadCharacter) const {
  Node& node = deadCharacter.GetNode();
  const float x = node.WorldPosition().x;
  // The body moves left by the full width of the obstacle: with both offsets at 200 and X at 0,
  // one at 50 lands at -350.
  if (LeftObstaclePosition() <= x && x <= RightObstaclePosition())
    node.SetWorldPosition(node.WorldPosition() - Vec2{leftBorderOffset + rightBorderOffset, 0});
}

bool ObstacleGeneral::IsCovered(const LandedBoard& board) const {
  // Borders that just touch count as covered.
  return board.left <= RightObstaclePosition() && LeftObstaclePosition() <= board.right;
}

void ObstacleGeneral::Level_OnBoardEndFalling(const LandedBoard& board) {
  if (IsCovered(board)) GiveWayToBoard();
}
void ObstacleGeneral::LeaveBoard(SkeletonAnimation& animation, const LandedBoard& board, const std::string& leftClip,
                                 const std::string& rightClip) const {
  // An obstacle exactly at the middle of the board takes the right clip.
  if (IsCovered(board)) animation.Play(X() < (board.left + board.right) / 2 ? leftClip : rightClip, false);
}
void ObstacleGeneral::GiveWayToBoard() {
  // This flag rules the whole reaction: without it the obstacle stays, even if canDisableObstacle
  // is set.
  if (!canPlayEffectOnResult) return;
  const Node& place = resultDestructionTransform ? *resultDestructionTransform : GetNode();
  PlayEffect(resultDestructionEffectName, false, place.WorldPosition(), 0, nullptr, TransformMode::World);
  if (canDisableObstacle) Vanish();
}

bool ObstacleGeneral::IsFlying(const FlyingCharacter& flyer) {
  using enum FlyingCharacterState;
  const auto state = flyer.CurrentFlyingCharacterState();
  return state == Flying || state == AbilityFlying || state == AbilityRizadoZivev;
}

void ObstacleGeneral::PlayLeftBehind(const std::string& effectKey, Vec2 position) {
  // The handle is kept so that UpdateObstacle can move the effect with the road.
  leftBehind_.push_back(PlayEffect(effectKey, false, position, 0, nullptr, TransformMode::World));
}

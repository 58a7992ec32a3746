/*
 * Gives out coins, rewards, gems and chests when the flyer hits them. In a group, each item is
 * collected by itself: CollidePostBegin calls the Collect of the concrete class and then hides
 * that item's node, while the rest stay. Init shows the items again for the next use, and
 * PreRemove puts them back where OnCreate found them, since the magnet may have moved them. A
 * chest is a single obstacle that pays nothing here but sets a flag and raises an event once its
 * clip is over.
 */
#include "gameplay/flight/collidables/pickups.h"

#include "core/audio/audio_manager.h"
#include "core/keys/audio_keys.h"
#include "core/keys/particle_system_keys.h"
#include "economy/boosters/boosters_inventory.h"
#include "economy/record/statistics_manager.h"
#include "engine/log.h"
#include "engine/scene/services.h"
#include "meta/rewards/zbd_service.h"
#include "services/remote_config/remote_config_service.h"

template struct Registered<CoinObstacle>;
template struct Registered<BitcoinObstacle>;
template struct Registered<GemObstacle>;
template struct Registered<ChestObstacle>;

// ---- groups ----

void PickupGroup::OnCreate() {
  AnimatedObstacle::OnCreate();
  for (const auto& item : items) initialPositions_.push_back(item->Position());
}
void PickupGroup::Init(Vec2 position, float maxRightBoundXPosition) {
  AnimatedObstacle::Init(position, maxRightBoundXPosition);
  for (const auto& item : items) item->SetActive(true);
}
void PickupGroup::CollidePostBegin(const CustomCollision2D& currentCollision) {
  // Collect runs while the item is still active and reads its place for the effect. The handler of
  // the base is not called, as it would end the collisions of the whole obstacle after the first
  // item.
  Collect(currentCollision);
  currentCollision.collider->GetNode().SetActive(false);
}
void PickupGroup::PreRemove() {
  for (std::size_t i = 0; i < initialPositions_.size(); ++i) items[i]->SetPosition(initialPositions_[i]);
  AnimatedObstacle::PreRemove();
}

// ---- coins ----

void CoinObstacle::Construct(Services& services) {
  // The magnet's radius and speed can come from the remote config; without that service the
  // defaults stay.
  if (auto* remote = services.Find<RemoteConfigService>()) remote->Bind(*this);
}
void CoinObstacle::OnCreate() {
  PickupGroup::OnCreate();
  // The state is read once here because the event reports later changes alone; a magnet that is
  // already active would be missed.
  isMagnetismEnabled_ = BoostersInventory::Instance()->GetBoosterState(BoosterType::Magnet) == BoosterState::Active;
  Listen(Booster::StateChanged, [this](BoosterType type, BoosterState state) {
    if (type == BoosterType::Magnet) isMagnetismEnabled_ = state == BoosterState::Active;
  });
}
void CoinObstacle::Init(Vec2 position, float maxRightBoundXPosition) {
  PickupGroup::Init(position, maxRightBoundXPosition);
  // The timers start at zero for each use, or coins pulled during the last one would not be pulled
  // their full time.
  magnetDurations_.assign(items.size(), 0);
}

void CoinObstacle::UpdateObstacle(const RoadStep& step) {
  PickupGroup::UpdateObstacle(step);
  if (isMagnetismEnabled_) Pull(step);
}
void CoinObstacle::Pull(const RoadStep& step) {
  // A speed of zero would divide by zero below, so zero or less turns the pull off.
  if (BoostersMagnetSpeed <= 0) return;
  // With radius 600 and speed 3000, a coin is pulled for 0.2 seconds.
  const float duration = BoostersMagnetRadius / BoostersMagnetSpeed;
  for (std::size_t i = 0; i < items.size(); ++i) {
    const Vec2 position = items[i]->WorldPosition();
    if ((position - step.flyerPosition).LengthSquared() > BoostersMagnetRadius * BoostersMagnetRadius) continue;
    // Each step goes a growing share of the way that is left, as the start is the coin's present
    // position. With steps of 0.1 seconds and a duration of 0.2, the shares are 0 and then a half,
    // and after that the pull is over. The timer runs just while the coin is within the radius,
    // and leaving it does not reset it.
    if (magnetDurations_[i] < duration)
      items[i]->SetWorldPosition(Lerp(position, step.flyerPosition, magnetDurations_[i] / duration));
    magnetDurations_[i] += step.deltaTime;
  }
}

void CoinObstacle::Collect(const CustomCollision2D& currentCollision) {
  AddCoins();
  // The effect hangs on the group and not on the coin, whose node is switched off right after
  // Collect.
  PlayEffect(ParticleSystemKeys::COIN_COLLISION, false, currentCollision.collider->GetNode().WorldPosition(), 0,
             &GetNode(), TransformMode::World);
  AudioManager::Instance()->PlayAudioWithKey(AudioKeys::InGame::COIN_COLLISION);
}
void CoinObstacle::AddCoins() {
  const auto statistics = StatisticsManager::Instance();
  statistics->AddCoins(static_cast<float>(coinWeight), "", "");
  statistics->CoinsGetOnLevel += coinWeight;
  const auto boosters = BoostersInventory::Instance();
  // The coins also count towards unlocking the magnet, by their weight and not by their number:
  // one coin of weight 10 adds 10.
  if (boosters->IsBoostersAvailable()) boosters->TrackBoosterUnlockProgress(BoosterType::Magnet, coinWeight);
}

void BitcoinObstacle::Construct(Services& services) {
  zbdService_ = services.Find<IZbdService>();
  if (auto* remote = services.Find<RemoteConfigService>()) remote->Bind(*this);
}
void BitcoinObstacle::AddCoins() {
  LogInfo("[ZBD] reward per coin: {}", RewardPerCoin);
  // A reward below 1 falls back to the coin's weight, so the default of 0 sends 10. The request is
  // detached, so play does not wait for its result. Without the service nothing is sent, and the
  // coin balance is not touched either way.
  if (zbdService_) Detach(zbdService_->SendRewardAsync(RewardPerCoin < 1 ? CoinWeight() : RewardPerCoin));
}

// ---- gems ----

void GemObstacle::Init(Vec2 position, float maxRightBoundXPosition) {
  PickupGroup::Init(position, maxRightBoundXPosition);
  // Each gem carries its own idle effect, placed at its origin, so it follows the gem along the
  // road.
  for (const auto& gem : items) PlayEffect(ParticleSystemKeys::GEM_IDLE, true, {}, 0, gem.Get(), TransformMode::Local);
}
void GemObstacle::Collect(const CustomCollision2D& currentCollision) {
  StatisticsManager::Instance()->AddGems(static_cast<float>(gemWeight), "gem_obstacle", "gameplay_reward");
  AudioManager::Instance()->PlayAudioWithKey(AudioKeys::InGame::GEM_COLLISION);
  PlayEffect(ParticleSystemKeys::GEM_PICK_UP, false, currentCollision.collider->GetNode().WorldPosition(), 0,
             &GetNode(), TransformMode::World);
}

// ---- chests ----

void ChestObstacle::Init(Vec2 position, float maxRightBoundXPosition) {
  AnimatedObstacle::Init(position, maxRightBoundXPosition);
  // The last opening hid this node, so a chest from the pool needs it shown again.
  obstacleAnimation->GetNode().SetActive(true);
}
void ChestObstacle::CollidePostBegin(const CustomCollision2D& currentCollision) {
  AnimatedObstacle::CollidePostBegin(currentCollision);
  // The flag is set at the hit, before the opening clip is over, whereas OnChestOpened waits for
  // its end.
  StatisticsManager::Instance()->IsGameChestGot = true;
  const auto& place = chestCollisionEffectParentTransform;
  PlayEffect(ParticleSystemKeys::CHEST_COLLISION, false, place->WorldPosition(), 0, place.Get(), TransformMode::World);
}
void ChestObstacle::ObstacleAnimation_State_Complete(const Clip& clip) {
  AnimatedObstacle::ObstacleAnimation_State_Complete(clip);
  // Other clips complete here too; just the one for the collision opens the chest.
  if (clip.name != currentCollisionAnimationName_) return;
  obstacleAnimation->GetNode().SetActive(false);
  const auto& place = chestCollisionEffectParentTransform;
  PlayEffect(ParticleSystemKeys::CHEST_HIDE, false, place->WorldPosition(), 0, place.Get(), TransformMode::World);
  OnChestOpened.Raise();
}

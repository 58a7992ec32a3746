/*
 * Bounces the flyer off the snow and draws the mark it leaves. The velocity limit comes from the
 * upgrade and a booster, and the flyer of the hit is kept from CollidePreBegin for the later
 * steps. A mark consists of pooled tiles: StartDrawing places them, UpdateGround stretches the
 * middle and scrolls them, and tiles far behind the view go back to the pool. Two flags steer it:
 * one says that a mark is being drawn, the other that leaving the ground must not end it.
 */
#include "gameplay/flight/collidables/ground.h"

#include "core/audio/audio_manager.h"
#include "core/keys/audio_keys.h"
#include "core/keys/particle_system_keys.h"
#include "core/pools/object_pool.h"
#include "core/util/common_utility.h"
#include "economy/bats/bit_service.h"
#include "economy/boosters/boosters_inventory.h"
#include "economy/upgrades/upgrade_manager.h"
#include "engine/scene/services.h"
#include "gameplay/flight/flyer/flying_character.h"
#include "gameplay/flight/level_settings.h"
#include "gameplay/flight/road/obstacle_manager.h"

template struct Registered<Ground>;

void Ground::Construct(Services& services) { bitService_ = services.Find<IBitService>(); }

void Ground::OnEnable() {
  Listen(UpgradeManager::OnUpgradeLeveledUp, [this](UpgradeType type) {
    if (type == UpgradeType::GroundCollision) SetUpUpgrade();
  });
  if (bitService_) Listen(bitService_->OnBitChanged, &Ground::SetUpUpgrade);
  Listen(FlyingCharacter::OnFlyingCharacterStateChanged, [this](FlyingCharacter& flyer, FlyingCharacterState state) {
    // A ground whose surface was switched off by LeaveSurface draws nothing, so the sliding flyer
    // marks just the one in use. A change to another state ends the mark.
    isForcedDrawing_ = state == FlyingCharacterState::DeathSliding && surface->IsEnabled();
    if (isForcedDrawing_)
      StartDrawing(flyer.GetNode().WorldPosition());
    else
      isCollising_ = false;
  });
  Listen(FlyingCharacter::OnRollingFallingFinished, [this](FlyingCharacter& flyer) {
    isForcedDrawing_ = surface->IsEnabled();
    if (isForcedDrawing_) StartDrawing(flyer.GetNode().WorldPosition());
  });
  Listen(FlyingCharacter::OnWipeStart, [this] { CurrentTilesType = GroundTileType::Blood; });
  Listen(FlyingCharacter::OnWhacked, [this] {
    ParticleSystemManager::Instance()->PlaySystemOnce(ParticleSystemKeys::PENGUIN_HAMMER,
                                                      whackEffectParentTransform.Get());
  });
}

void Ground::OnStart() { SetUpUpgrade(); }

// Runs at the start and again whenever the upgrade or the boosters change. Without an upgrade the
// configured limit and curve stay in force.
void Ground::SetUpUpgrade() {
  const auto* upgrade = UpgradeManager::Instance()->Get<UpgradeCollision>(UpgradeType::GroundCollision);
  if (!upgrade) return;
  upgradedVelocity_ = upgrade->CurrentVelocityValue();
  currentMaxVelocity = upgradedVelocity_->maxVelocity;
  // The limit was just set afresh, so repeated calls do not multiply it twice: 1000 with a
  // multiplier of 1.5 stays 1500. With a lowest speed of 0, a speed of 600 then has the factor 0.4
  // and no longer 0.6.
  if (bitService_ && bitService_->IsBoosterAvailable(BitBoosterType::Rebound))
    currentMaxVelocity *= bitService_->GetBoosterMultiplier(BitBoosterType::Rebound);
  // An empty curve makes the base class call RecalculateMagnitude.
  currentVelocityCurve = {};  // the upgrade shapes the bounce
}

void Ground::LeaveSurface() { surface->SetEnabled(false); }

float Ground::RecalculateMagnitude(float currentMagnitude, float factor) const {
  return upgradedVelocity_ ? currentMagnitude * upgradedVelocity_->CalculateCurvedFactor(factor) : currentMagnitude;
}

Bounce Ground::RecalculateFlyingVelocity(Vec2 currentVelocity, Vec2 additionalVelocity) {
  // The order of the conditions matters: the booster is not tried unless the flyer was kicked.
  // With it the seal's bounce is returned as it is, without the ground's limits below.
  if (flyer_ && flyer_->IsKicked() && BoostersInventory::Instance()->TryUseBooster(BoosterType::Spring, false)) {
    flyer_->UseSpring();
    return ObstacleManager::Instance()->Seal().RecalculateFlyingVelocity(currentVelocity, additionalVelocity);
  }
  Bounce bounce = CollidableObject::RecalculateFlyingVelocity(currentVelocity, additionalVelocity);
  using CommonUtility::ClampMagnitude;
  const Vec2 lowest = LevelSettings::GroundMinResultVelocity(), highest = LevelSettings::GroundMaxResultVelocity();
  // Each axis is limited by itself, so the angle chosen by the base may shift.
  bounce.velocity = {ClampMagnitude(bounce.velocity.x, lowest.x, highest.x),
                     ClampMagnitude(bounce.velocity.y, lowest.y, highest.y)};
  return bounce;
}

void Ground::CollidePreBegin(const CustomCollision2D& currentCollision) {
  // Kept because RecalculateFlyingVelocity is not given the collision. It may be null.
  flyer_ = FlyerOf(currentCollision);
  CollidableObject::CollidePreBegin(currentCollision);
}
void Ground::CollidePostBegin(const CustomCollision2D& currentCollision) {
  PlayCollideAudio();
  if (!flyer_) return;
  // A flyer that was not kicked sticks in the snow: it gets another effect and sound and leaves no
  // mark.
  const bool isMissed = !flyer_->IsKicked();
  if (!isMissed) StartDrawing(currentCollision.point);
  ParticleSystemManager::Instance()->PlaySystemOnce(
      isMissed ? ParticleSystemKeys::PENGUIN_STICK : ParticleSystemKeys::FLYING_CHARACTER_COLLISION,
      currentCollision.point, 0, &GetNode(), TransformMode::World);
  AudioManager::Instance()->PlayAudioWithKey(isMissed ? AudioKeys::InGame::SNOW_COLLISION_STICK
                                                      : AudioKeys::InGame::SNOW_COLLISION_HIT);
}
void Ground::CollideExit(const CustomCollision2D&) {
  // While the flyer slides, losing contact must not cut the mark in two.
  if (!isForcedDrawing_) isCollising_ = false;
}

// ---- marks ----

void Ground::StartDrawing(Vec2 drawingPosition) {
  // A running mark is continued, not started again, so calling this repeatedly does no harm.
  if (std::exchange(isCollising_, true)) return;
  PlaceTile(initialTile, drawingPosition.x);
  stretched_ = PlaceTile(middleTile, drawingPosition.x);
  // The middle starts without width and grows in StretchMark.
  middleWidth_ = 0;
  end_ = PlaceTile(finalTile, drawingPosition.x);
}

SpriteRenderer* Ground::PlaceTile(const Asset<Template>& kind, float x) {
  Node* tile = PoolManager::Instance()->PoolForObject(kind->Root()).Pop();
  if (!tile) return nullptr;
  tile->SetParent(GetNode(), Keep::Local);
  // This has to follow SetParent, which keeps the local values and so may move the tile in the
  // world.
  tile->SetWorldPosition({x, 0});
  auto* sprite = tile->Get<SpriteRenderer>();
  const auto& look = *kind->Root().Get<SpriteRenderer>();
  const auto type = std::ranges::find(tileTypesInfos, CurrentTilesType, &GroundTileTypeInfo::tileType);
  sprite->size = look.size;  // the last mark may have stretched it
  sprite->texture = type == tileTypesInfos.end() ? look.texture : type->tileSprite;
  tiles_.emplace_back(sprite);
  return sprite;
}

void Ground::UpdateGround(Vec2 cameraOffset, Vec2 relativeSpeed, const Rect& view) {
  surface->GetNode().SetWorldPosition({view.Centre().x, surface->GetNode().WorldPosition().y});
  // Stretching comes before the scrolling: at a relative speed of 1 the scroll makes up for the
  // end tile's step, and the end stays under the flyer.
  if (isCollising_) StretchMark(std::abs(cameraOffset.x));
  for (const auto& tile : tiles_)
    tile->GetNode().SetWorldPosition(tile->GetNode().WorldPosition() + cameraOffset * relativeSpeed);
  DropPassedTiles(view.max.x);
}

void Ground::StretchMark(float way) {
  // Either tile may be null when the pool had none to give.
  if (!stretched_ || !end_ || way == 0) return;
  middleWidth_ += way;
  const float height = stretched_->size.y > 0 ? stretched_->size.y : stretched_->Bounds().Height();
  stretched_->size = {middleWidth_, height};
  // The middle grows to the left only, so its centre moves by half the way: for 10 units it
  // becomes 10 wider, its centre goes 5 left and the end tile 10 left, while its right edge stays
  // at the start.
  stretched_->GetNode().SetWorldPosition(stretched_->GetNode().WorldPosition() - Vec2{way / 2, 0});
  end_->GetNode().SetWorldPosition(end_->GetNode().WorldPosition() - Vec2{way, 0});
}

void Ground::DropPassedTiles(float viewEnd) {
  const float right = viewEnd + MIN_OUT_OF_CAMERA_BACKGROUND_WIDTH;
  std::erase_if(tiles_, [&](const Ref<SpriteRenderer>& tile) {
    // The left edge decides, so a long middle stays until it is wholly past the margin; with a
    // view ending at 2000 that is x = 3000.
    if (tile->Bounds().min.x <= right) return false;
    // Returning a tile inside the predicate works because std::erase_if asks once per element.
    ObjectPoolHelper::ReturnToPool(tile->GetNode());
    return true;
  });
}

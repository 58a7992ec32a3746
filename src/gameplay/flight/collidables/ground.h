#pragma once
#include "economy/boosters/booster.h"
#include "economy/upgrades/upgrade_info.h"
#include "engine/render/sprite_renderer.h"
#include "engine/scene/template.h"
#include "gameplay/flight/collidables/collidable_object.h"
#include "gameplay/flight/flyer/flying_character_types.h"

class IBitService;

// How the marks in the snow look.
ENUM(GroundTileType, None = 0, Snow = 1, Blood = 2)

struct GroundTileTypeInfo {
  GroundTileType tileType = GroundTileType::Snow;
  Asset<Texture> tileSprite;
  REFLECT(GroundTileTypeInfo, tileType, tileSprite)
};

// The snow of one location: the flyer bounces off it and leaves marks in it, a start, a middle that is drawn
// out while the flyer slides, and an end.
class Ground : public CollidableObject {
 public:
  REFLECT(Ground, surface, whackEffectParentTransform, initialTile, middleTile, finalTile, tileTypesInfos)

  void UpdateGround(Vec2 cameraOffset, Vec2 relativeSpeed, const Rect& view);
  void StartDrawing(Vec2 drawingPosition);
  GroundTileType CurrentTilesType = GroundTileType::Snow;  // of marks still to come
  void LeaveSurface();                                     // another location's ground has taken over

  void Construct(Services& services) override;
  void OnEnable() override;
  void OnStart() override;
  void CollidePreBegin(const CustomCollision2D& currentCollision) override;
  void CollidePostBegin(const CustomCollision2D& currentCollision) override;
  void CollideExit(const CustomCollision2D& currentCollision) override;
  Bounce RecalculateFlyingVelocity(Vec2 currentVelocity, Vec2 additionalVelocity) override;

 protected:
  float RecalculateMagnitude(float currentMagnitude, float factor) const override;

 private:
  static constexpr float MIN_OUT_OF_CAMERA_BACKGROUND_WIDTH = 1000;
  void SetUpUpgrade();
  SpriteRenderer* PlaceTile(const Asset<Template>& kind, float x);
  void StretchMark(float way);
  void DropPassedTiles(float viewEnd);

  Ref<Collider> surface;  // goes along with the view
  Ref<Node> whackEffectParentTransform;
  Asset<Template> initialTile, middleTile, finalTile;
  std::vector<GroundTileTypeInfo> tileTypesInfos;  // a tile of another type looks as its template does

  IBitService* bitService_ = nullptr;
  std::optional<VelocityInfo> upgradedVelocity_;
  Ref<FlyingCharacter> flyer_;    // of this hit
  bool isCollising_ = false;      // a mark is being drawn
  bool isForcedDrawing_ = false;  // it goes on while the flyer slides
  Ref<SpriteRenderer> stretched_, end_;
  std::vector<Ref<SpriteRenderer>> tiles_;
  float middleWidth_ = 0;
};

#pragma once
#include <vector>

#include "engine/reflect/enum.h"
#include "engine/scene/node.h"

// What a layer shows. Road layers stand still below the penguin; the others are scenery, which changes
// at once with the location.
ENUM(BackgroundLayerType, None = 0, Ground = 1, House = 2, Tree = 3, Board = 4, Decals = 5, Space = 6)

// One row of equal tiles. It extends to the left as the camera comes near its end and gives back the
// tiles that lie far behind.
class BackgroundLayer : public Component {
 public:
  REFLECT(BackgroundLayer, backgroundLayerType, layerWidth, widthBetweenTiles, relativeSpeed, backgroundTileTemplate,
          maxTilesCount)

  // The first tile's right edge lies at xPosition. Without tiling there is one tile only.
  void InitLayer(float xPosition, bool isNeedTile);
  void UpdateLayer(Vec2 characterOffset);
  void IncreaseLayer(float xLength);
  void DeleteTile();  // the rightmost one; a layer that does not tile ends with its only one
  void StopTiling() { isTiling_ = false; }

  BackgroundLayerType Type() const { return backgroundLayerType; }
  bool IsScenery() const;
  Vec2 RelativeSpeed() const { return relativeSpeed; }
  float LayerTileWidth() const { return layerWidth + widthBetweenTiles; }
  float LayerLeftBorder() const;
  float LayerRightBorder() const;
  int TilesCount() const { return static_cast<int>(tiles_.size()); }

 private:
  void CreateTiles(int count);
  Node& TakeTile();

  BackgroundLayerType backgroundLayerType = BackgroundLayerType::None;
  float layerWidth = 2560, widthBetweenTiles = 0;
  Vec2 relativeSpeed;  // the share of the camera's way that the tiles follow: 0 stays in the world, 1 on screen
  Ref<Node> backgroundTileTemplate;
  int maxTilesCount = 100;

  bool isTiling_ = false;
  std::vector<Ref<Node>> tiles_;  // the rightmost first
  std::vector<Ref<Node>> idleTiles_;
  Vec2 tilePosition_;
};

// Shows one of its node's children by chance each time it appears, or none.
class ShowsOneChild : public Component {
 public:
  float chance = 1;
  REFLECT(ShowsOneChild, chance)
  void OnEnable() override;
};

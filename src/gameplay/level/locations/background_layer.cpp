/*
 * Builds a row of equal tiles from right to left, then moves, extends and trims it. InitLayer has
 * to come first, since it places the node and the first tile, from which CreateTiles chains the
 * rest. tiles_ runs from right to left: the row grows at its back, DeleteTile takes from its
 * front, and the borders come from its two ends. ShowsOneChild works apart from this.
 */
#include "gameplay/level/locations/background_layer.h"

#include "engine/math/random.h"
#include "engine/scene/world.h"
#include "gameplay/level/camera/camera_controller.h"

template struct Registered<BackgroundLayer>;
template struct Registered<ShowsOneChild>;

bool BackgroundLayer::IsScenery() const {
  return backgroundLayerType != BackgroundLayerType::Ground && backgroundLayerType != BackgroundLayerType::Decals;
}

void BackgroundLayer::InitLayer(float xPosition, bool isNeedTile) {
  isTiling_ = isNeedTile;
  tilePosition_ = backgroundTileTemplate->Position();
  backgroundTileTemplate->SetActive(false);
  Vec2 place = GetNode().WorldPosition();
  place.x = xPosition;
  GetNode().SetWorldPosition(place);
  CreateTiles(1);
  const float view = CameraController::MaxCameraZoomFlyingSize().x;
  if (isTiling_) IncreaseLayer(2 * view);
}

void BackgroundLayer::CreateTiles(int count) {
  count = std::min(count, maxTilesCount - TilesCount());
  for (int i = 0; i < count; ++i) {
    Node& tile = TakeTile();
    // With a width of 2560 and the template at x 0 the centres lie at -1280, -3840 and so on. The
    // last tile's present position counts, so the row stays closed after UpdateLayer has moved it.
    const float x =
        tiles_.empty() ? tilePosition_.x - LayerTileWidth() / 2 : tiles_.back()->Position().x - LayerTileWidth();
    tile.SetPosition({x, tilePosition_.y});
    tiles_.emplace_back(&tile);
  }
}

Node& BackgroundLayer::TakeTile() {
  if (idleTiles_.empty()) {
    Node& made = GetWorld().Instantiate(*backgroundTileTemplate, GetNode());
    made.SetActive(true);
    return made;
  }
  Node& tile = *idleTiles_.back();
  idleTiles_.pop_back();
  tile.SetActive(true);
  return tile;
}

void BackgroundLayer::IncreaseLayer(float xLength) {
  // Rounded up: 6000 units at a width of 2560 take 3 tiles.
  CreateTiles(static_cast<int>(std::ceil(xLength / LayerTileWidth())));
}

void BackgroundLayer::UpdateLayer(Vec2 characterOffset) {
  const Vec2 way{characterOffset.x * relativeSpeed.x, characterOffset.y * relativeSpeed.y};
  if (way == Vec2{}) return;
  for (const auto& tile : tiles_) tile->SetPosition(tile->Position() + way);
}

void BackgroundLayer::DeleteTile() {
  if (tiles_.empty()) return;
  tiles_.front()->SetActive(false);
  idleTiles_.push_back(tiles_.front());
  tiles_.erase(tiles_.begin());
  // Once tiling has stopped, the last tile takes the whole node with it, idle tiles included.
  if (!isTiling_ && tiles_.empty()) GetNode().Destroy();
}

float BackgroundLayer::LayerLeftBorder() const {
  return tiles_.empty() ? GetNode().WorldPosition().x : tiles_.back()->WorldPosition().x - LayerTileWidth() / 2;
}
float BackgroundLayer::LayerRightBorder() const {
  return tiles_.empty() ? GetNode().WorldPosition().x : tiles_.front()->WorldPosition().x + LayerTileWidth() / 2;
}

void ShowsOneChild::OnEnable() {
  const int count = static_cast<int>(GetNode().Children().Count());
  // count itself stands for no child, because the countdown below then ends before 0. With 2 the
  // third child is shown.
  int chosen = Random::Chance(chance) ? Random::Range(0, count) : count;
  for (Node& child : GetNode().Children()) child.SetActive(chosen-- == 0);
}

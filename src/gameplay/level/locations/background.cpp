/*
 * Moves a background's layers with the camera, adding tiles on the left, where the flight is
 * heading, and deleting them on the right. InitBackground starts the ordinary layers at once,
 * while scenery stays inactive until ShowScenery lines it up with the other backgrounds. After
 * Retire no more tiles are added, and UpdateLayers raises OnBackgroundEnd once it finds no layer
 * left.
 */
#include "gameplay/level/locations/background.h"

#include "engine/time/clock.h"
#include "gameplay/flight/collidables/ground.h"
#include "gameplay/level/camera/camera_controller.h"
#include "gameplay/level/locations/background_manager.h"

template struct Registered<Background>;

void Background::OnCreate() {
  for (auto* layer : GetNode().GetAllInChildren<BackgroundLayer>(Node::Inactive::Include)) layers_.emplace_back(layer);
  ground_ = GetNode().GetInChildren<Ground>(Node::Inactive::Include);
}

// Destroyed layers stay in layers_ as empty references and are left out here. Callers loop over
// their own list, which stays the same length when a layer goes.
std::vector<BackgroundLayer*> Background::Layers() const {
  std::vector<BackgroundLayer*> existing;
  for (const auto& layer : layers_)
    if (layer) existing.push_back(layer.Get());
  return existing;
}

void Background::InitBackground(float xOffset, bool isNeedTile, bool isSceneryShown) {
  isTilingBackground_ = isNeedTile;
  for (BackgroundLayer* layer : Layers()) {
    layer->GetNode().SetActive(!layer->IsScenery());
    if (!layer->IsScenery()) layer->InitLayer(xOffset, isNeedTile);
  }
  // The join and the scenery exclude each other: one is shown where the other is not.
  if (join) {
    join->SetActive(!isSceneryShown);
    join->SetWorldPosition({xOffset - 2, 0});
  }
  if (isSceneryShown) ShowScenery(xOffset);
}

void Background::ShowScenery(float xOffset) {
  const auto& backgrounds = BackgroundManager::Instance()->ExistingBackgrounds();
  for (BackgroundLayer* layer : Layers()) {
    if (!layer->IsScenery()) continue;
    float x = xOffset;  // it goes on where the start location's ends
    // The leftmost end wins: with xOffset -50 and other borders at -80 and -60, the layer starts
    // at -80. A background without this layer type returns the largest float and so changes
    // nothing.
    for (const auto& other : backgrounds)
      if (&*other != this) x = std::min(x, other->LeftBorder(layer->Type()));
    layer->GetNode().SetActive(true);
    layer->InitLayer(x, isTilingBackground_);
  }
}

void Background::RemoveScenery() {
  for (BackgroundLayer* layer : Layers())
    if (layer->IsScenery()) layer->GetNode().Destroy();
}

void Background::Retire() {
  isTilingBackground_ = false;
  for (BackgroundLayer* layer : Layers()) layer->StopTiling();
  if (Ground* ground = GetGround()) ground->LeaveSurface();
}

void Background::UpdateLayers(Vec2 characterOffset) {
  const auto layers = Layers();
  for (BackgroundLayer* layer : layers) layer->UpdateLayer(characterOffset);
  // The list was taken before the updates, so a layer that goes during them is noticed in the next
  // step.
  if (layers.empty()) OnBackgroundEnd.Raise(*this);
}

void Background::UpdateBackground(Vec2 characterOffset) {
  UpdateLayers(characterOffset);
  if (Ground* ground = GetGround())
    ground->UpdateGround(characterOffset, DecalsSpeed(), CameraController::Instance()->View());
  CheckBackgroundWidth();
}

void Background::CheckBackgroundWidth() {
  checkLeftBorderTimer_ += Clock::Main().UnscaledStep();  // the view also moves while a lesson holds the game
  if (checkLeftBorderTimer_ < INTERVAL_BETWEEN_CHECK_LEFT_BORDERS) return;
  checkLeftBorderTimer_ = 0;
  const float left = CameraController::ScreenToWorldPoint({}).x;
  const float widest = CameraController::MaxCameraZoomFlyingSize().x;
  const float increasingWidth = CameraController::Instance()->ScreenSizeInWorld().x;
  for (BackgroundLayer* layer : Layers()) {
    if (layer->TilesCount() == 0) continue;  // it waits to be shown
    if (isTilingBackground_ && layer->LayerLeftBorder() >= left - MIN_OUT_OF_CAMERA_BACKGROUND_WIDTH)
      layer->IncreaseLayer(increasingWidth);
    // Tests where the right border would be with one tile fewer. It must still lie beyond the
    // widest zoom plus the margin, or zooming out could uncover a gap. At most one tile per layer
    // goes in each check.
    if (layer->LayerRightBorder() - layer->LayerTileWidth() >= left + widest + MIN_OUT_OF_CAMERA_BACKGROUND_WIDTH)
      layer->DeleteTile();
  }
}

// Loops over layers_ directly, as Layers() would build a new list for every call. Without a decals
// layer the speed is zero.
Vec2 Background::DecalsSpeed() const {
  for (const auto& layer : layers_)  // asked for every point of a predicted flight
    if (layer && layer->Type() == BackgroundLayerType::Decals) return layer->RelativeSpeed();
  return {};
}
float Background::LeftBorder(BackgroundLayerType type) const {
  float border = std::numeric_limits<float>::max();
  for (const BackgroundLayer* layer : Layers())
    if (layer->Type() == type) border = std::min(border, layer->LayerLeftBorder());
  return border;
}
float Background::LeftBackgroundBorder() const { return LeftBorder(BackgroundLayerType::Ground); }
float Background::BackgroundHeight() const {
  return GetNode().WorldPosition().y + BackgroundManager::Instance()->BackgroundHeight();
}

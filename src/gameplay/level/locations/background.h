#pragma once
#include "core/types/background_type.h"
#include "engine/math/color.h"
#include "gameplay/level/locations/background_layer.h"

class Ground;

// The scenery and the road of one location: layers of tiles below this node. The road comes into view
// from the left while the old one is still there; scenery changes at once, when nobody can see it.
class Background : public Component {
 public:
  static inline Event<Background&> OnBackgroundEnd;  // its last layer has gone
  REFLECT(Background, backgroundType, mainCameraBackgroundColor, (join, .optional = true))

  void InitBackground(float xOffset, bool isNeedTile, bool isSceneryShown);
  void UpdateBackground(Vec2 characterOffset);
  void UpdateLayers(Vec2 characterOffset);
  void ShowScenery(float xOffset);
  void RemoveScenery();
  void Retire();  // the road grows no longer; what there is stays until it is out of view

  BackgroundType Type() const { return backgroundType; }
  Color MainCameraBackgroundColor() const { return mainCameraBackgroundColor; }
  Vec2 DecalsSpeed() const;            // of everything that stands on the road
  float LeftBackgroundBorder() const;  // of its ground; the largest number without one
  float LeftBorder(BackgroundLayerType type) const;
  float BackgroundHeight() const;
  Ground* GetGround() const { return ground_.Get(); }

  void OnCreate() override;

 private:
  static constexpr float INTERVAL_BETWEEN_CHECK_LEFT_BORDERS = 0.05f;
  static constexpr float MIN_OUT_OF_CAMERA_BACKGROUND_WIDTH = 1000;
  void CheckBackgroundWidth();
  std::vector<BackgroundLayer*> Layers() const;  // that still exist

  BackgroundType backgroundType = BackgroundType::StartLocation;
  Color mainCameraBackgroundColor;
  Ref<Node> join;  // covers the seam with the road of the place before

  std::vector<Ref<BackgroundLayer>> layers_;
  Ref<Ground> ground_;
  bool isTilingBackground_ = false;
  float checkLeftBorderTimer_ = 0;
};

#pragma once
#include "engine/animation/skeleton_animation.h"

// What the boards share that fall into the world after a throw.
class FallingBoard : public Component {
 public:
  REFLECT(FallingBoard, appearEventName, contentTransform, boardAnimation, stickTransforms, appearSoundName, boardShift,
          leftBorderOffset, rightBorderOffset)

  static float ScaleForWindow();  // boards and the penguin beside them are laid out for 16:9

  void EnableRenderers(bool isEnabled = true);  // of all that stands on the board
  void OnEnable() override;
  void OnStart() override;

 protected:
  Task<> Fall(Vec2 finishPosition, std::string clip);
  virtual void Landed() {}

 private:
  static constexpr float RenderersShowingDelay = 0.1f;
  std::string appearEventName;
  Ref<Node> contentTransform;
  Ref<SkeletonAnimation> boardAnimation;
  std::vector<Ref<Node>> stickTransforms;  // its posts
  std::string appearSoundName;
  Vec2 boardShift;  // from where the penguin lies
  float leftBorderOffset = 0, rightBorderOffset = 0;
};

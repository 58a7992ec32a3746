#pragma once
#include "engine/animation/skeleton_animation.h"
#include "engine/ui/label.h"

// A small board that falls beside the ranking: the distance of the throw.
class ScoreBoardView : public Component {
 public:
  REFLECT(ScoreBoardView, appearEventName, (distanceLabel, .optional = true), contentTransform, boardAnimation,
          stickTransforms, appearSoundName, boardShift)

  void Initialize(Vec2 finishPosition, float distance);
  void EnableRenderers(bool isEnabled = true);  // of all that stands on the board

  void OnEnable() override;
  void OnStart() override;

 protected:
  virtual void Appeared() {}

 private:
  static constexpr float RenderersShowingDelay = 0.1f;
  Task<> Appear();

  std::string appearEventName;
  Ref<Label> distanceLabel;
  Ref<Node> contentTransform;
  Ref<SkeletonAnimation> boardAnimation;
  std::vector<Ref<Node>> stickTransforms;  // its posts
  std::string appearSoundName;
  Vec2 boardShift;  // from where the penguin lies
};

// Takes its place after a new best distance: a cup that shines.
class BestScoreBoardView : public ScoreBoardView {
 public:
  REFLECT(BestScoreBoardView, (shineEffectParentTransform, .optional = true))

 private:
  void Appeared() override;
  Ref<Node> shineEffectParentTransform;
};

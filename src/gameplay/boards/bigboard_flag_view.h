#pragma once
#include "engine/animation/skeleton_animation.h"
#include "engine/ui/canvas.h"
#include "engine/ui/label.h"

// The pin on the league map where the flight ended.
class BigboardFlagView : public Component {
 public:
  REFLECT(BigboardFlagView, canvasGroup, _distanceText, redFlagAnimation, appearFlagAnimationName, idleFlagAnimation)

  void Show(Vec2 position, float distance);  // on the map's road
  void Hide() { canvasGroup->alpha = 0; }

 private:
  Ref<CanvasGroup> canvasGroup;
  Ref<Label> _distanceText;
  Ref<SkeletonAnimation> redFlagAnimation;
  std::string appearFlagAnimationName, idleFlagAnimation;
};

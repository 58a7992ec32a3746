#pragma once
#include "engine/animation/sequence.h"
#include "engine/ui/canvas.h"
#include "engine/ui/label.h"

// The coins of one combo hit: credited at once, they rise from where it happened. Pooled.
class ComboRewardControl : public Component {
 public:
  REFLECT(ComboRewardControl, rectTransform, canvasGroup, coinsText, moveDuration, startMoveOffset, moveOffset,
          moveCurve, colorChangeDuration, colorChangeCurve)
  void Initialize(int coinsCount, Vec2 beginPosition);  // in the space of its parent
  void Show();

 private:
  void OnShowComplete();
  Ref<UiRect> rectTransform;
  Ref<CanvasGroup> canvasGroup;
  Ref<Label> coinsText;
  float moveDuration = 0.7f;
  Vec2 startMoveOffset, moveOffset;
  Curve moveCurve;
  float colorChangeDuration = 0.1f;
  Curve colorChangeCurve;
  Sequence animationSequence_;
};

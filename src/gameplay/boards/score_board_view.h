#pragma once
#include "engine/ui/label.h"
#include "gameplay/boards/falling_board.h"

// A small board that falls beside the ranking: the distance of the throw.
class ScoreBoardView : public FallingBoard {
 public:
  REFLECT(ScoreBoardView, (distanceLabel, .optional = true))
  void Initialize(Vec2 finishPosition, float distance);

 protected:
  virtual void Appeared() {}

 private:
  Task<> Appear(Vec2 finishPosition);
  Ref<Label> distanceLabel;
};

// Takes its place after a new best distance: a cup that shines.
class BestScoreBoardView : public ScoreBoardView {
 public:
  REFLECT(BestScoreBoardView, (shineEffectParentTransform, .optional = true))

 private:
  void Appeared() override;
  Ref<Node> shineEffectParentTransform;
};

#pragma once
#include "core/gui/tweener.h"
#include "engine/math/range.h"
#include "toolkit/layout/layout_cell.h"

// What a tween may animate in the world.

// Takes its node from one place to another, and turns it on the way.
class TweenTransform : public Tweener {
 public:
  bool ignoreRotation = false;  // it keeps the first one's
  Ref<Node> beginTransform, endTransform;
  REFLECT(TweenTransform, ignoreRotation, beginTransform, endTransform)

 protected:
  void TweenUpdateRuntime(float factor, bool isFinished) override;
};

// How much the camera beside it sees.
class TweenCameraSize : public Tweener {
 public:
  float beginSize = 0, endSize = 0;
  REFLECT(TweenCameraSize, beginSize, endSize)

 protected:
  void TweenUpdateRuntime(float factor, bool isFinished) override;
};

// How large the particles beside it are born, in shares of their own size.
class TweenParticleSystemStartSize : public Tweener {
 public:
  float beginSize = 0, endSize = 1;
  REFLECT(TweenParticleSystemStartSize, beginSize, endSize)

 protected:
  void TweenUpdateRuntime(float factor, bool isFinished) override;

 private:
  std::optional<Range> ownSize_;
};

// Its neighbours in the layout make room.
class TweenGUICellSize : public Tweener {
 public:
  float beginSize = 0, endSize = 0;
  Ref<GUILayoutCell> target;  // none: the one beside it
  REFLECT(TweenGUICellSize, beginSize, endSize, (target, .optional = true))

 protected:
  void TweenUpdateRuntime(float factor, bool isFinished) override;
};

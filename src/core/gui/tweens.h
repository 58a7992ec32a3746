#pragma once
#include "core/gui/tweener.h"
#include "engine/math/color.h"
#include "engine/math/vec2.h"

// What a tween may animate. `target`: another node than its own.

class TweenScale : public Tweener {
 public:
  Vec2 beginScale, endScale{1, 1};
  Ref<Node> target;
  REFLECT(TweenScale, beginScale, endScale, (target, .optional = true))

 protected:
  void TweenUpdateRuntime(float factor, bool isFinished) override;
};

class TweenRotation : public Tweener {
 public:
  float beginRotation = 0, endRotation = 1;  // degrees
  Ref<Node> target;
  REFLECT(TweenRotation, beginRotation, endRotation, (target, .optional = true))

 protected:
  void TweenUpdateRuntime(float factor, bool isFinished) override;
};

// Offsets from where the layout puts the element: (0, 200) comes from above.
class TweenPosition : public Tweener {
 public:
  Vec2 beginPosition, endPosition;
  REFLECT(TweenPosition, beginPosition, endPosition)

 protected:
  void TweenUpdateRuntime(float factor, bool isFinished) override;

 private:
  Vec2 offset_;  // now
};

// All of a popup at once, guests around its panel too: it grows a little and becomes opaque. In a narrow
// window it stays small enough to fit. The backdrop keeps covering the window.
class TweenAppear : public Tweener {
 public:
  Ref<Node> backdrop;
  REFLECT(TweenAppear, (backdrop, .optional = true))

 protected:
  void TweenUpdateRuntime(float factor, bool isFinished) override;
};

// Of the rectangle on its node.
class TweenSize : public Tweener {
 public:
  Vec2 beginSize, endSize;
  REFLECT(TweenSize, beginSize, endSize)

 protected:
  void TweenUpdateRuntime(float factor, bool isFinished) override;
};

// A component whose colour a tween may drive, beside pictures, skeletons and groups.
class ITweenColor {
 public:
  virtual ~ITweenColor() = default;
  virtual Color GetColor() const = 0;
  virtual void SetColor(Color color) = 0;
};

// The colour of the target's first holder of one; the channels that the mask leaves out stay as they are.
class TweenColor : public Tweener {
 public:
  struct Mask {
    bool r = true, g = true, b = true, a = true;
    REFLECT(Mask, r, g, b, a)
  };
  Mask useChanelMask;
  Color beginColor{1, 1, 1, 0}, endColor;
  Ref<Node> target;
  Event<> OnColorChanged;
  REFLECT(TweenColor, useChanelMask, beginColor, endColor, (target, .optional = true))

 protected:
  void TweenUpdateRuntime(float factor, bool isFinished) override;
};

#pragma once
#include "engine/physics/shape.h"
#include "engine/scene/component.h"
#include "engine/scene/layer.h"

// What can be hit. Nothing simulates: casts and distances look at where the nodes are right now.
class Collider : public Component {
 public:
  Vec2 offset;
  REFLECT(Collider, offset)

  const Shape& WorldShape() const;  // turned, scaled and moved with its node
  Rect Bounds() const { return WorldShape().Bounds(); }
  bool OverlapPoint(Vec2 point) const { return Contains(WorldShape(), point); }

  void OnEnable() override;
  void OnDisable() override;
  static const std::vector<Collider*>& All();  // the enabled ones, the oldest first

 protected:
  virtual Shape ScaledShape(Vec2 scale) const = 0;  // around the offset, neither turned nor moved
  void ShapeChanged() { isCurrent_ = false; }

 private:
  mutable bool isCurrent_ = false;
  mutable Pose pose_;
  mutable Vec2 shapeOffset_;
  mutable Shape shape_;
};

class BoxCollider : public Collider {
 public:
  REFLECT(BoxCollider, size)
  Vec2 Size() const { return size; }
  void SetSize(Vec2 newSize);

 protected:
  Shape ScaledShape(Vec2 scale) const override { return Shape::Box(size * scale); }

 private:
  Vec2 size{100, 100};
};

// Stays round: the larger scale counts.
class CircleCollider : public Collider {
 public:
  REFLECT(CircleCollider, radius)
  void SetRadius(float newRadius);

 protected:
  Shape ScaledShape(Vec2 scale) const override;

 private:
  float radius = 50;
};

class CapsuleCollider : public Collider {
 public:
  REFLECT(CapsuleCollider, size, upright)
  Vec2 Size() const { return size; }
  bool IsUpright() const { return upright; }
  void SetSize(Vec2 newSize);

 protected:
  Shape ScaledShape(Vec2 scale) const override;

 private:
  Vec2 size{50, 100};
  bool upright = true;
};

// Convex, up to 8 corners in either direction.
class PolygonCollider : public Collider {
 public:
  REFLECT(PolygonCollider, corners)
  std::string Problem() const;

 protected:
  Shape ScaledShape(Vec2 scale) const override;

 private:
  std::vector<Vec2> corners;
};

struct CastHit {
  Collider* collider = nullptr;
  Vec2 point;          // on the obstacle's surface
  float fraction = 0;  // of the motion
};

// Casts a capsule along a motion. Fills `hits` with the nearest ones, nearest first, the older
// collider first among equals, and answers how many. One that overlaps at the start counts as a hit
// at 0, even for a motion of length 0; its point is the one nearest to the capsule's centre.
struct CapsuleCast {
  Vec2 centre;
  Vec2 size;
  bool upright = true;
  float angle = 0;
  int Along(Vec2 motion, LayerMask layers, std::span<CastHit> hits) const;
};

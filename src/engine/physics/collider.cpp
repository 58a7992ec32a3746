/*
 * Keeps the list of enabled colliders, works out their shapes in the world and casts a capsule
 * against them. OnEnable and OnDisable maintain the list in order of enabling, and a cast walks it
 * in that order. Shapes are computed on demand from the node's pose and cached until something
 * changes.
 */
#include "engine/physics/collider.h"

#include "engine/scene/node.h"

template struct Registered<BoxCollider>;
template struct Registered<CircleCollider>;
template struct Registered<CapsuleCollider>;
template struct Registered<PolygonCollider>;

namespace {
std::vector<Collider*>& Colliders() {
  static std::vector<Collider*> all;
  return all;
}
}  // namespace

const std::vector<Collider*>& Collider::All() { return Colliders(); }
void Collider::OnEnable() { Colliders().push_back(this); }
void Collider::OnDisable() { std::erase(Colliders(), this); }

const Shape& Collider::WorldShape() const {
  const Pose& pose = GetNode().WorldPose();
  // Pose and offset are compared here, so they may change without notice. Sizes, radii and corners
  // are not: code that changes one must call ShapeChanged or the old shape stays.
  if (isCurrent_ && pose == pose_ && offset == shapeOffset_) return shape_;
  pose_ = pose;
  shapeOffset_ = offset;
  isCurrent_ = true;
  // The scale goes into the shape itself and, through ToWorld, into the offset, because Moved
  // leaves the radius alone.
  shape_ = ScaledShape(pose.scale).Moved(Affine::Move(pose.ToWorld(offset)) * Affine::Turn(pose.angle));
  return shape_;
}

void BoxCollider::SetSize(Vec2 newSize) {
  size = newSize;
  ShapeChanged();
}
void CircleCollider::SetRadius(float newRadius) {
  radius = newRadius;
  ShapeChanged();
}
Shape CircleCollider::ScaledShape(Vec2 scale) const {
  // A mirrored node has a negative scale, which must not make the radius negative.
  return Shape::Circle({}, radius * std::max(std::abs(scale.x), std::abs(scale.y)));
}
void CapsuleCollider::SetSize(Vec2 newSize) {
  size = newSize;
  ShapeChanged();
}
Shape CapsuleCollider::ScaledShape(Vec2 scale) const {
  return Shape::Capsule({size.x * std::abs(scale.x), size.y * std::abs(scale.y)}, upright);
}
Shape PolygonCollider::ScaledShape(Vec2 scale) const {
  Shape shape;
  // Relies on the limit that Problem reports, since the array has room for 8 corners.
  for (const Vec2 corner : corners) shape.corners[static_cast<std::size_t>(shape.count++)] = corner * scale;
  return shape;
}
std::string PolygonCollider::Problem() const {
  if (corners.size() < 3 || corners.size() > Shape::kMaxCorners) return "a polygon has 3 to 8 corners";
  int left = 0, right = 0;
  for (std::size_t i = 0; i < corners.size(); ++i) {
    const Vec2 a = corners[i], b = corners[(i + 1) % corners.size()], c = corners[(i + 2) % corners.size()];
    const float turn = Cross(b - a, c - b);
    left += turn > 0;
    right += turn < 0;
  }
  // Refuses corners that turn both ways and corners that never turn, as when they lie on one line.
  // A single straight corner adds to neither count and passes.
  return (left > 0) == (right > 0) ? "the polygon is not convex" : "";
}

int CapsuleCast::Along(Vec2 motion, LayerMask layers, std::span<CastHit> hits) const {
  const Shape capsule = Shape::Capsule(size, upright).Moved(Affine::Move(centre) * Affine::Turn(angle));
  const Rect start = capsule.Bounds();
  const Rect swept = start.Including(start.min + motion).Including(start.max + motion);
  std::size_t count = 0;
  for (Collider* collider : Colliders()) {
    if (!(collider->GetNode().layer.Mask() & layers)) continue;
    const Shape& shape = collider->WorldShape();
    if (!shape.Bounds().Overlaps(swept)) continue;
    const float fraction = TimeOfContact(capsule, motion, shape);
    if (fraction == kNoContact) continue;
    // Insertion into a sorted list. Equal fractions stay ahead of the newcomer, which keeps the
    // older collider first. With room for two and 0.2 and 0.5 stored, 0.3 gets place 1 and 0.5
    // drops out.
    std::size_t place = count;
    while (place > 0 && hits[place - 1].fraction > fraction) --place;
    if (place == hits.size()) continue;
    if (count < hits.size()) ++count;
    std::move_backward(hits.begin() + static_cast<std::ptrdiff_t>(place),
                       hits.begin() + static_cast<std::ptrdiff_t>(count) - 1,
                       hits.begin() + static_cast<std::ptrdiff_t>(count));
    hits[place] = {collider, {}, fraction};
  }
  // Points are worked out last, just for the hits that kept their place.
  for (CastHit& hit : hits.first(count)) {
    const Shape& shape = hit.collider->WorldShape();
    hit.point = hit.fraction == 0 ? NearestSurfacePoint(shape, centre)
                                  : ClosestPoints(capsule.Moved(Affine::Move(motion * hit.fraction)), shape).onSecond;
  }
  return static_cast<int>(count);
}

#include "engine/math/pose.h"

namespace {
// A mirrored parent turns its children the other way.
float Hand(const Pose& pose) { return pose.scale.x * pose.scale.y < 0 ? -1.f : 1.f; }
// A flattened parent has no inverse; its children lie on its position.
Vec2 Divide(Vec2 a, Vec2 b) { return {b.x != 0 ? a.x / b.x : 0, b.y != 0 ? a.y / b.y : 0}; }
}  // namespace

Pose Pose::operator*(const Pose& child) const {
  return {ToWorld(child.position), z + child.z, angle + Hand(*this) * child.angle, scale * child.scale};
}
Pose Pose::LocalOf(const Pose& world) const {
  return {ToLocal(world.position), world.z - z, Hand(*this) * (world.angle - angle), Divide(world.scale, scale)};
}
Vec2 Pose::ToLocal(Vec2 world) const { return Divide((world - position).Turned(-angle), scale); }

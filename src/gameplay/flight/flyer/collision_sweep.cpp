/*
 * Casts a capsule along a way and reports exits by comparing what this sweep touched with what the
 * last one did.
 */
#include "gameplay/flight/flyer/collision_sweep.h"

int CollisionSweep::Cast(const CapsuleCollider& capsule, Vec2 way, LayerMask layers) {
  const Pose& pose = capsule.GetNode().WorldPose();
  const CapsuleCast cast{pose.ToWorld(capsule.offset), capsule.Size(), capsule.IsUpright(), pose.angle};
  return cast.Along(way, layers, hits_);
}

void CollisionSweep::TellOfExits(CapsuleCollider& capsule) {
  // After the swap touched_ holds the last sweep's colliders and touchedBefore_ this one's, the
  // reverse of their names until Run() clears touched_.
  std::swap(touched_, touchedBefore_);
  for (const auto& collider : touched_) {
    if (!collider || std::ranges::find(touchedBefore_, collider) != touchedBefore_.end()) continue;
    auto* collidable = collider->GetNode().GetInParents<CollidableObject>();
    const auto entry = std::ranges::find(performed_, Ref<CollidableObject>(collidable));
    if (!collidable || entry == performed_.end()) continue;
    performed_.erase(entry);
    collidable->CollideExit({*collider, capsule, false});
  }
}

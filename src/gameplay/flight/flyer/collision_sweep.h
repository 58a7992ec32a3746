#pragma once
#include "gameplay/flight/collidables/collidable_object.h"

// Casts the flyer's capsule along its way and remembers whom it touches.
class CollisionSweep {
 public:
  struct Answer {  // of whoever is told of a hit
    bool goesOn = true;
    bool wasPerformed = false;
  };
  // Tells of each hit, nearest first, until one ends the sweep; the way then ends there.
  template <class F>
  Vec2 Run(CapsuleCollider& capsule, Vec2 way, LayerMask layers, bool isFiery, F tell) {
    const int count = Cast(capsule, way, layers);
    touched_.clear();
    for (const CastHit& hit : std::span(hits_).first(static_cast<std::size_t>(count))) {
      if (!hit.collider->Alive()) continue;
      touched_.emplace_back(hit.collider);
      const Answer answer = tell(CustomCollision2D(hit, capsule, isFiery));
      if (answer.goesOn) continue;
      if (answer.wasPerformed) way *= hit.fraction;
      break;
    }
    TellOfExits(capsule);
    return way;
  }
  void Remember(CollidableObject& collidable) { performed_.emplace_back(&collidable); }

 private:
  int Cast(const CapsuleCollider& capsule, Vec2 way, LayerMask layers);
  void TellOfExits(CapsuleCollider& capsule);

  std::array<CastHit, 20> hits_;
  std::vector<Ref<Collider>> touched_, touchedBefore_;
  std::vector<Ref<CollidableObject>> performed_;  // once for each performed hit; the exit takes one away
};

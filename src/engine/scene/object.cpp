/*
 * Hands out slots with generations, so that an id kept after its object's death no longer matches.
 */
#include "engine/scene/object.h"

#include <vector>

namespace {
// Never destroyed: objects with static storage may die after it would have been.
struct Slots {
  // Slot 0 is taken from the start, so an id with slot 0 never counts as alive.
  std::vector<std::uint32_t> generations{0}, free;
  static Slots& All() {
    static Slots& slots = *std::make_unique<Slots>().release();
    return slots;
  }
};
}  // namespace

Object::Object() {
  auto& [generations, free] = Slots::All();
  if (free.empty()) {
    id_.slot = static_cast<std::uint32_t>(generations.size());
    generations.push_back(1);
  } else {
    id_.slot = free.back();
    free.pop_back();
  }
  id_.generation = generations[id_.slot];
}

bool Object::IsAlive(ObjectId id) { return id.slot && Slots::All().generations[id.slot] == id.generation; }

void Object::Die() {
  // The destructor calls Die again after an explicit one; without this check the slot would be
  // freed twice and shared by two objects.
  if (!Alive()) return;
  auto& [generations, free] = Slots::All();
  ++generations[id_.slot];
  free.push_back(id_.slot);
}

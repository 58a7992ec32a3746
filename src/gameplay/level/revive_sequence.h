#pragma once
#include <functional>

#include "engine/scene/object.h"
#include "gameplay/level/revive_service.h"

class BeatingCharacter;
class FlyingCharacter;

enum class ReviveEnd { Interrupted, Declined, Revived };

// The bear runs to the resting penguin, offers another hit and gives it. `isOver` tells after each wait
// whether the throw has gone on without it.
Task<ReviveEnd> OfferRevive(Ref<BeatingCharacter> bear, Ref<FlyingCharacter> penguin,
                            std::function<Task<ReviveParameters>()> ask, std::function<bool()> isOver);

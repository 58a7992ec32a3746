#include "gameplay/flight/collidables/collidable_object.h"

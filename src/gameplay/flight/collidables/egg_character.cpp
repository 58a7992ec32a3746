#include "gameplay/flight/collidables/egg_character.h"

template struct Registered<EggCharacter>;

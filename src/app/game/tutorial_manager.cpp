/*
 * Explicitly instantiates Registered for TutorialManager, whose methods are all defined in its
 * header.
 */
#include "app/game/tutorial_manager.h"

template struct Registered<TutorialManager>;

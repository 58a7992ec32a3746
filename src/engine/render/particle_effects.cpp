/*
 * Instantiates the registration template for the ParticleEffects settings in this one place.
 */
#include "engine/render/particle_effects.h"

template struct RegisteredSettings<ParticleEffects>;

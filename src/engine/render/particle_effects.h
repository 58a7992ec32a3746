#pragma once
#include <map>
#include <string>

#include "engine/scene/template.h"

// The effects that the game asks for by name. All are loaded together, so that none makes the game
// wait in mid-flight; a variant of another effect is a template that includes it.
struct ParticleEffects {
  std::map<std::string, Asset<Template>> effects;
  REFLECT(ParticleEffects, effects)
};

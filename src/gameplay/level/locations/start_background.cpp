/*
 * Finds marked places in the start location and lets snow fall at one of them when the scene
 * starts. Without that marker no snow is made.
 */
#include "gameplay/level/locations/start_background.h"

#include "core/effects/particle_system_manager.h"
#include "core/keys/particle_system_keys.h"
#include "core/logging/custom_debug.h"

template struct Registered<ScriptForFindingElements>;
template struct Registered<StartBackground>;

Node* StartBackground::GetCurrentElementTransform(ElementType type) const {
  // Markers on inactive nodes count too; of several with the same type the first one found is
  // returned.
  for (const auto* element : GetNode().GetAllInChildren<ScriptForFindingElements>(Node::Inactive::Include))
    if (element->elementTransformType == type) return &element->GetNode();
  CustomDebug::LogWarning("Element Transform with type {} not found", NameOf(type));
  return nullptr;
}

void StartBackground::OnStart() {
  Node* place = GetCurrentElementTransform(ElementType::SnowStart);
  if (!place) return;
  const auto snow =
      ParticleSystemManager::Instance()->CreateSystem(ParticleSystemKeys::BACK_SNOW_SNOW_START, true, place);
  if (snow) snow->Play();
}

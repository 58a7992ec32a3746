#include "core/effects/particle_system_manager.h"

template struct Registered<ParticleSystemManager>;

Ref<ParticleSystemHandler> ParticleSystemManager::CreateSystem(const std::string&, bool, Vec2, float, Node*,
                                                               TransformMode) {
  return {};
}
void ParticleSystemManager::PlaySystemOnce(const std::string&, Vec2, float, Node*, TransformMode) {}

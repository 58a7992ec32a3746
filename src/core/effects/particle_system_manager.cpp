/*
 * Looks an effect up by name, takes a node for it from the pool, gives it a new handler and places
 * it. PlaySystemOnce also adds the component that watches for the end and starts the effect;
 * CreateSystem leaves both to its caller. RegisterInstance has to set the effect list before
 * either is used.
 */
#include "core/effects/particle_system_manager.h"

#include "engine/ui/canvas.h"

template struct Registered<ParticleSystemManager>;

void ParticleSystemManager::RegisterInstance() {
  SingletonComponent::RegisterInstance();
  effects_ = Asset<ParticleEffects>("effects/effects.json");
}

Ref<ParticleSystemHandler> ParticleSystemManager::CreateSystem(const std::string& name, bool isLooped, Vec2 position,
                                                               float angle, Node* parent, TransformMode transformMode) {
  const auto effect = effects_->effects.find(name);
  if (effect == effects_->effects.end()) {
    CustomDebug::LogWarning("There is no effect {}", name);
    return {};
  }
  const Node& original = effect->second->Root();
  Node& node = *PoolManager::Instance()->PoolForObject(original).Pop();
  auto& handler = node.Add<ParticleSystemHandler>();
  handler.SetLoop(isLooped);
  // The parent comes first: the Canvas is searched for among the parents, and a local pose counts
  // from the parent.
  node.SetParent(parent ? *parent : GetNode(), Keep::Local);
  handler.SetUnscaled(node.GetInParents<Canvas>() != nullptr);  // screens don't stand still while the game does
  // The scale is the template's, so one left on the pooled node by its last user does not carry
  // over.
  const Pose pose{.position = position, .angle = angle, .scale = original.Scale()};
  if (transformMode == TransformMode::Local) {
    node.SetLocal(pose);
  } else {
    node.SetWorldPose(pose);
  }
  return &handler;
}

void ParticleSystemManager::PlaySystemOnce(const std::string& name, Vec2 position, float angle, Node* parent,
                                           TransformMode transformMode) {
  const auto effect = CreateSystem(name, false, position, angle, parent, transformMode);
  if (!effect) return;
  effect->GetNode().Add<PoolableParticle>();
  effect->Play();
}

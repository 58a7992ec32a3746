#include "core/effects/particle_system_manager.h"

#include "engine/render/particle_effects.h"

template struct Registered<ParticleSystemManager>;

ObjectPool* ParticleSystemManager::PoolOf(const std::string& name) {
  if (const auto found = cachedPools_.find(name); found != cachedPools_.end()) return found->second.Get();
  const auto& effects = Asset<ParticleEffects>("effects/effects.json")->effects;
  const auto effect = effects.find(name);
  if (effect == effects.end()) return nullptr;
  ObjectPool& pool = PoolManager::Instance()->PoolForObject(effect->second->Root());
  cachedPools_[name] = &pool;
  return &pool;
}

Ref<ParticleSystemHandler> ParticleSystemManager::CreateSystem(const std::string& name, bool isLooped, Vec2 position,
                                                               float angle, Node* parent, TransformMode transformMode) {
  ObjectPool* pool = PoolOf(name);
  Node* node = pool ? pool->Pop() : nullptr;
  if (!node) return {};
  auto* handler = node->Get<ParticleSystemHandler>();
  if (!handler) handler = &node->Add<ParticleSystemHandler>();
  handler->Clear();  // of its last use
  handler->SetLoop(isLooped);
  node->SetParent(parent ? *parent : GetNode());
  const bool isLocal = transformMode == TransformMode::Local;
  Pose pose = isLocal ? node->Local() : node->WorldPose();
  pose.position = position;
  pose.angle = angle;
  if (isLocal)
    node->SetLocal(pose);
  else
    node->SetWorldPose(pose);
  return handler;
}

void ParticleSystemManager::PlaySystemOnce(const std::string& name, Vec2 position, float angle, Node* parent,
                                           TransformMode transformMode) {
  const auto effect = CreateSystem(name, false, position, angle, parent, transformMode);
  if (!effect) return;
  if (!effect->Get<PoolableParticle>()) effect->GetNode().Add<PoolableParticle>();
  effect->Play(true);
}

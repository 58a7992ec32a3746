#pragma once
#include "core/effects/particle_system_handler.h"
#include "engine/reflect/enum.h"

// How an effect is placed: in its parent's space or in the world.
ENUM(TransformMode, Local = 0, World = 1)

// Effects by name, from pools.
class ParticleSystemManager : public SingletonComponent<ParticleSystemManager> {
 public:
  REFLECT(ParticleSystemManager)
  // Not started yet; the caller plays it and gives it back with ObjectPoolHelper::ReturnToPool. Null
  // when there is no effect of that name.
  Ref<ParticleSystemHandler> CreateSystem(const std::string& name, bool isLooped, Vec2 position, float angle,
                                          Node* parent, TransformMode transformMode);
  // Gives itself back when it is over.
  void PlaySystemOnce(const std::string& name, Vec2 position, float angle, Node* parent, TransformMode transformMode);

 private:
  ObjectPool* PoolOf(const std::string& name);
  std::map<std::string, Ref<ObjectPool>, std::less<>> cachedPools_;
};

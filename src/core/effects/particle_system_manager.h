#pragma once
#include "core/effects/particle_system_handler.h"
#include "engine/reflect/enum.h"
#include "engine/render/particle_effects.h"

// How an effect is placed: in its parent's space or in the world.
ENUM(TransformMode, Local = 0, World = 1)

// Effects by name, from pools. effects/effects.json lists them; all are loaded with the manager.
class ParticleSystemManager : public SingletonComponent<ParticleSystemManager> {
 public:
  REFLECT(ParticleSystemManager)
  // Not started yet; the caller plays it and gives it back with ObjectPoolHelper::ReturnToPool. Null
  // when there is no effect of that name. Without a parent it hangs on the manager.
  Ref<ParticleSystemHandler> CreateSystem(const std::string& name, bool isLooped, Vec2 position, float angle,
                                          Node* parent, TransformMode transformMode);
  Ref<ParticleSystemHandler> CreateSystem(const std::string& name, bool isLooped, Node* parent) {  // in its middle
    return CreateSystem(name, isLooped, {}, 0, parent, TransformMode::Local);
  }
  // Gives itself back when it is over.
  void PlaySystemOnce(const std::string& name, Vec2 position, float angle, Node* parent, TransformMode transformMode);
  void PlaySystemOnce(const std::string& name, Node* parent) {
    PlaySystemOnce(name, {}, 0, parent, TransformMode::Local);
  }

 protected:
  void RegisterInstance() override;

 private:
  Asset<ParticleEffects> effects_;
};

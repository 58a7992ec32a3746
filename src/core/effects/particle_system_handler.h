#pragma once
#include "core/pools/object_pool.h"
#include "engine/render/particle_emitter.h"
#include "engine/render/particle_trail.h"

// On an effect's root: drives all its emitters and trails at once. It is made anew for each use and ends
// when the effect goes back to its pool, so that a reference kept too long is null, never somebody
// else's effect.
class ParticleSystemHandler : public Component, public IPoolCallback {
 public:
  REFLECT(ParticleSystemHandler)
  void Play(bool isPlayWithChildrens = true);
  void Stop();  // those that fly may finish
  void Clear();
  void Pause();                  // until it is played again
  void Simulate(float seconds);  // moves ahead at once
  void SetLoop(bool isLooped);
  void SetUnscaled(bool isUnscaled);
  bool IsAlive() const;
  bool IsPlaying() const;  // any of them
  bool IsPaused() const;   // all of them
  bool IsStopped() const;
  const std::vector<Ref<ParticleEmitter>>& ParticleSystems() const { return particleSystems_; }

  void OnCreate() override;
  void OnReturnToPool() override;  // also when it hung below something that was returned

 private:
  std::vector<Ref<ParticleEmitter>> particleSystems_;
  std::vector<Ref<Trail>> trailsRenderers_;
};

// Gives an effect that was played once back to its pool when nothing of it lives any more.
class PoolableParticle : public Component {
 public:
  REFLECT(PoolableParticle)
  void Tick(float) override;

 private:
  static constexpr float DELAY_BETWEEN_CHECK_ON_LIVE = 0.5f;
  float currentTime_ = 0;
};

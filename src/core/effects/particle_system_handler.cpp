/*
 * Passes playback calls on to the emitters and trails that OnCreate collected below the node, and
 * folds the emitters' states into one answer. The lists are filled once, so parts added later are
 * not driven. Trails are only switched on and off or set to unscaled time, and no state query
 * looks at them. PoolableParticle polls IsAlive on the same node and hands the node back once that
 * is false.
 */
#include "core/effects/particle_system_handler.h"

#include "engine/time/clock.h"

template struct Registered<ParticleSystemHandler>;
template struct Registered<PoolableParticle>;

void ParticleSystemHandler::OnCreate() {
  for (auto* emitter : GetNode().GetAllInChildren<ParticleEmitter>(Node::Inactive::Include)) {
    emitter->playOnEnable = false;  // whoever takes it from the pool starts it
    particleSystems_.emplace_back(emitter);
  }
  for (auto* trail : GetNode().GetAllInChildren<Trail>(Node::Inactive::Include)) trailsRenderers_.emplace_back(trail);
  // A node from the pool may still carry its last use. Emission ends first, so that nothing new is
  // born after the wipe.
  Stop();
  Clear();
}
void ParticleSystemHandler::Play(bool) {
  for (const auto& emitter : particleSystems_) emitter->Play();
  for (const auto& trail : trailsRenderers_) trail->SetEnabled(true);
}
void ParticleSystemHandler::Stop() {
  for (const auto& emitter : particleSystems_) emitter->StopEmitting();
  for (const auto& trail : trailsRenderers_) trail->SetEnabled(false);
}
void ParticleSystemHandler::Clear() {
  for (const auto& emitter : particleSystems_) emitter->Clear();
}
void ParticleSystemHandler::Pause() {
  for (const auto& emitter : particleSystems_) emitter->SetPaused(true);
}
void ParticleSystemHandler::Simulate(float seconds) {
  for (const auto& emitter : particleSystems_) emitter->Simulate(seconds);
  for (const auto& trail : trailsRenderers_) trail->SetEnabled(true);
}
void ParticleSystemHandler::SetLoop(bool isLooped) {
  for (const auto& emitter : particleSystems_) emitter->loop = isLooped;
}
void ParticleSystemHandler::SetUnscaled(bool isUnscaled) {
  for (const auto& emitter : particleSystems_) emitter->isUnscaled = isUnscaled;
  for (const auto& trail : trailsRenderers_) trail->isUnscaled = isUnscaled;
}
// Without emitters this and IsPlaying are false, while IsPaused and IsStopped are true.
bool ParticleSystemHandler::IsAlive() const {
  return std::ranges::any_of(particleSystems_, [](const auto& emitter) { return emitter->IsAlive(); });
}
bool ParticleSystemHandler::IsPlaying() const {
  return std::ranges::any_of(particleSystems_, [](const auto& emitter) { return emitter->IsPlaying(); });
}
bool ParticleSystemHandler::IsPaused() const {
  return std::ranges::all_of(particleSystems_, [](const auto& emitter) { return emitter->IsPaused(); });
}
bool ParticleSystemHandler::IsStopped() const {
  return std::ranges::all_of(particleSystems_, [](const auto& emitter) { return emitter->IsStopped(); });
}
void ParticleSystemHandler::OnReturnToPool() {
  // The node came from a pool of its own, so it goes back there even when a parent was what got
  // returned. Both components go too, or a one-shot's PoolableParticle would still watch the node
  // in its next use.
  ObjectPoolHelper::ReturnToPool(GetNode());
  if (auto* poolable = Get<PoolableParticle>()) poolable->Destroy();
  Destroy();
}

void PoolableParticle::Tick(float) {
  // Real time, so a slowed or paused game does not delay the return. The remainder is dropped at
  // each check: with steps of 0.2 s a check comes every 0.6 s.
  currentTime_ += Clock::Main().UnscaledStep();
  if (currentTime_ < DELAY_BETWEEN_CHECK_ON_LIVE) return;
  currentTime_ = 0;
  if (!Get<ParticleSystemHandler>()->IsAlive()) ObjectPoolHelper::ReturnToPool(GetNode());
}

#include "core/effects/particle_system_handler.h"

#include "engine/render/particle_emitter.h"
#include "engine/render/particle_trail.h"
#include "engine/scene/node.h"

template struct Registered<ParticleSystemHandler>;

void ParticleSystemHandler::Play(bool) {
  for (auto* emitter : GetNode().GetAllInChildren<ParticleEmitter>()) emitter->Play();
  for (auto* trail : GetNode().GetAllInChildren<Trail>(Node::Inactive::Include)) trail->SetEnabled(true);
}
void ParticleSystemHandler::Stop() {
  for (auto* emitter : GetNode().GetAllInChildren<ParticleEmitter>()) emitter->StopEmitting();
  for (auto* trail : GetNode().GetAllInChildren<Trail>(Node::Inactive::Include)) trail->SetEnabled(false);
}
void ParticleSystemHandler::Clear() {
  for (auto* emitter : GetNode().GetAllInChildren<ParticleEmitter>()) emitter->Clear();
}
bool ParticleSystemHandler::IsAlive() const {
  return std::ranges::any_of(GetNode().GetAllInChildren<ParticleEmitter>(), &ParticleEmitter::IsAlive);
}
bool ParticleSystemHandler::IsPlaying() const {
  return std::ranges::any_of(GetNode().GetAllInChildren<ParticleEmitter>(), &ParticleEmitter::IsPlaying);
}

/*
 * Keeps at most one effect running: Play first ends the one before.
 */
#include "ui/widgets/looping_effect.h"

void LoopingEffect::Play(const std::string& name, Node& parent) {
  Stop();
  handler_ = ParticleSystemManager::Instance()->CreateSystem(name, true, &parent);
  if (handler_) handler_->Play();
}
void LoopingEffect::Stop() {
  if (!handler_) return;
  handler_->Stop();
  handler_->Clear();
  // Empties the handle as it is returned, so a second Stop can't return it again.
  ObjectPoolHelper::ReturnToPool(std::exchange(handler_, {}));
}

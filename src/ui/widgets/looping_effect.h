#pragma once
#include "core/effects/particle_system_manager.h"

// An effect that runs in the middle of an element of the interface until it is stopped.
class LoopingEffect {
 public:
  void Play(const std::string& name, Node& parent);
  void Stop();  // at once

 private:
  Ref<ParticleSystemHandler> handler_;
};

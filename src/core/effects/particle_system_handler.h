#pragma once
#include "engine/scene/component.h"

// On an effect's root: drives all its emitters and trails at once.
class ParticleSystemHandler : public Component {
 public:
  REFLECT(ParticleSystemHandler)
  void Play(bool isPlayWithChildrens = true);
  void Stop();
  void Clear();
  bool IsAlive() const;
  bool IsPlaying() const;
};

#pragma once
#include "engine/scene/component.h"

// The bear with the bat.
class BeatingCharacter : public Component {
 public:
  static inline Event<> OnBeat, OnShot, OnWhack, OnIdealKick, OnNotIdealKick;
  REFLECT(BeatingCharacter)
};

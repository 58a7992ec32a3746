#pragma once
#include "core/singletons/singleton_component.h"

// Which first-time tutorial is active, and its frozen moments.
class TutorialManager : public SingletonComponent<TutorialManager> {
 public:
  REFLECT(TutorialManager)
  bool IsHitTutorialActive() const { return false; }
  bool IsRizadoZivevAbilityTutorialActive() const { return false; }
};

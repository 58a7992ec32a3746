#pragma once
#include "core/singletons/singleton_component.h"

// Tells the game when the window gains or loses the keyboard, is minimised or restored, and, from both,
// when the application enters or leaves the background.
class IntentService : public SingletonComponent<IntentService> {
 public:
  REFLECT(IntentService)
  static inline Event<bool> OnFocusChanged, OnPauseChanged, OnApplicationEnteredBackground;
  void OnEnable() override;
};

#pragma once
#include "core/singletons/singleton_component.h"

// Lets the player invite friends, for a reward.
class InviteManager : public SingletonComponent<InviteManager> {
 public:
  REFLECT(InviteManager)
  static inline Event<> OnRewardReceived;
};

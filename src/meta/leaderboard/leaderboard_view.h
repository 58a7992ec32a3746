#pragma once
#include "engine/scene/component.h"

// The online ranking that falls into the world behind a finished throw.
class LeaderboardView : public Component {
 public:
  static inline Event<> OnBoardAppear;  // it has landed
  REFLECT(LeaderboardView)
};

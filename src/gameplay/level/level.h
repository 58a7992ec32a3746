#pragma once
#include "engine/scene/component.h"

ENUM(LevelState, None = 0, MainMenu = 1, WaitingJump = 2, WaitingKick = 3, Flying = 4, Finish = 5, WhackAMole = 6,
     WaitingRevive = 7, Revived = 8)

// The current match.
class Level : public Component {
 public:
  static inline Event<> OnBestScoreLineReached;
  REFLECT(Level)
  void InitLevel() {}
  void UpdateLevel(float /*deltaTime*/) {}
  bool IsGameStartAvailable() const { return true; }
  void StartLevel() { state_ = LevelState::WaitingJump; }
  void RestartLevel() { state_ = LevelState::MainMenu; }
  LevelState CurrentLevelState() const { return state_; }

  bool IsAbilityUsed = false;  // in this match
  // How far something drifts with the road before the flyer reaches it.
  float GetXOffsetForMeetWithObject(float /*xPosition*/) const { return 0; }
  void RemoveParallaxObject(const Node&) {}

 private:
  LevelState state_ = LevelState::MainMenu;
};

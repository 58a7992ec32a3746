#pragma once
#include <string>

#include "core/types/level_types.h"
#include "core/util/date_time.h"
#include "engine/math/vec2.h"
#include "engine/scene/event.h"

class MissionBase;

// The moments of the game's life, for every layer to hear. GameManager raises them, but for OnDailyAction (the
// missions) and the step that the first game screen is.
struct GameEvents {
  static inline Event<> OnGameAwake, OnGamePreLoad, OnGamePostLoad, OnGameUnload, OnApplicationVersionChanged;
  static inline Event<> OnGameMemoryWarning;  // the computer runs short of it
  static inline Event<> OnGameStart, OnGameStop, OnGameRestart;
  static inline Event<bool> OnGamePause;
  static inline Event<bool, bool, TimeSpan> OnGameSuspend;  // entered the background, at the start, time since the last

  // For analytics.
  static inline Event<int, const std::string&> OnLeaderBoardShown;  // seconds, how its loading went
  static inline Event<const std::string&, int> OnResultShown;
  static inline Event<const MissionBase&, const std::string&> OnDailyAction;
  static inline Event<const std::string&, const std::string&> OnNarrativeAction;
  static inline Event<const std::string&> OnTechniacalStepAction, OnSettingsAction;
  static inline Event<> SendTechDataRequested;
  static inline Event<const std::string&, const std::string&, const std::string&>
      OnExchange;  // where, coins spent, gems received
  static inline Event<const std::string&, bool, const std::string&, const std::string&>
      OnForceUpdatePopup;  // action, forcibly, minimal and recommended version
};

// What the match tells the layers below it. Level raises them.
struct LevelEvents {
  static inline Event<LevelState, Vec2> OnLevelStateChanged;  // and where the penguin is
  static inline Event<float> OnDistanceChanged;               // whole units
};

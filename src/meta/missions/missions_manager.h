#pragma once
#include "core/prefs/stored.h"
#include "core/singletons/singleton_component.h"
#include "engine/reflect/enum.h"

class CollidableObject;

ENUM(MissionType, None = 0, Marathon = 1, SealHunt = 2, WalrusesHunt = 3, Skywalker = 4, LuckyChance = 5, Subzero = 8,
     PenguinHunt = 9, ComboGod = 12, Snowmania = 13, BouncyPengui = 15, Catapultator = 18, ForFoodFishes = 19,
     LuckyNumberPenguin = 21, IBelieveICanFly = 25, Combinator = 26)

// The daily missions and everything that feeds them.
class MissionsManager : public SingletonComponent<MissionsManager> {
 public:
  REFLECT(MissionsManager)
  static inline Event<> OnMissionReached, OnMissionsGenerated;
  Stored<bool> IsNewMissionsNotificationNeeded{"is_new_missions_notification_needed"};
  bool IsMissionsStarted() const { return false; }  // there are enough finished matches for them
  int ReachedMissionsCount() const { return 0; }    // whose reward waits
  void AddMissionProgress(MissionType, float /*incrementProgress*/) {}
  void SetMissionProgress(MissionType, int /*progress*/) {}
  void CheckMissionsCollide(const CollidableObject&) {}
};

/*
 * Defines four boosters that differ in where their progress is stored, in what unlocks them and in
 * how long one lasts. The base class asks for the requirement through UnlockRequirementValue at
 * each check, so a new remote value counts from the next one. Binding comes after construction,
 * and until then the defaults below apply.
 */
#pragma once
#include "economy/boosters/booster.h"
#include "economy/record/game_prefs.h"

// Sends the penguin off again once he has come to rest. Unlocked by one long flight.
class Bomb : public Booster {
 public:
  Bomb(const Settings& settings, RemoteConfigService* remote)
      : Booster(settings, GamePrefs::BoostersLevelDistance, remote) {}
  // The minimum is 1, as a requirement of 0 would unlock the booster on the first look at its
  // state.
  REFLECT(Bomb, (UnlockRequirementRemoteValue, .remote = "BoostersLevelDistance", .min = 1))
  bool TryUse() override;
  void ReactOnDistanceChange(float distance) override;
  std::string GetLocalizedRequirement() const override;

 protected:
  int UnlockRequirementValue() const override { return UnlockRequirementRemoteValue; }

 private:
  int UnlockRequirementRemoteValue = 5000;
};

// Pulls coins all the flight long.
class Magnet : public Booster {
 public:
  Magnet(const Settings& settings, RemoteConfigService* remote)
      : Booster(settings, GamePrefs::BoostersCollectedCoinsCount, remote) {}
  REFLECT(Magnet, (UnlockRequirementRemoteValue, .remote = "BoostersCollectedCoinsCount", .min = 1))

 protected:
  int UnlockRequirementValue() const override { return UnlockRequirementRemoteValue; }
  // The use is counted when the flight starts, or at once if the booster is armed in flight.
  bool ActsWholeFlight() const override { return true; }
  void BeginUse() override;

 private:
  int UnlockRequirementRemoteValue = 300;
};

// Takes one fatal hit.
class Shield : public Booster {
 public:
  // The base's TryUse serves as it is: one hit spends one shield.
  Shield(const Settings& settings, RemoteConfigService* remote)
      : Booster(settings, GamePrefs::BoostersCrashCount, remote) {}
  REFLECT(Shield, (UnlockRequirementRemoteValue, .remote = "BoostersCrashCount", .min = 1))

 protected:
  int UnlockRequirementValue() const override { return UnlockRequirementRemoteValue; }

 private:
  int UnlockRequirementRemoteValue = 5;
};

// Makes the next landings bounce like off a seal.
class Spring : public Booster {
 public:
  Spring(const Settings& settings, RemoteConfigService* remote)
      : Booster(settings, GamePrefs::BoostersBounceCount, remote) {}
  REFLECT(Spring, (UnlockRequirementRemoteValue, .remote = "BoostersBounceCount", .min = 1),
          (BoostersSpringUsages, .remote = "BoostersSpringUsages", .min = 1))
  void Activate() override;
  // True for each landing while armed, though the booster is spent with the last.
  bool TryUse() override;
  std::string GetLocalizedDescription() const override;

 protected:
  int UnlockRequirementValue() const override { return UnlockRequirementRemoteValue; }
  bool ActsWholeFlight() const override { return true; }

 private:
  int UnlockRequirementRemoteValue = 20;
  // A changed value counts from the next Activate.
  int BoostersSpringUsages = 3;  // landings that one lasts
  // Not stored: a restart disarms the booster, and Activate fills this again.
  int usagesLeft_ = 0;           // of the one armed
};

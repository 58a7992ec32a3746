#pragma once
#include "core/prefs/stored.h"
#include "engine/render/texture.h"
#include "engine/scene/component.h"

class IZbdService;
struct ZbdSettings;

// The name is also the end of a mission's keys in the player's record.
ENUM(MissionType, None = 0, Marathon = 1, SealHunt = 2, WalrusesHunt = 3, Skywalker = 4, LuckyChance = 5, Subzero = 8,
     PenguinHunt = 9, ComboGod = 12, Snowmania = 13, BouncyPengui = 15, Catapultator = 18, ForFoodFishes = 19,
     LuckyNumberPenguin = 21, IBelieveICanFly = 25, Combinator = 26)
ENUM(MissionProgressType, None = 0, Inactive = 1, InProgress = 2, Reached = 3, Claimed = 4)
ENUM(MissionRewardType, None = 0, Coin = 1, Gem = 2)
ENUM(MissionDifficultyType, None = 0, Easy = 1, Normal = 2, Hard = 3)
ENUM(MissionValueType, CalculatedValue = 0, FixedValue = 1)

// A goal for a day, and how far the player has come. MissionsManager says which ones are today's.
class MissionBase : public Component {
 public:
  REFLECT(MissionBase, missionType, missionRewardType, rewardValue, isOneMatchMission, missionDescriptionKey,
          missionNameKey, missionDifficultyType, icon)
  Event<MissionBase&, MissionProgressType> OnMissionStateChanged;

  MissionType Type() const { return missionType; }
  MissionRewardType RewardType() const { return missionRewardType; }
  MissionDifficultyType DifficultyType() const { return missionDifficultyType; }
  bool IsOneMatchMission() const { return isOneMatchMission; }
  const Asset<Texture>& Icon() const { return icon; }
  std::string MissionName() const;
  std::string MissionDescription() const;

  virtual float NeededValue() const { return -1; }
  virtual std::string CurrentProgressText() const;
  virtual void SetRawProgress(float /*raw*/) {}

  // Shares of the needed value: now, and at best since the mission began.
  float Progress() const;
  float MaxProgress() const;
  MissionProgressType MissionProgressState() const;
  bool IsReached() const { return MissionProgressState() == MissionProgressType::Reached; }
  float RewardValue() const;  // fixed when the mission begins
  int BitcoinReward() const;  // comes on top where the program of bitcoin rewards runs

  void MarkActive();
  void MarkInactive();
  void Claim();  // pays what was reached, once
  void SaveProgress() const;

  void Construct(Services& services) override;

 protected:
  void SetProgress(float value);  // counts only while the mission is in progress

 private:
  std::string Key(std::string_view what) const;
  void SetMissionProgressState(MissionProgressType state);
  void Restart();
  float CalculateReward() const;

  MissionType missionType = MissionType::None;
  MissionRewardType missionRewardType = MissionRewardType::Coin;
  float rewardValue = 0;           // of gems; coins depend on the difficulty and on what upgrades cost
  bool isOneMatchMission = false;  // begins anew with every match
  std::string missionDescriptionKey, missionNameKey;
  MissionDifficultyType missionDifficultyType = MissionDifficultyType::Easy;
  Asset<Texture> icon;

  // Read from the record once: progress is asked for in every step of a flight.
  mutable std::optional<float> progress_, maxProgress_, rewardValue_;
  mutable MissionProgressType state_ = MissionProgressType::None;
  IZbdService* zbdService_ = nullptr;
  const ZbdSettings* zbdSettings_ = nullptr;
};

// Counts something up to a needed value.
class MissionQuantitative : public MissionBase {
 public:
  REFLECT(MissionQuantitative, neededValueType, neededFixedValue)
  float NeededValue() const override;  // the same from its first use until the game ends
  std::string CurrentProgressText() const override;
  void SetRawProgress(float raw) override { SetProgress(raw / NeededValue()); }
  void AddRawProgress(float raw) { SetProgress(Progress() + raw / NeededValue()); }

 private:
  MissionValueType neededValueType = MissionValueType::FixedValue;
  float neededFixedValue = 1;  // of a FixedValue
  mutable std::optional<float> neededValue_;
};

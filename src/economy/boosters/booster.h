#pragma once
#include "core/types/level_types.h"
#include "engine/reflect/enum.h"
#include "engine/render/texture.h"
#include "engine/scene/event.h"

class RemoteConfigService;

ENUM(BoosterType, Bomb = 100, Magnet = 200, Shield = 300, Spring = 400)
// Free: unlocked, and the first one costs nothing. Active: armed for this or the next match.
ENUM(BoosterState, Locked = 0, Free = 1, Purchasable = 2, Available = 3, Active = 4)
ENUM(BoosterAction, Unlock = 0, Get = 1, Purchase = 2, Activate = 3, Use = 4, Deactivate = 5)

// One kind of booster: what the player has of it, what it waits for, what it does when armed. All of it lives
// in the preferences and survives the end of the game, but for being armed.
class Booster {
 public:
  struct Settings {
    struct Keys {  // of texts
      std::string Name, Description, Requirement;
      REFLECT(Keys, Name, Description, Requirement)
    };
    struct Sounds {
      std::string Activation, Deactivation, Usage;
      REFLECT(Sounds, Activation, Deactivation, Usage)
    };
    BoosterType BoosterType{};
    Keys LocalizationKeys;
    Sounds AudioKeys;
    Asset<Texture> IconSprite, LockedIconSprite;
    REFLECT(Settings, BoosterType, LocalizationKeys, AudioKeys, IconSprite, LockedIconSprite)
  };
  static inline Event<BoosterType, BoosterState> StateChanged;

  Booster(const Settings& settings, const char* unlockCurrentValueKey, RemoteConfigService* remote);
  Booster(const Booster&) = delete;
  virtual ~Booster();  // lets go of its remote values

  BoosterType Type() const { return settings_.BoosterType; }
  const Settings& GetSettings() const { return settings_; }
  BoosterState State();  // unlocks it when its time has come
  int Count() const;
  int Usage() const;  // in this match

  void Add() { SetCount(Count() + 1); }
  virtual void Activate();
  void Deactivate();
  void Lose();            // with the match in which it was armed
  virtual bool TryUse();  // false: it was not armed
  void TrackUnlockProgress(int value);
  void ReactOnLevelStateChange(LevelState levelState);
  virtual void ReactOnDistanceChange(float /*distance*/) {}

  std::string GetLocalizedName() const;
  virtual std::string GetLocalizedDescription() const;
  virtual std::string GetLocalizedRequirement() const;  // what is still to be done

 protected:
  virtual int UnlockRequirementValue() const = 0;
  virtual bool ActsWholeFlight() const { return false; }  // then its use counts from the start
  virtual void BeginUse();
  void Spend();  // one of them
  void PlayUsageSound() const;
  static bool IsLevelFlying();
  int UnlockCurrentValue() const { return unlockCurrentValue_; }
  void SetUnlockCurrentValue(int value);  // in play
  std::string GetRequirementFor(int value) const;

 private:
  void SetState(BoosterState state);
  void SetCount(int count);
  bool TryUnlock();

  const Settings settings_;
  const std::string stateKey_, countKey_, usageKey_, unlockCurrentValueKey_;
  int unlockCurrentValue_;
  RemoteConfigService* remote_;
};

/*
 * Holds the player's lasting record and the counters of the current run in one component that
 * other systems reach through its instance. Both balances are private: the public methods add and
 * subtract, and the static events carry the news to listeners, who need no instance to subscribe.
 * Most other values are public Stored fields, each tied to a preference key and used like a plain
 * variable. Coins and gems share the same private routines, which receive a Currency that says
 * which balance, total, key and events to work with.
 */
#pragma once
#include "core/singletons/singleton_component.h"
#include "core/types/background_type.h"
#include "core/util/localization_manager.h"
#include "economy/record/play_time.h"

class CustomAdvertisingManager;

// The player record: balances, distances, counters and one-time flags. It lives in the preferences;
// every change of a balance goes through here and is told.
class StatisticsManager : public SingletonComponent<StatisticsManager> {
 public:
  REFLECT(StatisticsManager)

  static inline Event<const std::string&, const std::string&, int> OnSoftChangeAnalytic,
      OnHardChangeAnalytic;                                        // category, item, value
  // The float is the balance after the change, not the difference, so a listener that wants the
  // difference has to remember the previous balance.
  static inline Event<float, bool> OnCoinsChanged, OnGemsChanged;  // new balance, whether it grew
  static inline Event<int> OnMatchesCountChanged, OnMissCountChanged;
  static inline Event<const std::string&, const std::string&> OnUserProperty;  // for analytics: name, value

  float Coins() const { return coins_; }
  float Gems() const { return gems_; }
  // Fractions are cut off, not rounded, so the text doesn't show a coin the player hasn't fully
  // got: 1299.9 is formatted as 1299. Comparisons with a price should use Coins(), which keeps the
  // fraction.
  std::string CoinsString() const { return LocalizationManager::FormatNumber(std::trunc(Coins())); }
  std::string GemsString() const { return LocalizationManager::FormatNumber(std::trunc(Gems())); }
  // Spending does not ask whether there is enough: callers compare first.
  void AddCoins(float addedCoins, const std::string& itemId, const std::string& category);
  // The item comes before the category here, while the analytics events carry the category first.
  // Both are strings, so a swapped pair compiles without a word.
  void AddGems(float addedGems, const std::string& itemId, const std::string& category);
  void DecreaseCoins(float decreasedCoins, const std::string& itemId, const std::string& category);
  void DecreaseGems(float decreasedGems, const std::string& itemId, const std::string& category);
  void SendAnalyticCoinsChenge(float value, const std::string& itemId, const std::string& category) const;
  void SendAnalyticCoinsGetOnLevel() const;
  void SendAnalyticComboGetOnLevel() const;

  // Read from the preferences at each call; this class keeps no copy that could fall behind.
  int MatchesCount() const { return CustomPrefs::GetInt(GamePrefs::MATCHES_COUNT); }
  void SetMatchesCount(int value);
  int SessionsCount() const { return CustomPrefs::GetInt(GamePrefs::SESSIONS_COUNT); }
  void SetSessionsCount(int value);
  // A plain member, unlike the two counts above: a row of misses starts again from 0 with a new
  // instance.
  int MissInARowCount() const { return missInARowCount_; }
  void SetMissInARowCount(int value);

  // The first argument is the preference key. Changing a key cuts the field off from what players
  // have already stored.
  Stored<float> SpendCoins{GamePrefs::TOTAL_SPEND_COINS}, SpendGems{GamePrefs::TOTAL_SPEND_GEMS};
  Stored<int> MatchesFinished{GamePrefs::MATCHES_FINISHED};
  Stored<float> MaxDistance{GamePrefs::MAX_DISTANCE};
  Stored<float> MaxDistancePosition{GamePrefs::MAX_DISTANCE_POSITION};  // where the best flight ended, in the world
  Stored<float> Distance{GamePrefs::DISTANCE}, PreviousDistance{GamePrefs::PREVIOUS_DISTANCE};
  Stored<int> IdealKicksCount{GamePrefs::IdealKickCount}, NormalKicksCount{GamePrefs::NormaKickCount},
      MissKicksCount{GamePrefs::MissKickCount};
  Stored<int> LastFlyingCharacterDeathType{GamePrefs::LAST_FLYING_CHARACTER_DEATH_TYPE};
  Stored<int> UpgradesSkippedCount{GamePrefs::UPGRADES_SKIPPED_MATCHES_COUNT};
  Stored<bool> IsGameChestGot{GamePrefs::IS_GAME_CHEST_GOT};
  // The second argument is the starting value, so vibration is on until the player turns it off.
  Stored<bool> IsVibrationAvailable{GamePrefs::IS_VIBRATION_AVAILABLE, true};
  Stored<bool> IsHistoryAvailable{GamePrefs::IS_HISTORY_AVAILABLE, true},
      IsResultHistoryAvailable{GamePrefs::IS_RESULT_HISTORY_AVAILABLE, true};
  Stored<bool> IsPreviewScreensAvailable{GamePrefs::IS_PREVIEW_SCREENS_AVAILABLE, true};
  Stored<int> RateUsShownCount{GamePrefs::RATE_US_SHOWN_COUNT};
  // Starts at the largest int because a smaller position is a better one: the first real position
  // compares as an improvement.
  Stored<int> LeaderboardWorldPosition{GamePrefs::LEADERBOARD_WORLD_POSITION, std::numeric_limits<int>::max()};
  Stored<int> LastMatchWithInterstitial{GamePrefs::LAST_MATCH_WITH_INTERSTITIAL},
      LastMatchWithRewarded{GamePrefs::LastMatchWithRewarded};
  Stored<int> FullScreenAdsShownInSessionCount{GamePrefs::FullScreenAdsShownInSessionCount};
  Stored<DateTime> LastInvitePopupShowTime{GamePrefs::LAST_INVITE_POPUP_SHOW_TIME};
  Stored<int> LaunchPopupDailyShowCount{GamePrefs::LaunchPopupDailyShowCount};
  Stored<bool> Is2kCoinsEventSent{GamePrefs::Is2kCoinsEventSent}, Is3kCoinsEventSent{GamePrefs::Is3kCoinsEventSent},
      Is4kCoinsEventSent{GamePrefs::Is4kCoinsEventSent};

  // The league key is itself the preference key, so reading and writing must use the same string,
  // and it must differ from the other keys in the preferences.
  bool GetIsLeagueReach(const std::string& leagueKey) const { return CustomPrefs::GetBool(leagueKey); }
  void SetIsLeagueReach(const std::string& leagueKey, bool isReach) { CustomPrefs::SetBool(leagueKey, isReach); }

  // Whether the player has seen a place. The first ones and space aren't remembered.
  bool IsBackgroundUnlockedByType(BackgroundType type) const;
  void SetBackgroundUnlockedByType(BackgroundType type, bool isUnlocked);

  // Of this run of the program only.
  int SessionMatchesFinished = 0;
  int CoinsGetOnLevel = 0, ComboRewardOnLevel = 0;  // of the current match
  bool CanUseFakeFlyingCharacter = true;            // until the first match begins

  PlayTime playTime;
  float MinutesInGame() const;  // and tells analytics
  // Only reads the time; unlike MinutesInGame it reports nothing, so it can be called as often as
  // needed.
  int PlaytimeSeconds() const { return playTime.Seconds(); }

  void Construct(Services& services) override;
  void OnEnable() override;
  // The flag is stored, so a value left by an earlier run would still be there; each start clears
  // it.
  void OnStart() override { IsGameChestGot = false; }
  void Tick(float dt) override;

 protected:
  void RegisterInstance() override;

 private:
  // One currency's differences.
  struct Currency {
    // Holds references, not copies, so a Currency must not outlive the manager it was made from.
    // It is cheap enough to build anew for each call.
    const char* name;
    const Stored<float>&balance, &spent;
    const char* spentProperty;
    const Event<float, bool>& changed;
    const Event<const std::string&, const std::string&, int>& analytics;
  };
  Currency CoinCurrency() const {
    // The fields are filled by position. Balance and spent have the same type, as do the coin and
    // gem events, so a wrong order would compile and mix up the sums. The spent property reuses
    // the key under which the total is stored.
    return {"coins", coins_, SpendCoins, GamePrefs::TOTAL_SPEND_COINS, OnCoinsChanged, OnSoftChangeAnalytic};
  }
  Currency GemCurrency() const {
    return {"gems", gems_, SpendGems, GamePrefs::TOTAL_SPEND_GEMS, OnGemsChanged, OnHardChangeAnalytic};
  }
  static void SetBalance(const Currency& currency, float value);
  void MendNumbers() const;
  // False when the amount is refused.
  static bool Change(const Currency& currency, const char* verb, float amount, float sign);

  Stored<float> coins_{GamePrefs::COINS_COUNT}, gems_{GamePrefs::GEMS_COUNT};
  CustomAdvertisingManager* ads_ = nullptr;
  int missInARowCount_ = 0;
};

/*
 * Keeps the player's record: balances, counters, unlocked places and play time. On registration
 * the stored numbers are mended first, and then the play time begins. Changes of a balance go
 * through Change, which refuses amounts that aren't positive, and SetBalance, which stores the
 * value, adds to the spent total and tells listeners. Other setters store the value and then raise
 * their event, so that a listener reads the new state. Game events drive the play time, together
 * with Tick.
 */
#include "economy/record/statistics_manager.h"

#include "core/audio/audio_manager.h"
#include "core/game_events.h"
#include "core/gui/gui_popup_manager.h"
#include "core/keys/audio_keys.h"
#include "core/scheduling/scheduler.h"
#include "economy/ads/custom_advertising_manager.h"
#include "economy/upgrades/upgrade_manager.h"
#include "engine/scene/services.h"
#include "engine/time/clock.h"

template struct Registered<StatisticsManager>;

namespace {
// Brings an impossible number of the record to the nearest sound one. What is spoilt once would otherwise
// stay so: nothing added to it helps.
template <class T>
void Mend(const Stored<T>& number) {
  // A stored -5 becomes 0 and 2,000,000,000 becomes 1,000,000,000. NaN fails the >= 0 test and
  // becomes 0 as well; since NaN equals nothing, the next line doesn't take it for sound.
  const T stored = number, sound = stored >= 0 ? std::min(stored, T{1'000'000'000}) : T{0};  // no number isn't >= 0
  if (stored == sound) return;
  LogWarning("the record's {} can't be {}: now {}", number.Key(), stored, sound);
  number.Set(sound);
}

const char* LocationKey(BackgroundType type) {
  switch (type) {
    case BackgroundType::IceArcticLocation:
      return GamePrefs::IS_ICE_LOCATION_UNLOCKED;
    case BackgroundType::TundraLocation:
      return GamePrefs::IS_FOREST_LOCATION_UNLOCKED;
    case BackgroundType::MarioLocation:
      return GamePrefs::IS_MARIO_LOCATION_UNLOCKED;
    case BackgroundType::ColonyLocation:
      return GamePrefs::IS_VILLAGE_LOCATION_UNLOCKED;
    default:
      // Other types have no key. They read as locked, and setting them does nothing.
      return nullptr;
  }
}
}  // namespace

void StatisticsManager::RegisterInstance() {
  SingletonComponent::RegisterInstance();
  // Has to come before Begin, which takes the count of matches as a sign of an earlier player.
  MendNumbers();
  playTime.Begin(MatchesCount() > 0);
  // The count is stored but belongs to one session, so it starts again at each launch.
  FullScreenAdsShownInSessionCount = 0;
}
void StatisticsManager::MendNumbers() const {
  for (const auto* number : {&coins_, &gems_, &SpendCoins, &SpendGems, &MaxDistance, &Distance, &PreviousDistance})
    Mend(*number);
  for (const char* key : {GamePrefs::MINUTES_IN_GAME, GamePrefs::PLAYTIME_SECONDS}) Mend(Stored<float>(key));
  for (const char* key : {GamePrefs::MATCHES_COUNT, GamePrefs::SESSIONS_COUNT}) Mend(Stored<int>(key));
  for (const auto* number :
       {&MatchesFinished, &IdealKicksCount, &NormalKicksCount, &MissKicksCount, &UpgradesSkippedCount,
        &RateUsShownCount, &LastMatchWithInterstitial, &LastMatchWithRewarded, &LaunchPopupDailyShowCount,
        &playTime.CurrentDayReturnCount, &playTime.DayForCurrentDayReturnCount})
    Mend(*number);
}
void StatisticsManager::Construct(Services& services) { ads_ = services.Find<CustomAdvertisingManager>(); }
void StatisticsManager::OnEnable() {
  // Find can come back with nothing, and then there is no timer for ads.
  if (ads_)
    AdvertisingManager::CreateInactivityTimer([ads = ads_] {
      // The popup manager may not exist yet or any more, so it is looked up at each call and not
      // captured. Without one, no warning popup can be showing.
      const auto popups = GUIPopupManager::InstanceIfExist();
      return !ads->IsFullScreenAdShowing() && !(popups && popups->IsPopupActive(GUIPopupType::WarningInterstitial));
    });
  Listen(GameEvents::OnGameSuspend, [this](bool isEnteredBackground, bool, TimeSpan) {
    playTime.OnSuspend(isEnteredBackground);
    MinutesInGame();  // analytics hears of it
  });
  Listen(GameEvents::OnGamePostLoad, [this] {
    constexpr float kDelay = 3;
    if (!CustomPrefs::HasKey(GamePrefs::APPSFLYER_ID_DID_SEND))
      Scheduler::Instance().CallMethodWithDelay(
          this, [] { CustomPrefs::SetBool(GamePrefs::APPSFLYER_ID_DID_SEND, true); }, kDelay);
  });
  // After a suspend the totals are already stored and the session's seconds are 0, so storing here
  // again adds no time.
  Listen(GameEvents::OnGameUnload, [this] { playTime.Store(); });
  Listen(UpgradeManager::OnUpgradeLeveledUp, [this] { UpgradesSkippedCount = 0; });
}
// Takes the unscaled step, so slowing down or stopping the game's time doesn't change how long the
// player has been here.
void StatisticsManager::Tick(float) { playTime.Count(Clock::Main().UnscaledStep()); }

// ---- balances ----
void StatisticsManager::SetBalance(const Currency& currency, float value) {
  const float old = currency.balance;
  if (old == value) return;
  // Every drop counts as spending: going from 100 to 70 adds 30 to the spent total. This is done
  // before changed is raised, so its listeners find both numbers up to date.
  if (old > value) {
    currency.spent += old - value;
    OnUserProperty.Raise(currency.spentProperty, fmt::format("{}", currency.spent.Get()));
  }
  currency.balance = value;
  currency.changed.Raise(value, old < value);
}
bool StatisticsManager::Change(const Currency& currency, const char* verb, float amount, float sign) {
  if (amount < 0) CustomDebug::LogWarning("{} {} must have positive value!", verb, currency.name);
  // Written as a negation so that NaN is refused too. Zero is refused without a warning. Whether
  // the balance covers a decrease isn't checked here; buyers compare it beforehand, as
  // BoostersShop::TryBuyBooster does.
  if (!(amount > 0)) return false;
  SetBalance(currency, currency.balance + sign * amount);
  return true;
}
void StatisticsManager::AddCoins(float addedCoins, const std::string& itemId, const std::string& category) {
  // A refused amount ends here, so neither the sound nor analytics reports coins that were not
  // added.
  if (!Change(CoinCurrency(), "Added", addedCoins, 1)) return;
  AudioManager::Instance()->PlayAudioWithKey(AudioKeys::UI::COINS_ADD);
  OnSoftChangeAnalytic.Raise(category, itemId, static_cast<int>(addedCoins));
}
void StatisticsManager::AddGems(float addedGems, const std::string& itemId, const std::string& category) {
  if (Change(GemCurrency(), "Added", addedGems, 1))
    OnHardChangeAnalytic.Raise(category, itemId, static_cast<int>(addedGems));
}
void StatisticsManager::DecreaseCoins(float decreasedCoins, const std::string& itemId, const std::string& category) {
  // Spending goes to analytics as a negative number: 100 coins spent are reported as -100.
  // Fractions are cut off, though the balance keeps them.
  if (Change(CoinCurrency(), "Decreased", decreasedCoins, -1))
    OnSoftChangeAnalytic.Raise(category, itemId, static_cast<int>(-decreasedCoins));
}
void StatisticsManager::DecreaseGems(float decreasedGems, const std::string& itemId, const std::string& category) {
  if (Change(GemCurrency(), "Decreased", decreasedGems, -1))
    OnHardChangeAnalytic.Raise(category, itemId, static_cast<int>(-decreasedGems));
}

void StatisticsManager::SendAnalyticCoinsChenge(float value, const std::string& itemId,
                                                const std::string& category) const {
  // Only reports; the balance stays as it is.
  OnSoftChangeAnalytic.Raise(category, itemId, static_cast<int>(value));
}
void StatisticsManager::SendAnalyticCoinsGetOnLevel() const {
  // Amounts below 1 are not reported, so a level without coins leaves no entry.
  if (CoinsGetOnLevel >= 1) OnSoftChangeAnalytic.Raise("coin_get_on_level", "gameplay_reward", CoinsGetOnLevel);
}
void StatisticsManager::SendAnalyticComboGetOnLevel() const {
  if (ComboRewardOnLevel >= 1) OnSoftChangeAnalytic.Raise("reward_combo", "gameplay_reward", ComboRewardOnLevel);
}

// ---- flags and counters ----
bool StatisticsManager::IsBackgroundUnlockedByType(BackgroundType type) const {
  const char* key = LocationKey(type);
  return key && CustomPrefs::GetBool(key);
}
void StatisticsManager::SetBackgroundUnlockedByType(BackgroundType type, bool isUnlocked) {
  if (const char* key = LocationKey(type)) CustomPrefs::SetBool(key, isUnlocked);
}
void StatisticsManager::SetMatchesCount(int value) {
  CustomPrefs::SetInt(GamePrefs::MATCHES_COUNT, value, true);
  OnMatchesCountChanged.Raise(value);
  OnUserProperty.Raise(GamePrefs::MATCHES_COUNT, std::to_string(value));
}
void StatisticsManager::SetSessionsCount(int value) {
  CustomPrefs::SetInt(GamePrefs::SESSIONS_COUNT, value);
  OnUserProperty.Raise(GamePrefs::SESSIONS_COUNT, std::to_string(value));
}
void StatisticsManager::SetMissInARowCount(int value) {
  // The new value is stored before the comparison with the old one, and listeners hear of it only
  // when the two differ.
  if (std::exchange(missInARowCount_, value) != value) OnMissCountChanged.Raise(value);
}
float StatisticsManager::MinutesInGame() const {
  const float minutes = playTime.MinutesInGame();
  // Asking for the minutes also reports them, so each call raises the property, even if nothing
  // has changed.
  OnUserProperty.Raise("total_minutes_in_game", fmt::format("{}", minutes));
  return minutes;
}

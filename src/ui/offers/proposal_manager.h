#pragma once
#include "core/gui/gui_popup.h"
#include "core/gui/gui_screen.h"
#include "core/prefs/stored.h"
#include "core/singletons/singleton_component.h"
#include "economy/upgrades/upgrade_info.h"
#include "ui/menu/gui_timer.h"
#include "ui/offers/proposal_popups_controller.h"

class CustomAdvertisingManager;
class RemoteConfigService;
struct InGameAbTestData;

ENUM(MenuScreenProposalType, None = 0, DailyGift = 1, FreeChest = 2)
ENUM(GUIMoneyPopupMultiplierType, None = 0, X2 = 1, X4 = 2, X6 = 3, X8 = 4)

// One that takes turns with others.
struct MenuScreenProposalAvailabilityInfo {
  MenuScreenProposalType proposalType = MenuScreenProposalType::None;
  int matchesCountShowingOnScreen = 1;      // times in the menu before the next one's turn
  int matchesCountShowingOnScreenLeft = 0;  // of these
  REFLECT(MenuScreenProposalAvailabilityInfo, proposalType, (matchesCountShowingOnScreen, .min = 1))
};
struct SocialRewardsInfo {
  GUIPopupType popupType = GUIPopupType::None;
  int gemsRewardValue = 0;
  REFLECT(SocialRewardsInfo, popupType, gemsRewardValue)
};

// Decides what the game offers between matches, and how much.
class ProposalManager : public SingletonComponent<ProposalManager> {
 public:
  REFLECT(ProposalManager, secondsBetweenFreeChestProposals, minFlyingMoneyMultiplier, maxFlyingMoneyMultiplier,
          flyingMoneyMultiplierCurve, finalFlyingMoneyMultiplier, minMatchesForOfflinePopup, minRewardForOffline,
          minDelayForOfflinePopup, maxDelayForOfflinePopup, upgradeOfflineMultiplier, minMatchesForVideoUpgradeButton,
          matchesLastingVideoUpgradeButton, matchesBetweenVideoUpgradeButton, popupsPriority,
          basicProposalsAvailabilityInfos, specialProposalsAvailabilityInfos, defaultMenuScreenProposalType,
          socialRewardsInfoList, (LaunchPopupConfig, .remote = "LaunchPopupConfig"),
          (RateUsPopupCooldown, .remote = "RateUsPopupCooldown"),
          (OfflinePopupConfigJson, .remote = "OfflinePopupConfig"),
          (FlyingPopupConfigJson, .remote = "FlyingPopupConfig"),
          (isForceUpdatePopupEnabled, .remote = "IsForceUpdatePopupEnabled"))
  static inline Event<bool> OnFreeChestStateChange;     // whether it may be taken
  static inline Event<int> OnFreeChestTimerTimeChange;  // seconds until then

  // ---- the menu's offer ----
  MenuScreenProposalType MenuProposalType();
  bool IsProposalAvailable(MenuScreenProposalType type) const;
  bool IsMenuScreenProposalsAvailable() const;
  bool IsFreeChestAvailable() const { return !freeChestTimer_ || !freeChestTimer_->IsActive(); }
  int SecondsToFreeChest() const { return freeChestTimer_ ? freeChestTimer_->TimeLeft() : 0; }
  DateTime NextFreeChestDate() const;
  Stored<MenuScreenProposalType> LastMenuProposalType{"last_menu_proposal_type"};

  // ---- popups ----
  void RequestHistoryScreen();  // the story, until it has been told
  void RequestPreviewScreens();
  void ShowProposalPopup();                  // after a match, or after the lesson that follows it
  bool IsFeedbackProposalAvailable() const;  // the last flight ended well enough to ask for something
  int GetSocialRewardValue(GUIPopupType popupType) const;

  // ---- coins after a match ----
  float FlyingMoneyMultiplier() const;  // for each metre
  int FlyingCoins() const;              // of the last flight
  void ForgetFlyingCoins() { flyingCoins_ = kNone; }
  void ClaimMoneyFlyingCoins(bool isCoinsMultiplied);
  GUIMoneyPopupMultiplierType CalculateMoneyPopupMultiplierType(GUIPopupType popupType) const;

  // ---- coins after an absence ----
  float OfflineReward() const;
  bool IsOfflineEarningPopupAvailable() const;
  Stored<int> SkippedMoneyForOfflineReward{"skipped_money_for_offline_reward"};  // not taken the last time
  Stored<GUIMoneyPopupMultiplierType> SkippedOfflineMultiplierType{"skipped_offline_multiplier_type"};
  static constexpr auto SkippedMoneyForEventKey = "skipped_money_for_soft_currency_change_event";
  Stored<int> SkippedMoneyForSoftCurrencyChangeEvent{SkippedMoneyForEventKey};

  // ---- a level for a video, or for a friend invited ----
  Stored<UpgradeType> CurrentVideoUpgradeType{"current_video_upgrade_type"},
      CurrentSocialUpgradeType{"current_social_upgrade_type"};
  bool IsVideoUpgradeAvailable() const { return CurrentVideoUpgradeType != UpgradeType::None; }
  void ClaimVideoUpgrade();

  void Construct(Services& services) override;
  void OnEnable() override;
  void Tick(float dt) override;

 private:
  void ApplyRemoteConfigs();
  void ContinueFreeChestTimer();
  void InitNewFreeChestTimer(float seconds);
  void OnFreeChestClicked();
  void GUIScreen_OnHide(GUIScreenType screenType);
  void ResetProposalCounters();
  MenuScreenProposalType AvailableBasicProposal();
  void OnProposalShowed(MenuScreenProposalType type);
  void RequestForceUpdateScreen();
  void ChooseProposalPopup();
  void TryShowOfflineRewardPopup();
  void TryShowLaunchPopup();
  void ShowWithoutBanner(GUIPopupType popupType, const std::string& reason);
  void RecalculateVideoUpgradeAvailability();
  void PayFlyingCoins();

  float secondsBetweenFreeChestProposals = 0;
  float minFlyingMoneyMultiplier = 0.5f, maxFlyingMoneyMultiplier = 0.5f;  // with the first and the last upgrade
  Curve flyingMoneyMultiplierCurve;
  float finalFlyingMoneyMultiplier = 1;
  int minMatchesForOfflinePopup = 0;
  float minRewardForOffline = 100;
  float minDelayForOfflinePopup = 30, maxDelayForOfflinePopup = 30;  // seconds; the reward grows between them
  float upgradeOfflineMultiplier = 1;  // the most there is, in prices of the next upgrades together
  int minMatchesForVideoUpgradeButton = 0, matchesLastingVideoUpgradeButton = 0, matchesBetweenVideoUpgradeButton = 0;
  std::vector<GUIPopupType> popupsPriority;  // after a match
  std::vector<MenuScreenProposalAvailabilityInfo> basicProposalsAvailabilityInfos;
  std::vector<MenuScreenProposalType> specialProposalsAvailabilityInfos;  // when none of these is there
  MenuScreenProposalType defaultMenuScreenProposalType = MenuScreenProposalType::None;
  std::vector<SocialRewardsInfo> socialRewardsInfoList;
  std::string LaunchPopupConfig;
  float RateUsPopupCooldown = 72;  // hours
  std::string OfflinePopupConfigJson, FlyingPopupConfigJson;

  bool isForceUpdatePopupEnabled = false;

  // What a flight has earned and the player hasn't taken yet. The next start pays it.
  static constexpr int kNone = -1;
  Stored<int> flyingCoins_{"flying_coins", kNone};
  Stored<DateTime> lastFreeChestTime_{"last_free_chest_time"};
  Stored<int> flyingCoinsMultiplierDeniedCount_{"flying_coins_multiplier_denied_count"};
  std::optional<GUITimer> freeChestTimer_;
  Subscription freeChestCountdown_;
  std::optional<ProposalPopupsController> proposalPopupsController_;
  bool isSecondChestDue_ = false, isProposalPopupDue_ = false, isBannerHidden_ = false;
  TimeSpan timeOffline_{};
  CustomAdvertisingManager* customAdvertisingManager_ = nullptr;
  RemoteConfigService* remoteConfigService_ = nullptr;
  const InGameAbTestData* inGameAbTestData_ = nullptr;
};

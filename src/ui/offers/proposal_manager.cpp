#include "ui/offers/proposal_manager.h"

#include "core/gui/gui_popup_manager.h"
#include "core/gui/gui_screen_manager.h"
#include "core/platform/network_reachability_handler.h"
#include "economy/ads/custom_advertising_manager.h"
#include "economy/gifts/gift_manager.h"
#include "economy/record/statistics_manager.h"
#include "economy/upgrades/upgrade_manager.h"
#include "engine/math/random.h"
#include "engine/reflect/outside_text.h"
#include "engine/scene/services.h"
#include "gameplay/game_manager.h"
#include "gameplay/tutorial_manager.h"
#include "services/ads/in_game_ab_test_data.h"
#include "services/analytics/remote_config_service.h"
#include "ui/menu/gui_proposal_control.h"

template struct Registered<ProposalManager>;

namespace {
constexpr auto kLastVideoUpgradeKey = "last_match_number_with_claimed_video_gift";

struct OfflinePopupConfig {
  float MinDelay = 0, MaxDelay = 0, MinReward = 0, UpgradeMultiplier = 0;
  REFLECT(OfflinePopupConfig, (MinDelay, .min = 0), (MaxDelay, .min = 0), (MinReward, .min = 0),
          (UpgradeMultiplier, .min = 0))
};
struct FlyingPopupConfig {
  float MinFlyingMoneyMultiplier = 0, MaxFlyingMoneyMultiplier = 0, FinalMultiplier = 0;
  REFLECT(FlyingPopupConfig, (MinFlyingMoneyMultiplier, .min = 0), (MaxFlyingMoneyMultiplier, .min = 0),
          (FinalMultiplier, .min = 0))
};
// Nothing when the text is missing or wrong: the game's own values stay.
template <class Config>
std::optional<Config> ReadConfig(const char* key, const std::string& text) {
  Config config;
  return ReadOutsideText(key, text, config) ? std::optional(config) : std::nullopt;
}
}  // namespace

void ProposalManager::Construct(Services& services) {
  customAdvertisingManager_ = services.Find<CustomAdvertisingManager>();
  remoteConfigService_ = services.Find<RemoteConfigService>();
  inGameAbTestData_ = services.Find<InGameAbTestData>();
}

void ProposalManager::OnEnable() {
  if (remoteConfigService_) remoteConfigService_->Bind(*this);
  ApplyRemoteConfigs();
  Listen(GameManager::OnGamePreLoad, [this] {
    const double gone = std::max(0., SecondsOf(DateTime::Now() - lastFreeChestTime_.Get()));
    InitNewFreeChestTimer(static_cast<float>(std::max(0., secondsBetweenFreeChestProposals - gone)));
  });
  Listen(GameManager::OnGameSuspend, [this](bool isEnteredBackground, bool isStartApplication, TimeSpan interval) {
    if (isEnteredBackground || GameManager::Instance()->IsPersonalDataRemovingInProgress()) return;
    timeOffline_ = interval;
    if (isStartApplication) TryShowOfflineRewardPopup();
  });
  Listen(GUIProposalControl::OnFreeChestClicked, &ProposalManager::OnFreeChestClicked);
  Listen(GUIScreen::OnHide, [this](GUIScreen& screen) { GUIScreen_OnHide(screen.screenType); });
  Listen(StatisticsManager::OnMatchesCountChanged, [this] { RecalculateVideoUpgradeAvailability(); });
  LastMenuProposalType = MenuScreenProposalType::None;
}

void ProposalManager::ApplyRemoteConfigs() {
  if (const auto offline = ReadConfig<OfflinePopupConfig>("OfflinePopupConfig", OfflinePopupConfigJson)) {
    minDelayForOfflinePopup = offline->MinDelay;
    maxDelayForOfflinePopup = offline->MaxDelay;
    minRewardForOffline = offline->MinReward;
    upgradeOfflineMultiplier = offline->UpgradeMultiplier;
  }
  if (const auto flying = ReadConfig<FlyingPopupConfig>("FlyingPopupConfig", FlyingPopupConfigJson)) {
    minFlyingMoneyMultiplier = flying->MinFlyingMoneyMultiplier;
    maxFlyingMoneyMultiplier = flying->MaxFlyingMoneyMultiplier;
    finalFlyingMoneyMultiplier = flying->FinalMultiplier;
  }
}

void ProposalManager::Tick(float dt) {
  if (freeChestTimer_) freeChestTimer_->UpdateTimer(dt);
}

// ---- the free chest, and a second one for a video ----
MenuScreenProposalType ProposalManager::MenuProposalType() const {
  return GiftManager::Instance()->IsDailyGiftAvailable() ? MenuScreenProposalType::DailyGift
                                                         : MenuScreenProposalType::FreeChest;
}
bool ProposalManager::IsMenuScreenProposalsAvailable() const {
  const auto tutorial = TutorialManager::Instance();
  return tutorial->IsUpgradeTutorialActive() || tutorial->IsUpgradeTutorialFinished();
}
void ProposalManager::InitNewFreeChestTimer(float seconds) {
  freeChestTimer_.emplace(seconds);
  freeChestCountdown_ = freeChestTimer_->OnTimerChanged.Subscribe([](int secondsLeft) {
    if (secondsLeft == 0)
      OnFreeChestStateChange.Raise(true);
    else
      OnFreeChestTimerTimeChange.Raise(secondsLeft);
  });
  OnFreeChestStateChange.Raise(!freeChestTimer_->IsActive());
}
void ProposalManager::OnFreeChestClicked() {
  const auto screens = GUIScreenManager::Instance();
  if (!IsFreeChestAvailable() || !screens->HasScreen(GUIScreenType::Roulette)) return;
  lastFreeChestTime_ = DateTime::Now();
  screens->HideCurrentAndShow(GUIScreenType::Roulette, "click_free_chest", {}, {.isNeedSwitchPlane = true});
  InitNewFreeChestTimer(secondsBetweenFreeChestProposals);
  isSecondChestDue_ =
      inGameAbTestData_ && StatisticsManager::Instance()->MatchesCount() >= inGameAbTestData_->minLevelForVideoShowing;
}
void ProposalManager::GUIScreen_OnHide(GUIScreenType screenType) {
  if (screenType != GUIScreenType::Roulette || !std::exchange(isSecondChestDue_, false)) return;
  GUIPopupManager::Instance()->ShowPopup(GUIPopupType::SecondChest, "close_roulete", {.isDuplicationAllowed = true});
}

// ---- coins after a match ----
float ProposalManager::FlyingMoneyMultiplier() const {
  const float share = Clamp01(flyingMoneyMultiplierCurve(UpgradeManager::Instance()->UpgradesCompletnessFactor()));
  return finalFlyingMoneyMultiplier * Lerp(minFlyingMoneyMultiplier, maxFlyingMoneyMultiplier, share);
}
void ProposalManager::ClaimMoneyFlyingCoins(bool isCoinsMultiplied) {
  flyingCoinsMultiplierDeniedCount_ = isCoinsMultiplied ? 0 : flyingCoinsMultiplierDeniedCount_ + 1;
}
GUIMoneyPopupMultiplierType ProposalManager::CalculateMoneyPopupMultiplierType(GUIPopupType popupType) const {
  if (popupType == GUIPopupType::MoneyFlying) return GUIMoneyPopupMultiplierType::X2;
  if (popupType != GUIPopupType::MoneyOffline) return GUIMoneyPopupMultiplierType::None;
  const bool isOnline = NetworkReachabilityHandler::Instance().NetworkStatus() != NetworkReachability::NotReachable;
  return isOnline ? GUIMoneyPopupMultiplierType::X4 : GUIMoneyPopupMultiplierType::X8;
}

// ---- coins after an absence ----
float ProposalManager::OfflineReward() const {
  const float most = UpgradeManager::Instance()->OfflineEarningUpgradesPrice() * upgradeOfflineMultiplier;
  const float span = maxDelayForOfflinePopup - minDelayForOfflinePopup;
  const auto away = static_cast<float>(SecondsOf(timeOffline_));
  const float share = span == 0 ? 0 : Clamp01((away - minDelayForOfflinePopup) / span);
  const float reward = most * share + static_cast<float>(SkippedMoneyForOfflineReward);
  return reward < minRewardForOffline ? minRewardForOffline : std::min(reward, most);
}
void ProposalManager::TryShowOfflineRewardPopup() {
  const auto popups = GUIPopupManager::Instance();
  if (StatisticsManager::Instance()->MatchesCount() < minMatchesForOfflinePopup || !customAdvertisingManager_ ||
      customAdvertisingManager_->IsFullScreenAdShowing() || popups->IsPopupActive(GUIPopupType::MoneyOffline))
    return;
  if (SecondsOf(timeOffline_) < minDelayForOfflinePopup && SkippedMoneyForOfflineReward <= 0) return;
  customAdvertisingManager_->HideBanner();
  popups->ShowPopup(GUIPopupType::MoneyOffline, "game_suspended",
                    {.onFinished = [ads = customAdvertisingManager_](GUIControl*) { ads->ShowBanner(); }});
}

// ---- a level for a video ----
void ProposalManager::ClaimVideoUpgrade() {
  CustomPrefs::SetInt(kLastVideoUpgradeKey, StatisticsManager::Instance()->MatchesCount());
  RecalculateVideoUpgradeAvailability();
}
void ProposalManager::RecalculateVideoUpgradeAvailability() {
  const int matches = StatisticsManager::Instance()->MatchesCount();
  const int between = matchesBetweenVideoUpgradeButton, period = between + matchesLastingVideoUpgradeButton;
  const int last = CustomPrefs::GetInt(kLastVideoUpgradeKey, minMatchesForVideoUpgradeButton - between);
  const int phase = period >= 1 ? (matches - last) % period : 0;
  if (!inGameAbTestData_ || matches < inGameAbTestData_->minLevelForVideoShowing || phase < between) {
    CurrentVideoUpgradeType = UpgradeType::None;
  } else if (!IsVideoUpgradeAvailable()) {
    const auto upgrades = UpgradeManager::Instance();
    const UpgradeInfo* upgrade = upgrades->GetRandomUpgradeReward();
    CurrentVideoUpgradeType = upgrade ? upgrade->Type() : Random::Pick(upgrades->MenuUpgradesOrder());
  }
}

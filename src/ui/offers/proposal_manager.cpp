/*
 * Decides which offers appear around matches and what they pay: the menu's proposal, the timed
 * free chest, popups at launch, after a match or an absence, flight coins and the video upgrade.
 * OnEnable ties this to game events, and many handlers just store a value or a due flag that a
 * later event, a getter or Tick picks up. Flight coins, for example, are stored when the flight
 * ends and paid at the next preload unless they have been forgotten by then. Readable remote texts
 * replace the built-in tuning values before the handlers are registered.
 */
#include "ui/offers/proposal_manager.h"

#include "core/gui/gui_popup_manager.h"
#include "core/gui/gui_screen_manager.h"
#include "core/platform/network_reachability_handler.h"
#include "core/platform/store_page.h"
#include "economy/ads/custom_advertising_manager.h"
#include "economy/ads/in_game_ab_test_data.h"
#include "economy/gifts/gift_manager.h"
#include "economy/record/statistics_manager.h"
#include "economy/roulette/roulette_manager.h"
#include "economy/upgrades/upgrade_manager.h"
#include "engine/math/random.h"
#include "engine/reflect/outside_text.h"
#include "engine/scene/services.h"
#include "gameplay/game_manager.h"
#include "gameplay/level/level.h"
#include "gameplay/tutorial_manager.h"
#include "services/remote_config/remote_config_service.h"
#include "ui/menu/gui_proposal_control.h"
#include "ui/menu/menu_screen.h"
#include "ui/offers/social_manager.h"
#include "ui/story/force_update_popup.h"

template struct Registered<ProposalManager>;

namespace {
constexpr int kCoinsForTutorial = 800;  // what the lesson on upgrades needs
constexpr auto kLastVideoUpgradeKey = "last_match_number_with_claimed_video_gift";

struct OfflinePopupConfig {
  float MinDelay = 0, MaxDelay = 0, MinReward = 0, UpgradeMultiplier = 0;
  REFLECT(OfflinePopupConfig, (MinDelay, .min = 0), (MaxDelay, .min = 0), (MinReward, .min = 0),
          (UpgradeMultiplier, .min = 0))
};
// A default config opens nothing: TryShowLaunchPopup stops at type None, and also when either
// number is below 1.
struct PopupConfig {
  GUIPopupType type = GUIPopupType::None;
  int maxDailyShow = 0, sessionInterval = 0;
  REFLECT(PopupConfig, type, maxDailyShow, sessionInterval)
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

// What may be opened from outside: nothing that pays, sells or interrupts a flight, and no request that
// leads nowhere.
bool CanBeLaunched(GUIPopupType type) {
  using enum GUIPopupType;
  static constexpr std::array kRefused = {SecondChest,
                                          MoneyOffline,
                                          Bit,
                                          MoneyFlying,
                                          BitsChoosingPopup,
                                          Pause,
                                          GameChest,
                                          BoosterAcquire,
                                          BoosterAcquireTutorial,
                                          BitsUpgradingPopup,
                                          BitsUpgradingTutorialInfoPopup};
  // These two and the two below are decided by their link alone; HasPopup isn't asked for them.
  if (type == RateUs || type == Invite) return StorePage::IsKnown();
  if (type == Like || type == Comment) return !SocialManager::SocialUrlLink().empty();
  return std::ranges::find(kRefused, type) == kRefused.end() && GUIPopupManager::Instance()->HasPopup(type);
}
}  // namespace

// Each of these may be null, and the features that need one are then left out.
void ProposalManager::Construct(Services& services) {
  customAdvertisingManager_ = services.Find<CustomAdvertisingManager>();
  remoteConfigService_ = services.Find<RemoteConfigService>();
  inGameAbTestData_ = services.Find<InGameAbTestData>();
}

void ProposalManager::OnEnable() {
  if (remoteConfigService_) remoteConfigService_->Bind(*this);
  // Follows Bind because the texts parsed here are themselves members with a remote key.
  ApplyRemoteConfigs();
  Listen(GameManager::OnGamePreLoad, [this] {
    PayFlyingCoins();
    ContinueFreeChestTimer();
    ResetProposalCounters();
  });
  // Acts on the return to the game, not on leaving it. The absence is stored before the popups are
  // tried, since the offline reward is computed from it. A return from the background stops after
  // that; only an application start goes on to the popups, the offline reward first.
  Listen(GameManager::OnGameSuspend, [this](bool isEnteredBackground, bool isStartApplication, TimeSpan interval) {
    if (isEnteredBackground || GameManager::Instance()->IsPersonalDataRemovingInProgress()) return;
    if (!IsFreeChestAvailable()) ContinueFreeChestTimer();
    timeOffline_ = interval;
    if (!isStartApplication) return;
    TryShowOfflineRewardPopup();
    TryShowLaunchPopup();
  });
  Listen(GameManager::OnGamePostLoad, &ProposalManager::RequestHistoryScreen);
  Listen(LevelEvents::OnLevelStateChanged, [this](LevelState state, Vec2) {
    if (state == LevelState::MainMenu) RequestForceUpdateScreen();
    if (state == LevelState::Finish) CustomPrefs::Save();
  });
  // The multiplier is taken when the flight ends, so upgrades bought later don't change the sum.
  // The cast drops the fraction: 1001 metres at 0.5 give 500 coins.
  Listen(Level::OnFlightEnded,
         [this](float distance) { flyingCoins_ = static_cast<int>(distance * FlyingMoneyMultiplier()); });
  Listen(Level::OnFinishedMatchLeft, &ProposalManager::ShowProposalPopup);
  Listen(TutorialManager::OnUpgradeTutorialFinished, [this] {
    // The flag is set by ShowProposalPopup when a match was left during the lesson. Clearing it
    // while reading makes the delayed popup come once.
    if (std::exchange(isProposalPopupDue_, false)) ChooseProposalPopup();
  });
  Listen(MenuScreen::OnProposalShow, &ProposalManager::OnProposalShowed);
  Listen(GUIProposalControl::OnFreeChestClicked, &ProposalManager::OnFreeChestClicked);
  Listen(GUIScreen::OnHide, [this](GUIScreen& screen) { GUIScreen_OnHide(screen.screenType); });
  Listen(StatisticsManager::OnMatchesCountChanged, [this] { RecalculateVideoUpgradeAvailability(); });
  // The value is stored between runs, so one left by an earlier run is dropped here.
  LastMenuProposalType = MenuScreenProposalType::None;
}

// ---- popups that come by themselves ----
namespace {
// Shared by the history, preview and forced update requests, so that they open under the same
// flags.
void OpenAtOnce(GUIPopupType type, const char* reason) {
  GUIPopupManager::Instance()->ShowPopup(
      type, reason, {.isOverlayedPopup = true, .isDuplicationAllowed = true, .isImmediately = true});
}
}  // namespace
void ProposalManager::RequestHistoryScreen() {
  if (StatisticsManager::Instance()->IsHistoryAvailable) OpenAtOnce(GUIPopupType::History, "first_launch");
}
void ProposalManager::RequestPreviewScreens() { OpenAtOnce(GUIPopupType::PreviewScreens, "first_launch"); }
void ProposalManager::RequestForceUpdateScreen() {
  // Asked at each entry to the main menu. The service is tested before CheckVersion is called on
  // it, so without a service no update is demanded.
  if (isForceUpdatePopupEnabled && !ForceUpdatePopup::IsShowed && remoteConfigService_ &&
      remoteConfigService_->CheckVersion() != CurrentUpdateType::OK)
    OpenAtOnce(GUIPopupType::ForceUpdatePopup, "force_update");
}

// Each text replaces its whole group of values or, when it can't be read, none of them. The
// minimum and maximum of a range therefore come from the same source.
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
  // The banner waits until no popup at all is active, not just the one that hid it. The manager
  // needs no null check here, because ShowWithoutBanner sets the flag only when there is one.
  if (!isBannerHidden_ || GUIPopupManager::Instance()->IsAnyPopupActive()) return;
  isBannerHidden_ = false;
  customAdvertisingManager_->ShowBanner();
}

// ---- the menu's offer ----
MenuScreenProposalType ProposalManager::MenuProposalType() {
  // Basic proposals go first, then the first available special one, then the default, which is
  // returned without a check of its availability. Asking uses up no turn, though it may refill the
  // counters.
  if (const auto basic = AvailableBasicProposal(); basic != MenuScreenProposalType::None) return basic;
  for (const auto special : specialProposalsAvailabilityInfos)
    if (IsProposalAvailable(special)) return special;
  return defaultMenuScreenProposalType;
}
bool ProposalManager::IsProposalAvailable(MenuScreenProposalType type) const {
  // The daily gift and the free chest are the two types that can be available; for others the
  // answer is false.
  if (type == MenuScreenProposalType::DailyGift) return GiftManager::Instance()->IsDailyGiftAvailable();
  return type == MenuScreenProposalType::FreeChest && IsFreeChestAvailable();
}
// The first whose turn it is. When all that are there have had theirs, it starts anew.
MenuScreenProposalType ProposalManager::AvailableBasicProposal() {
  auto& infos = basicProposalsAvailabilityInfos;
  const auto isAvailable = [this](const auto& info) { return IsProposalAvailable(info.proposalType); };
  const auto isNext = [&](const auto& info) { return info.matchesCountShowingOnScreenLeft > 0 && isAvailable(info); };
  // Refills also when the turns left belong only to proposals that aren't available now. Say the
  // gift has 2 turns and the chest 1, both available: the menu shows gift, gift, chest, then all
  // stand at 0 and the gift begins again. If the gift is gone with turns left, the chest gets its
  // turn back as soon as it has used it.
  if (std::ranges::none_of(infos, isNext)) ResetProposalCounters();
  // Searched again because the refill may have changed the answer. With at least 1 turn for each
  // entry, finding nothing now means that none is available.
  const auto next = std::ranges::find_if(infos, isNext);
  return next == infos.end() ? MenuScreenProposalType::None : next->proposalType;
}
void ProposalManager::ResetProposalCounters() {
  for (auto& info : basicProposalsAvailabilityInfos)
    info.matchesCountShowingOnScreenLeft = info.matchesCountShowingOnScreen;
}
// A turn is used up here, when the menu reports the proposal as shown, and not when it is chosen.
// Types outside the basic list have no counter and are ignored.
void ProposalManager::OnProposalShowed(MenuScreenProposalType type) {
  auto& infos = basicProposalsAvailabilityInfos;
  const auto shown = std::ranges::find(infos, type, &MenuScreenProposalAvailabilityInfo::proposalType);
  if (shown != infos.end()) --shown->matchesCountShowingOnScreenLeft;
}

// ---- the free chest, and a second one for a video ----
DateTime ProposalManager::NextFreeChestDate() const {
  return lastFreeChestTime_.Get() + std::chrono::seconds(static_cast<int>(secondsBetweenFreeChestProposals));
}
bool ProposalManager::IsMenuScreenProposalsAvailable() const {
  const auto tutorial = TutorialManager::Instance();
  return tutorial->IsUpgradeTutorialActive() || tutorial->IsUpgradeTutorialFinished();
}
// From the stored time: the game had ended, or stood still in a minimised window.
void ProposalManager::ContinueFreeChestTimer() {
  const DateTime now = DateTime::Now();
  // Without this the difference below would be negative and the wait longer than a full period.
  if (lastFreeChestTime_ > now) lastFreeChestTime_ = now;  // taken while the clock was ahead
  // With 3600 seconds between chests, one taken 1000 seconds ago leaves 2600. One taken 5000
  // seconds ago gives -1400, which is raised to 0.
  const double left = secondsBetweenFreeChestProposals - SecondsOf(now - lastFreeChestTime_.Get());
  InitNewFreeChestTimer(static_cast<float>(std::max(0., left)));
}
// Replaces the running timer and its subscription, so one countdown reports at a time. The seconds
// are what is left, which is a full period only after a click.
void ProposalManager::InitNewFreeChestTimer(float seconds) {
  freeChestTimer_.emplace(seconds);
  freeChestCountdown_ = freeChestTimer_->OnTimerChanged.Subscribe([](int secondsLeft) {
    if (secondsLeft == 0)
      OnFreeChestStateChange.Raise(true);
    else
      OnFreeChestTimerTimeChange.Raise(secondsLeft);
  });
  // The subscription tells of later changes only, so listeners get the present state here: false
  // while the timer runs, true when there is nothing to wait for.
  OnFreeChestStateChange.Raise(!freeChestTimer_->IsActive());
}
void ProposalManager::OnFreeChestClicked() {
  const auto screens = GUIScreenManager::Instance();
  // Checked before anything changes, so a click that can't open the roulette doesn't cost the
  // player the chest.
  if (!IsFreeChestAvailable() || !screens->HasScreen(GUIScreenType::Roulette)) return;
  // Stored so that ContinueFreeChestTimer can work out the rest of the wait after a restart.
  lastFreeChestTime_ = DateTime::Now();
  RouletteManager::Instance()->KeepLeastPrize();
  screens->HideCurrentAndShow(GUIScreenType::Roulette, "click_free_chest", {}, {.isNeedSwitchPlane = true});
  InitNewFreeChestTimer(secondsBetweenFreeChestProposals);
  // Only noted here; GUIScreen_OnHide offers the second chest once the roulette closes. Without
  // the test data it is never due.
  isSecondChestDue_ =
      inGameAbTestData_ && StatisticsManager::Instance()->MatchesCount() >= inGameAbTestData_->minLevelForVideoShowing;
}
void ProposalManager::GUIScreen_OnHide(GUIScreenType screenType) {
  // The screen type is tested first, so that another screen's closing doesn't clear the flag.
  if (screenType != GUIScreenType::Roulette || !std::exchange(isSecondChestDue_, false)) return;
  GUIPopupManager::Instance()->ShowPopup(GUIPopupType::SecondChest, "close_roulete", {.isDuplicationAllowed = true});
}

// ---- popups ----
bool ProposalManager::IsFeedbackProposalAvailable() const {
  const auto death =
      static_cast<FlyingCharacterDeathType>(StatisticsManager::Instance()->LastFlyingCharacterDeathType.Get());
  return death == FlyingCharacterDeathType::Slide || death == FlyingCharacterDeathType::Eaten;
}
void ProposalManager::ShowProposalPopup() {
  // A popup would get in the way of the lesson, so it is put off until OnUpgradeTutorialFinished.
  if (TutorialManager::Instance()->IsUpgradeTutorialActive())
    isProposalPopupDue_ = true;
  else
    ChooseProposalPopup();
}
void ProposalManager::ChooseProposalPopup() {
  // Made at the first use, with copies of the priorities and the cooldown. Values that change
  // after that don't reach it.
  if (!proposalPopupsController_) proposalPopupsController_.emplace(popupsPriority, RateUsPopupCooldown);
  proposalPopupsController_->ShowProposalPopup();
}
int ProposalManager::GetSocialRewardValue(GUIPopupType popupType) const {
  // A popup without an entry in the list is worth 0 gems.
  const auto reward = std::ranges::find(socialRewardsInfoList, popupType, &SocialRewardsInfo::popupType);
  return reward == socialRewardsInfoList.end() ? 0 : reward->gemsRewardValue;
}

// The banner comes back once no popup is open, also when this one was refused.
void ProposalManager::ShowWithoutBanner(GUIPopupType popupType, const std::string& reason) {
  if (customAdvertisingManager_) {
    customAdvertisingManager_->HideBanner();
    isBannerHidden_ = true;
  }
  GUIPopupManager::Instance()->ShowPopup(popupType, reason);
}
void ProposalManager::TryShowLaunchPopup() {
  if (!NetworkReachabilityHandler::IsOnline()) return;
  const auto config = ReadConfig<PopupConfig>("LaunchPopupConfig", LaunchPopupConfig);
  // A text can be read and still name no type, which means no popup and needs no warning.
  if (!config || config->type == GUIPopupType::None) return;
  if (!CanBeLaunched(config->type)) return LogWarning("{} is no popup to start the game with", NameOf(config->type));
  const auto record = StatisticsManager::Instance();
  record->LaunchPopupDailyShowCount = 0;  // these popups have no date from which a day would count
  // The interval is tested before it divides, so 0 can't reach the remainder. An interval of 3
  // lets sessions 3, 6 and 9 through.
  if (config->maxDailyShow < 1 || config->sessionInterval < 1 || record->SessionsCount() % config->sessionInterval != 0)
    return;
  ShowWithoutBanner(config->type, "game_launched");
  record->LaunchPopupDailyShowCount += 1;
}

// ---- coins after a match ----
float ProposalManager::FlyingMoneyMultiplier() const {
  // The clamp keeps a curve that overshoots within the two multipliers. With 0.5 and 1.5, a share
  // of 0.25 and a final multiplier of 2, a metre brings 2 * 0.75 = 1.5 coins.
  const float share = Clamp01(flyingMoneyMultiplierCurve(UpgradeManager::Instance()->UpgradesCompletnessFactor()));
  return finalFlyingMoneyMultiplier * Lerp(minFlyingMoneyMultiplier, maxFlyingMoneyMultiplier, share);
}
int ProposalManager::FlyingCoins() const {
  // Turns kNone into 0, so callers don't see the marker.
  const int coins = std::max(0, flyingCoins_.Get());
  // The lesson on upgrades comes next. At a start it isn't active yet.
  const auto tutorial = TutorialManager::Instance();
  if (!tutorial->IsAmazingHitTutorialFinished() || tutorial->IsUpgradeTutorialFinished()) return coins;
  // Tops the sum up so that the player can afford the lesson. Someone who holds 350 coins and
  // earned 300 gets 800 - 350 = 450; someone who holds 800 or more gets just what was earned.
  return std::max(coins, kCoinsForTutorial - static_cast<int>(StatisticsManager::Instance()->Coins()));
}
void ProposalManager::PayFlyingCoins() {
  // A stored 0 is not kNone: that flight earned nothing, but it may still be topped up for the
  // lesson.
  if (flyingCoins_ == kNone) return;
  const auto coins = static_cast<float>(FlyingCoins());
  // The sum has to be read before this line, and forgetting it before the payment keeps the same
  // flight from being paid twice.
  ForgetFlyingCoins();
  StatisticsManager::Instance()->AddCoins(coins, "reward_flying", "action_reward");
}
// Pays nothing and leaves the stored coins alone. It counts refusals in a row, and one acceptance
// sets the count back to 0.
void ProposalManager::ClaimMoneyFlyingCoins(bool isCoinsMultiplied) {
  flyingCoinsMultiplierDeniedCount_ = isCoinsMultiplied ? 0 : flyingCoinsMultiplierDeniedCount_ + 1;
}
GUIMoneyPopupMultiplierType ProposalManager::CalculateMoneyPopupMultiplierType(GUIPopupType popupType) const {
  if (popupType == GUIPopupType::MoneyFlying) return GUIMoneyPopupMultiplierType::X2;
  if (popupType != GUIPopupType::MoneyOffline) return GUIMoneyPopupMultiplierType::None;
  const bool isOnline = NetworkReachabilityHandler::IsOnline();
  return isOnline ? GUIMoneyPopupMultiplierType::X4 : GUIMoneyPopupMultiplierType::X8;
}

// ---- coins after an absence ----
float ProposalManager::OfflineReward() const {
  const float most = UpgradeManager::Instance()->OfflineEarningUpgradesPrice() * upgradeOfflineMultiplier;
  const float span = maxDelayForOfflinePopup - minDelayForOfflinePopup;
  const auto away = static_cast<float>(SecondsOf(timeOffline_));
  // Equal delays would divide by zero, so the share is then 0 and the reward rests on the skipped
  // money and the minimum. With delays of 30 and 130 seconds, an absence of 80 gives a share of
  // 0.5.
  const float share = span == 0 ? 0 : Clamp01((away - minDelayForOfflinePopup) / span);
  const float reward = most * share + static_cast<float>(SkippedMoneyForOfflineReward);
  // The minimum is tested first, so a sum below it becomes the minimum even where the cap is
  // lower. With a cap of 1000, a share of 0.5 and 200 skipped coins the reward is 700; with 600
  // skipped it would be 1100 and is cut to 1000.
  return reward < minRewardForOffline ? minRewardForOffline : std::min(reward, most);
}
// Without an advertising manager there is no offline popup, and the null test has to stay ahead of
// the call on it.
bool ProposalManager::IsOfflineEarningPopupAvailable() const {
  return StatisticsManager::Instance()->MatchesCount() >= minMatchesForOfflinePopup && customAdvertisingManager_ &&
         !customAdvertisingManager_->IsFullScreenAdShowing() &&
         !GUIPopupManager::Instance()->IsPopupActive(GUIPopupType::MoneyOffline);
}
void ProposalManager::TryShowOfflineRewardPopup() {
  // Money skipped the last time makes the popup due even after a short absence.
  const bool isDue = SecondsOf(timeOffline_) >= minDelayForOfflinePopup || SkippedMoneyForOfflineReward > 0;
  if (isDue && IsOfflineEarningPopupAvailable()) ShowWithoutBanner(GUIPopupType::MoneyOffline, "game_suspended");
}

// ---- a level for a video ----
void ProposalManager::ClaimVideoUpgrade() {
  // Stored before the recalculation, which reads it back. The phase then starts at 0, so with
  // matches set between offers the button goes away at once.
  CustomPrefs::SetInt(kLastVideoUpgradeKey, StatisticsManager::Instance()->MatchesCount());
  RecalculateVideoUpgradeAvailability();
}
void ProposalManager::RecalculateVideoUpgradeAvailability() {
  const int matches = StatisticsManager::Instance()->MatchesCount();
  const int between = matchesBetweenVideoUpgradeButton, period = between + matchesLastingVideoUpgradeButton;
  // Before the first claim this stands in for one, placed so that the first offer falls on the
  // minimum match.
  const int last = CustomPrefs::GetInt(kLastVideoUpgradeKey, minMatchesForVideoUpgradeButton - between);
  // With a minimum of 5, 3 matches between and 2 lasting, last is 2. Matches 5 and 6 give phases 3
  // and 4 and show the offer, 7 gives 0 and hides it, and 10 shows it again. A claim at 5 moves
  // the next offer to 8. A period below 1 would be no divisor, so the phase is then 0.
  const int phase = period >= 1 ? (matches - last) % period : 0;
  if (!inGameAbTestData_ || matches < inGameAbTestData_->minLevelForVideoShowing || phase < between) {
    CurrentVideoUpgradeType = UpgradeType::None;
  } else if (!IsVideoUpgradeAvailable()) {
    // Reached only when no type is set, so an offer keeps its upgrade for as long as it lasts
    // instead of changing with each match.
    const auto upgrades = UpgradeManager::Instance();
    const UpgradeInfo* upgrade = upgrades->GetRandomUpgradeReward();
    // When no upgrade is returned, a type is drawn from the menu's list.
    CurrentVideoUpgradeType = upgrade ? upgrade->Type() : Random::Pick(upgrades->MenuUpgradesOrder());
  }
}

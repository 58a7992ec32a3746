/*
 * Offers a coin reward, plain or multiplied, and pays it once for each Show. Show works out the
 * amount and the multiplier and stores the reward for later; the claim buttons lead, directly or
 * through a video, to PayReward, which forgets the stored reward and adds the coins. Show clears
 * isRewardClaimed_ and the first payment sets it, which turns away later claims. Subclasses change
 * the amount, the clearing and the buttons through virtual methods.
 */
#include "ui/popups/money_offline_popup.h"

#include "core/gui/gui_manager.h"
#include "core/gui/gui_screen_manager.h"
#include "core/keys/particle_system_keys.h"
#include "core/util/common_utility.h"
#include "core/util/localization_manager.h"
#include "economy/ads/custom_advertising_manager.h"
#include "economy/ads/in_game_ab_test_data.h"
#include "economy/record/statistics_manager.h"
#include "engine/scene/services.h"
#include "gameplay/game_manager.h"
#include "ui/screens/universal_screen.h"

template struct Registered<MoneyOfflinePopup>;

void MoneyOfflinePopup::Construct(Services& services) {
  customAdvertisingManager_ = &services.Get<CustomAdvertisingManager>();
  inGameAbTestData_ = &services.Get<InGameAbTestData>();
}

void MoneyOfflinePopup::OnEnable() {
  GUIPopup::OnEnable();
  Listen(claimButton->clicked, [this] { ClaimButton_OnClick(); });
  Listen(claimXButton->clicked, [this] { ClaimXButton_OnClick(); });
  Listen(GameManager::OnGameSuspend, [this](bool isEnteredBackground, bool, TimeSpan) {
    // Only the way into the background stores the reward; the return does nothing here.
    if (isEnteredBackground) KeepRewardForLater();
  });
  Listen(popupAnimation->Player().event, [this](const Clip&, const std::string& event) {
    // The burst hangs on a named event of the animation, so it stays in step if the clip is
    // retimed.
    if (event == popupAnimationEffectEvent)
      ParticleSystemManager::Instance()->PlaySystemOnce(ParticleSystemKeys::GRAIL_GOLD,
                                                        popupAnimationEffectTransform.Get());
  });
}

void MoneyOfflinePopup::Show(const ShowRequest& request) {
  GUIPopup::Show(request);
  // Has to be known before InitializeMultipliedCoins, which picks the multiplier by it.
  IsAdFreePopup = StatisticsManager::Instance()->MatchesCount() < inGameAbTestData_->minLevelForVideoShowing;
  videoMark->SetActive(!IsAdFreePopup);
  // Read now, because KeepRewardForLater may overwrite the stored amount at the end of this
  // method. The plain claim passes it on.
  skippedBefore_ = ProposalManager::Instance()->SkippedMoneyForOfflineReward;
  // The order matters: the multiplied sum is derived from Coins, and the labels show both.
  Coins = CalculateCoins();
  InitializeMultipliedCoins();
  claimLabel->UpdateCoins(Coins);
  claimXLabel->SetText(fmt::format("{} {}", LocalizationManager::FormatNumber(MultipliedCoins), Texts::Coin));
  popupAnimation->Play("appear", false);
  popupAnimation->Queue("idle", true);
  sparkles_.Play(ParticleSystemKeys::POPUP_OFFLINE_SPARKLES, *sparkleEffectParentTransform);
  // Cleared before the next call, since KeepRewardForLater stores nothing for a claimed reward.
  isRewardClaimed_ = false;
  KeepRewardForLater();  // the game may be killed, and the absence is over
}
void MoneyOfflinePopup::Hide(const HideRequest& request) {
  sparkles_.Stop();
  GUIPopup::Hide(request);
}

// ---- how much ----
int MoneyOfflinePopup::CalculateCoins() const { return static_cast<int>(ProposalManager::Instance()->OfflineReward()); }
// The result points into multipliersInfos, so it holds only while that list is unchanged. It is
// null for a type that is not listed.
const CoinsMultiplierInfo* MoneyOfflinePopup::FindMultiplier(GUIMoneyPopupMultiplierType type) const {
  const auto found = std::ranges::find(multipliersInfos, type, &CoinsMultiplierInfo::type);
  return found == multipliersInfos.end() ? nullptr : &*found;
}
// The better of what was offered the last time and what is offered now.
void MoneyOfflinePopup::InitializeMultipliedCoins() {
  using enum GUIMoneyPopupMultiplierType;
  const auto proposals = ProposalManager::Instance();
  // An ad-free popup has a fixed type, X2 after a flight and X4 otherwise. The others start from
  // the type stored with a reward that was not taken.
  const auto wanted = !IsAdFreePopup                           ? proposals->SkippedOfflineMultiplierType.Get()
                      : popupType == GUIPopupType::MoneyFlying ? X2
                                                               : X4;
  const auto offered = IsAdFreePopup ? None : proposals->CalculateMoneyPopupMultiplierType(popupType);
  const auto *info = FindMultiplier(wanted), *candidate = FindMultiplier(offered);
  // A stored multiplier of 2 gives way to an offered 4, while a stored 6 stays. At equal values
  // the stored one is kept. With 150 coins, a multiplier of 4 makes 600.
  if (candidate && (!info || info->multiplier < candidate->multiplier)) info = candidate;
  if (!info) return CustomDebug::LogWarning("Can't find popup info for type {}", NameOf(wanted));
  multiplierType_ = info->type;
  multiplierLabel->SetText(fmt::format("x{}", info->multiplier));
  MultipliedCoins = Coins * info->multiplier;
}

// ---- payment ----
bool MoneyOfflinePopup::PayReward(int coins, const std::string& reason) {
  // Tests and sets the flag in one step, before anything is paid, so a second click or a late
  // video callback gets false and no coins.
  if (std::exchange(isRewardClaimed_, true)) return false;
  auto* bar = GUIScreenManager::Instance()->ScreenByType<UniversalScreen>(GUIScreenType::Universal);
  // Coins fly only if the bar exists and there is something to pay. Otherwise there is nothing to
  // wait for, and the popup hides at once.
  const bool isSeen = bar && coins > 0;
  if (isSeen) bar->ReceiveCoins(coins, popupAnimation->GetNode().WorldPosition());
  ForgetReward();  // first: whoever hears of the payment may write the preferences
  StatisticsManager::Instance()->AddCoins(static_cast<float>(coins), reason, "action_reward");
  isSeen ? Start(HideAfterCoins()) : Hide();
  return true;
}
Task<> MoneyOfflinePopup::HideAfterCoins() {
  GUIManager::InputDisable(this);
  // Waits as long as the coins fly, in unscaled time, so a slowed or paused game does not hold the
  // popup open.
  co_await UnscaledDelay(UniversalScreen::kCoinsFlight);
  Hide();
}
void MoneyOfflinePopup::GetVideoReward(const std::string& reason) {
  // PayReward checks this too; here it keeps ResultPopUp from changing after the reward has been
  // paid.
  if (isRewardClaimed_) return;
  ResultPopUp = "get";
  PayReward(MultipliedCoins, reason);
}
void MoneyOfflinePopup::ClaimButton_OnClick() {
  // Checked ahead of PayReward, so that a second click does not write the skipped amount again.
  if (isRewardClaimed_) return;
  ProposalManager::Instance()->SkippedMoneyForSoftCurrencyChangeEvent = skippedBefore_;
  PayReward(Coins, "reward_offline");
}
void MoneyOfflinePopup::ClaimXButton_OnClick() {
  constexpr auto kReason = "extra_reward_offline";
  if (IsAdFreePopup) return GetVideoReward(kReason);
  using enum GUIMoneyPopupMultiplierType;
  ShowVideo({{X2, "X2OfflineCoins"}, {X4, "X4OfflineCoins"}, {X6, "X6OfflineCoins"}, {X8, "X8OfflineCoins"}},
            [this] { GetVideoReward(kReason); });
}
// Runs the callback only if the video was watched. Input is off until the ad service answers and
// comes back on in either case, so the plain claim is still open to a player who broke off the
// video.
void MoneyOfflinePopup::ShowVideo(const std::map<GUIMoneyPopupMultiplierType, std::string>& placements,
                                  const std::function<void()>& watched) {
  GUIManager::InputDisable(this);
  // A multiplier that has no placement in the map is shown under "Default".
  const auto placement = placements.find(multiplierType_);
  customAdvertisingManager_->ShowVideo(
      [self = Ref<MoneyOfflinePopup>(this), watched](bool isWatched) {
        // The callers' callbacks capture the popup as a bare this, so they must not run once it is
        // gone.
        if (!self) return;
        GUIManager::InputEnable(self.Get());
        if (isWatched) watched();
      },
      placement == placements.end() ? "Default" : placement->second);
}

// ---- a reward that was not taken ----
void MoneyOfflinePopup::ForgetReward() const { SetSkippedMoney(0, GUIMoneyPopupMultiplierType::None); }
// Amount and multiplier are written together, so that the next Show can start from the multiplier
// that went with the reward. Popups that do not store rewards leave both alone.
void MoneyOfflinePopup::SetSkippedMoney(int value, GUIMoneyPopupMultiplierType multiplierType) const {
  if (!isNeedToStoreReward) return;
  const auto proposals = ProposalManager::Instance();
  proposals->SkippedMoneyForOfflineReward = value;
  proposals->SkippedOfflineMultiplierType = multiplierType;
}
// Called at the end of Show and when the game goes to the background. A claimed reward is not
// stored, or it could be paid again. While a full-screen ad is showing nothing is written, and
// what was stored before stays.
void MoneyOfflinePopup::KeepRewardForLater() {
  if (!isNeedToStoreReward || isRewardClaimed_ || customAdvertisingManager_->IsFullScreenAdShowing()) return;
  SetSkippedMoney(Coins, multiplierType_);
}

/*
 * Shows one deal either as open, with its claim button, or as resting, with a countdown and a
 * refresh button. Refresh reads the state anew from the shared data, on each TimersChecked event
 * and whenever the owner asks. A claim is merely announced through Claimed, and the owner carries
 * it out; the video is handled here.
 */
#include "ui/exchange/exchange_lot.h"

#include "core/keys/localization_keys.h"
#include "core/util/localization_manager.h"
#include "economy/ads/custom_advertising_manager.h"
#include "engine/scene/services.h"
#include "engine/time/clock.h"

template struct Registered<ExchangeLot>;

namespace {
std::string TimeText(TimeSpan left) {
  // Rounded up, so 0.4 seconds left still reads 00:01; 125 seconds give 02:05 and 3725 give
  // 01:02:05.
  const std::chrono::hh_mm_ss time(std::chrono::ceil<std::chrono::seconds>(left));
  const auto hours = time.hours().count();
  const auto rest = fmt::format("{:02}:{:02}", time.minutes().count(), time.seconds().count());
  return hours > 0 ? fmt::format("{:02}:{}", hours, rest) : rest;
}
}  // namespace

void ExchangeLot::Construct(Services& services) {
  data_ = &services.Get<ExchangeLotsData>();
  customAdvertisingManager_ = services.Find<CustomAdvertisingManager>();
}
void ExchangeLot::OnEnable() {
  Listen(claimButton->clicked, [this] {
    // Must be noted before the event, whose listeners may swap in the refresh button at once.
    claimedAt_ = Clock::Main().UnscaledNow();
    Claimed.Raise(*this);
  });
  Listen(refreshButton->clicked, &ExchangeLot::ShowReward);
  Listen(data_->TimersChecked, &ExchangeLot::Refresh);
}

void ExchangeLot::Init(const LotConfig& config, const IconSettings& iconSettings) {
  config_ = config;
  animationId_ = iconSettings.animationId;
  countText->SetText(LocalizationManager::GetTextWithNumber(LocalizationKeys::EXCHANGE_GEMS, config.gemsCount));
  priceText->SetText(LocalizationManager::FormatNumber(config.price));
  icon->texture = iconSettings.sprite;
  icon->GetNode().SetScale(Vec2{1, 1} * iconSettings.sizeMultiplier);
  Refresh();
}
void ExchangeLot::Refresh() {
  // No value means the deal is open, so the two buttons are never active together.
  const auto left = data_->TimeLeft(config_.id);
  timerPanel->SetActive(left.has_value());
  if (left) timerText->SetText(TimeText(*left));
  background->texture = left ? restingPicture : openPicture;
  icon->color = left ? restingIconColor : Color();
  claimButton->GetNode().SetActive(!left);
  refreshButton->GetNode().SetActive(left.has_value());
  refreshButton->SetInteractable(data_->RewardLotIsAvailable(config_.id));
}
void ExchangeLot::ShowReward() {
  constexpr double kSecondsOfADoubleTap = 0.8;  // it is meant for the price, which was in this place
  // claimedAt_ starts at -1, which lets a tap through even at time 0.
  if (Clock::Main().UnscaledNow() - claimedAt_ < kSecondsOfADoubleTap) return;
  // The lot may be gone when the video ends, so the callback holds its own copy of the config and
  // resets the timer regardless; just the redraw needs the lot.
  customAdvertisingManager_->ShowVideo(
      [self = Ref<ExchangeLot>(this), data = data_, lot = config_](bool isWatched) {
        if (!isWatched) return;
        data->ResetLotTimer(lot);
        if (self) self->Refresh();
      },
      "exchange");
}

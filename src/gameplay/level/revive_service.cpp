/*
 * Turns a revive offer into one awaited answer. ProcessRevive shows the screen and polls, while
 * Answer stores the player's choice and clears isPending_, which ends the wait. Accepted offers
 * raise the count that limits further ones and picks the price.
 */
#include "gameplay/level/revive_service.h"

#include "core/gui/gui_screen_manager.h"
#include "engine/time/waits.h"
#include "services/remote_config/remote_config_service.h"

Task<> ReviveService::Initialize() {
  remoteConfig_.Bind(*this);
  co_return;
}

bool ReviveService::IsReviveAvailable() const {
  return IsEnabled && currentReviveCount_ < Config.CountPerRun && !Config.RevivePrices.empty();
}

int ReviveService::GetPrice() const {
  const auto last = static_cast<int>(Config.RevivePrices.size()) - 1;
  // With prices 10 and 20 the first revive costs 10, the second and later ones 20.
  return last < 0 ? 0 : Config.RevivePrices[static_cast<std::size_t>(std::min(currentReviveCount_, last))];
}

void ReviveService::Answer(const ReviveParameters& answer) {
  if (!isPending_) return;
  answer_ = answer;
  isPending_ = false;
}

Task<ReviveParameters> ReviveService::ProcessRevive() {
  const auto screens = GUIScreenManager::Instance();
  if (!IsReviveAvailable() || !screens->HasScreen(GUIScreenType::Revive)) {
    OnRevived.Raise({});
    co_return ReviveParameters{};
  }
  if (isPending_) {  // the first caller counts and tells
    co_await Until([this] { return !isPending_; });
    co_return answer_;
  }
  isPending_ = true;
  bool wasShown = false;
  screens->ShowScreen(GUIScreenType::Revive, "revive");
  co_await Until([&] {
    if (!isPending_) return true;
    // Absence ends the offer only after the screen was seen once, so one that is slow to appear
    // doesn't cancel it.
    const bool isThere = screens && screens->ScreenByType(GUIScreenType::Revive);
    const bool isGone = wasShown && !isThere;  // whoever closed it: the offer is over
    wasShown = wasShown || isThere;
    return isGone;
  });
  // Still pending means no answer came; answer_ may then hold an earlier offer's yes and must be
  // cleared.
  if (std::exchange(isPending_, false)) answer_ = {};
  if (answer_.Result) ++currentReviveCount_;
  OnRevived.Raise(answer_);
  co_return answer_;
}

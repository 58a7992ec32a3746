/*
 * Shows or hides a promotion button by polling: each tick works out whether it should be seen and
 * flips it only when the answer changes. A tap opens a popup and reports it, and the end of that
 * popup brings the badge up to date. A stored flag remembers across runs that the button was once
 * tapped.
 */
#include "ui/menu/zivazad_button.h"

#include "core/gui/gui_popup_manager.h"
#include "core/platform/network_reachability_handler.h"
#include "core/prefs/stored.h"
#include "core/util/common_utility.h"
#include "economy/record/statistics_manager.h"
#include "engine/scene/services.h"
#include "meta/rewards/zivazad_analytics_sender.h"
#include "meta/rewards/zivazad_handler.h"

template struct Registered<ZivazadButton>;

namespace {
constexpr int kMatchesForReport = 3;
const Stored<bool> isButtonInteracted{"is_zivazad_button_clicked"};
}  // namespace

void ZivazadButton::Construct(Services& services) {
  zivazadHandler_ = &services.Get<ZivazadHandler>();
  zivazadDistanceProvider_ = &services.Get<ZivazadDistanceProvider>();
  zivazadAnalyticsSender_ = &services.Get<ZivazadAnalyticsSender>();
}
void ZivazadButton::OnCreate() {
  SetupVisibility(false);
  Listen(_button->clicked, &ZivazadButton::ShowZivazadPopup);
}

// A waiting code is enough by itself; goals to win one count only for a registered client.
bool ZivazadButton::HasCodes() const {
  return zivazadHandler_->IsCodeAvailable() ||
         (zivazadHandler_->IsClientRegistered() && zivazadDistanceProvider_->HasGoals());
}
void ZivazadButton::Tick(float) {
  // Switched off by the server, it stays until the network is lost.
  const bool canShow = isVisible_ || (zivazadHandler_->IsInitialized() && zivazadHandler_->IsZivazadEnabled());
  // Once shown, the button no longer depends on the handler's switch, but running out of codes
  // hides it just as a lost network does. To return it must pass the handler's checks again.
  if (isVisible_ != (canShow && HasCodes() && NetworkReachabilityHandler::IsOnline())) SetupVisibility(!isVisible_);
}
void ZivazadButton::SetupVisibility(bool isVisible) {
  isVisible_ = isVisible;
  CommonUtility::SetEnable(*_canvasGroup, isVisible);
  _button->GetNode().SetActive(isVisible);
  if (!isVisible) return;
  UpdateNotificationVisibility();
  // Asked once per appearance: a button that came up after 2 matches is not reported when the
  // third ends, only when it next appears.
  if (StatisticsManager::Instance()->MatchesFinished >= kMatchesForReport)
    zivazadAnalyticsSender_->AnalyticsZivazadIcon("show");
}
void ZivazadButton::UpdateNotificationVisibility() {
  // Lit until the first tap ever, and after that only while a code waits.
  _notification->SetActive(!isButtonInteracted || zivazadHandler_->IsCodeAvailable());
}

void ZivazadButton::ShowZivazadPopup() {
  isButtonInteracted = true;
  GUIPopupManager::Instance()->ShowPopup(GUIPopupType::Zoridud, "zivazad_button",
                                         {.onFinished =
                                              [self = Ref<ZivazadButton>(this)](GUIControl*) {
                                                // The button may be gone by the time the popup
                                                // finishes.
                                                if (self) self->UpdateNotificationVisibility();
                                              },
                                          .isDuplicationAllowed = true});
  zivazadAnalyticsSender_->SendPopup("zivazad", "menu", "show");
  zivazadAnalyticsSender_->AnalyticsZivazadIcon("click");
}

/*
 * Shows one of three groups: loading while there is no network, then either a code to copy or what
 * to do for one. Show starts Initialize, which waits for the connection and then calls
 * SetupGroups. That chooses the group by whether the handler has a code, and fixes the distance
 * that goes with the action reports from then on.
 */
#include "ui/popups/zivazad_popup.h"

#include "core/platform/network_reachability_handler.h"
#include "core/util/localization_manager.h"
#include "engine/platform/clipboard.h"
#include "engine/platform/links.h"
#include "engine/scene/services.h"
#include "engine/time/waits.h"
#include "engine/ui/markup.h"
#include "meta/rewards/zivazad_analytics_sender.h"
#include "meta/rewards/zivazad_handler.h"

template struct Registered<ZivazadPopup>;

void ZivazadPopup::Construct(Services& services) {
  zivazadHandler_ = &services.Get<ZivazadHandler>();
  zivazadRemoteConfig_ = &services.Get<ZivazadRemoteConfig>();
  zivazadDistanceProvider_ = &services.Get<ZivazadDistanceProvider>();
  zivazadAnalyticsSender_ = &services.Get<ZivazadAnalyticsSender>();
}
void ZivazadPopup::OnEnable() {
  GUIPopup::OnEnable();
  for (const auto& button : _playButtons) Listen(button->clicked, &ZivazadPopup::ReturnToMenu);
  Listen(_copyButton->clicked, &ZivazadPopup::CopyCode);
  SetupLinkButton(*_gameLinkButton, zivazadRemoteConfig_->GameLink);
  SetupLinkButton(*_videoLinkButton, zivazadRemoteConfig_->VideoLink);
}
void ZivazadPopup::SetupLinkButton(Button& button, const std::string& link) {
  button.GetNode().SetActive(!link.empty());
  // A button without a link is hidden and gets no listener. The link is captured by value, because
  // the click comes long after the reference passed in here has ended.
  if (!link.empty())
    Listen(button.clicked, [this, link] {
      Links::Open(link);
      Report("click_link");
    });
}

void ZivazadPopup::Show(const ShowRequest& request) {
  GUIPopup::Show(request);
  // Reset at each opening, so that the popup goes through loading again.
  isLoaded_ = false;
  _loadingGroup->SetActive(true);
  _playGroup->SetActive(false);
  _codeGroup->SetActive(false);
  Start(Initialize());
}
Task<> ZivazadPopup::Initialize() {
  // There is no time limit: without a network the loading group stays until the player closes the
  // popup.
  co_await Until(&NetworkReachabilityHandler::IsOnline);
  isLoaded_ = true;
  SetupGroups();
}

void ZivazadPopup::SetupGroups() {
  const bool hasCode = zivazadHandler_->IsCodeAvailable();
  _loadingGroup->SetActive(false);
  _playGroup->SetActive(!hasCode);
  _codeGroup->SetActive(hasCode);
  if (hasCode) {
    // PlainText is for the label alone. CopyCode gives the clipboard the code just as the handler
    // has it.
    _codeLabel->SetText(PlainText(zivazadHandler_->LastCode()));
    // CopyCode turns these three round, so they are put back for the next opening.
    _copyInstruction->SetActive(true);
    _activationInstruction->SetActive(false);
    _codeNotification->SetActive(false);
  } else {
    SetupInstructionsLabel();
  }
  // With a code the previous distance is reported, otherwise the present one. It has to be set
  // before the report below, which reads it.
  distanceForAnalytics_ = hasCode ? zivazadDistanceProvider_->PreviousDistance() : zivazadDistanceProvider_->Distance();
  Report("open");
}
void ZivazadPopup::SetupInstructionsLabel() {
  const bool isLimitReached = zivazadHandler_->IsDailyCodesLimitReached();
  const bool isVerse = zivazadRemoteConfig_->IsZivazadVerseEnabled;
  const int distance = zivazadDistanceProvider_->Distance();
  _goalGroup->SetActive(!isLimitReached);
  _limitGroup->SetActive(isLimitReached);
  _goalLabel->SetText(LocalizationManager::GetTextWithNumber("ui.game.distance", distance));
  // Once the daily limit is reached the text holds no distance. Otherwise the same number stands
  // here and in the goal label.
  _instructionsLabel->SetText(isLimitReached ? LocalizationManager::GetTextByKey(isVerse ? _returnVerseKey : _returnKey)
                                             : LocalizationManager::GetTextWithNumber(
                                                   isVerse ? _instructionsVerseKey : _instructionsKey, distance));
}

void ZivazadPopup::CopyCode() {
  Report("copy_code");
  _copyInstruction->SetActive(false);
  _activationInstruction->SetActive(true);
  _codeNotification->SetActive(true);
  Clipboard::SetText(zivazadHandler_->LastCode());
}
void ZivazadPopup::ReturnToMenu() {
  Report("click_play");
  Hide();
}
void ZivazadPopup::CloseButton_OnClick() {
  // Before loading is done, no distance has been chosen for this opening, so the action isn't
  // reported.
  if (isLoaded_) Report("close");
  GUIPopup::CloseButton_OnClick();
}
void ZivazadPopup::Hide(const HideRequest& request) {
  // The partner knows whether the code has been used.
  if (zivazadHandler_->IsCodeAvailable()) zivazadHandler_->CheckCode({});
  // Sent at each hide, loaded or not, unlike the action in CloseButton_OnClick.
  zivazadAnalyticsSender_->SendPopup("zivazad", "close", "close");
  GUIPopup::Hide(request);
}
void ZivazadPopup::Report(const std::string& action) const {
  zivazadAnalyticsSender_->AnalyticsZivazadAction(action, std::to_string(distanceForAnalytics_));
}

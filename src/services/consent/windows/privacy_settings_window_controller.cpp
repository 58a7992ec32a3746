/*
 * Runs the settings window through the functions in its setup and keeps no answer of its own.
 * Initialize applies the setup, connects the controls and shows the window. A turn of the toggle
 * goes to setConsent and is checked against getConsent; the consent settings button gives up input
 * while the CMP is open and takes it back afterwards.
 */
#include "services/consent/windows/privacy_settings_window_controller.h"

#include "core/gui/text_links_reactor.h"
#include "engine/scene/node.h"
#include "services/consent/consent_log.h"

template struct Registered<PrivacySettingsWindowController>;

void PrivacySettingsWindowController::Initialize(PrivacySettingsWindowSetup setup) {
  setup_ = std::move(setup);
  // Comes before the handlers are connected, so setting the toggle to the stored answer cannot
  // reach setConsent.
  Apply();
  Listen(_termsButton->clicked, [this] { OpenLink(setup_.termsLink); });
  Listen(_privacyButton->clicked, [this] { OpenLink(setup_.privacyLink); });
  Listen(_consentSettingsButton->clicked, [this] { Start(OpenCmp()); });
  Listen(_backButton->clicked, &PrivacySettingsWindowController::CloseOnNextFrame);
  Listen(_dataCollectionToggle->changed, &PrivacySettingsWindowController::OnDataCollectionChanged);
  Appear(_termsButton.Get(), true);
}

void PrivacySettingsWindowController::Apply() {
  const auto& [title, terms, privacy, consentSettings, dataCollection, back] = setup_.texts;
  _headerBlockController->Setup(setup_.companyLogo, setup_.topLogo);
  Write(*_titleText, title, setup_.script);
  Write(*_termsText, terms, setup_.script);
  Write(*_privacyText, privacy, setup_.script);
  Write(*_consentSettingsText, consentSettings, setup_.script);
  Write(*_dataCollectionText, dataCollection, setup_.script);
  Write(*_backText, back, setup_.script);
  if (setup_.script.isRightToLeft) {
    Mirror(*_dataCollectionText);
    Mirror(*_dataCollectionToggle);
  }
  _consentSettingsButton->GetNode().SetActive(setup_.isCmpAvailable);
  _dataCollectionRow->SetActive(setup_.isDataCollectionAvailable);
  ArrangeRows();
  _dataCollectionToggle->SetOn(setup_.getConsent());
}
// What is left out leaves no hole: the rest moves together, in the middle of the room.
void PrivacySettingsWindowController::ArrangeRows() {
  const std::array rows{_termsButton->Get<UiRect>(), _consentSettingsButton->Get<UiRect>(),
                        _dataCollectionRow->Get<UiRect>()};
  // The step comes from the first and last row, so the rows must be evenly spaced and not yet
  // moved by an earlier call.
  const float top = rows.front()->position.y, step = (top - rows.back()->position.y) / (rows.size() - 1);
  const auto hidden = std::ranges::count_if(rows, [](const UiRect* rect) { return !rect->GetNode().IsActive(); });
  if (hidden == 0) return;
  // Each hidden row moves the start down by half a step. With rows at 100, 0 and -100 the step is
  // 100: one hidden puts the others at 50 and -50, two hidden put the last one at 0.
  float y = top - step * static_cast<float>(hidden) / 2;
  for (UiRect* rect : rows)
    if (rect->GetNode().IsActive()) rect->position.y = std::exchange(y, y - step);
  // The privacy button is not among the rows but stands level with the terms button, so it has to
  // follow it.
  _privacyButton->Get<UiRect>()->position.y = rows.front()->position.y;
}

void PrivacySettingsWindowController::RefreshConsent() { _dataCollectionToggle->SlideTo(setup_.getConsent()); }
void PrivacySettingsWindowController::OnDataCollectionChanged(bool isOn) {
  setup_.setConsent(isOn);
  // The change may be refused: if the player switches off and getConsent still returns true, the
  // toggle slides back on.
  if (setup_.getConsent() != isOn) RefreshConsent();
}

void PrivacySettingsWindowController::OpenLink(const std::string& url) const {
  if (IsClosed() || url.empty()) return;
  if (setup_.openUrl) return setup_.openUrl(url);
  LegalLinks::Open(url);
}

Task<> PrivacySettingsWindowController::OpenCmp() {
  if (isBusy_ || IsClosed()) co_return;
  isBusy_ = true;
  GiveUpInput();
  try {
    co_await setup_.openCmp();
  } catch (const std::exception& e) {
    ConsentLog::Error("Privacy settings: the CMP failed: {}", e.what());
  }
  isBusy_ = false;
  // The window may have been closed during the wait; its navigation must then stay inactive.
  if (!IsClosed()) TakeInput(_consentSettingsButton.Get(), true);
}

void PrivacySettingsWindowController::OnClosed() {
  if (setup_.onClose) setup_.onClose();
}

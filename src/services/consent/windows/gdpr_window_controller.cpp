/*
 * Fills the window from one Setup and reports one answer through onClose. Initialize keeps the
 * Setup, as the button handlers and OnClosed read it later, then writes the texts, connects the
 * buttons and lets the base class show the window. Accepting and closing both end in OnClosed and
 * differ in accepted_.
 */
#include "services/consent/windows/gdpr_window_controller.h"

#include "core/gui/text_links_reactor.h"
#include "engine/scene/node.h"
#include "services/consent/texts/user_consent_localization.h"

template struct Registered<GDPRWindowController>;

void GDPRWindowController::Initialize(Setup setup) {
  setup_ = std::move(setup);
  const auto& script = setup_.script;
  headerBlockController->Setup(setup_.companyLogo, setup_.topLogo);
  Write(*_headerLabel, setup_.headerText, script);
  Write(*_termsLabel, UserConsentLocalization::OneLine(setup_.termsButton), script);
  Write(*_privacyLabel, UserConsentLocalization::OneLine(setup_.privacyButton), script);
  Write(*_acceptLabel, setup_.accept, script);

  hindiBlockController->GetNode().SetActive(script.isHindi);
  _gdprLabel->GetNode().SetActive(!script.isHindi);
  // In Hindi the block replaces _gdprLabel, so mainText goes unused and just the company's name is
  // filled in.
  if (script.isHindi) {
    hindiBlockController->SetCompanyName(setup_.companyName);
  } else {
    TextStyle style = _gdprLabel->Style();
    style.wrap = !script.isRightToLeft;
    _gdprLabel->SetStyle(style);
    Write(*_gdprLabel, setup_.mainText, script);
  }

  _closeButton->GetNode().SetActive(setup_.canClose);
  Listen(_closeButton->clicked, &GDPRWindowController::CloseOnNextFrame);
  Listen(_acceptButton->clicked, &GDPRWindowController::Accept);
  Listen(_termsButton->clicked, [this] { LegalLinks::Open(setup_.linkTerms); });
  Listen(_privacyButton->clicked, [this] { LegalLinks::Open(setup_.linkPrivacy); });
  Appear(_acceptButton.Get(), setup_.canClose);
}

bool GDPRWindowController::IsCloseButtonShown() const { return _closeButton->GetNode().IsActive(); }
void GDPRWindowController::Accept() {
  // Set before Close, which calls OnClosed at once. The close button and Escape leave it false, so
  // they count as not accepted.
  accepted_ = true;
  Close();
}
void GDPRWindowController::OnClosed() {
  if (setup_.onClose) setup_.onClose(accepted_);
}

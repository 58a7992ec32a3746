#pragma once
#include "engine/ui/button.h"
#include "services/consent/windows/consent_window.h"
#include "services/consent/windows/window_blocks.h"

// The window that asks at the start whether data may be collected. It only shows what it is given, and tells whether
// it was accepted.
class GDPRWindowController : public ConsentWindow {
 public:
  REFLECT(GDPRWindowController, _headerLabel, _gdprLabel, _termsLabel, _privacyLabel, _acceptLabel, _acceptButton,
          _termsButton, _privacyButton, _closeButton, headerBlockController, hindiBlockController)
  struct Setup {
    std::function<void(bool accepted)> onClose;
    std::string headerText, mainText, termsButton, privacyButton, accept, linkTerms, linkPrivacy;
    ConsentScript script;
    std::string companyName;
    Asset<Texture> companyLogo, topLogo;
    bool canClose = false;
  };
  void Initialize(Setup setup);
  void Accept();
  bool IsCloseButtonShown() const;

 protected:
  void OnClosed() override;

 private:
  Ref<Label> _headerLabel, _gdprLabel, _termsLabel, _privacyLabel, _acceptLabel;
  Ref<Button> _acceptButton, _termsButton, _privacyButton, _closeButton;
  Ref<HeaderBlockController> headerBlockController;
  Ref<HindiBlockController> hindiBlockController;
  Setup setup_;
  bool accepted_ = false;
};

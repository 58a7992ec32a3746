/*
 * Describes the settings window and what it needs from its opener: texts, pictures, and functions
 * that read, change and report. The controller keeps the setup as long as it lives, so whatever
 * those functions capture by reference must outlive the window.
 */
#pragma once
#include "engine/ui/button.h"
#include "services/consent/windows/consent_window.h"
#include "services/consent/windows/window_blocks.h"

// Apply unpacks the fields by position, and as all are strings, a changed order would still
// compile and mix up the labels.
struct PrivacySettingsTexts {
  std::string title, terms, privacy, consentSettings, dataCollection, back;
};
struct PrivacySettingsWindowSetup {
  PrivacySettingsTexts texts;
  ConsentScript script;
  Asset<Texture> companyLogo, topLogo;
  bool isCmpAvailable = false, isDataCollectionAvailable = true;
  // This and setConsent are called without a check for empty, so both must be set.
  std::function<bool()> getConsent;
  std::function<void(bool isOn)> setConsent;  // may refuse
  std::string termsLink, privacyLink;
  std::function<void(const std::string& url)> openUrl;  // empty: the browser
  std::function<Task<>()> openCmp;                      // until the form is closed
  std::function<void()> onClose;
};

// Where the player reads what happens with his data, and changes his mind about it.
class PrivacySettingsWindowController : public ConsentWindow {
 public:
  REFLECT(PrivacySettingsWindowController, _titleText, _termsText, _privacyText, _consentSettingsText,
          _dataCollectionText, _backText, _termsButton, _privacyButton, _consentSettingsButton, _dataCollectionToggle,
          _dataCollectionRow, _backButton, _headerBlockController)
  void Initialize(PrivacySettingsWindowSetup setup);
  void RefreshConsent();  // without asking for a change

 protected:
  void OnClosed() override;

 private:
  void Apply();
  void ArrangeRows();
  void OnDataCollectionChanged(bool isOn);
  void OpenLink(const std::string& url) const;
  Task<> OpenCmp();

  Ref<Label> _titleText, _termsText, _privacyText, _consentSettingsText, _dataCollectionText, _backText;
  Ref<Button> _termsButton, _privacyButton, _consentSettingsButton, _backButton;
  Ref<Toggle> _dataCollectionToggle;
  Ref<Node> _dataCollectionRow;
  Ref<HeaderBlockController> _headerBlockController;
  PrivacySettingsWindowSetup setup_;
  // True while the CMP is awaited; another request to open it is ignored until then.
  bool isBusy_ = false;
};

#pragma once
#include "engine/ui/button.h"
#include "services/consent/windows/consent_window.h"

// The platform's form on this computer: what ads may know of the player. Nothing is ticked before he has chosen.
class AdChoicesForm : public ConsentWindow {
 public:
  REFLECT(AdChoicesForm, title, info, personalText, personalInfo, countingText, countingInfo, saveText, personalToggle,
          countingToggle, saveButton)
  static Ref<AdChoicesForm> Open();
  void OnEnable() override;

 protected:
  void OnClosed() override {}

 private:
  void WriteTexts();
  void Save();
  Ref<Label> title, info, personalText, personalInfo, countingText, countingInfo, saveText;
  Ref<Toggle> personalToggle, countingToggle;
  Ref<Button> saveButton;
};

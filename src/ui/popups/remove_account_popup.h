#pragma once
#include "core/gui/gui_popup.h"

class Application;
class UserProfileService;

// Asks before the account goes, and again when that failed. The game ends with the account.
class RemoveAccountPopup : public GUIPopup {
 public:
  REFLECT(RemoveAccountPopup, removeButton, removeButtonLabel, keepButton)
  void Construct(Services& services) override;
  void OnEnable() override;

 private:
  void RemoveButton_OnClick();

  Ref<Button> removeButton, keepButton;
  Ref<Label> removeButtonLabel;
  UserProfileService* _userProfileService = nullptr;
  Application* _application = nullptr;
};

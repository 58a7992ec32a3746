/*
 * Has the profile service delete the account, then quits the application, or closes the popup and
 * shows another one if that failed. The click starts Remove as a detached task, which gets the
 * service, the popup and the quit action as arguments.
 */
#include "ui/popups/remove_account_popup.h"

#include "backend/profile/user_profile_service.h"
#include "core/gui/gui_popup_manager.h"
#include "core/keys/localization_keys.h"
#include "core/util/localization_manager.h"
#include "engine/platform/application.h"

template struct Registered<RemoveAccountPopup>;

namespace {
// Goes on when the popup has been closed.
Task<> Remove(UserProfileService& service, Ref<GUIPopup> popup, std::function<void()> quit) {
  if (co_await service.DeleteAccount()) co_return quit();
  // The popup may have gone during the wait, so it is tested first.
  if (popup) popup->Hide();
  if (const auto popups = GUIPopupManager::InstanceIfExist())
    popups->ShowPopup(GUIPopupType::RemoveFailed, "account_not_removed",
                      {.isOverlayedPopup = true, .isDuplicationAllowed = true});
}
}  // namespace

void RemoveAccountPopup::Construct(Services& services) {
  _userProfileService = &services.Get<UserProfileService>();
  // Unlike the profile service, the application is tested for null before it is used.
  _application = services.Find<Application>();
}
void RemoveAccountPopup::OnEnable() {
  GUIPopup::OnEnable();
  Listen(keepButton->clicked, [this] { Hide(); });
  Listen(removeButton->clicked, &RemoveAccountPopup::RemoveButton_OnClick);
}
void RemoveAccountPopup::RemoveButton_OnClick() {
  // Done before the request starts, so a second click can't ask for the deletion again.
  removeButton->SetInteractable(false);
  removeButtonLabel->SetText(LocalizationManager::GetTextByKey(LocalizationKeys::POPUP_REMOVEACCOUNT_REMOVING));
  Detach(Remove(*_userProfileService, this, [application = _application] {
    if (application) application->Quit();
  }));
}

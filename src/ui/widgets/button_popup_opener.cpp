/*
 * Opens a popup of the set type when its button is clicked.
 */
#include "ui/widgets/button_popup_opener.h"

#include "core/gui/gui_popup_manager.h"

template struct Registered<ButtonPopupOpener>;

void ButtonPopupOpener::OnCreate() {
  // Returns before the listener is added; the check is made once, at creation.
  if (!GUIPopupManager::Instance()->HasPopup(_guiPopupType)) return GetNode().SetActive(false);
  Listen(Get<Button>()->clicked, [this] {
    GUIPopupManager::Instance()->ShowPopup(_guiPopupType, "", {.isOverlayedPopup = true, .isDuplicationAllowed = true});
  });
}

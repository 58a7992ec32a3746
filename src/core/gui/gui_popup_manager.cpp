/*
 * Opens a popup when none is open or it may overlay the others, and otherwise queues the request.
 * Each open popup stays in activePopups_ until its OnHide event, which removes and destroys it.
 * When the last one is gone, the queue is worked off until a popup opens or nothing is left.
 */
#include "core/gui/gui_popup_manager.h"

#include "core/gui/control_templates.h"
#include "core/gui/gui_manager.h"

template struct Registered<GUIPopupManager>;

void GUIPopupManager::OnEnable() { Listen(GUIPopup::OnHide, &GUIPopupManager::Popup_OnHide); }

GUIPopup* GUIPopupManager::Find(GUIPopupType popupType) const {
  // The search goes from the bottom of the stack, so of two popups of one type the older is found.
  for (const auto& popup : activePopups_)
    if (popup && popup->popupType == popupType) return popup.Get();
  return nullptr;
}
const Template* GUIPopupManager::PopupTemplateByType(GUIPopupType popupType) const {
  return FindControlTemplate(popupTemplates, &GUIPopup::popupType, popupType);
}
std::string GUIPopupManager::Problem() const { return ControlTemplatesProblem(popupTemplates, &GUIPopup::popupType); }

void GUIPopupManager::ShowPopup(GUIPopupType popupType, const std::string& showReason, const PopupRequest& request) {
  if (request.canShow && !request.canShow()) return;
  const auto isSame = [&](const GUIPopupInfo& info) { return info.popupType == popupType; };
  // A waiting request counts as a duplicate as well as an open popup does.
  if (!request.isDuplicationAllowed && (Find(popupType) || std::ranges::any_of(popupsQueue_, isSame))) return;
  if (IsAnyPopupActive() && !request.isOverlayedPopup) {
    // The reason is not kept; the popup will later report "return_action" instead.
    popupsQueue_.push_back({popupType, request});
    return;
  }
  if (const Template* popup = PopupTemplateByType(popupType)) return Open(*popup, showReason, request);
  CustomDebug::LogError("There is no popup template of type {}", NameOf(popupType));
}

void GUIPopupManager::Open(const Template& popupTemplate, const std::string& showReason, const PopupRequest& request) {
  auto& popup = *GetWorld().Instantiate(popupTemplate, GetNode()).Get<GUIPopup>();  // the last child is drawn on top
  // Listed before it is shown, so that a popup asked for by a listener during Show is queued or
  // laid over this one.
  activePopups_.emplace_back(&popup);
  GUIManager::InputDisable(&popup);  // until it has been shown
  try {
    popup.Show({.showReason = showReason,
                .onFinished = request.onFinished,
                .source = request.source,
                .immediately = request.isImmediately});
  } catch (...) {  // half open it would block the input and the queue
    std::erase(activePopups_, Ref<GUIPopup>(&popup));
    popup.GetNode().Destroy();
    throw;
  }
  // An immediate popup does not wait for its finish callback to free the input. The callback's own
  // InputEnable then finds nothing to remove.
  if (request.isImmediately) GUIManager::InputEnable(&popup);
}

void GUIPopupManager::Popup_OnHide(GUIPopup& popup) {
  if (IsAnyPopupActive()) {
    if (activePopups_.back() != &popup) CustomDebug::Log("You hiding not the last popup in popups queue. Is it right?");
    // Removed by identity, not by position, so closing one from the middle keeps the order of the
    // others.
    std::erase(activePopups_, Ref<GUIPopup>(&popup));
    popup.GetNode().Destroy();
  }
  // A request that opens nothing leaves the list empty and the loop goes on: if the first of two
  // is refused by canShow, the second opens in the same call.
  while (!IsAnyPopupActive() && !popupsQueue_.empty()) {
    // Copied, because pop_front destroys the entry.
    const auto [popupType, queued] = popupsQueue_.front();
    popupsQueue_.pop_front();
    auto request = queued;
    // It passed the duplicate check when it was queued. With two of one type waiting, the second
    // would otherwise make the first be dropped.
    request.isDuplicationAllowed = true;
    request.source.clear();
    ShowPopup(popupType, "return_action", request);  // dropped when its condition no longer holds: the next one
  }
}

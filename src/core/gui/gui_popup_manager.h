#pragma once
#include <deque>

#include "core/gui/gui_popup.h"
#include "core/singletons/singleton_component.h"
#include "engine/scene/template.h"

// How a popup is asked for.
struct PopupRequest {
  GUIControl::ControlCallback onFinished = {};  // when it has been shown
  bool isOverlayedPopup = false;                // opens over the others at once
  bool isDuplicationAllowed = false;
  bool isImmediately = false;
  std::string source = {};
  std::function<bool()> canShow = {};  // asked again when its turn comes
};

// Opens popups by type: the open ones are stacked, requests that come meanwhile wait in a queue.
class GUIPopupManager : public SingletonComponent<GUIPopupManager> {
 public:
  REFLECT(GUIPopupManager, popupTemplates)

  void ShowPopup(GUIPopupType popupType, const std::string& showReason, const PopupRequest& request = {});
  bool HasPopup(GUIPopupType popupType) const { return PopupTemplateByType(popupType) != nullptr; }
  bool IsPopupActive(GUIPopupType popupType) const { return Find(popupType) != nullptr; }
  bool IsAnyPopupActive() const { return !activePopups_.empty(); }
  Ref<GUIPopup> GetLastOpenPopup() const { return activePopups_.empty() ? Ref<GUIPopup>() : activePopups_.back(); }
  template <class T>
  T* GetPopupInstance(GUIPopupType popupType) const {
    return dynamic_cast<T*>(Find(popupType));
  }
  const std::vector<Asset<Template>>& Templates() const { return popupTemplates; }

  std::string Problem() const;
  void OnEnable() override;

 private:
  struct GUIPopupInfo {
    GUIPopupType popupType;
    PopupRequest request;
  };
  GUIPopup* Find(GUIPopupType popupType) const;
  const Template* PopupTemplateByType(GUIPopupType popupType) const;
  void Open(const Template& popup, const std::string& showReason, const PopupRequest& request);
  void Popup_OnHide(GUIPopup& popup);

  std::vector<Asset<Template>> popupTemplates;
  std::deque<GUIPopupInfo> popupsQueue_;
  std::vector<Ref<GUIPopup>> activePopups_;  // the last is on top
};

#pragma once
#include "core/gui/gui_popup.h"
#include "core/gui/screen_events.h"
#include "engine/ui/canvas.h"
#include "engine/ui/scroll_view.h"
#include "ui/popups/gui_scroll_item.h"

class IPurchasableBitService;

// The player's bats and those he can buy. Whatever he picks, the popup closes a moment later.
class BitsChoosingPopup : public GUIPopup, public BitsChoosingPopupEvents {
 public:
  REFLECT(BitsChoosingPopup, scrollView, scrollViewContentTransform, itemTemplates, bitsPriority, hideDelay,
          _graphicRaycaster)
  static inline Event<> OnPrePopupHide;

  using GUIPopup::Hide;
  using GUIPopup::Show;
  void Show(const ShowRequest& request) override;
  void Hide(const HideRequest& request) override;
  void Construct(Services& services) override;

 private:
  void CreateItems();
  void OnBitSelected(BitType type, bool isBitJustBought);
  Task<> HideLater();

  Ref<ScrollView> scrollView;
  Ref<Node> scrollViewContentTransform;
  std::map<BitUnlockType, Asset<Template>> itemTemplates;  // a bat without one is left out
  std::vector<BitType> bitsPriority;                       // the list's order
  float hideDelay = 0.8f;
  Ref<CanvasGroup> _graphicRaycaster;
  std::vector<Ref<GUIScrollItem>> scrollItems_;
  IPurchasableBitService* purchasableBitService_ = nullptr;
};

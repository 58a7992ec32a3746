#pragma once
#include "core/gui/gui_popup.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"

class IZbdCashOutPromptService;
class IZbdPresenter;

// Reminds the player of the bitcoin he has earned, and leads to it.
class ZbdInfoPopup : public GUIPopup {
 public:
  REFLECT(ZbdInfoPopup, infoText, openModalButton)
  void Construct(Services& services) override;
  void OnEnable() override;

 private:
  void ApplyCopy();
  Ref<Label> infoText;
  Ref<Button> openModalButton;
  IZbdPresenter* zbdPresenter_ = nullptr;
  const IZbdCashOutPromptService* cashOutPromptService_ = nullptr;
};

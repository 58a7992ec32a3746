#pragma once
#include "ui/screens/gui_screen.h"
#include "ui/widgets/pointer_event_trigger.h"

// The main menu between matches. A tap on the open space starts one.
class MenuScreen : public GUIScreen {
 public:
  REFLECT(MenuScreen, startButtonPointer)
  void OnCreate() override;

 private:
  Ref<PointerEventTrigger> startButtonPointer;
};

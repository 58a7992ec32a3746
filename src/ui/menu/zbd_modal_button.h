#pragma once
#include "engine/scene/node.h"
#include "engine/ui/button.h"

class IZbdPresenter;
class IZbdService;
struct ZbdSettings;

// Opens the window of the rewards program, whenever that is on and ready.
class ZbdModalButton : public Component {
 public:
  REFLECT(ZbdModalButton, button)
  void Construct(Services& services) override;
  void OnStart() override;

 private:
  void RefreshVisibility();
  Ref<Button> button;
  IZbdPresenter* presenter_ = nullptr;
  const ZbdSettings* settings_ = nullptr;
  IZbdService* service_ = nullptr;
};

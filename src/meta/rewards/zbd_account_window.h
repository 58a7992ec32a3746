#pragma once
#include "engine/scene/node.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"

class IZbdSdk;
struct ZbdAnswer;

// The player's account in the rewards program: what the program says he has, and a way to get it.
class ZbdAccountWindow : public Component {
 public:
  REFLECT(ZbdAccountWindow, balanceLabel, infoLabel, withdrawButton, closeButton)
  static Ref<ZbdAccountWindow> Open(IZbdSdk& sdk);

  void OnEnable() override;

 private:
  Task<> ShowBalance();
  Task<> Withdraw();
  void Tell(const ZbdAnswer& answer, const char* key);

  Ref<Label> balanceLabel, infoLabel;
  Ref<Button> withdrawButton, closeButton;
  IZbdSdk* sdk_ = nullptr;
};

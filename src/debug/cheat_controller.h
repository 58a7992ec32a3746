#pragma once
#include "core/util/static_behaviour.h"
#include "engine/ui/button.h"
#include "engine/ui/toggle.h"

// A small panel of switches in the game scene, for builds that allow cheating. Others read it, also where it is hidden.
class CheatController : public StaticBehaviour<ICheatController> {
 public:
  REFLECT(CheatController, buttonActivateOptions, toggleDisableUI, toggleDisableADS, toggleForceOpenContent,
          toggleForceLikeSubscribe, bgObject, cheatBuild, disableUI, disableADS, forceOpenContent, forceLikeSubscribe)
  bool CheatBuid() const override { return cheatBuild; }
  bool DisableUI() const override { return cheatBuild && disableUI; }
  bool DisableADS() const override { return cheatBuild && disableADS; }
  bool ForceOpenContent() const override { return forceOpenContent; }
  bool ForceLikeSubscribe() const override { return false; }

  // For many readers: a look into the container each would be told as a mistake.
  static Ref<CheatController> Current() { return current_; }

  StaticType Place() const override { return StaticType::CheatController; }
  void OnCreate() override;
  void OnStart() override;

 private:
  void Wire(Toggle& toggle, bool& option);
  void ShowOptions(bool isShown);

  Ref<Button> buttonActivateOptions;
  Ref<Toggle> toggleDisableUI, toggleDisableADS, toggleForceOpenContent, toggleForceLikeSubscribe;
  Ref<Node> bgObject;  // holds the switches
  bool cheatBuild = false, disableUI = false, disableADS = false, forceOpenContent = false, forceLikeSubscribe = false;
  bool showOptions_ = false;
  static inline Ref<CheatController> current_;
};

// A part of the interface that is there for cheating only.
class CheatCheckerBase : public Component {
 public:
  REFLECT(CheatCheckerBase)
  void OnStart() override;

 protected:
  Ref<CheatController> panel_;
};
// A button for testers. What it does is its subclass's affair.
class CheatButtonBase : public CheatCheckerBase {
 public:
  REFLECT(CheatButtonBase, (button, .optional = true))
  void OnStart() override;

 protected:
  virtual void OnButtonClick() {}

 private:
  Ref<Button> button;  // that of its node, unless another is set
};
// Hides its node while the interface is switched off.
class CheatUIRootMarker : public CheatCheckerBase {
 public:
  REFLECT(CheatUIRootMarker)
  void OnStart() override;

 private:
  void UpdateCheatState();
};

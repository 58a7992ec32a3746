#pragma once
#include "debug/cheat_provider.h"
#include "debug/debug_console.h"
#include "debug/touch_sequence.h"
#include "engine/scene/object.h"

class DebugToolView;

// The host of the testers' console. Who presses the hidden corners in their order gets a tab that opens it.
class DebugTool {
 public:
  explicit DebugTool(Services& services);
  Event<> DebugToolOpened, DebugToolClosed;
  DebugConsole& Console() { return console_; }

  void Enable() { EnableTouchSequence(); }
  void EnableTouchSequence() { SetCornersInteractable(true); }
  void DisableTouchSequence() { SetCornersInteractable(false); }
  void Disable();

  void InitCheatProvider();  // the first one that is known
  void AddOptionalCheatsToOptions();

 private:
  DebugToolView* View();
  void SetCornersInteractable(bool isInteractable);
  void OnSequenceCompleted();
  void OnUniqueLoggerNameAdded(const std::string& name);

  Services& services_;
  DebugConsole console_;
  TouchSequence touchSequence_;
  Ref<DebugToolView> view_;  // above everything, for as long as the world lives
  std::unique_ptr<ICheatProvider> cheatProvider_;
  std::vector<Subscription> subscriptions_;
};

#pragma once

// The panel for testers. A secret gesture opens it, where that is armed.
class DebugTool {
 public:
  void EnableTouchSequence() {}
  void DisableTouchSequence() {}
};

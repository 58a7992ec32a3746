#pragma once
#include "debug/debug_console.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/pointer.h"

// The newest entries of the log, a short row each, in the text on its node. A tapped one is shown whole, until it is
// tapped again.
class DebugLogView : public Component, public PointerTarget {
 public:
  REFLECT(DebugLogView, entry, entryText)
  void Show(std::vector<DebugConsole::Line> lines);

  void OnPointerUp(Vec2 point) override { point_ = point; }
  void OnClick() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  Ref<Button> entry;  // covers the rows
  Ref<Label> entryText;
  std::vector<DebugConsole::Line> shown_;
  Vec2 point_;
};

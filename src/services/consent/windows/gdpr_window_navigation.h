#pragma once
#include "engine/ui/selectable.h"

// Makes a window easy without a pointer. It has a first selection, leads the next key back to the last one after a
// tap elsewhere, and hears Escape.
class GDPRWindowNavigation : public Component {
 public:
  REFLECT(GDPRWindowNavigation)
  static bool IsAnyActive() { return activeCount_ > 0; }

  std::function<void()> Cancelled;  // by Escape; may be empty
  void Activate(Ref<Selectable> selected);
  void Deactivate();  // gives the selection back to whom it was taken from

  void OnDisable() override { Deactivate(); }
  void LateTick() override;

 private:
  void OnKey(const KeyEvent& event);
  void FindSelection();  // after a tap elsewhere
  bool IsInside(Ref<PointerTarget> target) const;

  static inline int activeCount_ = 0;
  bool isActive_ = false, isSelectionLost_ = false;
  Ref<PointerTarget> lastSelected_, previousSelection_;
  Subscription keys_, focusChanged_;
};

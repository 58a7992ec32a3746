#pragma once
#include "engine/ui/button.h"

// A button at the window's edge. It may move to the other side, where parts of it are mirrored.
class SideButton : public Component {
 public:
  REFLECT(SideButton, _flippable)
  Event<>& onClick() const { return Get<Button>()->clicked; }
  void SetInteractable(bool on) { Get<Button>()->SetInteractable(on); }
  void PlaceInto(Node& parent, bool isFlipping);

 private:
  std::vector<Ref<UiRect>> _flippable;
  bool _isFlipped = false;
};

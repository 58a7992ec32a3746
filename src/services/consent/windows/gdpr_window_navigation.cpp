/*
 * Keeps the selection of an open window within reach of the keys. Activate remembers the selection
 * from outside and sets the first one; LateTick notes whether the focus is still in the window,
 * and the next key or the app's return to focus brings a lost one back. Deactivate ends this, and
 * activeCount_ is shared by all windows.
 */
#include "services/consent/windows/gdpr_window_navigation.h"

#include "engine/platform/app_events.h"
#include "engine/platform/input.h"
#include "engine/platform/touch_screen.h"
#include "engine/scene/node.h"

template struct Registered<GDPRWindowNavigation>;

void GDPRWindowNavigation::Activate(Ref<Selectable> selected) {
  // Activating again while active must neither count twice nor overwrite previousSelection_ with
  // an element of this window.
  if (!std::exchange(isActive_, true)) {
    ++activeCount_;
    previousSelection_ = Pointer::Focus();
  }
  // After the interface itself, which moves the selection within the window.
  keys_ = Input::key.Subscribe([this](const KeyEvent& event) { OnKey(event); });
  focusChanged_ = AppEvents::focusChanged.Subscribe([this](bool hasFocus) {
    if (hasFocus) FindSelection();
  });
  if (Input::HasController() || !HasTouchScreen()) Pointer::isFocusShown = true;
  lastSelected_ = Ref<PointerTarget>(selected.Get());
  Pointer::SetFocus(lastSelected_);
}
void GDPRWindowNavigation::Deactivate() {
  if (!std::exchange(isActive_, false)) return;
  --activeCount_;
  keys_ = {};
  focusChanged_ = {};
  // The selection is given back if it is still in this window; one that has moved elsewhere is
  // left alone.
  if (IsInside(Pointer::Focus())) Pointer::SetFocus(previousSelection_);
}

void GDPRWindowNavigation::OnKey(const KeyEvent& event) {
  if (!event.down) return;
  if (event.key == Key::Escape) {
    // A copy is called, so the handler may replace Cancelled while it runs.
    if (const auto cancel = Cancelled) cancel();
    return;
  }
  FindSelection();
}
void GDPRWindowNavigation::FindSelection() {
  if (std::exchange(isSelectionLost_, false) && lastSelected_) Pointer::SetFocus(lastSelected_);
}

bool GDPRWindowNavigation::IsInside(Ref<PointerTarget> target) const {
  const auto* component = target ? dynamic_cast<const Component*>(target.Get()) : nullptr;
  const Node* node = component ? &component->GetNode() : nullptr;
  while (node && node != &GetNode()) node = node->Parent();
  return node != nullptr;
}

void GDPRWindowNavigation::LateTick() {
  if (!isActive_) return;
  const auto focus = Pointer::Focus();
  const bool isInside = IsInside(focus);
  isSelectionLost_ = !isInside;
  if (isInside) lastSelected_ = focus;
}

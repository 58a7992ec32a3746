#pragma once
#include <functional>

#include "engine/math/vec2.h"
#include "engine/platform/input.h"
#include "engine/scene/component.h"

class Canvas;

// What a component on a canvas may do with taps. Points are in the world of its node.
class PointerTarget {
 public:
  virtual ~PointerTarget() = default;
  virtual bool TakesTaps() const { return true; }  // else the next one above in the tree is asked
  virtual bool TakesDrags() const { return false; }
  virtual void OnTouch() {}  // something on it is pressed; a drag may follow
  virtual void OnPointerDown(Vec2 /*point*/) {}
  virtual void OnPointerUp(Vec2 /*point*/) {}
  virtual void OnClick() {}  // pressed and let go here, without a drag between; or Enter or Space
  virtual void OnBeginDrag(Vec2 /*point*/) {}
  virtual void OnDrag(Vec2 /*point*/, Vec2 /*movement*/) {}
  virtual void OnEndDrag(Vec2 /*point*/) {}
  virtual void OnScroll(Vec2 /*notches*/) {}

  // For the keyboard. The one in focus hears keys first; what it answers with true does nothing else.
  virtual bool TakesFocus() const { return false; }
  virtual void OnFocusChanged(bool /*hasFocus*/) {}
  virtual bool OnKey(const KeyEvent& /*event*/) { return false; }
  virtual void OnText(const std::string& /*typed*/) {}
};

// Hands the player's taps, drags and keys to the topmost component below them. Tab and the arrows move
// the focus; what is covered by something else can't have it.
namespace Pointer {
void Listen();  // once, from the first canvas on

// The topmost thing under a pixel that stops taps; null when nothing does.
struct Hit {
  Node* node = nullptr;
  Canvas* canvas = nullptr;
};
Hit HitAt(Vec2 pixel);
bool IsOverInterface(Vec2 pixel);

void SetFocus(Ref<PointerTarget> target);
Ref<PointerTarget> Focus();
inline bool isFocusShown = false;  // while the player uses keys or a controller rather than taps

// While it answers false, nobody hears of taps and keys; what is held down is let go without a click.
inline std::function<bool()> isOpen = [] { return true; };
}  // namespace Pointer

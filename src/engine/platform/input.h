#pragma once
#include <string>

#include "engine/math/vec2.h"
#include "engine/reflect/enum.h"
#include "engine/scene/event.h"

// What the player does. Positions are pixels of the window, y up from its lower left corner.
// Events are raised in the first phase of a step; a script raises the same ones.
ENUM(PointerPhase, Down, Move, Up, Cancel)
struct PointerEvent {
  PointerPhase phase;
  Vec2 position;
  int id = 0;  // the mouse and the first finger are 0
};
ENUM(Key, Other, Escape, Enter, Tab, Space, Backspace, Delete, Left, Right, Up, Down, Home, End)
struct KeyEvent {
  Key key;
  bool down = true, shift = false, control = false;
};
struct ScrollEvent {
  Vec2 position;
  Vec2 amount;  // notches; positive y scrolls up
};

struct Input {
  static inline Event<PointerEvent> pointer;
  static inline Event<KeyEvent> key;
  static inline Event<ScrollEvent> scroll;
  static inline Event<std::string> text;  // typed characters
  static inline Vec2 pointerPosition;
  static inline bool pointerDown = false;
  static bool HasController();                   // it raises keys like a keyboard
  static void Point(const PointerEvent& event);  // raises it and keeps the two above
};

// The window's drawing area, or the picture's when there is no window.
struct Screen {
  static inline Vec2 size{2272, 1280};  // pixels
  static inline Event<Vec2> resized;
  static inline int frameRate = 60;  // how often a window is drawn at most; up to 60
  static constexpr Vec2 kDesignSize{2272, 1280};
  // Pixels for one unit of the design: by the shorter side.
  static float Ratio() { return std::min(size.x, size.y) / std::min(kDesignSize.x, kDesignSize.y); }
};

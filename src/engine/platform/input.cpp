/*
 * Updates the shared state for pointer 0 before listeners hear of the event; Up and Cancel both
 * release it.
 */
#include "engine/platform/input.h"

void Input::Point(const PointerEvent& event) {
  if (event.id == 0) {
    pointerPosition = event.position;
    if (event.phase != PointerPhase::Move) pointerDown = event.phase == PointerPhase::Down;
  }
  pointer.Raise(event);
}

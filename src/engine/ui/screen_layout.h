#pragma once
#include <string>

// Makes templates of the drawn-up screens in art/screens/layouts.json, so that a screen's own template
// only adds what its parts do:
//
//   { "template": "layout:pause", "components": [{ "type": "PausePopup", "sounds": "panel/Sounds row/Sounds toggle" }],
//     "children": [{ "name": "panel", "children": [{ "name": "menu", "components": [
//       { "type": "Button", "onClick": [["", "LeaveToMenu"]] }] }] }] }
//
// "layout:pause/panel" takes one element with all that lies on it. What stands within an element drawn
// before it, and holds on to the same anchor, becomes its child; two of one name are numbered.
//
// Drawn buttons and toggles work: a Button turns grey, a Toggle takes taps on its whole row. A bar's fill
// shows its Image's fillAmount. Texts shrink when they outgrow their room, and pictures beside the text of
// a button make way for it. On screens that don't cover the game with a fade only buttons, panels and cards
// stop taps.
//
// The counters of coins and gems are left out: the top bar shows them over every screen. They are
// "layout:counters".
std::string ScreenLayoutTemplate(const std::string& path);

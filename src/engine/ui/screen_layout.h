#pragma once
#include <string>

// Makes templates of the drawn-up screens in art/screens/layouts.json, so that a screen's own template
// only adds what its parts do:
//
//   { "template": "layout:pause", "components": [{ "type": "PausePopup", … }],
//     "children": [{ "name": "panel", "children": [{ "name": "continue", "components": [{ "type": "Button" }] }] }] }
//
// "layout:pause/panel" takes one element with all that lies on it. What stands within an element drawn
// before it, and holds on to the same anchor, becomes its child; two of one name are numbered.
std::string ScreenLayoutTemplate(const std::string& path);

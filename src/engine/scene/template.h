#pragma once
#include <string>

#include "engine/assets/asset.h"
#include "engine/scene/node.h"

// A tree of nodes that no hook ever sees; copies of it live in a world. Written as JSON:
//
//   { "name": "Popup", "position": [0, 40], "active": false,
//     "components": [{ "type": "ShopPopup", "buy": "Panel/Buy" }],
//     "children": [{ "template": "templates/button.json", "name": "Close",
//                    "components": [{ "type": "Button", "clicked": ["", "Close"] }] }] }
//
// References are paths from the root of the file. A node may include another template; its own
// entries then override that template's fields, and its children of the same name. Everything wrong
// with a file is told at once, with file and path.
class Template {
 public:
  Template(const std::string& file, const std::string& text);
  const Node& Root() const { return *root_; }

 private:
  Node top_;  // holds the root, so that the root is copied like any child
  Node* root_ = nullptr;
};

template <>
struct AssetLoader<Template> {
  static std::shared_ptr<Template> Load(const std::string& path);
};

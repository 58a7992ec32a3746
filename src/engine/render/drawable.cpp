#include "engine/render/drawable.h"

#include "engine/scene/node.h"

std::vector<Drawable*>& Drawable::All() {
  static std::vector<Drawable*> all;
  return all;
}
void Drawable::OnEnable() { All().push_back(this); }
void Drawable::OnDisable() { std::erase(All(), this); }

/*
 * Keeps the table of layer names, where a layer's index is its place in the list. Names are only
 * appended, so an index once given stays valid.
 */
#include "engine/scene/layer.h"

namespace {
std::vector<std::string>& Names() {
  static std::vector<std::string> names{"Default"};
  return names;
}
}  // namespace

Layer Layer::Named(std::string_view name) {
  auto& names = Names();
  const auto found = std::ranges::find(names, name);
  if (found == names.end()) {
    // Index 31 is the last that Mask can shift within 32 bits.
    if (names.size() == 32) throw std::length_error("there are only 32 layers");
    names.emplace_back(name);
    return {static_cast<int>(names.size()) - 1};
  }
  return {static_cast<int>(found - names.begin())};
}
Layer Layer::FromText(std::string_view name) {
  // Checked first because Named would add the unknown name.
  if (std::ranges::find(Names(), name) == Names().end())
    throw std::invalid_argument("no layer is called \"" + std::string(name) + "\"");
  return Named(name);
}
std::string Layer::Name() const { return Names().at(static_cast<std::size_t>(index)); }

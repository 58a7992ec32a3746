#pragma once
#include "engine/scene/template.h"

// The templates of all popups, or of all screens: each is known by a type of its own.
template <class Control, class Type>
const Template* FindControlTemplate(const std::vector<Asset<Template>>& all, Type Control::*typeField, Type type) {
  const auto found =
      std::ranges::find_if(all, [&](const auto& t) { return t->Root().template Get<Control>()->*typeField == type; });
  return found == all.end() ? nullptr : found->Get();
}
template <class Control, class Type>
std::string ControlTemplatesProblem(const std::vector<Asset<Template>>& all, Type Control::*typeField) {
  std::map<Type, std::string> owners;
  for (const auto& candidate : all) {
    if (!candidate) continue;  // its own error has been told
    const auto* control = candidate->Root().template Get<Control>();
    const Type type = control ? control->*typeField : Type::None;
    if (type == Type::None)
      return fmt::format("{}: its root needs a {} with a type", candidate.Path(), Reflection::Name<Control>);
    const auto [owner, isNew] = owners.emplace(type, candidate.Path());
    if (!isNew) return fmt::format("{} and {} are both called {}", owner->second, candidate.Path(), NameOf(type));
  }
  return "";
}

#pragma once
#include "engine/scene/component.h"

// Marks a part of a template with an identity of its own, which its copies share.
class NestedTemplate : public Component {
 public:
  NestedTemplate() { GenerateNewGUID(); }
  std::string templateGuid;
  REFLECT(NestedTemplate, templateGuid)
  void GenerateNewGUID();
};

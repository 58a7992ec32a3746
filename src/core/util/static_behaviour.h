#pragma once
#include "core/util/static_container.h"
#include "engine/scene/component.h"

// The base of components that are found in the StaticContainer for as long as they live. Subclasses with an OnCreate
// or OnDestroy of their own call these first.
template <class Interface = IStatic>
class StaticBehaviour : public Component, public Interface {
 public:
  virtual StaticType Place() const { return StaticType::StaticPattern; }
  void OnCreate() override { StaticContainer::Set(Place(), this); }
  void OnDestroy() override { StaticContainer::Leave(Place(), *this); }
};

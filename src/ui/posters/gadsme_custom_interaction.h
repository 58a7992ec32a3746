#pragma once
#include "engine/math/vec2.h"
#include "engine/scene/component.h"

class IGadsmeService;

// Taps on billboards: while nothing lies before the world.
class GadsmeCustomInteraction : public Component {
 public:
  REFLECT(GadsmeCustomInteraction)
  void Construct(Services& services) override;
  void OnEnable() override;

 private:
  void PointerDown(Vec2 position) const;
  const IGadsmeService* gadsmeService_ = nullptr;
};

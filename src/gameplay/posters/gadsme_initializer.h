#pragma once
#include "engine/scene/component.h"

class IGadsmeService;

// Shows the world to whoever fills its billboards, once it is there.
class GadsmeInitializer : public Component {
 public:
  REFLECT(GadsmeInitializer)
  void Construct(Services& services) override;
};

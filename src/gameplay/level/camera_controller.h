#pragma once
#include "core/singletons/singleton_component.h"

// The game scene's one camera: follows the penguin, zooms, shakes.
class CameraController : public SingletonComponent<CameraController> {
 public:
  REFLECT(CameraController)
  void ApplyShakeWithDuration(float /*shakeDuration*/, float /*shakeRadius*/, int /*shakeConstraints*/) {}
};

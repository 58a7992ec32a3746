#pragma once
#include "core/singletons/singleton_component.h"

ENUM(GUILayouterRotationType, Both = 0, Portrait = 1, Landscape = 2)

// Tells when the window becomes higher than wide, or wider than high. The base size of SizeHelper turns with it.
class GUIOrientationManager : public SingletonComponent<GUIOrientationManager> {
 public:
  REFLECT(GUIOrientationManager)
  static inline Event<GUILayouterRotationType> OnDeviceOrientationChanged;
  static GUILayouterRotationType CurrentRotationType();

 protected:
  void RegisterInstance() override;

 private:
  void Follow();
  GUILayouterRotationType lastScreenOrientation_ = GUILayouterRotationType::Both;  // not known yet
};

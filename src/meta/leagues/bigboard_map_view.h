#pragma once
#include "engine/scene/component.h"

// The league map that falls into the world behind a finished throw.
class BigboardMapView : public Component {
 public:
  static inline Event<> OnBigboardAppear;  // it stands and has shown everything
  REFLECT(BigboardMapView)
};

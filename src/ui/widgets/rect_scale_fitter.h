#pragma once
#include "engine/ui/ui_rect.h"

ENUM(AspectMode, FitInParent = 0, EnvelopeParent = 1)

// Scales its rectangle, as a whole, until it just fits into its parent's or just covers it.
class RectScaleFitter : public Component {
 public:
  AspectMode m_FitMode = AspectMode::FitInParent;
  REFLECT(RectScaleFitter, m_FitMode)
  void OnEnable() override { Fit(); }
  void LateTick() override { Fit(); }

 private:
  void Fit();
};

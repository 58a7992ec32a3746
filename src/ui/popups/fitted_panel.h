#pragma once
#include "engine/ui/ui_rect.h"

// A popup's panel is as high as what it shows. What stands at its foot, and the guests around it, follow.
class FittedPanel : public Component {
 public:
  REFLECT(FittedPanel, foot)
  void Fit();

 private:
  bool IsAtFoot(const UiRect* rect) const;
  void Shorten(float by);
  float Lowest(bool onlyShown) const;

  std::vector<Ref<UiRect>> foot;
  float spare_ = 0;  // by which it is shorter than authored
};

#pragma once
#include <optional>

#include "engine/scene/component.h"
#include "engine/ui/image.h"

// Hints at a picture that nobody sees: it shines up faintly and goes again.
class ImageAnimator : public Component {
 public:
  Ref<Image> image;
  float fadeSpeedAnimation = 1;  // of its opacity, a second
  REFLECT(ImageAnimator, image, fadeSpeedAnimation)
  void Fade() {  // from the start, also while it shines
    image->color.a = 0;
    blink_ = BlinkAnimation(0.4f);
  }

 private:
  Task<> BlinkAnimation(float brightest);
  std::optional<Task<>> blink_;
};

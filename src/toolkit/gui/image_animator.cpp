/*
 * Raises an image's opacity to a peak and lowers it to zero, a step a frame; the clamps hit both
 * limits exactly, which ends the loops.
 */
#include "toolkit/gui/image_animator.h"

#include "engine/time/waits.h"

template struct Registered<ImageAnimator>;

Task<> ImageAnimator::BlinkAnimation(float brightest) {
  while (image->color.a < brightest) {
    image->color.a = std::min(brightest, image->color.a + fadeSpeedAnimation * Clock::Main().Step());
    co_await NextFrame();
  }
  while (image->color.a > 0) {
    image->color.a = std::max(0.f, image->color.a - fadeSpeedAnimation * Clock::Main().Step());
    co_await NextFrame();
  }
}

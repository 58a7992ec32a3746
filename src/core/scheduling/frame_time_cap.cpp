/*
 * Measures real time and awaits the next frame once the budget is spent and no new frame has begun
 * since the previous call.
 */
#include "core/scheduling/frame_time_cap.h"

#include "engine/time/waits.h"

FrameTimeCap::FrameTimeCap(int maxMillisecondsPerFrame)
    : budget_(maxMillisecondsPerFrame / 1000.0), since_(Clock::Main().RealNow()), lastFrame_(Clock::Main().Frame()) {}

Task<> FrameTimeCap::WaitIfNecessary() {
  const auto& clock = Clock::Main();
  if (std::exchange(lastFrame_, clock.Frame()) != clock.Frame() || clock.RealNow() - since_ < budget_) co_return;
  co_await NextFrame();
  lastFrame_ = clock.Frame();
  since_ = clock.RealNow();
}

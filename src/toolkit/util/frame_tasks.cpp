/*
 * Each task is a detached coroutine tied to its caller only by the stop state it shares with the
 * handle, so dropping the handle doesn't end it.
 */
#include "toolkit/util/frame_tasks.h"

#include "engine/time/waits.h"

namespace {
Task<> Run(std::function<bool()> step, std::function<void()> finished, std::stop_token token) {
  co_await Until([&] { return token.stop_requested() || step(); });
  // The last step may itself have asked to stop, so this is checked again.
  if (finished && !token.stop_requested()) finished();
}
}  // namespace

FrameTasks::Handle FrameTasks::StartTask(std::function<bool()> step, std::function<void()> finished) {
  Handle handle;
  Detach(Run(std::move(step), std::move(finished), handle.get_token()));
  return handle;
}
void FrameTasks::StopTask(Handle& handle) { handle.request_stop(); }

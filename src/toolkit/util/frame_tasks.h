#pragma once
#include <functional>
#include <stop_token>

// Waits frame by frame: for a load to be done, or for a piece of work that is cut into steps.
namespace FrameTasks {
using Handle = std::stop_source;
// Calls `step` now and then once a frame until it says that all is done; then `finished`. What throws ends it.
Handle StartTask(std::function<bool()> step, std::function<void()> finished = {});
void StopTask(Handle& handle);  // `finished` isn't called
}  // namespace FrameTasks

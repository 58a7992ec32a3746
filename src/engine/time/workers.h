#pragma once
#include <cstddef>
#include <functional>

// Background threads for loading and decoding. Results come back through Tasks::Post or Completion.
namespace Workers {
void Run(std::function<void()> work);
unsigned Count();
void WaitAll();  // until nothing is queued or running; a headless step does so to be repeatable
void ForEach(std::size_t count, const std::function<void(std::size_t)>& work);  // on all cores; returns when done
}  // namespace Workers

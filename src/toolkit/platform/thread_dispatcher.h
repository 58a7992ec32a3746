#pragma once
#include <thread>

// Knows the main thread: the one that started the program.
class ThreadDispatcher {
 public:
  static bool IsMainThread(std::thread::id thread = std::this_thread::get_id()) { return thread == mainThread_; }

 private:
  static inline const std::thread::id mainThread_ = std::this_thread::get_id();
};

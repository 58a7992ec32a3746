#pragma once
#include <deque>
#include <functional>

#include "engine/time/task.h"

// Steps that are applied to one object in their order, each once.
template <class T>
class ConfigurationQueue {
 public:
  template <class Step>  // may return a task, which is awaited
  void Add(Step step) {
    if constexpr (std::is_void_v<std::invoke_result_t<Step&, T&>>)
      steps_.push_back([step = std::function<void(T&)>(std::move(step))](T& config) { return Apply(step, config); });
    else
      steps_.push_back(std::move(step));
  }
  // An error ends it; the steps behind the failed one wait for the next call.
  Task<> Process(T& config) {
    while (!steps_.empty()) {
      const auto step = std::move(steps_.front());
      steps_.pop_front();
      co_await step(config);
    }
  }

 private:
  static Task<> Apply(std::function<void(T&)> action, T& config) {
    action(config);
    co_return;
  }
  std::deque<std::function<Task<>(T&)>> steps_;
};

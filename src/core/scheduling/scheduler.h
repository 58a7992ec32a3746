#pragma once
#include <functional>
#include <memory>
#include <mutex>
#include <vector>

#include "engine/scene/component.h"

// One delayed call. Its holder may hand it back to IScheduler::UnscheduleTask.
struct SchedulerTask {
  Ref<Object> target;  // the call is dropped when its target has gone
  std::function<void()> method;
  float interval = 0;
  bool unscaled = false;
  float elapsed = 0;
};

// Calls something once, later, on the main loop. A delay of 0 runs it at the next tick.
class IScheduler {
 public:
  virtual ~IScheduler() = default;
  // The only operation that other threads may use; there, through a reference taken on the main thread.
  virtual std::shared_ptr<SchedulerTask> CallMethodWithDelay(Ref<Object> target, std::function<void()> method,
                                                             float delay, bool isNeedUnscaledDeltaTime = false) = 0;
  virtual void UnscheduleTask(const std::shared_ptr<SchedulerTask>& task) = 0;
};

// Advances its tasks in the schedule phase of each step. Outlives scenes.
class Scheduler : public Component, public IScheduler {
 public:
  REFLECT(Scheduler)
  static IScheduler& Instance();  // made on first use, on the main thread
  static IScheduler* InstanceIfExist();

  void OnCreate() override;
  void OnEnable() override;
  std::shared_ptr<SchedulerTask> CallMethodWithDelay(Ref<Object> target, std::function<void()> method, float delay,
                                                     bool isNeedUnscaledDeltaTime = false) override;
  void UnscheduleTask(const std::shared_ptr<SchedulerTask>& task) override;

 private:
  using TaskList = std::vector<std::shared_ptr<SchedulerTask>>;
  void AdvanceAll();
  void Advance(const std::shared_ptr<SchedulerTask>& task, float dt);

  static inline Ref<Scheduler> instance_;
  std::mutex mutex_;  // guards what was added since the last tick
  TaskList added_;
  TaskList tasks_, removed_;
};

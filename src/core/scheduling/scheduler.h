#pragma once
#include <memory>
#include <mutex>
#include <vector>

#include "core/util/method.h"
#include "engine/scene/component.h"

// One scheduled call. Its holder may hand it back to IScheduler::UnscheduleTask.
struct SchedulerTask {
  Ref<Object> target;  // the call is dropped when its target has gone
  Method<> method;
  float interval = 0;
  bool unscaled = false;
  bool autoRemove = true;  // after its first call
  bool paused = false;
  float elapsed = 0;
  float GetRemainingTime() const { return std::min(std::max(interval - elapsed, 0.f), interval); }
};

// Calls something later on the main loop, once or again and again. A delay of 0 runs it at the next tick.
// Tasks are found again by their target and method.
class IScheduler {
 public:
  virtual ~IScheduler() = default;
  // Every so many seconds, or at every tick. One that is scheduled already starts anew with this interval.
  virtual void ScheduleMethod(Ref<Object> target, Method<> method, float interval = 0,
                              bool isNeedUnscaledDeltaTime = false) = 0;
  // The only operation that other threads may use; there, through a reference taken on the main thread.
  virtual std::shared_ptr<SchedulerTask> CallMethodWithDelay(Ref<Object> target, Method<> method, float delay,
                                                             bool isNeedUnscaledDeltaTime = false) = 0;
  virtual void UnscheduleAllMethodForTarget(Ref<Object> target) = 0;
  virtual void UnscheduleMethod(Ref<Object> target, const Method<>& method) = 0;
  virtual void UnscheduleTask(const std::shared_ptr<SchedulerTask>& task) = 0;
  // What is paused keeps the time that has passed.
  virtual void PauseMethod(Ref<Object> target, const Method<>& method) = 0;
  virtual void UnpauseMethod(Ref<Object> target, const Method<>& method) = 0;
  virtual void PauseAllMethodForTarget(Ref<Object> target) = 0;
  virtual void UnpauseAllMethodForTarget(Ref<Object> target) = 0;
};

// Advances its tasks in the schedule phase of each step. Outlives scenes.
class Scheduler : public Component, public IScheduler {
 public:
  REFLECT(Scheduler)
  static IScheduler& Instance();  // made on first use, on the main thread
  static IScheduler* InstanceIfExist();

  void OnCreate() override;
  void OnEnable() override;
  void ScheduleMethod(Ref<Object> target, Method<> method, float interval = 0,
                      bool isNeedUnscaledDeltaTime = false) override;
  std::shared_ptr<SchedulerTask> CallMethodWithDelay(Ref<Object> target, Method<> method, float delay,
                                                     bool isNeedUnscaledDeltaTime = false) override;
  void UnscheduleAllMethodForTarget(Ref<Object> target) override;
  void UnscheduleMethod(Ref<Object> target, const Method<>& method) override;
  void UnscheduleTask(const std::shared_ptr<SchedulerTask>& task) override;
  void PauseMethod(Ref<Object> target, const Method<>& method) override;
  void UnpauseMethod(Ref<Object> target, const Method<>& method) override;
  void PauseAllMethodForTarget(Ref<Object> target) override;
  void UnpauseAllMethodForTarget(Ref<Object> target) override;

 private:
  using TaskList = std::vector<std::shared_ptr<SchedulerTask>>;
  void AdvanceAll();
  void Advance(const std::shared_ptr<SchedulerTask>& task, float dt);
  std::shared_ptr<SchedulerTask> Add(SchedulerTask task);
  // The live and the pending ones that aren't to be removed; of any method when none is given.
  TaskList Find(Ref<Object> target, const Method<>* method = nullptr);
  bool IsRemoved(const std::shared_ptr<SchedulerTask>& task) const;

  static inline Ref<Scheduler> instance_;
  std::mutex mutex_;  // guards what was added since the last tick
  TaskList added_;
  TaskList tasks_, removed_;
};

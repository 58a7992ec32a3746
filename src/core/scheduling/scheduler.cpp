#include "core/scheduling/scheduler.h"

#include "engine/log.h"
#include "engine/scene/world.h"
#include "engine/time/waits.h"

template struct Registered<Scheduler>;

IScheduler& Scheduler::Instance() {
  if (!instance_) World::Current().Persistent().AddChild("Scheduler").Add<Scheduler>();
  return *instance_;
}
IScheduler* Scheduler::InstanceIfExist() { return instance_.Get(); }

void Scheduler::OnCreate() { instance_ = this; }
void Scheduler::OnEnable() { Listen(GetWorld().schedule, &Scheduler::AdvanceAll); }

std::shared_ptr<SchedulerTask> Scheduler::CallMethodWithDelay(Ref<Object> target, std::function<void()> method,
                                                              float delay, bool isNeedUnscaledDeltaTime) {
  auto task = std::make_shared<SchedulerTask>(target, std::move(method), delay, isNeedUnscaledDeltaTime);
  const std::lock_guard lock(mutex_);
  added_.push_back(task);
  return task;
}
void Scheduler::UnscheduleTask(const std::shared_ptr<SchedulerTask>& task) { removed_.push_back(task); }

void Scheduler::AdvanceAll() {
  {
    const std::lock_guard lock(mutex_);
    tasks_.insert(tasks_.end(), added_.begin(), added_.end());
    added_.clear();
  }
  std::erase_if(tasks_,
                [&](const auto& task) { return !task->target || std::ranges::find(removed_, task) != removed_.end(); });
  removed_.clear();

  const auto& clock = Clock::Main();
  try {
    // Calls made meanwhile change the pending lists only.
    for (const auto& task : tasks_) Advance(task, task->unscaled ? clock.UnscaledStep() : clock.Step());
  } catch (const std::exception& e) {  // the others go on at the next tick
    LogError("a scheduled call failed: {}", e.what());
  }
}

void Scheduler::Advance(const std::shared_ptr<SchedulerTask>& task, float dt) {
  if (!task->target || !task->method) return;
  task->elapsed += dt;
  if (task->elapsed + kTimeTolerance < task->interval) return;
  UnscheduleTask(task);
  task->method();
}

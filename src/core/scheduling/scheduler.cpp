/*
 * Runs delayed and repeated calls from one tick handler, AdvanceAll. New tasks wait in added_ and
 * removals in removed_; both are applied to tasks_ at the start of a tick, so a running call can
 * schedule or cancel without disturbing the loop. Find searches tasks_ and added_, which lets a
 * task be changed or cancelled before its first tick. The mutex covers added_ alone; the other two
 * lists belong to the main thread.
 */
#include "core/scheduling/scheduler.h"

#include "core/logging/custom_debug.h"
#include "engine/scene/world.h"
#include "engine/time/waits.h"

template struct Registered<Scheduler>;

IScheduler& Scheduler::Instance() {
  // Adding the component has to run OnCreate at once, as that sets the instance_ dereferenced
  // below.
  if (!instance_) World::Current().Persistent().AddChild("Scheduler").Add<Scheduler>();
  return *instance_;
}
IScheduler* Scheduler::InstanceIfExist() { return instance_.Get(); }

void Scheduler::OnCreate() { instance_ = this; }
void Scheduler::OnEnable() { Listen(GetWorld().schedule, &Scheduler::AdvanceAll); }

std::shared_ptr<SchedulerTask> Scheduler::Add(SchedulerTask task) {
  auto added = std::make_shared<SchedulerTask>(std::move(task));
  const std::lock_guard lock(mutex_);
  added_.push_back(added);
  return added;
}
bool Scheduler::IsRemoved(const std::shared_ptr<SchedulerTask>& task) const {
  return std::ranges::find(removed_, task) != removed_.end();
}
Scheduler::TaskList Scheduler::Find(Ref<Object> target, const Method<>* method) {
  TaskList found;
  const auto isMeant = [&](const auto& task) {
    return task->target == target && (!method || task->method == *method) && !IsRemoved(task);
  };
  std::ranges::copy_if(tasks_, std::back_inserter(found), isMeant);
  const std::lock_guard lock(mutex_);
  std::ranges::copy_if(added_, std::back_inserter(found), isMeant);
  return found;
}

void Scheduler::ScheduleMethod(Ref<Object> target, Method<> method, float interval, bool isNeedUnscaledDeltaTime) {
  const auto scheduled = Find(target, &method);
  for (const auto& task : scheduled) {
    CustomDebug::Log("Scheduler: update interval for method from: {} to: {}", task->interval, interval);
    task->interval = interval;
    task->elapsed = 0;
  }
  // The last false turns autoRemove off, which makes the task repeat. Find has released the mutex
  // by now; Add locks it again, and it isn't recursive.
  if (scheduled.empty()) Add({target, std::move(method), interval, isNeedUnscaledDeltaTime, false});
}
std::shared_ptr<SchedulerTask> Scheduler::CallMethodWithDelay(Ref<Object> target, Method<> method, float delay,
                                                              bool isNeedUnscaledDeltaTime) {
  // autoRemove keeps its default of true, so the task goes after one call.
  return Add({target, std::move(method), delay, isNeedUnscaledDeltaTime});
}

void Scheduler::UnscheduleTask(const std::shared_ptr<SchedulerTask>& task) { removed_.push_back(task); }
void Scheduler::UnscheduleAllMethodForTarget(Ref<Object> target) {
  for (const auto& task : Find(target)) UnscheduleTask(task);
}
void Scheduler::UnscheduleMethod(Ref<Object> target, const Method<>& method) {
  for (const auto& task : Find(target, &method)) UnscheduleTask(task);
}
void Scheduler::PauseMethod(Ref<Object> target, const Method<>& method) {
  for (const auto& task : Find(target, &method)) task->paused = true;
}
void Scheduler::UnpauseMethod(Ref<Object> target, const Method<>& method) {
  for (const auto& task : Find(target, &method)) task->paused = false;
}
void Scheduler::PauseAllMethodForTarget(Ref<Object> target) {
  for (const auto& task : Find(target)) task->paused = true;
}
void Scheduler::UnpauseAllMethodForTarget(Ref<Object> target) {
  for (const auto& task : Find(target)) task->paused = false;
}

void Scheduler::AdvanceAll() {
  {
    // Pending tasks are merged before removals are applied. One that was added and cancelled
    // between two ticks is thus dropped here; the other way round, its removal would be forgotten
    // and it would run.
    const std::lock_guard lock(mutex_);
    tasks_.insert(tasks_.end(), added_.begin(), added_.end());
    added_.clear();
  }
  std::erase_if(tasks_, [&](const auto& task) { return !task->target || IsRemoved(task); });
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
  if (!task->target || !task->method || task->paused) return;
  task->elapsed += dt;
  // Summed float steps can end just short of the interval; the tolerance saves waiting another
  // tick.
  if (task->elapsed + kTimeTolerance < task->interval) return;
  // The surplus is kept so that repeated calls don't drift: with an interval of 1 and 1.2 elapsed,
  // 0.2 remains and the next call is due 0.8 later.
  task->elapsed -= task->interval;
  // Marked before the call, so a one-time task that throws isn't repeated, and its method can
  // schedule itself anew without Find returning the old task.
  if (task->autoRemove) UnscheduleTask(task);
  task->method();
}

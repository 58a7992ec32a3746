/*
 * Runs blocking calls one at a time on a thread of its own, from a queue sorted by due time. Run
 * files its work under the epoch, so it comes before everything with a later date and keeps its
 * order among its like. The mutex guards the queue and both flags, and one condition variable
 * serves both directions: new work or the end wakes Loop, and a finished Loop wakes the
 * destructor.
 */
#include "engine/platform/desktop_thread.h"

#include "engine/log.h"
#include "engine/time/task.h"

DesktopThread& DesktopThread::Main() {
  static DesktopThread thread;
  return thread;
}

DesktopThread::DesktopThread() {
  Tasks::Main();  // answers go there: it must end later
  thread_ = std::jthread([this] { Loop(); });
}
DesktopThread::~DesktopThread() {
  constexpr std::chrono::seconds kPatience{2};
  std::unique_lock lock(mutex_);
  isEnding_ = true;
  changed_.notify_all();
  // Cancelling makes a GIO call in progress return early; the thread is joined afterwards, when
  // the members are destroyed.
  if (!changed_.wait_for(lock, kPatience, [&] { return isDone_; })) g_cancellable_cancel(cancellable_.get());
}

void DesktopThread::RunAt(Time time, Work work) {
  const std::lock_guard lock(mutex_);
  queue_.emplace(time, std::move(work));
  changed_.notify_all();
}

void DesktopThread::Loop() {
  std::unique_lock lock(mutex_);
  while (true) {
    if (queue_.empty() || queue_.begin()->first > std::chrono::system_clock::now()) {
      // Reached only when nothing is due, so work already due still runs at the end while later
      // work is dropped.
      if (isEnding_) break;
      queue_.empty() ? changed_.wait(lock) : (void)changed_.wait_until(lock, Time(queue_.begin()->first));
      continue;
    }
    const auto work = std::move(queue_.extract(queue_.begin()).mapped());
    // Work runs unlocked, so that other threads, or the work itself, can queue more meanwhile.
    lock.unlock();
    try {
      work(cancellable_.get());
    } catch (const std::exception& e) {
      LogError("a call to the desktop failed: {}", e.what());
    }
    lock.lock();
  }
  isDone_ = true;
  changed_.notify_all();
}

DesktopThread::Bus DesktopThread::SessionBus(GCancellable* cancellable) {
  Bus bus(g_bus_get_sync(G_BUS_TYPE_SESSION, cancellable, nullptr));
  if (bus) g_dbus_connection_set_exit_on_close(bus.get(), false);  // else the game would end with the bus
  return bus;
}

#pragma once
#include <gio/gio.h>

#include <chrono>
#include <condition_variable>
#include <functional>
#include <map>
#include <mutex>
#include <thread>

// Talks with services of the desktop, which may take their time: a keyring asks the player for a
// password. One call after the other. At the end of the program those due get a moment, then their
// GCancellable ends them; those of later are dropped.
class DesktopThread {
 public:
  using Work = std::function<void(GCancellable*)>;
  using Time = std::chrono::system_clock::time_point;
  static DesktopThread& Main();
  ~DesktopThread();
  DesktopThread(const DesktopThread&) = delete;
  DesktopThread& operator=(const DesktopThread&) = delete;

  void Run(Work work) { RunAt({}, std::move(work)); }
  void RunAt(Time time, Work work);  // also while the game stands still

  struct Release {
    void operator()(void* object) const { g_object_unref(object); }
  };
  using Bus = std::unique_ptr<GDBusConnection, Release>;
  static Bus SessionBus(GCancellable* cancellable);  // for use in Work; null when there is none

 private:
  DesktopThread();
  void Loop();

  std::unique_ptr<GCancellable, Release> cancellable_{g_cancellable_new()};
  std::mutex mutex_;
  std::condition_variable changed_;
  std::multimap<Time, Work> queue_;
  bool isEnding_ = false, isDone_ = false;
  std::jthread thread_;  // last: it uses the rest
};

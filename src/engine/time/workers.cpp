/*
 * Runs queued work on a pool of threads and offers a parallel loop that starts threads of its own.
 * Add queues a call and wakes one thread; Work runs it unlocked and counts it in busy_, on which
 * WaitAll relies. A std::exception from queued work is logged, while ForEach passes the first one
 * on to its caller.
 */
#include "engine/time/workers.h"

#include <malloc.h>
#include <unistd.h>

#include <atomic>
#include <condition_variable>
#include <deque>

#include "engine/log.h"
#include "engine/time/task.h"

namespace {
class Pool {
 public:
  static Pool& Main() {
    static Pool pool;
    return pool;
  }
  Pool() { Tasks::Main(); }  // answers go there: it must end later
  void Add(std::function<void()> work) {
    const std::lock_guard lock(mutex_);
    if (threads_.empty()) {     // on first use: most tests need none
      mallopt(M_ARENA_MAX, 2);  // else each thread keeps memory of its own that it once needed
      for (unsigned i = 0; i < Size(); ++i) threads_.emplace_back([this](const std::stop_token& stop) { Work(stop); });
    }
    queue_.push_back(std::move(work));
    changed_.notify_one();
  }
  void WaitAll() {
    std::unique_lock lock(mutex_);
    idle_.wait(lock, [&] { return queue_.empty() && busy_ == 0; });
  }
  static unsigned Size() { return std::max(2u, std::thread::hardware_concurrency()); }

 private:
  void Work(const std::stop_token& stop) {
    nice(5);  // this thread only: the game itself goes first
    std::unique_lock lock(mutex_);
    while (changed_.wait(lock, stop, [&] { return !queue_.empty(); })) {
      auto work = std::move(queue_.front());
      queue_.pop_front();
      // Raised under the lock that took the call, else WaitAll could find the queue empty while
      // the call still runs.
      ++busy_;
      lock.unlock();
      try {
        work();
      } catch (const std::exception& e) {
        LogError("background work failed: {}", e.what());
      }
      // Frees the captures while unlocked and still counted as busy: their destructors may call
      // Add, and none is left once WaitAll returns.
      work = nullptr;
      lock.lock();
      --busy_;
      if (queue_.empty() && busy_ == 0) idle_.notify_all();
    }
  }
  std::mutex mutex_;
  std::condition_variable_any changed_;
  std::condition_variable idle_;
  std::deque<std::function<void()>> queue_;
  int busy_ = 0;
  std::vector<std::jthread> threads_;  // last: they stop before the rest goes
};
}  // namespace

void Workers::Run(std::function<void()> work) { Pool::Main().Add(std::move(work)); }
unsigned Workers::Count() { return Pool::Size(); }
void Workers::WaitAll() { Pool::Main().WaitAll(); }

void Workers::ForEach(std::size_t count, const std::function<void(std::size_t)>& work) {
  std::atomic<std::size_t> next = 0;
  std::exception_ptr error;
  std::once_flag failed;
  const auto run = [&] {
    // Each index is handed out once, and a failed one does not stop the rest.
    for (std::size_t i = next++; i < count; i = next++) {
      try {
        work(i);
      } catch (...) {
        std::call_once(failed, [&] { error = std::current_exception(); });
      }
    }
  };
  {
    std::vector<std::jthread> threads;
    // The caller works too: 3 items on a pool of 8 start 2 threads. They are joined at the end of
    // the block, before error is read.
    for (std::size_t i = 1; i < std::min<std::size_t>(count, Pool::Size()); ++i) threads.emplace_back(run);
    run();
  }
  if (error) std::rethrow_exception(error);
}

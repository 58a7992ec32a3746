#pragma once
#include <stop_token>

#include "core/util/date_time.h"
#include "engine/log.h"
#include "engine/time/waits.h"

// Waits that can be cancelled from outside or run out of time. They count real time, so a paused game doesn't hold
// them up.
namespace Async {
inline constexpr TimeSpan kPollingInterval = std::chrono::milliseconds(16);
inline constexpr TimeSpan kInfinite = std::chrono::milliseconds(-1);

struct OperationCancelled : std::runtime_error {
  OperationCancelled() : std::runtime_error("the operation was cancelled") {}
};
struct TimeoutError : std::runtime_error {
  using std::runtime_error::runtime_error;
};
struct HowItEnded {
  bool IsTimeout = false, IsCancelled = false;
  bool operator==(const HowItEnded&) const = default;
};

// Ends when the condition no longer holds; throws TimeoutError or OperationCancelled when that comes first.
Task<> WaitWhile(std::function<bool()> predicate, TimeSpan timeout, std::stop_token token = {},
                 TimeSpan pollingInterval = kPollingInterval);
Task<> WaitWhile(std::function<bool()> predicate, std::stop_token token = {},
                 TimeSpan pollingInterval = kPollingInterval);
Task<> WaitUntil(std::function<bool()> predicate, std::stop_token token = {},
                 TimeSpan pollingInterval = kPollingInterval);
// The same, told instead of thrown.
Task<HowItEnded> WaitWhileOrTimeout(std::function<bool()> predicate, TimeSpan timeout, std::stop_token token = {},
                                    TimeSpan pollingInterval = kPollingInterval);
Task<HowItEnded> WaitUntilOrTimeout(std::function<bool()> predicate, TimeSpan timeout, std::stop_token token = {},
                                    TimeSpan pollingInterval = kPollingInterval);

// Never fails: what the task throws is logged, unless it was cancelled. The second gives the type's default then.
Task<> Catch(Task<> task);
template <class T>
Task<T> Catch(Task<T> task) {
  try {
    co_return co_await task;
  } catch (const OperationCancelled&) {
  } catch (const std::exception& e) {
    LogError("{}", e.what());
  }
  co_return T{};
}

// Lets a task run on to its end, which nobody waits for.
template <class T>
Task<> Ignored(Task<T> task) {
  try {
    co_await task;
  } catch (const std::exception&) {
  }
}

// The task's answer; throws OperationCancelled as soon as the token is cancelled. The task runs on then.
template <class T>
Task<T> WithCancellation(Task<T> given, std::stop_token token) {
  auto task = std::move(given);  // a parameter would live as long as the caller keeps our result
  co_await Until([&] { return task.Done() || token.stop_requested(); });
  if (!task.Done()) {
    Detach(Ignored(std::move(task)));
    throw OperationCancelled();
  }
  co_return task.Result();
}

// The first task's answer if it comes in time, else the second's. The other one runs on.
template <class T>
Task<T> PrimaryOrSecondary(Task<T> givenPrimary, Task<T> givenSecondary, TimeSpan timeout, std::stop_token token = {}) {
  auto primary = std::move(givenPrimary), secondary = std::move(givenSecondary);
  const double due = Clock::Main().RealNow() + SecondsOf(timeout);
  co_await Until([&] { return primary.Done() || token.stop_requested() || Clock::Main().RealNow() >= due; });
  const bool isInTime = primary.Done();
  auto& chosen = isInTime ? primary : secondary;
  Detach(Ignored(std::move(isInTime ? secondary : primary)));
  co_return co_await chosen;
}
}  // namespace Async

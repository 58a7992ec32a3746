/*
 * Waits by polling a condition, with a deadline and a stop token. All variants end up in the first
 * WaitWhile: those with "Until" negate the condition, and those with "OrTimeout" turn its two
 * exceptions into a result.
 */
#include "toolkit/util/async.h"

Task<> Async::WaitWhile(std::function<bool()> predicate, TimeSpan timeout, std::stop_token token,
                        TimeSpan pollingInterval) {
  const auto now = [] { return Clock::Main().RealNow(); };
  // An infinite end makes the deadline checks below come out false each time.
  const double end = timeout == kInfinite ? std::numeric_limits<double>::infinity() : now() + SecondsOf(timeout);
  // Asked before any waiting, so a condition that is already false ends the wait at once, even
  // with a cancelled token.
  while (predicate()) {
    // Capped by the deadline: with a timeout of 20 ms and an interval of 16, the checks fall due
    // at 16 and 20, not 32.
    const double next = std::min(end, now() + SecondsOf(pollingInterval));
    co_await NextFrame();  // also without an interval
    co_await Until([&] { return token.stop_requested() || now() >= next; });
    // Checked before the deadline, so cancellation wins when both have come.
    if (token.stop_requested()) throw OperationCancelled();
    if (now() >= end) throw TimeoutError(fmt::format("[WaitWhile]: Timeout threshold [{}] reached", TextOf(timeout)));
  }
}
Task<> Async::WaitWhile(std::function<bool()> predicate, std::stop_token token, TimeSpan pollingInterval) {
  return WaitWhile(std::move(predicate), kInfinite, std::move(token), pollingInterval);
}
Task<> Async::WaitUntil(std::function<bool()> predicate, std::stop_token token, TimeSpan pollingInterval) {
  return WaitWhile(std::not_fn(std::move(predicate)), std::move(token), pollingInterval);
}

Task<Async::HowItEnded> Async::WaitWhileOrTimeout(std::function<bool()> predicate, TimeSpan timeout,
                                                  std::stop_token token, TimeSpan pollingInterval) {
  // Other exceptions, such as the predicate's own, still reach the caller.
  try {
    co_await WaitWhile(std::move(predicate), timeout, std::move(token), pollingInterval);
  } catch (const TimeoutError&) {
    co_return HowItEnded{.IsTimeout = true};
  } catch (const OperationCancelled&) {
    co_return HowItEnded{.IsCancelled = true};
  }
  co_return HowItEnded{};
}
Task<Async::HowItEnded> Async::WaitUntilOrTimeout(std::function<bool()> predicate, TimeSpan timeout,
                                                  std::stop_token token, TimeSpan pollingInterval) {
  return WaitWhileOrTimeout(std::not_fn(std::move(predicate)), timeout, std::move(token), pollingInterval);
}

Task<> Async::Catch(Task<> task) {
  try {
    co_await task;
  } catch (const OperationCancelled&) {
  } catch (const std::exception& e) {
    LogError("{}", e.what());
  }
}

/*
 * Wraps a send operation in one that repeats it or holds it back; nothing is sent until the
 * wrapper is called, and a new call counts its attempts from 1.
 */
#include "toolkit/http/http_policies.h"

#include "engine/log.h"
#include "engine/time/waits.h"

namespace {
// The attempt is the one that just failed. Growing from 1 with a maxDelay of 2.5, the pauses are
// 1, 2, 2.5 and 2.5.
double DelayAfter(int attempt, const RetryPolicy& policy) {
  const double delay = policy.grows ? policy.delay * attempt : policy.delay;
  return policy.maxDelay > 0 ? std::min(delay, policy.maxDelay) : delay;
}
// Both are taken by value, as the coroutine may outlive the wrapper that started it.
Task<WebResponse> Repeat(HttpOperation send, RetryPolicy policy) {
  for (int attempt = 1;; ++attempt) {
    auto response = co_await send();
    if (response.status < 400 || attempt == policy.maxAttempts) co_return response;
    const double delay = DelayAfter(attempt, policy);
    LogInfo("[BaseRepeater] Retry to perform operation in {} milliseconds.", std::lround(delay * 1000));
    co_await UnscaledDelay(delay);
  }
}
Task<WebResponse> SendWhenReachable(HttpOperation send, std::function<bool()> isReachable) {
  while (!isReachable()) co_await UnscaledDelay(1);
  co_return co_await send();
}
}  // namespace

HttpOperation Repeated(HttpOperation send, RetryPolicy policy) {
  return [send = std::move(send), policy] { return Repeat(send, policy); };
}
HttpOperation WhenReachable(HttpOperation send, std::function<bool()> isReachable) {
  return
      [send = std::move(send), isReachable = std::move(isReachable)] { return SendWhenReachable(send, isReachable); };
}

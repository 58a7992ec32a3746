#pragma once
#include <functional>

#include "engine/platform/network.h"
#include "engine/platform/web.h"

// Policies wrap something that is sent, and can be sent in its place:
//
//   WhenReachable(Repeated([=] { return client.Send(request); }))
using HttpOperation = std::function<Task<WebResponse>()>;

struct RetryPolicy {
  double delay = 1;     // seconds of the game's clock
  int maxAttempts = 2;  // 0: for ever
  bool grows = false;   // the second delay is twice as long, the third three times
  double maxDelay = 0;  // 0: none
  static RetryPolicy Incremental() { return {.maxAttempts = 3, .grows = true}; }
};

// Again while the answer is 400 or more. No answer at all isn't asked for again: the request may have arrived.
HttpOperation Repeated(HttpOperation send, RetryPolicy policy = {});
// Not before the system knows a way to the internet; looks every second.
HttpOperation WhenReachable(HttpOperation send, std::function<bool()> isReachable = &Network::IsReachable);

/*
 * Posts JSON to an ad server and sends told events one at a time, each after the answer to the one
 * before.
 */
#include "services/ads/ad_server_client.h"

Task<WebResponse> AdServerClient::Post(std::string what, Body body) {
  constexpr double kTimeout = 30;
  body.update(common_());
  co_return co_await Fetch({.url = address_ + "/" + what,
                            .body = body.dump(-1, ' ', false, Body::error_handler_t::replace),
                            .timeout = kTimeout});
}
void AdServerClient::Tell(Body event) {
  events_.push_back(std::move(event));
  // The event being sent stays at the front until its answer, so a size of 1 means that no sender
  // is running.
  if (events_.size() == 1) Run(SendEvents());
}
Task<> AdServerClient::SendEvents() {
  for (; !events_.empty(); events_.pop_front()) co_await Post("event", events_.front());
}
void AdServerClient::Run(Task<> task) {
  std::erase_if(tasks_, [](const Task<>& t) { return t.Done(); });
  if (!task.Done()) tasks_.push_back(std::move(task));
}

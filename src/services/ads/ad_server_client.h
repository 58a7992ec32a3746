#pragma once
#include <deque>
#include <nlohmann/json.hpp>

#include "engine/platform/web.h"

// Talks to an ad server: each request is a POST of a JSON object to ADDRESS/WHAT, to which `common` adds what all of
// them say. A status other than 2xx refuses.
class AdServerClient {
 public:
  using Body = nlohmann::json;
  AdServerClient(const std::string& address, std::function<Body()> common)
      : address_(address), common_(std::move(common)) {}

  Task<WebResponse> Post(std::string what, Body body);
  void Tell(Body event);  // one after the other: their order tells a story
  void Run(Task<> task);  // until it ends, or the client does

 private:
  Task<> SendEvents();
  const std::string& address_;  // of the settings, which may change
  std::function<Body()> common_;
  std::deque<Body> events_;
  std::vector<Task<>> tasks_;
};

#include "services/analytics/event_uplink.h"

#include "engine/platform/app_events.h"
#include "tests/support/backend_test.h"
#include "tests/support/http_server.h"

namespace {
class EventUplinkTest : public BackendTest {
 protected:
  EventUplinkTest() { DataServicesSettings::Instance().eventsAddress = server_.url; }
  ~EventUplinkTest() override { DataServicesSettings::Instance().eventsAddress = ""; }
  std::string Names() {
    const std::lock_guard lock(mutex_);
    return names_;
  }
  bool Arrives(const std::string& names) {
    return StepUntil([&] { return Names() == names; });
  }
  std::atomic<bool> isDown = false;
  std::atomic<int> refusals = 0;

 private:
  void Answer(const HttpServer::Connection& connection) {
    if (isDown) {
      ++refusals;
      return connection.Send("HTTP/1.1 503 Busy\r\nContent-Length: 0\r\nConnection: close\r\n\r\n");
    }
    {
      const std::lock_guard lock(mutex_);
      const auto body = nlohmann::json::parse(connection.request.substr(connection.request.find("\r\n\r\n")));
      for (const auto& event : body["events"]) names_ += event["name"].get<std::string>() + " ";
    }
    connection.Send(HttpServer::Ok("{}"));
  }
  std::mutex mutex_;
  std::string names_;
  HttpServer server_{[this](const auto& connection) { Answer(connection); }};
};

TEST_F(EventUplinkTest, WhatHasNotLeftWhenTheGameEndsLeavesAtTheNextStart) {
  isDown = true;
  {
    EventUplink uplink("test");
    uplink.Add("unasked", {});
    uplink.SetSending(true);
    uplink.Add("first", {});
    uplink.Send();
    EXPECT_TRUE(StepUntil([&] { return refusals > 0; }));
    uplink.Add("second", {{"text", "\xFF"}});
    AppEvents::quitting.Raise();
  }
  isDown = false;
  {
    EventUplink uplink("test");
    uplink.SetSending(true);
    uplink.Add("third", {});
    uplink.Send();
    EXPECT_TRUE(Arrives("first second third ")) << Names();
    StepUntil([steps = 0]() mutable { return ++steps > 100; });  // until the answer is here
    AppEvents::quitting.Raise();
  }
  EventUplink uplink("test");
  uplink.SetSending(true);
  uplink.Add("fourth", {});
  uplink.Send();
  EXPECT_TRUE(Arrives("first second third fourth ")) << Names();
}

TEST_F(EventUplinkTest, ANoAtTheNextStartForgetsWhatWaited) {
  {
    EventUplink uplink("test");
    uplink.SetSending(true);
    uplink.Add("old", {});
    AppEvents::quitting.Raise();
  }
  EventUplink uplink("test");
  uplink.SetSending(false);
  uplink.SetSending(true);
  uplink.Add("new", {});
  uplink.Send();
  EXPECT_TRUE(Arrives("new ")) << Names();
}
}  // namespace

/*
 * Runs EventUplink against a small HTTP server that keeps each posted batch and answers with the
 * status a test has chosen. Ending the scope of an uplink and building another with the same name
 * stands for a restart of the game, since what still waits is kept in the preferences between
 * them. The server's handler may run beside the stepping test, so the batches are read under a
 * mutex and the status is atomic.
 */
#include "services/analytics/event_uplink.h"

#include "engine/platform/preferences.h"
#include "tests/support/backend_test.h"
#include "tests/support/http_server.h"

namespace {
// Belongs to the uplink name test, which the tests here use throughout.
constexpr auto kStored = "analytics_waiting_test";

class EventUplinkTest : public BackendTest {
 protected:
  // The settings are shared by the whole process, so the destructor has to take the address of
  // this server out again.
  EventUplinkTest() { DataServicesSettings::Instance().eventsAddress = server_.url; }
  ~EventUplinkTest() override { DataServicesSettings::Instance().eventsAddress = ""; }
  std::vector<nlohmann::json> Batches() {
    const std::lock_guard lock(mutex_);
    return batches_;
  }
  // Joins one member of every event with a space after each, so two events give "first second "
  // with the space at the end.
  std::string Told(const char* member = "name") {  // of all events, in order of arrival
    std::string told;
    for (const auto& batch : Batches())
      for (const auto& event : batch["events"]) told += event[member].get<std::string>() + " ";
    return told;
  }
  bool Arrives(const std::string& names) {
    return StepUntil([&] { return Told() == names; });
  }
  void StepFor(int seconds) {  // and leaves the server time to answer
    StepUntil([steps = seconds * 60]() mutable { return --steps < 0; });
  }
  static bool IsNothingStored() { return !Preferences::Main().Has(kStored); }
  std::atomic<int> status = 200;

 private:
  void Answer(const HttpServer::Connection& connection) {
    {
      const std::lock_guard lock(mutex_);
      // The cut leaves the blank line in front of the body; the JSON parser skips it as
      // whitespace.
      batches_.push_back(nlohmann::json::parse(connection.request.substr(connection.request.find("\r\n\r\n"))));
    }
    connection.Send(
        fmt::format("HTTP/1.1 {} So\r\nContent-Length: 0\r\nConnection: close\r\n\r\n", static_cast<int>(status)));
  }
  std::mutex mutex_;
  std::vector<nlohmann::json> batches_;
  // Declared last, so it is destroyed first, while the mutex and the batches its handler uses
  // still exist.
  HttpServer server_{[this](const auto& connection) { Answer(connection); }};
};

// Nobody says farewell: the game may be killed.
TEST_F(EventUplinkTest, WhatHasNoAnswerWhenTheGameEndsLeavesAtTheNextStart) {
  status = 503;
  {
    EventUplink uplink("test");
    // Added before sending was allowed, so it must not turn up in any batch.
    uplink.Add("unasked", {});
    uplink.SetSending(true);
    uplink.Add("first", {});
    uplink.Send();
    ASSERT_TRUE(Arrives("first "));
    // The text is not valid UTF-8, and the event must still be stored and reach the server after
    // the restart.
    uplink.Add("second", {{"text", "\xFF"}});
  }
  status = 200;
  EventUplink uplink("test");
  uplink.SetSending(true);
  // Allowing it twice must not load the stored events twice.
  uplink.SetSending(true);
  uplink.Add("third", {});
  uplink.Send();
  ASSERT_TRUE(Arrives("first first second third ")) << Told();
  EXPECT_TRUE(StepUntil(&IsNothingStored));

  std::istringstream told(Told("id"));
  const std::vector<std::string> ids(std::istream_iterator<std::string>(told), {});
  EXPECT_EQ(ids[0], ids[1]) << "so the server knows that it has this one";
  // Four events arrived, but first came twice with one id, which leaves three.
  EXPECT_EQ(std::set(ids.begin(), ids.end()).size(), 3);
}

TEST_F(EventUplinkTest, EventsOfAnOlderVersionGetAnIdOnce) {
  // The first record has no id and the 7 is no event at all. The 7 is dropped, and the id must be
  // stored when it is given, or the second start would send a different one.
  Preferences::Main().SetString(kStored, R"([{"name":"old","parameters":{}},7])");
  status = 503;
  for (int start = 0; start < 2; ++start) {
    EventUplink uplink("test");
    uplink.SetSending(true);
    uplink.Send();
    ASSERT_TRUE(Arrives(start == 0 ? "old " : "old old "));
  }
  EXPECT_EQ(Batches()[0]["events"], Batches()[1]["events"]);
}

TEST_F(EventUplinkTest, OnlyAServerThatWantsThemNeverMakesThemGo) {
  // A 400 means that repeating is pointless, so the event is dropped as after a 200. The other
  // three may pass, so the event stays stored.
  for (const auto& [answer, isKept] : {std::pair{400, false}, {408, true}, {429, true}, {500, true}, {200, false}}) {
    SCOPED_TRACE(answer);
    status = answer;
    // Otherwise an event kept in the round before would be sent again in this one.
    Preferences::Main().Delete(kStored);
    const auto count = Batches().size();
    EventUplink uplink("test");
    uplink.SetSending(true);
    uplink.Add("event", {});
    uplink.Send();
    ASSERT_TRUE(StepUntil([&] { return Batches().size() > count; }));
    StepFor(1);
    EXPECT_EQ(IsNothingStored(), !isKept);
  }
}

TEST_F(EventUplinkTest, WhatIsKnownOfThePlayerNeedsNoEventToLeave) {
  EventUplink uplink("test");
  uplink.SetProperty("media_source", "web");
  uplink.SetSending(true);
  uplink.SetProperty("matches", "5");
  status = 503;
  const auto hasCome = [&](std::size_t count) { return [this, count] { return Batches().size() == count; }; };
  ASSERT_TRUE(StepUntil(hasCome(1)));
  StepFor(1);
  status = 200;
  // If the first wait runs out before the retry comes, a second one is given.
  ASSERT_TRUE(StepUntil(hasCome(2)) || StepUntil(hasCome(2))) << "again after half a minute";
  for (const auto& batch : Batches()) {
    EXPECT_EQ(batch["properties"], (nlohmann::json{{"media_source", "web"}, {"matches", "5"}}));
    EXPECT_EQ(batch["events"], nlohmann::json::array());
  }
  // Setting the value it already has makes no batch; the change to 6 below does.
  uplink.SetProperty("matches", "5");
  StepFor(6);
  EXPECT_EQ(Batches().size(), 2) << "nothing new";
  uplink.SetProperty("matches", "6");
  EXPECT_TRUE(StepUntil(hasCome(3)));
}

TEST_F(EventUplinkTest, ANoAtTheNextStartForgetsWhatWaited) {
  {
    EventUplink uplink("test");
    uplink.SetSending(true);
    uplink.Add("old", {});
  }
  EventUplink uplink("test");
  // The refusal comes before sending is allowed again, so the stored event must be gone by then
  // and only the new one arrives.
  uplink.SetSending(false);
  uplink.SetProperty("matches", "5");
  uplink.SetSending(true);
  uplink.Add("new", {});
  uplink.Send();
  EXPECT_TRUE(Arrives("new ")) << Told();
}
}  // namespace

/*
 * Checks how alerts are stored, repaired and sent. A ring in the preferences holds the waiting
 * messages, RemoteAlertsQueue loads and cleans them at the start, and RemoteAlertService sends
 * them over gRPC with a web request as the second way. Test peers record what arrives, and the
 * number still waiting is read from the stored ring, so a message counts as done only once it has
 * left the preferences.
 */
#include <hc/app_alert.pb.h>

#include "core/platform/network_reachability_handler.h"
#include "core/prefs/custom_prefs.h"
#include "engine/log.h"
#include "services/alerts/remote_alert_service.h"
#include "services/analytics/analytics_aggregator.h"
#include "services/remote_config/remote_config_service.h"
#include "tests/support/backend_test.h"
#include "tests/support/http_server.h"

namespace {
// Waiting() opens a queue of its own on this root, so it has to be the one the service stores
// under.
constexpr auto kRoot = "RemoteAlertQueue";

std::string Texts(const std::vector<RemoteAlertMessage>& messages) {
  std::string all;
  for (const auto& message : messages) all += message.message + " ";
  return all;
}

// With room for three, a fourth message is refused until one has been taken out. Then a is gone,
// the head stands at slot 1, and d goes into the freed slot 0, which is why element 0 is read
// below.
TEST(RemoteAlertsPersistentQueue, IsARing) {
  RemoteAlertsPersistentQueue queue("ring", 3);
  for (const auto* text : {"a", "b", "c"}) EXPECT_TRUE(queue.TryEnqueue({.message = text}));
  EXPECT_FALSE(queue.TryEnqueue({.message = "d"}));
  EXPECT_EQ(queue.TryDequeue()->message, "a");
  EXPECT_TRUE(queue.TryEnqueue({.message = "d"}));  // where the first one lay
  queue.ReplaceHeadValue({.message = "B"});
  EXPECT_EQ(Texts(queue.LoadValues()), "B c d ");
  EXPECT_EQ(CustomPrefs::GetString("ring_element_0"),
            R"({"applicationName":"Penguin","platform":"Linux","applicationVersion":"1.0.0","message":"d",)"
            R"("additionalInfo":""})");
  // Wrapping alone would leave the head at slot 1 again; an emptied queue sets it back to 0.
  for (int i = 0; i < 3; ++i) queue.TryDequeue();
  EXPECT_FALSE(queue.TryPeek());
  EXPECT_EQ(CustomPrefs::GetInt("ring_head"), 0);

  // A state no queue would write: messages are counted, but the head lies before the first slot.
  // It is reported as inconsistent, and clearing has to remove every trace of it.
  CustomPrefs::SetInt("ring_count", 2);
  CustomPrefs::SetInt("ring_head", -1);
  CustomPrefs::SetString("ring_element_2", "{}");
  EXPECT_TRUE(queue.GetSavedState().HasMessages());
  EXPECT_FALSE(queue.GetSavedState().IsConsistent());
  queue.ClearSavedData();
  EXPECT_FALSE(queue.GetSavedState().HasSavedData());
}

// The count claims a hundred messages, but only four records exist, of which one is cut off and
// one is null. The two readable ones must survive in their order.
TEST(RemoteAlertsQueue, DamagedRecordsCostNoOtherAlert) {
  CustomPrefs::SetInt("damaged_count", 100);
  CustomPrefs::SetString("damaged_element_1", R"({"message":"old","platform":"Other"})");
  CustomPrefs::SetString("damaged_element_2", "{");
  CustomPrefs::SetString("damaged_element_3", "null");
  CustomPrefs::SetString("damaged_element_4", R"({"message":"new"})");
  // The second round loads what the first one left, so the note about the game start must not be
  // added again.
  for (int i = 0; i < 2; ++i) {
    RemoteAlertsQueue queue("damaged", 100, true);
    queue.LoadSavedMessages();
    EXPECT_EQ(queue.Count(), 2u);
    EXPECT_EQ(queue.Head()->platform, "Other");
    EXPECT_EQ(queue.Head()->additionalInfo, "Sent this alert on game start!\n");  // told once
  }
  RemoteAlertsQueue queue("damaged", 100, true);
  queue.LoadSavedMessages();
  EXPECT_TRUE(queue.TryEnqueue({.message = "next"}));
  // A sender may hold the head while the queue is cleared and refilled. Dequeuing with the old
  // head must then fail, or it would remove the message that took its place.
  const auto head = queue.Head();
  queue.Clear();
  EXPECT_TRUE(queue.TryEnqueue({.message = "another"}));
  EXPECT_FALSE(queue.TryDequeueHead(head));  // it is gone already
  EXPECT_EQ(Texts(RemoteAlertsPersistentQueue("damaged").LoadValues()), "another ");
}

struct Analytics : IAnalyticsSender {
  std::string sent;
  void SendEvent(const std::string& name, const AnalyticsParameters& parameters, bool) override {
    // at() throws if the event has no message, so an event without one cannot pass unnoticed.
    sent += name + " " + parameters.at("message").get<std::string>() + " ";
  }
};

class RemoteAlertServiceTest : public BackendTest {
 protected:
  RemoteAlertServiceTest() {
    // Makes the build count as Release, which the policy test at the end relies on.
    BuildInfo::IsDebugBuild = false;
    NetworkReachabilityHandler::Instance().isReachable = [] { return true; };
    aggregator_.AddService(AnalyticsServiceType::AppMetrica, analytics_);
    aggregator_.SetHasUserConsent(true);
  }
  // Counts what is stored, not what a service holds in memory.
  static int Waiting() { return RemoteAlertsPersistentQueue(kRoot).Count(); }
  // Writes each received request as its message, a colon and its additional information, closed by
  // a bar, so one comparison covers content and order.
  std::string Received(const GrpcPeer& peer) {
    std::string all;
    for (const auto& call : peer.Calls()) {
      meta::hc::DtoConsumeAppAlert::Request request;
      EXPECT_TRUE(request.ParseFromString(call.request));
      EXPECT_EQ(call.path, "/meta.hc.AppAlertService/ConsumeAppAlert");
      all += request.message() + ": " + request.additional_info() + "|";
    }
    return all;
  }
  Analytics analytics_;
  AnalyticsAggregator aggregator_;
};

TEST_F(RemoteAlertServiceTest, MistakesInRemoteValuesAreToldAtTheNextStartToo) {
  {
    GrpcServicesProvider nowhere(ClientConfig{});
    // Has no address to send to, so everything stays in the queue.
    RemoteAlertService service(nowhere, aggregator_);
    RemoteConfigService remoteValues;
    remoteValues.SendAlert("Wrong", "details");
    // Together with the alert from the remote values that makes 201, of which the first 100 are
    // kept.
    for (int i = 0; i < 200; ++i) service.Alert({.message = "more"});
    EXPECT_EQ(Waiting(), 100);
    EXPECT_EQ(RemoteAlertService::Instance(), &service);
  }
  EXPECT_EQ(RemoteAlertService::Instance(), nullptr);
  GrpcPeer peer([](auto&) { return GrpcPeer::Answer{}; });
  GrpcServicesProvider backend(ClientConfig{.url = peer.url});
  // The second start finds those 100 in the preferences and must send them without a new alert,
  // oldest first.
  RemoteAlertService service(backend, aggregator_);
  EXPECT_TRUE(StepUntil([&] { return Waiting() == 0; }));
  EXPECT_EQ(peer.Calls().size(), 100u);
  EXPECT_TRUE(Received(peer).starts_with(
      "[RemoteConfigs]: Wrong: Sent this alert on game start!\ndetails\nAbTestData: |more: Sent this"))
      << Received(peer);
  // Compared as raw bytes, since parsing with the same definition would not show a changed field
  // number. The literal is split because the escape before the 1 would otherwise take that digit
  // in.
  EXPECT_TRUE(
      peer.Calls()[0].request.starts_with("\x0A\x07Penguin\x12\x05Linux\x1A\x05"
                                          "1.0.0\x22"));
  EXPECT_TRUE(analytics_.sent.starts_with("RemoteAlert [RemoteConfigs]: Wrong RemoteAlert more "));
}

// The throttled call is repeated without a web request. The second call fails and its web request
// gets 503; the third fails too, and its web request gets 200. That makes three calls and two
// requests, and the text carries only the first error.
TEST_F(RemoteAlertServiceTest, AWebRequestStepsInWhereTheChannelFails) {
  std::vector<grpc::Status> answers = {{grpc::StatusCode::RESOURCE_EXHAUSTED, "THROTTLE"},
                                       {grpc::StatusCode::INTERNAL, "first"},
                                       {grpc::StatusCode::INTERNAL, "second"}};
  std::size_t calls = 0, requests = 0;
  // Once the list is used up its last answer repeats, so the later alert meets a failing channel
  // as well.
  GrpcPeer peer([&](auto&) { return GrpcPeer::Answer{.status = answers[std::min(calls++, answers.size() - 1)]}; });
  std::string received;
  HttpServer web([&](const HttpServer::Connection& connection) {
    received = connection.request;
    const auto* status = std::array{"503 Busy", "200 OK", "400 No"}[std::min<std::size_t>(requests++, 2)];
    connection.Send(fmt::format("HTTP/1.1 {}\r\nContent-Length: 0\r\nConnection: close\r\n\r\n", status));
  });
  RemoteAlertSettings::Instance().releaseHost = web.url;
  GrpcServicesProvider backend(ClientConfig{.url = peer.url});
  RemoteAlertService service(backend, aggregator_);
  service.Alert({.message = "a", .additionalInfo = "b"});
  EXPECT_TRUE(StepUntil([&] { return Waiting() == 0; }));
  EXPECT_EQ(calls, 3u);
  EXPECT_EQ(requests, 2u);
  EXPECT_TRUE(received.starts_with("POST /meta.hc.AppAlertService/ConsumeAppAlert HTTP")) << received;
  EXPECT_TRUE(received.ends_with(R"("message":"a","additionalInfo":"b\n\nError sending alert GRPC:\nfirst"})"))
      << received;
  EXPECT_EQ(analytics_.sent, "RemoteAlert a ");

  service.Alert({.message = "refused"});  // for good: it is given up
  // The web server now answers 400, which takes the alert out of the queue without an analytics
  // event.
  EXPECT_TRUE(StepUntil([&] { return Waiting() == 0; }));
  EXPECT_EQ(requests, 3u);
  EXPECT_EQ(analytics_.sent, "RemoteAlert a ");
  // The settings are shared, so the address of this server must not stay behind.
  RemoteAlertSettings::Instance().releaseHost = "";
}

TEST_F(RemoteAlertServiceTest, OnlyTheWantedBuildsAlert) {
  GrpcServicesProvider nowhere(ClientConfig{});
  // The policy wants a debug build and this one counts as Release, so the alert is logged and not
  // queued. The policy can be changed on the living service, after which the next alert waits.
  RemoteAlertService service(nowhere, aggregator_, {.alertsPolicy = DebugAlertsPolicy::DebugBuild});
  std::string log;
  const LogListener listener([&](LogLevel, std::string_view line) { log += line; });
  service.Alert(RemoteAlertMessage::FromException(std::runtime_error("broken")));
  EXPECT_EQ(log,
            "[RemoteAlerts] Alert skipped. Current build type Release is not allowed by policy DebugBuild. / Alert: "
            "\"broken\"");
  service.AlertsPolicy = DebugAlertsPolicy::All;
  service.Alert({.message = "heard"});
  EXPECT_EQ(Waiting(), 1);
  service.ClearQueue();
  EXPECT_EQ(Waiting(), 0);
}
}  // namespace

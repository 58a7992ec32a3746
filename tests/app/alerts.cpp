/*
 * Runs the game twice against local servers to check that an alert raised in one run is delivered
 * in the next. The first run meets a malformed remote value with no backend to report to, so the
 * alert stays in the persistent queue; the second has a backend, and the queue must drain into it.
 * The two runs share only stored state and the settings object held by the test.
 */
#include <hc/app_alert.pb.h>

#include "core/logging/build_info.h"
#include "core/platform/network_reachability_handler.h"
#include "services/alerts/remote_alert_service.h"
#include "services/remote_config/remote_config_service.h"
#include "tests/support/game_run.h"
#include "tests/support/grpc_peer.h"
#include "tests/support/http_server.h"

TEST(Alerts, AMistakeInTheRemoteValuesIsToldAtTheNextStart) {
  BuildInfo::IsDebugBuild = false;
  NetworkReachabilityHandler::Instance().isReachable = [] { return true; };
  const HttpServer remoteValues([](const HttpServer::Connection& connection) {
    connection.Send(HttpServer::Ok(R"({"ReviveConfig": "often"})"));
  });
  // A copy, so the loaded asset itself stays as it was; the test keeps the pointer and changes the
  // address between the runs.
  auto settings =
      std::make_shared<RemoteConfigSettings>(*Asset<RemoteConfigSettings>("settings/RemoteConfigSettings.json"));
  settings->sourceAddress = remoteValues.url;
  Asset<RemoteConfigSettings>::Provide("settings/RemoteConfigSettings.json", settings);
  // Builds a new queue on each call, so the count comes from what is stored under that name and
  // not from an object inside the game.
  const auto isWaiting = [] { return RemoteAlertsPersistentQueue("RemoteAlertQueue").Count() > 0; };
  {
    GameRun run(false);
    ASSERT_TRUE(run.StepUntil(isWaiting));  // there is no backend
  }
  settings->sourceAddress = "";
  GrpcPeer backend([](auto&) { return GrpcPeer::Answer{}; });
  ClientConfigProvider::Instance().release = {.url = backend.url};
  GameRun run(false);
  ASSERT_TRUE(run.StepUntil([&] { return !isWaiting(); }));
  // Kept in a local because the iterator found below points into it.
  const auto calls = backend.Calls();
  const auto alert = std::ranges::find(calls, "/meta.hc.AppAlertService/ConsumeAppAlert", &GrpcPeer::Call::path);
  ASSERT_NE(alert, calls.end());
  meta::hc::DtoConsumeAppAlert::Request request;
  ASSERT_TRUE(request.ParseFromString(alert->request));
  EXPECT_EQ(request.message(), "[RemoteConfigs]: Invalid JSON Format");
  EXPECT_TRUE(request.additional_info().starts_with("Sent this alert on game start!\n")) << request.additional_info();
  EXPECT_NE(request.additional_info().find("ReviveConfig"), std::string::npos) << request.additional_info();
}

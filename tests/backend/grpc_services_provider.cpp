#include "backend/profile/grpc_services_provider.h"

#include <hc/app_alert.grpc.pb.h>

#include "tests/support/backend_test.h"

using meta::hc::AppAlertService;

namespace {
class GrpcServicesProviderTest : public BackendTest {
 protected:
  static auto Alert(GrpcServicesProvider& provider, double seconds = 30) {
    meta::hc::DtoConsumeAppAlert::Request request;
    request.set_message("hi");
    return provider.Call<AppAlertService>(&AppAlertService::Stub::async::ConsumeAppAlert, request, {{"key", "a b"}},
                                          seconds);
  }
};

TEST_F(GrpcServicesProviderTest, AsksAndAnswers) {
  GrpcPeer peer([](auto&) { return GrpcPeer::Answer{}; });
  GrpcServicesProvider provider(ClientConfig{.url = peer.url});
  EXPECT_TRUE(ResultOf(Alert(provider)).status.ok());
  ASSERT_EQ(peer.Calls().size(), 1u);
  EXPECT_EQ(peer.Calls()[0].path, "/meta.hc.AppAlertService/ConsumeAppAlert");
  EXPECT_EQ(peer.Calls()[0].request, "\x22\x02hi");
  EXPECT_EQ(peer.Calls()[0].headers.at("key"), "a b");
}

TEST_F(GrpcServicesProviderTest, NoCallOutlivesIt) {
  GrpcPeer peer([](auto&) { return GrpcPeer::Answer{.isSilent = true}; });
  std::optional<GrpcServicesProvider> provider(ClientConfig{.url = peer.url});
  EXPECT_EQ(ResultOf(Alert(*provider, 0.1)).status.error_code(), grpc::StatusCode::DEADLINE_EXCEEDED);
  auto open = Alert(*provider);
  EXPECT_TRUE(StepUntil([&] { return peer.Calls().size() == 2; }));
  provider.reset();
  EXPECT_EQ(ResultOf(std::move(open)).status.error_code(), grpc::StatusCode::CANCELLED);
}

TEST_F(GrpcServicesProviderTest, WithoutAddressThereIsNoChannel) {
  GrpcServicesProvider provider(ClientConfigProvider::Instance());
  EXPECT_FALSE(provider.Channel());
  EXPECT_EQ(ResultOf(Alert(provider)).status.error_code(), grpc::StatusCode::UNAVAILABLE);
}
}  // namespace

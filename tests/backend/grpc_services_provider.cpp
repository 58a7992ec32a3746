#include "backend/profile/grpc_services_provider.h"

#include <hc/app_alert.grpc.pb.h>

#include "engine/platform/files.h"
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

TEST_F(GrpcServicesProviderTest, BothSidesProveWhoTheyAre) {
  const auto folder = Files::DataFolder();
  std::filesystem::create_directories(folder);
  const auto command = fmt::format(
      "openssl req -x509 -newkey rsa:2048 -nodes -days 2 -subj /CN=test -addext subjectAltName=IP:127.0.0.1 "
      "-keyout '{0}/key' -out '{0}/certificate' 2>/dev/null",
      folder.string());
  ASSERT_EQ(std::system(command.c_str()), 0);
  const std::string certificate = Files::Read(folder / "certificate"), key = Files::Read(folder / "key");
  grpc::SslServerCredentialsOptions options(GRPC_SSL_REQUEST_AND_REQUIRE_CLIENT_CERTIFICATE_AND_VERIFY);
  options.pem_root_certs = certificate;
  options.pem_key_cert_pairs = {{key, certificate}};
  GrpcPeer peer([](auto&) { return GrpcPeer::Answer{}; }, grpc::SslServerCredentials(options));

  ClientConfig config{peer.url, true, certificate, certificate, key};
  GrpcServicesProvider known(config);
  EXPECT_TRUE(ResultOf(Alert(known)).status.ok());
  config.certificate = "";  // the system's roots don't know this peer
  GrpcServicesProvider unknown(config);
  EXPECT_FALSE(ResultOf(Alert(unknown)).status.ok());
  EXPECT_EQ(peer.Calls().size(), 1u);
}

TEST_F(GrpcServicesProviderTest, OneClientForEachService) {
  GrpcServicesProvider provider(ClientConfig{.url = "127.0.0.1:1"});
  EXPECT_EQ(&provider.GetServiceClient<AppAlertService>(), &provider.GetServiceClient<AppAlertService>());
}

TEST_F(GrpcServicesProviderTest, NoCallOutlivesIt) {
  GrpcPeer peer([](auto&) { return GrpcPeer::Answer{.isSilent = true}; });
  std::optional<GrpcServicesProvider> provider(ClientConfig{.url = peer.url});
  EXPECT_EQ(ResultOf(Alert(*provider, 0.1)).status.error_code(), grpc::StatusCode::DEADLINE_EXCEEDED);
  auto open = Alert(*provider);
  EXPECT_TRUE(StepUntil([&] { return !peer.Calls().empty(); }));
  provider.reset();
  EXPECT_EQ(ResultOf(std::move(open)).status.error_code(), grpc::StatusCode::CANCELLED);
}

TEST_F(GrpcServicesProviderTest, TakesTheAuthoredReleaseConnection) {
  ClientConfigProvider settings;
  settings.development.url = "near";
  Asset<CertificateAsset>::Provide("test/certificate", std::make_shared<CertificateAsset>(CertificateAsset{"PEM"}));
  settings.release = {.url = "far", .certificate = Asset<CertificateAsset>("test/certificate")};
  EXPECT_EQ(settings.GetDevelopmentConfig().url, "near");
  EXPECT_EQ(settings.GetConfig().url, "far");
  EXPECT_EQ(settings.GetConfig().certificate, "");  // of no use without TLS
  settings.release.useSslConnection = true;
  EXPECT_EQ(settings.GetConfig().certificate, "PEM");

  DefaultCertificatesProvider::Instance().development.certificate = settings.release.certificate;
  settings.Reset();
  EXPECT_EQ(settings.GetDevelopmentConfig().url, "");
  EXPECT_EQ(settings.development.certificate->data, "PEM");
  EXPECT_FALSE(settings.release.certificate);
}

TEST_F(GrpcServicesProviderTest, WithoutAddressThereIsNoChannel) {
  GrpcServicesProvider provider(ClientConfigProvider::Instance());
  EXPECT_FALSE(provider.Channel());
  EXPECT_EQ(ResultOf(Alert(provider)).status.error_code(), grpc::StatusCode::UNAVAILABLE);
}
}  // namespace

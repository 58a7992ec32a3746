/*
 * Puts GrpcServicesProvider in front of real sockets: peers in this process and in others, a
 * server that talks nonsense and a port where nobody accepts. Most tests send the same small
 * request through Alert and wait for its status, while the rest look at connecting, at the
 * settings or at the provider's clients. Certificates are made anew by openssl where TLS is
 * needed, so the tests rely on that tool being installed.
 */
#include "backend/profile/grpc_services_provider.h"

#include <hc/app_alert.grpc.pb.h>
#include <ifaddrs.h>
#include <net/if.h>

#include <list>

#include "engine/platform/files.h"
#include "tests/support/backend_test.h"
#include "tests/support/http_server.h"
#include "tests/support/peer_process.h"

using meta::hc::AppAlertService;

namespace {
// Of a server at 127.0.0.1 that demands the same of whoever calls.
struct Identity {
  std::string certificate, key;
  // Writes a key and a certificate into the data folder and reads them back into strings. From
  // then on the files aren't needed, and another Identity may overwrite them.
  Identity() {
    const auto folder = Files::DataFolder();
    std::filesystem::create_directories(folder);
    const auto command = fmt::format(
        "openssl req -x509 -newkey rsa:2048 -nodes -days 2 -subj /CN=test -addext subjectAltName=IP:127.0.0.1 "
        "-keyout '{0}/key' -out '{0}/certificate' 2>/dev/null",
        folder.string());
    EXPECT_EQ(std::system(command.c_str()), 0);
    certificate = Files::Read(folder / "certificate");
    key = Files::Read(folder / "key");
  }
  std::shared_ptr<grpc::ServerCredentials> Server() const {
    grpc::SslServerCredentialsOptions options(GRPC_SSL_REQUEST_AND_REQUIRE_CLIENT_CERTIFICATE_AND_VERIFY);
    // The certificate is signed by itself, so it also serves as the root against which the
    // caller's certificate is checked.
    options.pem_root_certs = certificate;
    options.pem_key_cert_pairs = {{key, certificate}};
    return grpc::SslServerCredentials(options);
  }
  // The same certificate is given twice: first as the root that vouches for the peer, then as the
  // client's own proof, together with its key.
  ClientConfig Client(const std::string& url) const { return {url, true, certificate, certificate, key}; }
};

std::string AddressInTheNetwork() {  // of this machine; empty when it is in none
  ifaddrs* all = nullptr;
  getifaddrs(&all);
  std::array<char, INET_ADDRSTRLEN> text{};
  // Doesn't stop at the first match, so the last IPv4 address outside loopback is returned. An
  // interface without an address has a null ifa_addr and is skipped. With no match the zero-filled
  // buffer gives an empty string.
  for (const auto* one = all; one; one = one->ifa_next)
    if (one->ifa_addr && one->ifa_addr->sa_family == AF_INET && !(one->ifa_flags & IFF_LOOPBACK))
      inet_ntop(AF_INET, &reinterpret_cast<const sockaddr_in*>(one->ifa_addr)->sin_addr, text.data(), text.size());
  freeifaddrs(all);
  return text.data();
}

class GrpcServicesProviderTest : public BackendTest {
 protected:
  // The service is chosen by type and the method by name. The last argument limits the call in
  // seconds, which lets a test run into the deadline quickly.
  static auto Alert(GrpcServicesProvider& provider, double seconds = 30) {
    meta::hc::DtoConsumeAppAlert::Request request;
    request.set_message("hi");
    return provider.Call<AppAlertService, meta::hc::DtoConsumeAppAlert::Response>("ConsumeAppAlert", request,
                                                                                  {{"key", "a b"}}, seconds);
  }
};

TEST_F(GrpcServicesProviderTest, AsksAndAnswers) {
  GrpcPeer peer([](auto&) { return GrpcPeer::Answer{}; });
  GrpcServicesProvider provider(ClientConfig{.url = peer.url});
  EXPECT_TRUE(ResultOf(Alert(provider)).status.ok());
  ASSERT_EQ(peer.Calls().size(), 1u);
  EXPECT_EQ(peer.Calls()[0].path, "/meta.hc.AppAlertService/ConsumeAppAlert");
  // Tag 0x22 is field 4 with a length, here 2, followed by the text. The escape ends before "hi"
  // because h is no hexadecimal digit.
  EXPECT_EQ(peer.Calls()[0].request, "\x22\x02hi");
  EXPECT_EQ(peer.Calls()[0].headers.at("key"), "a b");
}

TEST_F(GrpcServicesProviderTest, BothSidesProveWhoTheyAre) {
  const Identity identity;
  GrpcPeer peer([](auto&) { return GrpcPeer::Answer{}; }, identity.Server());
  ClientConfig config = identity.Client(peer.url);
  GrpcServicesProvider known(config);
  EXPECT_TRUE(ResultOf(Alert(known)).status.ok());
  config.certificate = "";  // the system's roots don't know this peer
  GrpcServicesProvider unknown(config);
  EXPECT_FALSE(ResultOf(Alert(unknown)).status.ok());
  // The second client gives up in the handshake, so its call never reaches the peer and the count
  // stays at one.
  EXPECT_EQ(peer.Calls().size(), 1u);
}

TEST_F(GrpcServicesProviderTest, ConnectsWhileNoCallIsOpen) {
  const Identity identity;
  const auto answer = [](auto&) { return GrpcPeer::Answer{}; };
  const PeerProcess plain(answer), secure(answer, [&] { return identity.Server(); });
  for (const auto& config : {ClientConfig{.url = plain.url}, identity.Client(secure.url)}) {
    GrpcServicesProvider provider(config);
    const auto start = std::chrono::steady_clock::now();
    // A gRPC channel stays idle until a call or an explicit request makes it connect. Here no call
    // is made before the task is done, so ConnectChannel has to do the pushing itself, both
    // without and with TLS.
    auto task = provider.ConnectChannel();
    ASSERT_TRUE(StepUntil([&] { return task.Done(); })) << config.useSslConnection;
    EXPECT_NO_THROW(task.Result());
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(4)) << config.useSslConnection;
    EXPECT_TRUE(ResultOf(Alert(provider)).status.ok()) << config.useSslConnection;
  }
}

TEST_F(GrpcServicesProviderTest, TellsWhyItCantConnect) {
  const HttpServer server([](const HttpServer::Connection& c) { c.Send("\x01\x02 what?\r\n\r\n"); });
  const auto babbling = server.url.substr(std::string("http://").size());
  const int socket = ::socket(AF_INET, SOCK_STREAM, 0);  // at every address of this machine, never accepting
  sockaddr_in address{.sin_family = AF_INET};
  socklen_t size = sizeof address;
  // Listening without a bind lets the system choose a free port, which getsockname then tells.
  // Connections are completed by the system, but no byte ever answers them, so the attempt can
  // only run into its deadline.
  ASSERT_EQ(listen(socket, 10), 0);
  getsockname(socket, reinterpret_cast<sockaddr*>(&address), &size);
  const auto silent = fmt::format(":{}", ntohs(address.sin_port));

  // The order of the members matters: the provider is built from config and the task from the
  // provider, and they are destroyed the other way round.
  struct Case {
    ClientConfig config;
    std::string why;
    GrpcServicesProvider provider;
    Task<> task;
    Case(const ClientConfig& c, std::string w)
        : config(c), why(std::move(w)), provider(config), task(provider.ConnectChannel()) {}
  };
  // Real time appears to run four times as fast as the steps, so 2 s of steps count as 8 s towards
  // a deadline.
  Clock::Main().realNow = [] { return 4 * Clock::Main().UnscaledNow(); };  // sooner given up
  // A list builds each case in place and never moves it, so the provider stays where its running
  // task expects it.
  std::list<Case> cases;
  const auto add = [&](const std::string& url, bool isSecure, const char* why) {
    cases.emplace_back(ClientConfig{url, isSecure}, why);
  };
  add("127.0.0.1:1", false, "Connection refused");
  add("127.0.0.1:1", true, "Connection refused");
  add(babbling, false, "Failed parsing HTTP/2");
  add("127.0.0.1" + silent, false, "Deadline Exceeded");
  add("127.0.0.1" + silent, true, "Deadline Exceeded");
  // None of the three texts is a PEM block, so the failure has to speak of certificates and not of
  // the refused port.
  cases.emplace_back(ClientConfig{"127.0.0.1:1", true, "no", "certificate", "at all"}, "certificates");
  // Without TLS only loopback is accepted, so this machine's own address in a network has to be
  // turned down. The case is left out when there is no such address.
  if (const auto own = AddressInTheNetwork(); !own.empty()) add(own + silent, false, "TCP loopback");
  // All the attempts run side by side, so the deadlines pass together and not one after another.
  ASSERT_TRUE(StepUntil([&] { return std::ranges::all_of(cases, [](const Case& one) { return one.task.Done(); }); }));
  for (auto& one : cases) {
    try {
      // Throws the reason for the failure. Getting past this line means that the connection was
      // made, which is wrong for every case.
      one.task.Result();
      ADD_FAILURE() << one.config.url;
    } catch (const std::exception& e) {
      EXPECT_NE(std::string(e.what()).find(one.why), std::string::npos) << one.config.url << ": " << e.what();
    }
  }
}

TEST_F(GrpcServicesProviderTest, AnAnswerThatCantBeReadIsAFailure) {
  std::string bytes;
  GrpcPeer peer([&](auto&) { return GrpcPeer::Answer{.response = bytes}; });
  GrpcServicesProvider provider(ClientConfig{.url = peer.url});
  // No bytes at all are a valid message with default fields, so this answer can be read. The same
  // peer's "nonsense" below can't, and the call fails although the peer reported success.
  EXPECT_TRUE(ResultOf(Alert(provider)).status.ok());
  bytes = "nonsense";
  EXPECT_EQ(ResultOf(Alert(provider)).status.error_code(), grpc::StatusCode::INTERNAL);
}

TEST_F(GrpcServicesProviderTest, OneClientForEachService) {
  GrpcServicesProvider provider(ClientConfig{.url = "127.0.0.1:1"});
  EXPECT_EQ(&provider.GetServiceClient<AppAlertService::Stub>(), &provider.GetServiceClient<AppAlertService::Stub>());
}

TEST_F(GrpcServicesProviderTest, NoCallOutlivesIt) {
  GrpcPeer peer([](auto&) { return GrpcPeer::Answer{.isSilent = true}; });
  // Held in an optional so that it can be destroyed while a call is open. The task lives on
  // outside it and has to end as cancelled, not wait out its 30 s.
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

  // Reset takes the development certificate from these defaults. Nothing was set for release, so
  // its certificate is empty afterwards.
  DefaultCertificatesProvider::Instance().development.certificate = settings.release.certificate;
  settings.Reset();
  EXPECT_EQ(settings.GetDevelopmentConfig().url, "");
  EXPECT_EQ(settings.development.certificate->data, "PEM");
  EXPECT_FALSE(settings.release.certificate);
}

// The missing channel must not break a call: it ends with a status like any other failure.
TEST_F(GrpcServicesProviderTest, WithoutAddressThereIsNoChannel) {
  GrpcServicesProvider provider(ClientConfigProvider::Instance());
  EXPECT_FALSE(provider.Channel());
  EXPECT_EQ(ResultOf(Alert(provider)).status.error_code(), grpc::StatusCode::UNAVAILABLE);
}
}  // namespace

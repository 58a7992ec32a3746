/*
 * Follows an account through its life: creation, storage, reading at the next start and deletion.
 * A Start bundles channel, profile and service the way one run of the program would, and several
 * of them within a test share what was stored. The peer's list of calls shows when the backend was
 * asked and, just as important, when it wasn't.
 */
#include "backend/profile/user_profile_service.h"

#include <profile.pb.h>

#include "core/platform/device_info.h"
#include "core/prefs/custom_prefs.h"
#include "engine/log.h"
#include "engine/platform/secrets.h"
#include "tests/support/backend_test.h"

namespace {
using Answer = GrpcPeer::Answer;
constexpr auto kCreate = "/Tollwork.Meta.Protocol.ProfileCreateService/CreateProfile";

Answer Account(const std::string& key, const std::string& id) {
  Tollwork::Meta::Protocol::DtoCreateProfileResponse response;
  response.set_secret_key(key);
  // An empty id leaves out the whole profile, so the answer lacks it and doesn't just carry an
  // empty field.
  if (!id.empty()) response.mutable_profile()->set_id(id);
  return {.response = response.SerializeAsString()};
}

struct SignedIn : ISocialPlatform {
  std::optional<std::string> UserId() const override { return "me"; }
  Platform GetPlatform() const override { return Platform::Telegram; }
};

// What is stored stays from one service to the next, as from one start to the next.
class UserProfileServiceTest : public BackendTest {
 protected:
  UserProfileServiceTest() {
    setenv("DBUS_SESSION_BUS_ADDRESS", "unix:path=/nonexistent", 1);
    SetOnline(true);
  }
  static void SetOnline(bool isOnline) {
    NetworkReachabilityHandler::Instance().isReachable = [=] { return isOnline; };
  }
  // The service works on the channel and the profile, so it is declared last: built after them and
  // destroyed before them. The platforms are plain pointers and have to outlive the Start.
  struct Start {
    explicit Start(const std::string& url, std::vector<ISocialPlatform*> platforms = {})
        : channel(ClientConfig{.url = url}), service(channel, profile, std::move(platforms)) {}
    GrpcServicesProvider channel;
    PrefsProfileProvider profile;
    UserProfileService service;
  };
  std::string Headers(const UserProfileService& service) {
    std::string all;
    for (const auto& [name, value] : service.Metadata()) all += name + "=" + value + " ";
    return all;
  }
};

TEST_F(UserProfileServiceTest, OneAccountForAllStarts) {
  GrpcPeer peer([](auto&) { return Account("the key", "7"); });
  SignedIn social;
  {
    Start first(peer.url, {&social});
    EXPECT_EQ(Headers(first.service), "rpc-client-ver=1.0.0 ");
    // Two requests are under way before either is awaited. They share one creation and both report
    // it, while a third one finds the account and reports none.
    auto joined = first.service.Initialize();
    EXPECT_TRUE(ResultOf(first.service.Initialize()).WasAccountCreated);
    EXPECT_TRUE(ResultOf(std::move(joined)).WasAccountCreated);
    EXPECT_FALSE(ResultOf(first.service.Initialize()).WasAccountCreated);
    EXPECT_EQ(Headers(first.service), "rpc-secret-id=the key rpc-client-ver=1.0.0 ");
  }
  // A new service with the same storage gets the account from there. The peer still counts a
  // single call, the one made by the first Start.
  Start second(peer.url);
  EXPECT_FALSE(second.service.HasAccount());  // not read yet
  EXPECT_TRUE(ResultOf(second.service.Initialize()).IsSuccess);
  EXPECT_EQ(second.service.UserProfileId(), "7");
  ASSERT_EQ(peer.Calls().size(), 1u);
  EXPECT_EQ(peer.Calls()[0].path, kCreate);
  std::string own;
  DeviceInfo::RequestDeviceId([&](const std::string& id) { own = id; });
  // Two identities are sent, each as a field 4 with its length: the device's with 0x2C = 44 bytes,
  // then the signed-in platform's with 6, which are 18 06 22 02 and "me".
  EXPECT_EQ(peer.Calls()[0].request, "\x22\x2C\x18\x01\x22\x28" + own + "\x22\x06\x18\x06\x22\x02me");
}

// A key or an id is missing, the key holds a line break or a letter outside ASCII, the bytes can't
// be read, or the call is refused. The key is later sent as a header, where gRPC allows only
// printable ASCII. No failure may leave half an account or keep the next attempt from succeeding.
TEST_F(UserProfileServiceTest, TakesOnlyWholeAnswers) {
  std::vector<Answer> answers = {Account("", "7"),         Account("key", ""),
                                 Account("k\ney", "7"),    Account("k\u00e9y", "7"),
                                 {.response = "nonsense"}, {.status = {grpc::StatusCode::PERMISSION_DENIED, "no"}}};
  std::size_t next = 0;
  GrpcPeer peer([&](auto&) { return next < answers.size() ? answers[next++] : Account("good", "8"); });
  Start start(peer.url);
  for (std::size_t i = 0; i < answers.size(); ++i) {
    EXPECT_TRUE(ResultOf(start.service.Initialize()).IsError) << i;
    EXPECT_FALSE(start.service.HasAccount()) << i;
  }
  EXPECT_TRUE(ResultOf(start.service.Initialize()).WasAccountCreated);
  EXPECT_EQ(start.service.UserProfileId(), "8");
}

TEST_F(UserProfileServiceTest, AStoredKeyMayBeOldOrDamaged) {
  GrpcPeer peer([](auto&) { return Account("new", "9"); });
  CustomPrefs::SetString("velko_backend_secret_key", "old");  // as early versions kept it
  CustomPrefs::SetString("velko_backend_id", "1");
  Start old(peer.url);
  EXPECT_FALSE(ResultOf(old.service.Initialize()).WasAccountCreated);
  EXPECT_EQ(old.profile.SecretKey(), "old");
  // Loading moves the key: it is gone from the preferences and found among the secrets, with its
  // value unchanged.
  EXPECT_FALSE(CustomPrefs::HasKey("velko_backend_secret_key"));
  EXPECT_EQ(ResultOf(Secrets::Read("velko_backend_secret_key")), "old");

  // A key with a line break can't be sent as a header, so it counts as no key and a new account
  // takes its place.
  Secrets::Store("velko_backend_secret_key", "o\nld");
  Start damaged(peer.url);
  EXPECT_TRUE(ResultOf(damaged.service.Initialize()).WasAccountCreated);
  EXPECT_EQ(damaged.profile.SecretKey(), "new");
}

// Stands for a storage that can't be read at the moment, which is not the same as one that holds
// no key.
struct LockedProfile : PrefsProfileProvider {
  Task<bool> Load() override { co_return false; }
};
// Creating an account here would put a new key in place of one that may still be there. So the
// service reports an error and doesn't ask the backend at all.
TEST_F(UserProfileServiceTest, ALockedKeyIsNoReasonForANewAccount) {
  GrpcPeer peer([](auto&) { return Account("new", "9"); });
  GrpcServicesProvider channel(ClientConfig{.url = peer.url});
  LockedProfile profile;
  UserProfileService service(channel, profile);
  EXPECT_TRUE(ResultOf(service.Initialize()).IsError);
  EXPECT_TRUE(peer.Calls().empty());
}

TEST_F(UserProfileServiceTest, DeletionIsFinishedWhoeverAsked) {
  Answer answer{.status = {grpc::StatusCode::UNAUTHENTICATED, "no"}};
  GrpcPeer peer([&](const GrpcPeer::Call& call) { return call.path == kCreate ? Account("key", "7") : answer; });
  SetOnline(false);
  Start start(peer.url);
  EXPECT_TRUE(ResultOf(start.service.Initialize()).IsConnectionError);
  SetOnline(true);
  // Nobody calls Initialize again: after the connection error the service keeps trying by itself
  // and gets the account once the network is back.
  ASSERT_TRUE(StepUntil([&] { return start.service.HasAccount(); }));
  EXPECT_FALSE(ResultOf(start.service.DeleteAccount()));
  answer = {.response = "nonsense"};  // the account may still be there
  EXPECT_FALSE(ResultOf(start.service.DeleteAccount()));
  EXPECT_TRUE(start.service.HasAccount());

  answer = {};
  { const auto leaving = start.service.DeleteAccount(); }
  // The task of the first request was dropped at once, but its deletion goes on. This request
  // joins it, so the peer sees one call for both.
  EXPECT_TRUE(ResultOf(start.service.DeleteAccount()));
  EXPECT_FALSE(start.service.HasAccount());
  EXPECT_TRUE(ResultOf(start.service.Initialize()).IsSuccess);
  const auto calls = peer.Calls();
  // One creation and three deletions: refused, unreadable and successful. The Initialize after the
  // deletion succeeded without asking for a new account.
  ASSERT_EQ(calls.size(), 4u);
  EXPECT_EQ(calls[3].path, "/Tollwork.Meta.Protocol.Tb.TbProfileService/DeleteAccount");
  EXPECT_EQ(calls[3].request, "");
  EXPECT_EQ(calls[3].headers.at("rpc-secret-id"), "key");
  EXPECT_EQ(calls[3].headers.at("rpc-client-ver"), "1.0.0");
}

TEST_F(UserProfileServiceTest, AnAbsentBackendIsGivenUpAfterTenSeconds) {
  // Real time follows the steps, so the ten seconds pass on the game's clock and the test needn't
  // wait for them.
  Clock::Main().realNow = [] { return Clock::Main().UnscaledNow(); };
  Start start("127.0.0.1:1");
  const double begin = Clock::Main().UnscaledNow();
  const auto status = ResultOf(start.service.Initialize());
  EXPECT_TRUE(status.IsError);
  EXPECT_TRUE(status.Exception);
  EXPECT_NEAR(Clock::Main().UnscaledNow() - begin, 10, 0.2);
}

TEST_F(UserProfileServiceTest, WithoutAddressNothingIsSaid) {
  int lines = 0;
  // Counts from before the service exists, so a line logged while it is built would be noticed
  // too.
  const LogListener listener([&](LogLevel, std::string_view) { ++lines; });
  Start start("");
  EXPECT_TRUE(ResultOf(start.service.Initialize()).IsError);
  EXPECT_EQ(lines, 0);
}
}  // namespace

/*
 * Runs the whole program headless against a gRPC peer held by the fixture and compares what the
 * peer was asked. Each run builds a new Application, installs the bindings, loads the bootstrap
 * scene and detaches a coroutine that plays the part of the player. A run's result tells whether
 * that coroutine came to its end or the program stopped first. The peer outlives the single runs,
 * so its list of calls grows throughout a test.
 */
#include <profile.pb.h>

#include "app/bindings/main_installer.h"
#include "app/bindings/services_installer.h"
#include "backend/profile/user_profile_service.h"
#include "core/gui/gui_popup_manager.h"
#include "core/platform/device_info.h"
#include "engine/platform/application.h"
#include "engine/scene/template.h"
#include "gameplay/game_manager.h"
#include "tests/support/grpc_peer.h"

namespace {
// The whole program, from its first scene to its end, played by a task.
struct AccountTest : testing::Test {
  void SetUp() override {
    // Nothing listens at this address, so the run can't reach the session bus of whoever starts
    // the tests.
    setenv("DBUS_SESSION_BUS_ADDRESS", "unix:path=/nonexistent", 1);
    NetworkReachabilityHandler::Instance().isReachable = [] { return true; };
    ClientConfigProvider::Instance().release = {.url = peer_.url};
  }
  bool EndsByItself(Task<> (AccountTest::*play)(Services&)) {  // before the player leaves it
    Application application({.headless = true, .steps = 20'000, .data = Files::DataFolder().string()});
    MainInstaller::InstallBindings(application.GetServices());
    ServicesInstaller::InstallBindings(application.GetServices());
    application.GetWorld().LoadScene(*Asset<Template>("templates/scenes/bootstrap.json"));
    // Starts as false. It is shared because the detached coroutine keeps its own hold on it,
    // whichever of the two ends first.
    const auto isLeft = std::make_shared<bool>();
    Detach(Play(application, (this->*play)(application.GetServices()), isLeft));
    application.Run();
    return !*isLeft;
  }
  // Takes the flag and the inner task by value, so both live in the coroutine's frame across
  // suspensions. The application is only referred to and has to outlive the run.
  static Task<> Play(Application& application, Task<> play, std::shared_ptr<bool> isLeft) {
    co_await play;
    *isLeft = true;
    // Comes after the flag is set, so that EndsByItself reads true from it once Run returns.
    application.Quit();
  }
  // In the peer's time, which is not the game's.
  static Task<> WaitFor(std::function<bool()> condition) {
    co_await Until([&] {
      // Lets real time pass at each check. Headless steps could otherwise be used up before the
      // peer has answered.
      std::this_thread::sleep_for(std::chrono::milliseconds(2));
      return condition();
    });
  }
  Task<> StartOnly(Services& services) {
    // Play is detached before Run begins, so this wait is in place when the event comes.
    co_await Next(GameManager::OnGamePostLoad);
    co_await WaitFor([&] { return services.Get<UserProfileService>().IsInitialized(); });
  }
  static Task<> Tap(GUIPopupType type, std::string button) {
    const auto popups = GUIPopupManager::Instance();
    // The button is looked up in the popup opened last, so that one has to be shown, not just some
    // popup of the type be active.
    co_await WaitFor([=] { return popups->IsPopupActive(type) && popups->GetLastOpenPopup()->IsShown(); });
    popups->GetLastOpenPopup()->GetNode().Find(button)->Get<Button>()->OnClick();
  }
  Task<> MeetSilence(Services& services) {
    co_await Next(GameManager::OnGamePostLoad);
    co_await WaitFor([this] { return !peer_.Calls().empty(); });
    EXPECT_FALSE(services.Get<UserProfileService>().HasAccount());
  }
  Task<> RemoveAccount(Services& services) {
    co_await StartOnly(services);
    GUIPopupManager::Instance()->ShowPopup(GUIPopupType::Settings, "test", {.isOverlayedPopup = true});
    co_await Tap(GUIPopupType::Settings, "panel/remove account");
    co_await Tap(GUIPopupType::RemoveAccount, "panel/remove");
    co_await Tap(GUIPopupType::RemoveFailed, "panel/again");
    // Never comes true, so Play can't set its flag: if Run returns, it isn't because the player
    // left.
    co_await WaitFor([] { return false; });
  }
  // Each call with its bytes and the headers of the account.
  std::string Called() const {
    std::string all;
    for (const auto& [path, request, headers] : peer_.Calls()) {
      all += path + " [" + request + "]";
      // Other headers, which gRPC may add by itself, would make the text depend on more than the
      // account.
      for (const auto& [name, value] : headers)
        if (name.starts_with("rpc-")) all += " " + name + "=" + value;
      all += "\n";
    }
    return all;
  }

  bool isSilent_ = false;
  bool hasRefused_ = false;
  // Declared after the two flags its handler reads, so it is built after them and destroyed before
  // them.
  GrpcPeer peer_{[this](const GrpcPeer::Call& call) -> GrpcPeer::Answer {
    if (isSilent_) return {.isSilent = true};
    // The exchange returns the old value: false at the first deletion, which is refused, and true
    // at each later one, which succeeds.
    if (call.path.ends_with("/DeleteAccount"))
      return {.status = std::exchange(hasRefused_, true) ? grpc::Status::OK
                                                         : grpc::Status(grpc::StatusCode::INTERNAL, "not today")};
    Tollwork::Meta::Protocol::DtoCreateProfileResponse response;
    response.set_secret_key("key");
    response.mutable_profile()->set_id("7");
    return {.response = response.SerializeAsString()};
  }};
};

TEST_F(AccountTest, IsMadeOnceAndGoesWhenThePlayerWantsIt) {
  std::string device;
  DeviceInfo::RequestDeviceId([&](const std::string& id) { device = id; });
  // The length 0x2C is 44: four bytes of tags and values, then the 0x28 = 40 characters of the
  // device's id. No "rpc-" header follows, as creation is sent without them.
  const std::string created =
      "/Tollwork.Meta.Protocol.ProfileCreateService/CreateProfile [\x22\x2C\x18\x01\x22\x28" + device + "]\n";
  const std::string deleted =
      "/Tollwork.Meta.Protocol.Tb.TbProfileService/DeleteAccount [] rpc-client-ver=1.0.0 rpc-secret-id=key\n";
  EXPECT_FALSE(EndsByItself(&AccountTest::StartOnly));
  EXPECT_FALSE(EndsByItself(&AccountTest::StartOnly));
  EXPECT_EQ(Called(), created);
  EXPECT_TRUE(EndsByItself(&AccountTest::RemoveAccount));
  EXPECT_EQ(Called(), created + deleted + deleted);  // refused once, which changed nothing
  EXPECT_FALSE(EndsByItself(&AccountTest::StartOnly));
  EXPECT_EQ(Called(), created + deleted + deleted + created);
}

// The game has to load and the request has to be sent, yet no account exists, and the program must
// still end within the bound in real time.
TEST_F(AccountTest, NobodyWaitsForASilentBackend) {
  isSilent_ = true;
  const auto start = std::chrono::steady_clock::now();
  EXPECT_FALSE(EndsByItself(&AccountTest::MeetSilence));
  EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(15));  // an answer may take 30
}
}  // namespace

/*
 * Drives the sign-in with a platform whose answer the test gives when it likes, so that the time
 * between question and answer can be examined. The tasks are detached and go on as the world
 * steps, after which the test compares the callbacks and the reports sent. Providers are
 * registered before the service is initialized with one of their types. The last test uses the
 * local platform instead, which asks for a name in a window of its own.
 */
#include "meta/auth/authentication_service.h"

#include "core/prefs/custom_prefs.h"
#include "engine/scene/services.h"
#include "engine/scene/world.h"
#include "engine/time/waits.h"
#include "meta/auth/player_name_window.h"
#include "meta/leaderboard/leaderboard_api_client.h"
#include "tests/support/analytics_reports.h"

namespace {
class Platform : public IGamesPlatform {
 public:
  bool IsAuthenticated() const override { return isIn; }
  std::string DisplayName() const override { return "Ana"; }
  std::string PlayerId() const override { return "7"; }
  bool CanAsk() const override { return true; }
  bool IsRefused() const override { return false; }
  Task<SignInStatus> Authenticate() override { return ManuallyAuthenticate(); }
  Task<SignInStatus> ManuallyAuthenticate() override {
    // Holds the sign-in open until the test sets an answer. An answer that is already there stays
    // valid for later sign-ins, so it must be reset to make one wait again.
    co_await Until([this] { return answer.has_value(); });
    // This status stands for a platform that breaks down: the caller gets an exception instead of
    // a result.
    if (*answer == SignInStatus::InternalError) throw std::runtime_error("out of order");
    isIn = answer == SignInStatus::Success;
    co_return *answer;
  }
  std::optional<SignInStatus> answer;
  bool isIn = false;
};

class Authentication : public testing::Test {
 protected:
  Authentication() {
    service_.RegisterProvider(std::make_unique<SocialPlatformsAuthenticationProvider>(platform_, reports_));
    service_.RegisterProvider(std::make_unique<PlayGamesPlatformAuthenticationProvider>(platform_, reports_));
  }
  void SignIn(LoginResult result = {}) { Detach(service_.Login(std::move(result), "tap", "settings")); }
  static std::string Popup(const std::string& result) {
    return R"(pop_up{"pop_up_id":"play_games","show_reason":"tap","result":")" + result + R"(","source":"settings"})";
  }
  // The parameter is an int because a bool would be printed as true or false, while the report
  // holds 1 or 0.
  static std::string Success(int isFirst) {
    return fmt::format(R"(technical{{"step_name":"05_social_login_success","first_start":{}}})", isFirst);
  }
  Services services_;
  World world_{services_};
  Platform platform_;
  Reports reports_;
  AuthenticationService service_;
};

TEST_F(Authentication, AsksOnceAtATimeAndReportsHowItWent) {
  // A refusal at the start of the game leaves no trace in the reports, as the player has not
  // tapped anything.
  platform_.answer = SignInStatus::Canceled;
  Detach(service_.Initialize(AuthenticationType::PlayGamesPlatform));
  world_.Step();
  EXPECT_TRUE(reports_.sent.empty());

  // Without an answer the next sign-in stays open, which is what the second tap needs to run into.
  platform_.answer.reset();
  std::vector<bool> results;
  const auto note = [&](bool isIn) { results.push_back(isIn); };
  SignIn(note);
  EXPECT_TRUE(service_.IsLoginProcess());
  SignIn(note);  // told at once, without a second window
  EXPECT_EQ(results, std::vector{false});
  platform_.answer = SignInStatus::InternalError;
  world_.Step();
  // The exception must not leave the service waiting for ever; the first tap is told false and a
  // new one is possible.
  EXPECT_FALSE(service_.IsLoginProcess()) << "the button works again";

  platform_.answer = SignInStatus::Success;
  SignIn(note);
  world_.Step();
  SignIn(note);
  // In order of arrival: the second tap, turned away at once, then the first one, which failed,
  // then the success, then a tap when already signed in.
  EXPECT_EQ(results, (std::vector{false, false, true, true}));
  EXPECT_EQ(service_.GetUserName(), "Ana");
  // Only two windows were opened: one closed by the failure, one ending in a login. The other two
  // taps leave no report.
  EXPECT_EQ(reports_.sent, (std::vector{Popup("show"), Popup("close"), Popup("show"), Popup("login"), Success(1)}));

  platform_.isIn = false;  // the next start
  Detach(service_.Initialize(AuthenticationType::SocialPlatforms));
  EXPECT_FALSE(service_.IsAuthenticated()) << "that one never worked before";
  // This type has succeeded before, so the start signs in by itself. The answer is still Success,
  // so no step is needed, and the report now says 0 for the first start.
  Detach(service_.Initialize(AuthenticationType::PlayGamesPlatform));
  EXPECT_TRUE(service_.IsAuthenticated());
  EXPECT_EQ(reports_.sent.back(), Success(0));
}

TEST_F(Authentication, FindsProvidersByTypeAndClass) {
  // The type of the pointer decides which provider is looked for, and the search fills it in.
  PlayGamesPlatformAuthenticationProvider* games = nullptr;
  ASSERT_TRUE(SocialService(service_).Authentication().TryGetProvider(games));
  platform_.isIn = true;
  EXPECT_EQ(games->UserId(), "7");
  EXPECT_TRUE(service_.IsManualAuthenticateEnabled(AuthenticationType::PlayGamesPlatform));
  EXPECT_FALSE(service_.IsManualAuthenticateEnabled(AuthenticationType::SocialPlatforms));
  PlatformAuthenticationProvider* any = nullptr;
  EXPECT_FALSE(service_.TryGetProvider(any)) << "only the very class";
  // A second provider of the same kind is refused instead of replacing the first.
  EXPECT_THROW(service_.RegisterProvider(std::make_unique<SocialPlatformsAuthenticationProvider>(platform_, reports_)),
               std::logic_error);
  Detach(service_.Initialize(AuthenticationType::None));
  // With no type chosen there is no one to ask, so the callback must not run at all.
  SignIn([](bool) { ADD_FAILURE() << "nobody was asked"; });
  EXPECT_FALSE(service_.IsAuthenticated());
  EXPECT_EQ(service_.GetSignInText(), "");
}

TEST_F(Authentication, OnlyThePlayersOwnWishAsksForANameAgain) {
  LocalGamesPlatform local;
  EXPECT_FALSE(local.CanAsk()) << "there is no ranking";
  // With both servers set there is a ranking, and the local platform may ask for a name.
  LeaderboardSettings::Instance().ProductionServerURL = LeaderboardSettings::Instance().DevelopmentServerURL =
      "http://x";
  auto asking = local.ManuallyAuthenticate();
  // The window is there before any step, so the task has run up to its question by the time the
  // call returns.
  const auto* window = world_.Root().GetInChildren<PlayerNameWindow>();
  ASSERT_TRUE(window);
  window->GetNode().Find("panel/close")->Get<Button>()->OnClick();
  // A few steps let the task notice the click, finish and take the window away.
  for (int i = 0; i < 3; ++i) world_.Step();
  ASSERT_TRUE(asking.Done());
  EXPECT_EQ(asking.Result(), SignInStatus::Canceled);
  EXPECT_FALSE(world_.Root().GetInChildren<PlayerNameWindow>());

  AuthenticationService service;
  service.RegisterProvider(std::make_unique<PlayGamesPlatformAuthenticationProvider>(local, reports_));
  Detach(service.Initialize(AuthenticationType::PlayGamesPlatform));
  ForcedAuthenticationService ranking(service, local);
  std::optional<bool> told;
  // Opening the ranking is not a wish to sign in, so after the refusal it gets false at once and
  // no window appears.
  Detach(ranking.Login([&](bool isIn) { told = isIn; }, "leaderboard", "leaderboard_screen"));
  EXPECT_EQ(told, false);
  EXPECT_TRUE(reports_.sent.empty()) << "no window, no report";
  ASSERT_TRUE(service.IsManualAuthenticateEnabled()) << "the button stays";
  // A tap in the settings is the player's own wish, and the window comes back in spite of the
  // earlier refusal.
  Detach(service.Login({}, "tap", "settings"));
  window = world_.Root().GetInChildren<PlayerNameWindow>();
  ASSERT_TRUE(window);
  // The name goes to whatever has the focus, so the new window must have taken it on opening.
  Pointer::Focus()->OnText("Ana");
  window->GetNode().Find("panel/save")->Get<Button>()->OnClick();
  for (int i = 0; i < 3; ++i) world_.Step();
  EXPECT_EQ(ranking.GetUserName(), "Ana");
}
}  // namespace

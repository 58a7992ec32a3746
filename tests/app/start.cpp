/*
 * Boots the program from its bootstrap scene and checks that the menu appears within a limit,
 * whatever the outside services do. The fixture installs the bindings, then SecondsToMenu loads
 * the scene and steps the world until the menu is up. Moods, reachability and stored flags are set
 * before that call, since they are meant to act on the start. The last two tests go further: one
 * changes the consent once the menu is there, the other gives the loading step a wrong scene name
 * and then lets it try again.
 */
#include "app/bindings/main_installer.h"
#include "app/bindings/services_installer.h"
#include "app/loader/game_bootstrap.h"
#include "app/loader/game_loading_step.h"
#include "core/gui/gui_screen_manager.h"
#include "core/platform/network_reachability_handler.h"
#include "core/prefs/custom_prefs.h"
#include "core/util/outside_service.h"
#include "economy/bats/bit_service.h"
#include "engine/scene/services.h"
#include "engine/scene/template.h"
#include "services/analytics/analytics_sender_service.h"
#include "services/consent/user_consent_manager.h"

namespace {
// The whole program without a window, from the bootstrap scene on.
class StartTest : public testing::Test {
 protected:
  StartTest() {
    // Real time follows the stepped clock, so waits measured in real time depend on the steps and
    // not on the speed of the machine.
    Clock::Main().realNow = [] { return Clock::Main().UnscaledNow(); };
    MainInstaller::InstallBindings(services_);
    ServicesInstaller::InstallBindings(services_);
    CustomPrefs::SetBool("is_hit_tutorial_finished", true);  // a new player starts in a match
  }
  static bool IsMenuShown() {
    const auto screens = GUIScreenManager::InstanceIfExist();
    const auto* menu = screens ? screens->ScreenByType(GUIScreenType::Menu) : nullptr;
    return menu && menu->IsShown();
  }
  // Gives up after 100 seconds on the unscaled clock and then returns about 100. That is above
  // each limit used here, so a menu that does not come fails the caller's check instead of looping
  // forever.
  double SecondsToMenu() {
    world_.LoadScene(*Asset<Template>("templates/scenes/bootstrap.json"));
    const double start = Clock::Main().UnscaledNow();
    while (!IsMenuShown() && Clock::Main().UnscaledNow() < start + 100) world_.Step();
    return Clock::Main().UnscaledNow() - start;
  }
  static void SetMood(OutsideMood mood) {
    for (const auto service : ValuesOf<OutsideService>()) Outside::moods[service] = mood;
  }

  // world_ is built from services_, so services_ has to be declared first; it is then also
  // destroyed last.
  Services services_;
  World world_{services_};
};

TEST_F(StartTest, ReachesTheMenuWithoutAComplaint) {
  std::string complaints;
  const LogListener listener([&](LogLevel level, std::string_view text) {
    if (level >= LogLevel::Error) complaints += std::string(text) + "\n";
  });
  EXPECT_LT(SecondsToMenu(), 1.5);
  EXPECT_EQ(complaints, "");
  EXPECT_TRUE(services_.Find<IBitService>());
}

struct Trouble {
  OutsideMood mood;
  bool isOnline, hasStartedBefore;
  double limit;
};
void PrintTo(const Trouble& t, std::ostream* out) { *out << NameOf(t.mood) << (t.isOnline ? " online" : " offline"); }

class TroubledStartTest : public StartTest, public testing::WithParamInterface<Trouble> {};
TEST_P(TroubledStartTest, ReachesTheMenu) {
  const auto& [mood, isOnline, hasStartedBefore, limit] = GetParam();
  SetMood(mood);
  // The lambda keeps its own copy of the flag, so it stays valid even if the handler holds it
  // beyond this test.
  NetworkReachabilityHandler::Instance().isReachable = [online = isOnline] { return online; };
  if (hasStartedBefore) CustomPrefs::SetBool("first_launch_complete", true);
  EXPECT_LT(SecondsToMenu(), limit);
  EXPECT_TRUE(services_.Find<IBitService>());
  const auto& analytics = services_.Get<IAnalyticsSenderService>();
  EXPECT_TRUE(analytics.IsUserConsentResolved());
  EXPECT_TRUE(analytics.HasUserConsent());  // nobody says that this player has to be asked
}
// The last number is the limit in seconds. A refusal or a failure is known quickly, so 2 is
// enough; a service that hangs has to be waited out, with up to 34 on a first launch, 14 on a
// later one and 11 when offline.
INSTANTIATE_TEST_SUITE_P(All, TroubledStartTest,
                         testing::Values(Trouble{OutsideMood::Refuses, true, false, 2},
                                         Trouble{OutsideMood::Fails, true, false, 2},
                                         Trouble{OutsideMood::Hangs, true, false, 34},
                                         Trouble{OutsideMood::Hangs, true, true, 14},
                                         Trouble{OutsideMood::Hangs, false, true, 11}));

TEST_F(StartTest, ALaterAnswerOnConsentIsHandedOn) {
  SecondsToMenu();
  const auto& analytics = services_.Get<IAnalyticsSenderService>();
  // No step lies between an answer and its check, so the manager has to hand it on at once.
  UserConsentManager::Instance().RevokeGdprConsent();
  EXPECT_FALSE(analytics.HasUserConsent());
  UserConsentManager::Instance().GrantGdprConsent();
  EXPECT_TRUE(analytics.HasUserConsent());
}

TEST_F(StartTest, AMissingSceneEndsInAMessageAndAnotherTry) {
  Node& bootstrap = world_.LoadScene(*Asset<Template>("templates/scenes/bootstrap.json"));
  auto* step = bootstrap.Find("Game/game_scene")->Get<GameLoadingStep>();
  JsonSource source;
  // The field is overwritten after loading but before the first step. The cast to void* yields the
  // address of the complete object, whatever base the pointer has.
  ReadText(R"({"_sceneName": "nowhere"})", dynamic_cast<void*>(step), step->GetType().fields, source);
  Node& failure = *bootstrap.Find("Loader/Splash/Failure");
  for (int i = 0; i < 100; ++i) world_.Step();
  EXPECT_TRUE(failure.IsActiveInTree());

  // The good name must be in place before the button is raised, because the second try uses the
  // same step object.
  ReadText(R"({"_sceneName": "game"})", dynamic_cast<void*>(step), step->GetType().fields, source);
  failure.Find("Again")->Get<Button>()->clicked.Raise();
  for (int i = 0; i < 100; ++i) world_.Step();
  EXPECT_FALSE(failure.IsActiveInTree());
  EXPECT_TRUE(IsMenuShown());
}
}  // namespace

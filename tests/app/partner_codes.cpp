/*
 * Plays the partner's server and checks the way of a promo code: login, a throw past the goal, the
 * event's registration, the code in the popup, and its end once it is used. Open sets the remote
 * config, starts the loading steps and opens the game, after which a test steps the run until the
 * handler has its answers. The peer counts and keeps the requests and can be told to fail, so the
 * tests also see what must not be sent. Codes and the client's id are kept in the preferences and
 * so outlast a ThrowRun.
 */
#include "app/loader/steps/service_steps.h"
#include "core/platform/network_reachability_handler.h"
#include "economy/record/statistics_manager.h"
#include "engine/platform/clipboard.h"
#include "gameplay/level/partner_goal.h"
#include "meta/rewards/zivazad_handler.h"
#include "services/remote_config/remote_config_service.h"
#include "tests/support/api_peer.h"
#include "tests/support/throw_run.h"
#include "ui/menu/zivazad_button.h"

namespace {
using Json = nlohmann::json;
using Mood = ApiPeer::Mood;

// The partner: a code is due for every event, and stays until it is used.
class Partner {
 public:
  Partner() {
    auto& config = ZivazadConfig::Instance();
    config.AppToken = "app token";
    config.PromoId = "snow";
    // The handler's requests go to the local peer, whose address is known only at run time. It has
    // to be set before a run logs in.
    config.StageRoot = peer.Url() + "/promo/";
  }
  ApiPeer peer{[this](const std::string& call, const Json& body) { return Answer(call, body); }};
  // Atomic, as these are changed by the peer's answers as well as by the tests.
  std::atomic<int> codes = 0;
  std::atomic<bool> isUsed = false;

 private:
  Json Answer(const std::string& call, const Json& body) {
    if (call == "POST /promo/1/login-client")
      return {{"clientToken", "token of " + body["clientId"].get<std::string>()}};
    if (call == "POST /promo/1/register-event") {
      // Each event makes a new code due, so the number at the end of the code tells which event it
      // came from.
      ++codes;
      isUsed = false;
      return {{"hasCode", "TRUE"}, {"eventsCount", 1}, {"eventsTotal", 1}};
    }
    // Whatever isn't one of the calls above has to be this one, so an unexpected request fails the
    // test.
    EXPECT_EQ(call, "POST /promo/1/create-code");
    // An empty object means that no code is due. The <b> in the code shows whether it reaches the
    // clipboard unchanged and isn't treated as markup.
    return codes == 0 || isUsed ? Json::object() : Json{{"promoCode", "SNOW-<b>" + std::to_string(codes)}};
  }
};

class PartnerCodes : public testing::Test {
 protected:
  PartnerCodes() {
    CustomPrefs::SetInt("matches_finished", 3);
    // Reads the field at each call, so a test can cut the network and bring it back in the middle
    // of a run.
    NetworkReachabilityHandler::Instance().isReachable = [this] { return isOnline_; };
  }
  // Starts as the bootstrap scene does.
  static ZivazadHandler& Open(ThrowRun& run, const std::string& distances = "[60, 90]") {
    // The values have to be there before the steps below start, since they decide whether codes
    // are on and where the goals lie.
    run.Service<RemoteConfigService>().UpdateValues(
        {{"IsZivazadEnabled", "true"}, {"ZivazadDistances", distances}, {"ZivazadDistanceIncrement", "50"}});
    Node& steps = World::Current().Persistent().AddChild("steps");
    // Neither step is awaited, so Open returns before the login is answered. Tests have to wait
    // for IsInitialized.
    Detach(steps.Add<GameServicesLoadingStep>().LoadStep());
    Detach(steps.Add<ZivazadLoadingStep>().LoadStep());
    run.Open();
    return run.Service<ZivazadHandler>();
  }
  // The condition itself acts: in each step it clicks whichever of the three buttons is there,
  // until the windows after a match have made way for the menu.
  static void GoToMenu(ThrowRun& run) {
    ASSERT_TRUE(run.StepUntil([] {
      for (const char* answer : {"continue", "take", "button"})
        if (auto* button = ThrowRun::Button(answer); button && !ThrowRun::IsShown(GUIScreenType::Menu))
          button->OnClick();
      return ThrowRun::IsShown(GUIScreenType::Menu);
    }));
  }
  // Call it only when the scene holds a ZivazadButton, as the result of the search is used
  // directly.
  static bool IsButtonShown() {
    return World::Current().Root().GetInChildren<ZivazadButton>()->GetNode().Find("button")->IsActive();
  }
  static bool IsPopupOpen() { return GUIPopupManager::Instance()->IsPopupActive(GUIPopupType::Zoridud); }
  bool isOnline_ = true;
};

TEST_F(PartnerCodes, AFarThrowBringsACodeThatSurvivesARestartWithoutANetwork) {
  Partner partner;
  std::string client;
  {
    ThrowRun run;
    const auto& handler = Open(run);
    // Right after the login the handler asks for a code that may still be waiting, so one request
    // is expected before any throw.
    ASSERT_TRUE(run.StepUntil([&] { return handler.IsInitialized() && partner.peer.Count("create-code") == 1; }));
    run.StepFor(0.2);
    EXPECT_TRUE(IsButtonShown());
    std::vector<int> reached;
    const auto heard = Level::OnPartnerGoalReached.Subscribe([&](int distance) { reached.push_back(distance); });
    run.Throw(100);
    // The throw passes 90 as well, but only the first goal counts: the next one has to wait until
    // this code is used.
    EXPECT_EQ(reached, std::vector{60});
    EXPECT_TRUE(World::Current().Root().GetInChildren<PartnerMarker>());
    ASSERT_TRUE(run.StepUntil([&] { return handler.IsCodeAvailable(); }));
    EXPECT_EQ(handler.DailyCodesCount(), 1);
    EXPECT_FALSE(handler.IsEventRegistrationAvailable()) << "first comes the code that waits";
    GoToMenu(run);
    ASSERT_TRUE(run.StepUntil([] { return IsPopupOpen() && ThrowRun::Button("copy"); }));
    ThrowRun::Button("copy")->OnClick();
    EXPECT_EQ(Clipboard::Text(), "SNOW-<b>1");
    // Writes the code and the client's id out, so that the second run below can start from them.
    CustomPrefs::Save();
  }
  const auto requests = partner.peer.Requests();
  // In order: the login, the question at the start, the event, and the question that brought the
  // code.
  ASSERT_EQ(requests.size(), 4);
  // The id is made at run time, so it is taken from the request and put into the expected text.
  // The comparison then still covers each field and their order.
  const std::string id = Json::parse(requests[0].body)["clientId"];
  EXPECT_EQ(requests[0].body,
            R"({"appToken":"app token","clientOrigin":"android","clientId":")" + id + R"(","clientVersion":"1.0.0"})");
  EXPECT_EQ(requests[1].body, R"({"promoId":"snow"})");
  // The line breaks on both sides make sure that the header holds exactly this token and nothing
  // more.
  EXPECT_NE(requests[1].head.find("\r\nAuthorization: Bearer token of " + id + "\r\n"), std::string::npos);
  const std::string event = Json::parse(requests[2].body)["eventId"];
  EXPECT_EQ(event.size(), 36);
  EXPECT_EQ(requests[2].body,
            R"({"promoId":"snow","eventId":")" + event + R"(","eventOrigin":"undefined","eventType":"test"})");

  isOnline_ = false;
  ThrowRun later;
  const auto& handler = Open(later);
  later.StepFor(100);
  EXPECT_TRUE(handler.IsCodeAvailable());
  EXPECT_EQ(handler.LastCode(), "SNOW-<b>1");
  // Still the four from the first run: offline the handler sends nothing, and the stored code
  // stays.
  EXPECT_EQ(partner.peer.Requests().size(), 4);
  isOnline_ = true;
  // The peer now answers with an empty object, which is what makes the handler drop its code once
  // it is online again.
  partner.isUsed = true;
  ASSERT_TRUE(later.StepUntil([&] { return !handler.IsCodeAvailable(); }));
  // The fifth request is the new login. It has to carry the id of the first run, or the partner
  // would see a different client.
  EXPECT_EQ(Json::parse(partner.peer.Requests()[4].body)["clientId"], id);
  EXPECT_TRUE(handler.IsEventRegistrationAvailable());
  // One code has been handed out, so the goal moves on from 60 to the second distance.
  EXPECT_EQ(later.Service<ZivazadDistanceProvider>().Distance(), 90);
}

TEST_F(PartnerCodes, HighUpBalloonsMarkTheGoal) {
  Partner partner;
  ThrowRun run;
  const auto& handler = Open(run, "[2000]");
  ASSERT_TRUE(run.StepUntil([&] { return handler.IsEventRegistrationAvailable(); }));
  run.Kick();
  auto& penguin = *LevelsManager::Instance()->CurrentLevel()->CurrentFlyingCharacter();
  ASSERT_TRUE(run.StepUntil([&] { return penguin.Angle() > 351; }));
  // The flight goes towards negative x, so this puts the penguin far ahead and high up, where
  // balloons mark the goal.
  penguin.GetNode().SetWorldPosition(penguin.GetNode().WorldPosition() + Vec2{-30'000, 5000});
  const auto marker = [] { return World::Current().Root().GetInChildren<PartnerMarker>(); };
  ASSERT_TRUE(run.StepUntil([&] { return marker(); }, 5));
  EXPECT_EQ(marker()->GetNode().name, "Partner balloons");
  // Positive while the marker still lies before the penguin, since x falls along the flight.
  const auto ahead = [&] { return penguin.GetNode().WorldPosition().x - marker()->GetNode().WorldPosition().x; };
  EXPECT_GT(ahead(), 0);
  EXPECT_TRUE(run.StepUntil([&] { return ahead() < 0; }, 3)) << "they drift past";
}

TEST_F(PartnerCodes, NoFailureTakesAwayTheCodeOrBlocksTheNextRequest) {
  Partner partner;
  ThrowRun run;
  auto& handler = Open(run);
  ASSERT_TRUE(run.StepUntil([&] { return handler.IsInitialized() && partner.peer.Count("create-code") == 1; }));
  ASSERT_TRUE(run.StepUntil([&] {
    if (!handler.IsCodeAvailable()) handler.RegisterEvent();  // dropped while the first answer is on its way
    return handler.IsCodeAvailable();
  }));
  for (const char* call : {"create-code", "register-event"})
    for (const Mood mood : {Mood::Fails, Mood::Babbles, Mood::KeepsSilent}) {
      SCOPED_TRACE(fmt::format("{} {}", call, static_cast<int>(mood)));
      // Only the named call is troubled. The others go on being answered.
      partner.peer.SetMood(call, mood);
      const auto count = partner.peer.Count(call);
      *call == 'c' ? handler.CheckCode({}) : handler.RegisterEvent();
      ASSERT_TRUE(run.StepUntil([&] { return partner.peer.Count(call) == count + 1; }));
      // Long enough for the handler to give up a request that gets no answer.
      run.StepFor(mood == Mood::KeepsSilent ? 61 : 2);
      EXPECT_TRUE(handler.IsCodeAvailable());
      // No call has this name, so the peer answers everything again.
      partner.peer.SetMood("none", mood);
      bool isAnswered = false;
      const auto checks = partner.peer.Count("create-code");
      handler.CheckCode([&] { isAnswered = true; });
      EXPECT_TRUE(run.StepUntil([&] { return isAnswered; }));
      // Exactly one more request shows that the failed one doesn't leave the handler busy, which
      // would make it drop this call.
      EXPECT_EQ(partner.peer.Count("create-code"), checks + 1) << "not dropped";
    }
}

TEST_F(PartnerCodes, WithoutALoginOrGoalsNobodyIsPromisedACode) {
  Partner partner;
  for (const Mood mood : {Mood::Fails, Mood::Babbles, Mood::KeepsSilent}) {
    partner.peer.SetMood("login-client", mood);
    ThrowRun run;
    const auto& handler = Open(run);
    // The limit leaves room for a login that is never answered. A failed login ends the
    // initialization too, just without promising codes.
    ASSERT_TRUE(run.StepUntil([&] { return handler.IsInitialized(); }, 70));
    EXPECT_FALSE(handler.IsEventRegistrationAvailable());
    run.StepFor(0.5);
    EXPECT_FALSE(IsButtonShown());
  }
  partner.peer.SetMood("none", Mood::Fails);
  for (const bool hasCode : {false, true}) {
    partner.codes = hasCode ? 1 : 0;
    ThrowRun run;
    const auto& handler = Open(run, "[]");
    ASSERT_TRUE(run.StepUntil([&] { return handler.IsInitialized() && handler.IsCodeAvailable() == hasCode; }));
    run.StepFor(0.5);
    // A code that already waits is shown even without goals. Without both there is nothing to show
    // the button for.
    EXPECT_EQ(IsButtonShown(), hasCode) << "a goal of 0 m is none";
  }
  ZivazadRemoteConfig config{.DistanceIncrement = 300};
  Services services;
  services.Set<ZivazadRemoteConfig>(config);
  ThrowRun run;
  auto& handler = run.Service<ZivazadHandler>();
  // One zero is enough to spoil a whole list, as in "[5, 0]". Each of these leaves no goals and a
  // distance of 0, not an error.
  for (const char* bad : {"", "[]", "nonsense", "[5, 0]", "{}"}) {
    config.Distances = bad;
    ZivazadDistanceProvider provider(handler, config);
    provider.Initialize();
    EXPECT_FALSE(provider.HasGoals()) << bad;
    EXPECT_EQ(provider.GetDistance(-1), 0);
  }
  config.Distances = "[100, 250, 500]";
  ZivazadDistanceProvider provider(handler, config);
  provider.Initialize();
  std::vector<int> goals;
  for (int i = -1; i < 5; ++i) goals.push_back(provider.GetDistance(i));
  // An index below 0 gives the first goal. Past the end of the list each further one adds
  // DistanceIncrement to the last: 500 + 300 = 800, then 1100.
  EXPECT_EQ(goals, (std::vector{100, 100, 250, 500, 800, 1100}));
}
}  // namespace

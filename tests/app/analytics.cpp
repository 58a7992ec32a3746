/*
 * Plays a whole throw against a local HTTP server and a local gRPC backend, and checks which
 * events arrive before the player consents, after it and after the consent is revoked. The fixture
 * points the addresses in the settings at these servers before a GameRun exists. Peer serves the
 * configuration requests and stores everything else as event batches, which the test then searches
 * by service or by name. Throw drives the game from the menu to the end of a level.
 */
#include <mutex>

#include "backend/profile/client_config_provider.h"
#include "core/gui/gui_popup_manager.h"
#include "core/gui/screen_events.h"
#include "core/platform/network_reachability_handler.h"
#include "core/prefs/custom_prefs.h"
#include "engine/math/random.h"
#include "gameplay/flight/flyer/flying_character.h"
#include "gameplay/game_manager.h"
#include "gameplay/level/batter/beating_character.h"
#include "gameplay/level/levels_manager.h"
#include "services/analytics/apps_flyer_attribution.h"
#include "services/analytics/event_uplink.h"
#include "services/consent/user_consent_manager.h"
#include "services/consent/user_consent_settings.h"
#include "services/consent/windows/gdpr_window_controller.h"
#include "services/remote_config/remote_config_settings.h"
#include "tests/support/game_run.h"
#include "tests/support/grpc_peer.h"
#include "tests/support/http_server.h"

namespace {
// The server of the data services: keeps what it gets, and knows where the player came from.
class Peer {
 public:
  // Puts a space after each name, so callers can test for a complete last name with ends_with;
  // without events the result is empty.
  std::string Names(const std::string& service) {  // of the events, in order of arrival
    const std::lock_guard lock(mutex_);
    std::string names;
    for (const auto& batch : batches_)
      if (batch["service"] == service)
        for (const auto& event : batch["events"]) names += event["name"].get<std::string>() + " ";
    return names;
  }
  // Gives the parameters of the first event of that name from whichever service sent it, or a null
  // JSON when there is none.
  nlohmann::json Find(const std::string& name) {
    const std::lock_guard lock(mutex_);
    for (const auto& batch : batches_)
      for (const auto& event : batch["events"])
        if (event["name"] == name) return event["parameters"];
    return {};
  }
  const std::string& Url() const { return server_.url; }

 private:
  // Paths are compared as prefixes, so a query string after the path doesn't matter. Other
  // requests must carry a JSON batch: the text handed to the parser starts at the blank line after
  // the headers, whose line breaks JSON skips as whitespace.
  void Answer(const HttpServer::Connection& connection) {
    for (const auto& [path, answer] :
         {std::pair{"/attribution", R"({"af_status": "Non-organic", "media_source": "web"})"},
          std::pair{"/values", R"({"AfterResultInterstitialLevel": "", "BannerLevel": "5"})"},
          std::pair{"/country", R"({"country_code": "DE"})"},
          std::pair{"/rules", R"({"schemaVersion": 1, "termsPrivacyVersion": 1, "gdpr": {"mode": "all"},
              "gdprNoWindowAfterRevoke": {"mode": "all"}, "cmp": {"mode": "none"}, "att": {"mode": "none"}})"}})
      if (connection.request.starts_with(std::string("GET ") + path)) return connection.Send(HttpServer::Ok(answer));
    {
      // The lock ends with this block, so the answer is sent without holding it.
      const std::lock_guard lock(mutex_);
      batches_.push_back(nlohmann::json::parse(connection.request.substr(connection.request.find("\r\n\r\n"))));
    }
    connection.Send(HttpServer::Ok("{}"));
  }
  std::mutex mutex_;
  std::vector<nlohmann::json> batches_;
  // Declared last so that the mutex and the batches exist before a request can arrive, and the
  // server is destroyed before them.
  HttpServer server_{[this](const auto& connection) { Answer(connection); }};
};

class AnalyticsTest : public testing::Test {
 protected:
  AnalyticsTest() {
    // Ties real time to the game's own clock, so that it moves with the steps of the run.
    Clock::Main().realNow = [] { return Clock::Main().UnscaledNow(); };
    NetworkReachabilityHandler::Instance().isReachable = [] { return true; };
    // A fixed seed makes the throw repeatable.
    Random::Seed(3);
    // Marks the tutorials as done, so their lessons don't get in the way of the throw.
    for (const char* tutorial : {"is_hit_tutorial_finished", "is_duvivu_bison_ability_tutorial_finished",
                                 "is_amazing_hit_tutorial_finished", "is_upgrade_tutorial_finished"})
      CustomPrefs::SetBool(tutorial, true);
    auto& consent = *Asset<UserConsentSettings>("settings/UserConsentSettings.json");
    consent.configUrl = peer_.Url() + "/rules";
    consent.countryUrl = peer_.Url() + "/country";
    BuildInfo::IsDebugBuild = false;  // the others don't alert
    ClientConfigProvider::Instance().release = {.url = backend_.url, .useSslConnection = false};
    Asset<RemoteConfigSettings>("settings/RemoteConfigSettings.json")->sourceAddress = peer_.Url() + "/values";
    DataServicesSettings::Instance().eventsAddress = peer_.Url() + "/events";
    DataServicesSettings::Instance().attributionAddress = peer_.Url() + "/attribution";
  }
  // Returns void because the ASSERT macros leave the function with a plain return.
  static void Throw(GameRun& run) {
    const auto isIn = [](LevelState state) {
      return [state] { return LevelsManager::Instance()->CurrentLevel()->CurrentLevelState() == state; };
    };
    GameManager::Instance()->StartGame(true);
    ASSERT_TRUE(run.StepUntil(isIn(LevelState::WaitingKick)));
    // Waits for the way down: the height computed for 0.1 must be below 340 and also below the
    // present one, so a rising penguin doesn't count.
    ASSERT_TRUE(run.StepUntil([] {
      const auto* penguin = LevelsManager::Instance()->CurrentLevel()->CurrentFlyingCharacter();
      const float y = penguin->CalculateYPositionInMomentOfFallingDown(0.1f);
      return y < 340 && penguin->GetNode().WorldPosition().y > y;
    }));
    GameScreenEvents::OnMainButtonClicked.Raise();
    auto& revives = run.services.Get<IReviveService>();
    // The condition also plays: on each step it refuses a revive, clicks when the clock stands
    // still and hides an open popup. Any of these could otherwise keep the level from reaching its
    // finish.
    ASSERT_TRUE(run.StepUntil([&] {
      revives.ReviveCancel();
      if (Clock::Main().Scale() == 0) GameScreenEvents::OnMainButtonClicked.Raise();  // the lesson of the dash waits
      if (const auto lesson = GUIPopupManager::Instance()->GetLastOpenPopup(); lesson && lesson->IsShown())
        lesson->Hide();
      return isIn(LevelState::Finish)();
    }));
  }
  bool HasAlert(const std::string& text) const {
    // Searches the serialized request directly; protobuf stores strings as plain bytes, so no
    // parsing is needed.
    return std::ranges::any_of(backend_.Calls(), [&](const GrpcPeer::Call& call) {
      return call.path == "/meta.hc.AppAlertService/ConsumeAppAlert" && call.request.find(text) != text.npos;
    });
  }
  Peer peer_;
  GrpcPeer backend_{[](const auto&) { return GrpcPeer::Answer{}; }};
};

TEST_F(AnalyticsTest, AThrowIsToldOnceThePlayerHasAgreed) {
  CustomPrefs::SetInt("BeatForce", 25);  // as far as a league in one go
  GameRun run(false);
  GDPRWindowController* question = nullptr;
  // The assignment inside the condition keeps the window for the click on its button further down.
  ASSERT_TRUE(run.StepUntil([&] { return (question = run.world.Root().GetInChildren<GDPRWindowController>()); }));
  // A condition that is never true just lets the game run for the full limit, giving a premature
  // event time to arrive.
  run.StepUntil([] { return false; }, 10);
  EXPECT_EQ(peer_.Names("analytics") + peer_.Names("app services") + peer_.Names("attribution"), "");

  // The alert goes to the backend while the question is still open, so it doesn't depend on the
  // player's answer.
  EXPECT_TRUE(run.StepUntil([&] { return HasAlert("[RemoteConfigs]: Missing Required Value"); }, 20));

  question->GetNode().Find("window/accept")->Get<Button>()->clicked.Raise();
  run.GoToMenu();
  EXPECT_TRUE(run.StepUntil([&] { return peer_.Names("analytics").find("open_window") != std::string::npos; }, 20));
  Throw(run);
  EXPECT_TRUE(run.StepUntil([&] { return peer_.Names("analytics").find("level_finish") != std::string::npos; }, 20));
  const auto told = peer_.Names("analytics");
  EXPECT_TRUE(told.starts_with("technical ")) << told;
  // Each search starts where the previous name was found, which checks the order but allows other
  // events in between.
  std::size_t place = 0;
  for (const char* name : {"technical", "tech_data", "open_window", "level_start", "level_finish"}) {
    const auto next = told.find(name, place);
    EXPECT_NE(next, told.npos) << name << " in " << told;
    place = next;
  }
  const auto finish = peer_.Find("level_finish");
  EXPECT_EQ(finish["result"], "win");
  EXPECT_EQ(finish["bat_id"], "bit_Bit");
  EXPECT_EQ(finish["level_count"], 1);
  EXPECT_EQ(finish["ab_group"], "None:Base");
  EXPECT_NE(finish["league"], "not_loaded");
  EXPECT_NE(told.find("RemoteAlert"), told.npos) << told;
  // The source "web" is the media_source that Peer answers under /attribution.
  EXPECT_TRUE(run.StepUntil([&] { return run.services.Get<AppsFlyerAttribution>().HasReceivedAttribution(); }, 20));
  EXPECT_EQ(run.services.Get<AppsFlyerAttribution>().AdNetworkSource(), "web");

  EXPECT_TRUE(CustomPrefs::GetBool("appsflyer_id_did_send"));

  // Revoking is itself reported, and that report must be the last one: the settings action raised
  // afterwards may not change the list, even after a further wait of 20.
  UserConsentManager::Instance().RevokeGdprConsent();
  EXPECT_TRUE(run.StepUntil([&] { return peer_.Names("app services").ends_with("data_collection_toggle "); }, 1));
  run.StepUntil([] { return false; }, 20);
  const auto last = peer_.Names("analytics");
  EXPECT_TRUE(last.ends_with("data_collection_toggle ")) << last;
  GameEvents::OnSettingsAction.Raise("music_on");
  run.StepUntil([] { return false; }, 20);
  EXPECT_EQ(peer_.Names("analytics"), last);
}
}  // namespace

/*
 * Plays the game with an ad server on this machine, or with none, and checks when posters stand,
 * where they stand and what is reported about them. PosterServer notes each load and event it is
 * sent and answers by its mood. PostersTest holds the run, which exists only after Open, so server
 * address, mood and consent that should hold from the start are set before it. From then on tests
 * advance the game through StepUntil and StepFor, which also give background work and the server
 * time to catch up. The settings are shared by all tests, so what a test changes there has to be
 * put back.
 */
#include <mutex>

#include "economy/record/game_prefs.h"
#include "engine/platform/files.h"
#include "engine/platform/input.h"
#include "engine/time/workers.h"
#include "gameplay/level/camera/camera_controller.h"
#include "gameplay/posters/billboard_fall_animator.h"
#include "gameplay/posters/billboards.h"
#include "gameplay/posters/remote_config_scene_object_actuator.h"
#include "services/ads/advertising_editor_canvas.h"
#include "services/ads/posters/advertising_placement_events.h"
#include "services/ads/posters/gadsme_placement.h"
#include "services/ads/posters/gadsme_placement_extensions.h"
#include "services/ads/posters/gadsme_service.h"
#include "services/ads/posters/gadsme_settings.h"
#include "services/consent/user_consent_manager.h"
#include "services/remote_config/remote_config_service.h"
#include "tests/support/http_server.h"
#include "tests/support/throw_run.h"

namespace {
// Refuses, Babbles and KeepsSilent spoil the answers to loads and events. SendsWrongSize and
// SendsNoPicture leave those answers good and spoil only the picture that is fetched afterwards.
ENUM(Mood, Answers, Refuses, Babbles, KeepsSilent, SendsWrongSize, SendsNoPicture)

// Serves one ad and notes what it was told.
class PosterServer {
 public:
  // Joins the values of one key in order of arrival, each followed by a space, so two events can
  // give "visible viewable ". An event without the key adds "?", and no events at all give an
  // empty text.
  std::string Told(const std::string& key) {
    const std::lock_guard lock(mutex_);
    std::string told;
    for (const auto& body : events_) told += body.value(key, "?") + " ";
    return told;
  }
  // Hands out a copy, as the server may add to the list while the test reads it.
  std::vector<nlohmann::json> Loads() {
    const std::lock_guard lock(mutex_);
    return loads_;
  }
  const std::string& Url() const { return server_.url; }
  // Atomic because a test sets it while requests may be read by it.
  std::atomic<Mood> mood = Mood::Answers;

 private:
  // The picture is saved as a file and read back as bytes, and the temporary folder goes away with
  // it.
  static std::string Png(int width, int height) {
    const auto file = Files::MakeTemporaryFolder() / "ad.png";
    Pixels(width, height).SavePng(file);
    std::string png = Files::Read(file);
    std::filesystem::remove_all(file.parent_path());
    return png;
  }
  void Answer(const HttpServer::Connection& connection) {
    const auto& text = connection.request;
    if (text.starts_with("GET /picture")) {
      // The answer to a load builds this path from the requested format, so "16x9" leads to 640 by
      // 360 and any other format to 300 by 250.
      const bool isWide = text.starts_with("GET /picture16x9");
      if (mood == Mood::SendsNoPicture) return connection.Send(HttpServer::Ok("<html>"));
      if (mood == Mood::SendsWrongSize) return connection.Send(HttpServer::Ok(wrong_));
      return connection.Send(HttpServer::Ok(isWide ? wide_ : small_));
    }
    // The text starts at the blank line that ends the headers. Those line breaks need not be cut
    // off, since JSON allows white space in front.
    const auto body = nlohmann::json::parse(text.substr(text.find("\r\n\r\n")));
    {
      // Noted before the mood is looked at, so refused and unanswered requests count too. The lock
      // ends with this block; held any longer, a silent connection would block Told and Loads.
      const std::lock_guard lock(mutex_);
      (text.starts_with("POST /load") ? loads_ : events_).push_back(body);
    }
    if (mood == Mood::KeepsSilent) return connection.WaitUntilClosed();
    if (mood == Mood::Refuses) return connection.Send("HTTP/1.1 503 Busy\r\nContent-Length: 0\r\n\r\n");
    if (mood == Mood::Babbles) return connection.Send(HttpServer::Ok(R"({"creative_id": [1], "picture": {}})"));
    // Events get this same answer as loads.
    connection.Send(HttpServer::Ok(nlohmann::json{
        {"creative_id", "fish"},
        {"picture", server_.url + "/picture" + body.value("format", "")},
        {"line_item_type", "cpm"},
        {"country_code", "DE"},
        {"currency", "EUR"},
        {"net_revenue", 0.002}}.dump()));
  }
  // 200 by 200 matches neither of the two sizes that are served for a format.
  const std::string small_ = Png(300, 250), wide_ = Png(640, 360), wrong_ = Png(200, 200);
  std::mutex mutex_;
  std::vector<nlohmann::json> loads_, events_;
  // Declared last, so the pictures, lists and mutex that Answer uses exist before the server
  // starts and outlive it.
  HttpServer server_{[this](const auto& connection) { Answer(connection); }};
};

// A player who has been around for long enough to see them all.
class PostersTest : public testing::Test {
 protected:
  // The number of finished matches is stored before the run is made, so the game finds it when it
  // starts. Ten is enough for all posters tested here.
  void Open(int matches = 10) {
    CustomPrefs::SetInt(GamePrefs::MATCHES_FINISHED, matches);
    // Made here and not with the fixture, so a test can first point the settings at its server or
    // give consent.
    run_.emplace();
    run_->Service<IGadsmeService>().Initialize();
    run_->Open();
    StepFor(1.5);  // they fill
  }
  // The address would otherwise reach the next test, when the server behind it is gone.
  ~PostersTest() override { GadsmeSettings::Instance().serverAddress.clear(); }
  // Before each look at the condition it waits for the background workers and sleeps a tenth of a
  // millisecond, so answers can arrive between the steps of the game. Returns whether the
  // condition came true within the limit.
  bool StepUntil(const std::function<bool()>& condition, double seconds = 30) {
    return run_->StepUntil(
        [&] {
          Workers::WaitAll();
          std::this_thread::sleep_for(std::chrono::microseconds(100));  // a moment for the peer
          return condition();
        },
        seconds);
  }
  // A condition that is never true runs to the limit. Going through StepUntil keeps the waiting
  // for workers and server, which a plain step of the run would not promise.
  void StepFor(double seconds) {
    StepUntil([] { return false; }, seconds);
  }
  template <class T>
  static std::vector<T*> Standing() {  // those that were handed out
    auto all = World::Current().Root().GetAllInChildren<T>();
    std::erase_if(all, [](const T* billboard) { return !billboard->IsSelected(); });
    return all;
  }
  static int StandingAtRoad() {
    return static_cast<int>(Standing<RoadBillboardBannerPlacement>().size() +
                            Standing<RoadBillboardVideoPlacement>().size());
  }
  // The billboard must have a placement below it, as the result is not checked.
  static GadsmePlacement& PictureOf(const StartPlacement& billboard) {
    return *billboard.GetNode().GetInChildren<GadsmePlacement>();
  }
  // Each call restarts the match before it waits, so a poster from an earlier call may no longer
  // stand. Returns null if none appears within 30 seconds, hence the ASSERT_TRUE after most calls.
  StartPlacement* StartPoster() {
    GameManager::Instance()->RestartGame();
    return StepUntil([] { return !Standing<StartPlacement>().empty(); }) ? Standing<StartPlacement>().front() : nullptr;
  }
  std::optional<ThrowRun> run_;
};

TEST_F(PostersTest, NewPlayersSeeNone) {
  Open(2);
  GameManager::Instance()->RestartGame();
  StepFor(3);
  EXPECT_TRUE(Standing<StartPlacement>().empty());
  // The run is already going, so both the stored number and the one in memory are raised. Two
  // matches are too few and three suffice.
  CustomPrefs::SetInt(GamePrefs::MATCHES_FINISHED, 3);
  StatisticsManager::Instance()->MatchesFinished = 3;
  ASSERT_TRUE(StartPoster());
  // No server address is set in this test, so a loaded picture can't have come from a server.
  EXPECT_TRUE(GadsmePlacementExtensions::IsAdLoaded(PictureOf(*StartPoster()))) << "one of the game's own";
}

TEST_F(PostersTest, TheServerIsToldWhatWasSeenAndTapped) {
  PosterServer server;
  GadsmeSettings::Instance().serverAddress = server.Url();
  // Collects what subscribers inside the game hear, next to what the server is told. Both must
  // agree in the end.
  std::string heard;
  using Events = AdvertisingPlacementEvents;
  const auto note = [&](auto& event, const char* name) {
    return event.Subscribe([&heard, name](const auto& info) { heard += name + info.PlacementName + " "; });
  };
  const auto viewable = note(Events::ContentViewableEvent, "viewable:");
  const auto paid = note(Events::ImpressionEvent, "paid:");
  Open();
  AdvertisingEditorCanvas::Instance().Show({.module = AdModule::Interstitial});
  StartPlacement* billboard = StartPoster();
  ASSERT_TRUE(billboard);
  StepFor(3);
  // Joining both texts checks with one comparison that neither the server nor a subscriber heard
  // anything.
  EXPECT_EQ(server.Told("event") + heard, "") << "an ad covers it";
  AdvertisingEditorCanvas::Instance().HideAdView(AdModule::Interstitial, AdActionResultType::Skip);
  const std::string name = PictureOf(*billboard).PlacementId();
  // The whole text is compared, so order and number matter: a second "visible" or an early click
  // would never match, and the wait would run out.
  ASSERT_TRUE(StepUntil([&] { return server.Told("event") == "visible viewable "; }));
  EXPECT_EQ(heard, "viewable:" + name + " paid:" + name + " ");

  const Vec2 pixel = CameraController::WorldToScreenPoint(PictureOf(*billboard).GetNode().WorldPosition());
  // Down and up at the same pixel with no step between them make the shortest possible tap.
  Input::Point({PointerPhase::Down, pixel});
  Input::Point({PointerPhase::Up, pixel});
  ASSERT_TRUE(StepUntil([&] { return server.Told("event") == "visible viewable clicked "; }));
  EXPECT_EQ(server.Told("creative_id"), "fish fish fish ");
  EXPECT_EQ(server.Told("placement"), name + " " + name + " " + name + " ");
  EXPECT_FALSE(GameManager::Instance()->IsGamePlaying()) << "the tap was the poster's";

  GameManager::Instance()->StartGame(true);
  // Playing has to have begun, because the same pixel counts as a hit on the poster before that.
  ASSERT_TRUE(StepUntil([] { return GameManager::Instance()->IsGamePlaying(); }));
  EXPECT_FALSE(GadsmePlacementExtensions::IsPlacementHit(pixel)) << "now it would cost the throw";
}

// A press is as long as the player likes, and the poster topples meanwhile.
TEST_F(PostersTest, ATapStartsNoGameAndCountsOnlyWhereThePosterCanBeSeen) {
  Open();
  StartPlacement* billboard = StartPoster();
  ASSERT_TRUE(billboard);
  StepFor(2);
  int taps = 0, starts = 0;
  const auto tapped = PictureOf(*billboard).Interacted.Subscribe([&] { ++taps; });
  const auto started = GameManager::OnGameStart.Subscribe([&] { ++starts; });
  const Vec2 pixel = CameraController::WorldToScreenPoint(PictureOf(*billboard).GetNode().WorldPosition());
  // Holds for 0.7 seconds and then waits 3 more, so a late reaction to the release is still
  // counted.
  const auto press = [&] {
    Input::Point({PointerPhase::Down, pixel});
    StepFor(0.7);
    Input::Point({PointerPhase::Up, pixel});
    StepFor(3);
  };
  // Three presses go to the same pixel: one in the open, one under an ad and one under the
  // boosters menu. The count reaches 1 and must stay there.
  press();
  EXPECT_EQ(taps, 1);
  AdvertisingEditorCanvas::Instance().Show({.module = AdModule::Interstitial});
  press();
  AdvertisingEditorCanvas::Instance().HideAdView(AdModule::Interstitial, AdActionResultType::Skip);
  EXPECT_EQ(taps, 1);
  GUIScreenManager::Instance()->ShowScreen(GUIScreenType::BoostersMenu, "test");
  StepFor(1);
  press();
  EXPECT_EQ(taps, 1);
  // Covers all three presses, also those that the poster did not take.
  EXPECT_EQ(starts, 0);
}

TEST_F(PostersTest, EveryWindowKeepsThemBesideWhatMatters) {
  Open();
  // Setting the size alone tells nobody, so the event is raised as well, and half a second lets
  // the layout follow.
  const auto resize = [&](Vec2 size) {
    Screen::size = size;
    Screen::resized.Raise(size);
    StepFor(0.5);
  };
  const auto penguin = [] { return LevelsManager::Instance()->CurrentLevel()->CurrentFlyingCharacterPosition().x; };
  // Wide to narrow: 16:9, 16:10 and 4:3.
  for (const Vec2 size : {Vec2{1280, 720}, Vec2{1280, 800}, Vec2{1024, 768}}) {
    // The height names the failing window, as the width 1280 occurs twice.
    SCOPED_TRACE(size.y);
    resize(size);
    StartPlacement* billboard = StartPoster();
    ASSERT_TRUE(billboard);
    StepFor(3);
    // The picture has to fit between two limits in world units: it ends more than 130 left of the
    // penguin and begins more than 224 right of the view's left edge.
    EXPECT_LT(PictureOf(*billboard).Bounds().max.x, penguin() - 130);
    EXPECT_GT(PictureOf(*billboard).Bounds().min.x, CameraController::Instance()->View().min.x + 224);
  }
  resize({720, 1280});
  // The poster of the last round was standing when the window turned upright, and no restart helps
  // it away.
  EXPECT_TRUE(Standing<StartPlacement>().empty()) << "no room";
  resize({1280, 720});
  run_->Throw();
  ASSERT_TRUE(StepUntil([] { return Standing<GameOverBillboardPlacement>().size() == 2; }));
  StepFor(3);
  // The pair already stands in a 16:9 window when it narrows to 4:3, so the posters must follow
  // the view and not just be placed well once.
  resize({1024, 768});
  const Rect view = CameraController::Instance()->View();
  for (const auto* billboard : Standing<GameOverBillboardPlacement>()) {
    const Rect picture = billboard->GetNode().GetInChildren<GadsmePlacement>()->Bounds();
    EXPECT_GT(picture.min.x, view.min.x);
    EXPECT_LT(picture.max.x, view.max.x);
  }
  // Having had no room earlier must not keep posters away for good.
  EXPECT_TRUE(StartPoster());
}

TEST_F(PostersTest, TheServerHearsTheAnswerOnConsentAndItsChanges) {
  PosterServer server;
  GadsmeSettings::Instance().serverAddress = server.Url();
  // Given before Open, so that even the first load carries it.
  UserConsentManager::Instance().GrantGdprConsent();
  Open();
  ASSERT_TRUE(StepUntil([&] { return !server.Loads().empty(); }));
  EXPECT_TRUE(server.Loads().back()["has_user_consent"]);
  UserConsentManager::Instance().RevokeGdprConsent();
  StartPlacement* billboard = StartPoster();
  ASSERT_TRUE(billboard);
  StepFor(3);
  // Counted after three seconds, when loads from before the change have had time to arrive. One
  // more than this was then sent after consent was withdrawn.
  const auto before = server.Loads().size();
  run_->Service<AdvertisingPlacementService>().Release(*billboard);  // it looks for the next one
  ASSERT_TRUE(StepUntil([&] { return server.Loads().size() > before; }));
  EXPECT_FALSE(server.Loads().back()["has_user_consent"]);
}

TEST_F(PostersTest, WithoutAnythingToShowNobodyIsPestered) {
  PosterServer server;
  server.mood = Mood::Refuses;
  auto& settings = GadsmeSettings::Instance();
  settings.serverAddress = server.Url();
  // Takes the game's own posters away too, so neither source has anything to show.
  const auto posters = std::exchange(settings.posters, {});
  Open();
  StepFor(10);
  // Holds for all placements together over the 11.5 seconds since the start, so refused loads may
  // not be repeated at every step.
  EXPECT_LE(server.Loads().size(), 20u);
  GameManager::Instance()->RestartGame();
  StepFor(5);
  EXPECT_TRUE(Standing<StartPlacement>().empty());
  // The checks above are all EXPECT, which carry on after a failure, so this line is reached. An
  // ASSERT would return before it and leave later tests without posters.
  settings.posters = posters;
}

class ServerInTrouble : public PostersTest, public testing::WithParamInterface<Mood> {};
TEST_P(ServerInTrouble, GivesWayToTheGamesOwnPosters) {
  PosterServer server;
  server.mood = GetParam();
  GadsmeSettings::Instance().serverAddress = server.Url();
  int failures = 0;
  const auto failed = AdvertisingPlacementEvents::ContentFailedEvent.Subscribe([&] { ++failures; });
  Open();
  // Three failures are needed, so the placements must try again after the first. The limit is long
  // because a silent server fails only when the waiting is given up.
  ASSERT_TRUE(StepUntil([&] { return failures > 2; }, 100));
  StartPlacement* billboard = StartPoster();
  ASSERT_TRUE(billboard);
  StepFor(2);
  // The poster has been standing for two seconds, yet neither a sighting nor a view may be
  // reported for it.
  EXPECT_EQ(server.Told("event"), "") << "posters of the game are nobody's business";
}
// Answers is left out, being no trouble. The mood's name becomes the name of the case.
INSTANTIATE_TEST_SUITE_P(, ServerInTrouble,
                         testing::Values(Mood::Refuses, Mood::Babbles, Mood::KeepsSilent, Mood::SendsWrongSize,
                                         Mood::SendsNoPicture),
                         [](const auto& info) { return NameOf(info.param); });

TEST_F(PostersTest, TheBalloonLeavesTheSkyToTheWhacking) {
  Open();
  // Which poster comes is a matter of the draw, so up to 30 matches are tried until a balloon
  // turns up.
  for (int i = 0; i < 30 && Standing<StartAirBalloonBannerPlacement>().empty(); ++i) {
    Level::OnBoardShowed.Raise(BoardType::Score);  // another one is drawn after each throw
    StartPoster();
  }
  ASSERT_FALSE(Standing<StartAirBalloonBannerPlacement>().empty());
  GameManager::Instance()->StartGame(true);
  const Level& level = *LevelsManager::Instance()->CurrentLevel();
  // The wait ends at the first look that finds this state, so the balloon has to be gone by then.
  ASSERT_TRUE(StepUntil([&] { return level.CurrentLevelState() == LevelState::WhackAMole; }));
  EXPECT_TRUE(Standing<StartAirBalloonBannerPlacement>().empty());
}

TEST_F(PostersTest, TheyMakeRoomForTheQuestionToHitAgain) {
  Open();
  run_->Kick();
  ASSERT_TRUE(StepUntil([] { return StandingAtRoad() > 0; }, 20));
  const Level& level = *LevelsManager::Instance()->CurrentLevel();
  FlyingCharacter& penguin = *level.CurrentFlyingCharacter();
  // Ends the flight on the spot, which brings up the question without waiting for the penguin to
  // run out of speed.
  penguin.SetCharacterPositionAndFinishHim(penguin.GetNode().WorldPosition());
  EXPECT_TRUE(StepUntil([] { return StandingAtRoad() == 0; }, 4));
  // The match is still undecided, so it was the question that sent the signs away and not the end.
  EXPECT_EQ(level.CurrentLevelState(), LevelState::WaitingRevive);
}

TEST_F(PostersTest, TheyStandAlongTheRoadAndHideAtItsEnd) {
  Open();
  run_->Kick();
  ASSERT_TRUE(StepUntil([] { return StandingAtRoad() > 0; }, 20));
  // Checked at the moment the first sign is seen, so none may come earlier on the road.
  EXPECT_GE(LevelsManager::Instance()->CurrentLevel()->Distance(), 500);
  Level& level = *LevelsManager::Instance()->CurrentLevel();
  FlyingCharacter& penguin = *level.CurrentFlyingCharacter();
  penguin.SetCharacterPositionAndFinishHim(penguin.GetNode().WorldPosition());
  // The question comes at some later step, so it is declined again at each one until the
  // leaderboard shows.
  ASSERT_TRUE(StepUntil([&] {
    run_->Service<IReviveService>().ReviveCancel();
    return ThrowRun::IsShown(GUIScreenType::LeaderBoard);
  }));
  StepFor(0.7);  // they crouch before they jump
  GameManager::Instance()->RestartGame();
  // No step lies between the restart and this check, so hiding may not wait for an animation.
  EXPECT_EQ(StandingAtRoad(), 0) << "at once, for the next match";
  StepFor(3);
  // Hidden signs are included, because they are used again. The restart broke into their crouch,
  // and a squeezed scale would otherwise stay with them.
  for (const auto* billboard :
       World::Current().Root().GetAllInChildren<RoadBillboardBannerPlacement>(Node::Inactive::Include))
    EXPECT_EQ(billboard->GetNode().Scale(), Vec2(1, 1));
}

TEST_F(PostersTest, HighUpOneFliesPastALevelPenguin) {
  Open();
  run_->Kick();
  FlyingCharacter& penguin = *LevelsManager::Instance()->CurrentLevel()->CurrentFlyingCharacter();
  // Lifted by hand, since an ordinary kick would not reach this height reliably.
  penguin.GetNode().SetWorldPosition(penguin.GetNode().WorldPosition() + Vec2{0, 9000});
  const auto isThere = [] { return !Standing<AirPlacement>().empty(); };
  ASSERT_TRUE(StepUntil(isThere, 20));
  // The penguin is still high when the poster appears, so it wasn't met on the way down near the
  // ground.
  EXPECT_GT(penguin.GetNode().WorldPosition().y, 4000);
  EXPECT_TRUE(StepUntil([&] { return !isThere(); }, 20));
}

TEST_F(PostersTest, TwoDropBesideTheResult) {
  Open();
  run_->Throw();
  ASSERT_TRUE(StepUntil([] { return Standing<GameOverBillboardPlacement>().size() == 2; }));
  StepFor(3);
  const Rect view = CameraController::Instance()->View();
  for (const auto* billboard : Standing<GameOverBillboardPlacement>()) {
    EXPECT_TRUE(view.Contains(billboard->GetNode().WorldPosition()));
    // After three seconds both have landed, and the ground is at height 0.
    EXPECT_EQ(billboard->GetNode().WorldPosition().y, 0);
  }
  Level::OnBoardShowed.Raise(BoardType::Score);
  StepFor(3);
  EXPECT_EQ(Standing<GameOverBillboardPlacement>().size(), 2u) << "one pair for a match";
  GameManager::Instance()->RestartGame();
  // Checked without a step in between, so the pair must go at once.
  EXPECT_TRUE(Standing<GameOverBillboardPlacement>().empty());
}

TEST_F(PostersTest, AnObjectStaysOnlyForPlayersWhoGetPostersAtTheResult) {
  // The comma makes Open run first; before it there is no run to ask for the service.
  auto& remote = (Open(4), run_->Service<RemoteConfigService>());
  const auto stays = [&](const char* level) {
    // The value has to be in place before the object is added, as the object decides by it.
    remote.UpdateValues({{"GadsmeFinishLevel", level}});
    Node& node = World::Current().Root().AddChild("Decoration");
    // Becomes false once the node is destroyed, so it can be asked after the node is gone.
    const Ref<Node> kept(&node);
    node.Add<FirebaseRemoteConfigSceneObjectActuator>();
    StepFor(0.1);
    return bool(kept);
  };
  // With four matches finished the next is the fifth: levels 1 and 5 are reached, 6 is not, and 0
  // removes the object although it is the lowest.
  EXPECT_TRUE(stays("1"));
  EXPECT_TRUE(stays("5"));
  EXPECT_FALSE(stays("6"));
  EXPECT_FALSE(stays("0"));
}
}  // namespace

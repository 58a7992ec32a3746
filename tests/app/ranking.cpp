/*
 * Plays throws against a small ranking server kept in memory, and checks the list, the stored
 * place and the requests. A throw reports the score, asks for the place and then fetches the page
 * around it; Ranking answers these three calls in Answer, and LoadLeaderboardState tells how far
 * the game got. Each test makes its own run after the fixture has written the preferences, so the
 * second run in a test meets what the first one stored. The last test leaves the game out and
 * feeds the client odd answers directly.
 */
#include "core/prefs/custom_prefs.h"
#include "economy/record/statistics_manager.h"
#include "engine/ui/input_field.h"
#include "gameplay/boards/leaderboard_view.h"
#include "meta/auth/authentication_service.h"
#include "meta/leaderboard/leaderboard_api_client.h"
#include "services/analytics/analytics_sender_service.h"
#include "tests/support/api_peer.h"
#include "tests/support/throw_run.h"

namespace {
using Json = nlohmann::json;
using Mood = ApiPeer::Mood;

// Gives out ids, keeps the best of each player, and sorts them.
class Ranking {
 public:
  // Scores fall from 2000 in steps of 50, so stranger 9 has 1550 and stranger 10 has 1500. A
  // player with 1501 lands between them, right below the nickname that contains a tag.
  Ranking() {
    for (int i = 0; i < 20; ++i)
      players_.push_back({{"userId", "stranger " + std::to_string(i)},
                          {"nickname", i == 9 ? "<size=500>Boo" : "Stranger"},
                          {"value", {{"score", 2000 - i * 50}, {"countryCode", i == 9 ? "DE" : "??"}}}});
    // Both addresses are set, so it doesn't matter which of them the client picks.
    LeaderboardSettings::Instance().ProductionServerURL = LeaderboardSettings::Instance().DevelopmentServerURL =
        peer.Url();
    LeaderboardSettings::Instance().ApplicationToken = "a.b.c";
  }
  std::size_t PlayerCount() const { return players_.size(); }
  ApiPeer peer{[this](const std::string& call, const Json& body) { return Answer(call, body); }};

 private:
  Json Answer(const std::string& call, const Json& body) {
    // Compared as a whole, because the call for a position begins with the same words.
    if (call == "POST /v2/api/rating") return Report(body);
    if (call.starts_with("POST /v2/api/rating/position?path=value.Score&userId="))
      return {{"position", PlaceOf(body["userId"])}, {"date", nullptr}};
    int limit = 0, from = 0;
    // Whatever is left must ask for a page. If either number can't be read, the test fails and
    // shows the call.
    EXPECT_EQ(std::sscanf(call.c_str(), "GET /api/rating?path=value.Score&limit=%d&from=%d", &limit, &from), 2) << call;
    Json page = Json::array();
    // A page that reaches past the last player is cut short, and one that starts there is empty.
    for (int i = from; i < std::min<int>(from + limit, std::ssize(players_)); ++i) page.push_back(players_[i]);
    return page;
  }
  Json Report(const Json& body) {
    std::string id = body["userId"];
    // With 20 strangers the first newcomer becomes "new & 20". The blanks and the ampersand force
    // the client to escape the id in its next address.
    if (id.empty()) id = "new & " + std::to_string(players_.size());
    // The old entry goes before the new one is added, so a known player stays single and his
    // latest score counts.
    std::erase_if(players_, [&](const Json& player) { return player["userId"] == id; });
    // The names here are written with capitals, unlike those in the list, so the client has to
    // read both spellings.
    const Json entry{{"UserId", id}, {"nickname", body["nickname"]}, {"value", {{"Score", body["value"]["Score"]}}}};
    players_.push_back(
        {{"userId", id}, {"nickname", body["nickname"]}, {"value", {{"score", body["value"]["Score"]}}}});
    // Being stable, the sort puts a new entry behind older ones with the same score.
    std::ranges::stable_sort(players_, std::greater(), [](const Json& p) { return p["value"]["score"].get<float>(); });
    return entry;
  }
  // Counts from 0; an unknown id gives the number of players.
  int PlaceOf(const std::string& id) const {
    return static_cast<int>(std::ranges::find_if(players_, [&](const Json& p) { return p["userId"] == id; }) -
                            players_.begin());
  }
  std::vector<Json> players_;
};

class LastLeague : public testing::Test {
 protected:
  // Written before a test makes its run, so the game starts with this record.
  LastLeague() {
    CustomPrefs::SetBool("rubin_key", true);
    CustomPrefs::SetFloat("max_distance", 1501);
  }
  static std::vector<std::string> Texts(const Node& below) {
    std::vector<std::string> texts;
    for (const auto* label : below.GetAllInChildren<Label>()) texts.push_back(label->Text());
    return texts;
  }
  // The provider is registered before sign-in asks for its type. Nobody waits for the sign-in; it
  // goes on while the run is stepped.
  static void SignInSilently(ThrowRun& run) {
    auto& authentication = run.Service<IAuthenticationService>();
    authentication.RegisterProvider(std::make_unique<PlayGamesPlatformAuthenticationProvider>(
        run.Service<IGamesPlatform>(), run.Service<IAnalyticsSenderService>()));
    Detach(authentication.Initialize(AuthenticationType::PlayGamesPlatform));
  }
  static LeaderboardContainer* List() { return World::Current().Root().GetInChildren<LeaderboardContainer>(); }
  static const std::string& State() { return GameManager::Instance()->LoadLeaderboardState; }
};

TEST_F(LastLeague, ShowsThePlayerAmongTheWorldAndKnowsHimAtTheNextStart) {
  Ranking ranking;
  // The second round starts a new game on the same preferences and ranking, and must get by
  // without asking for a name.
  for (const bool isFirstRun : {true, false}) {
    ThrowRun run;
    run.Open();
    SignInSilently(run);
    int landed = 0;
    const auto landing = Level::OnBoardEndFalling.Subscribe([&] { ++landed; });
    run.Throw();
    if (isFirstRun) {
      ASSERT_TRUE(run.StepUntil([] { return World::Current().Root().GetInChildren<InputField>(); }));
      EXPECT_EQ(landed, 2) << "a question hides the boards that still fall";
      EXPECT_FALSE(ThrowRun::Button("save"));
      // The blanks around the name have to go, and the tag has to stay as plain text.
      Pointer::Focus()->OnText(" Ana <b> ");
      ThrowRun::Button("save")->OnClick();
    }
    ASSERT_TRUE(run.StepUntil([] { return State() == "success"; }));
    run.StepFor(0.5);
    const auto rows = List()->GetNode().GetAllInChildren<LeaderboardPlayerCell>();
    // The player is in the middle with three rows on each side, so the rows show places 7 to 13.
    ASSERT_EQ(rows.size(), 7);
    // An invisible joiner after the bracket keeps the label from obeying a tag in a nickname.
    EXPECT_EQ(Texts(rows[3]->GetNode()), (std::vector<std::string>{"10", "<\u2060size=500>Boo", "1 550 m"}));
    EXPECT_EQ(Texts(rows[4]->GetNode()), (std::vector<std::string>{"11", "Ana <\u2060b>", "1 501 m"}));
    EXPECT_EQ(rows[4]->GetNode().name, "Own row");
    // Stored counting from 0, while the row shows 11.
    EXPECT_EQ(StatisticsManager::Instance()->LeaderboardWorldPosition, 10);
    const auto* window = List()->Get<UiRect>();
    // The list has scrolled until the player's own row is within 6 units of the window's origin.
    EXPECT_NEAR(window->GetNode().WorldPose().ToLocal(rows[4]->GetNode().WorldPosition()).y, 0, 6);
    EXPECT_TRUE(ThrowRun::Button("continue"));
    EXPECT_EQ(ranking.PlayerCount(), 21) << "one and the same player";
  }
  const auto first = ranking.peer.Requests().front();
  // Compared as text, so the order of the fields and the form 1501.0 matter. The country depends
  // on the machine and is therefore taken from the request itself.
  EXPECT_EQ(first.body, R"({"userId":"","nickname":"Ana <b>","value":{"Score":1501.0,"CountryCode":")" +
                            Json::parse(first.body)["value"]["CountryCode"].get<std::string>() +
                            R"("},"countryCode":"","paths":["value.Score"]})");
  EXPECT_NE(first.head.find("\r\nAuthorization: a.b.c\r\n"), std::string::npos);
  EXPECT_NE(first.head.find("\r\nContent-Type: application/json\r\n"), std::string::npos);
  // Each run asks for the place once, with "new & 20" escaped: %20 for a blank, %26 for the
  // ampersand.
  EXPECT_EQ(ranking.peer.Count("userId=new%20%26%2020"), 2);
}

TEST_F(LastLeague, GoesOnWhateverTheServerSays) {
  Ranking ranking;
  ThrowRun run;
  run.Open();
  // Each of the three calls fails in three ways, nine throws in one run. Failures and nonsense
  // name the call that broke, while silence ends in "error" for all of them.
  for (const auto& [call, state] :
       {std::pair("POST /v2/api/rating", "no_connection"), std::pair("/position", "error_no_position"),
        std::pair("GET ", "error_no_info_list")})
    for (const Mood mood : {Mood::Fails, Mood::Babbles, Mood::KeepsSilent}) {
      SCOPED_TRACE(fmt::format("{} {}", call, static_cast<int>(mood)));
      ranking.peer.SetMood(call, mood);
      const std::string wanted = mood == Mood::KeepsSilent ? "error" : state;
      // Counted before the throw, so exactly one more request is allowed and a repeated one is
      // noticed.
      const auto requests = ranking.peer.Count(call);
      run.Throw();
      ASSERT_TRUE(run.StepUntil([&] {
        return ThrowRun::Button("continue") && State() == wanted && ranking.peer.Count(call) == requests + 1;
      }));
      run.StepFor(0.5);
      // Looked at again after half a second, because a late answer must not change the outcome.
      EXPECT_EQ(State(), wanted);
      EXPECT_EQ(List()->Get<CanvasGroup>()->alpha, 0);
      GameManager::Instance()->RestartGame();
      // Brings the same run back to the menu, ready for the next throw.
      GUIScreenManager::Instance()->HideCurrentAndShow(GUIScreenType::Menu, "test");
      run.StepFor(1);
    }
}

TEST_F(LastLeague, AsksForNothingWithoutAServer) {
  ThrowRun run;
  run.Open();
  std::vector<BoardType> boards;
  const auto shown = Level::OnBoardShowed.Subscribe([&](BoardType type) { boards.push_back(type); });
  run.Throw();
  // Two seconds are the limit, so the game may not sit waiting for an answer that can't come.
  EXPECT_TRUE(run.StepUntil([] { return ThrowRun::Button("continue"); }, 2));
  EXPECT_EQ(boards, std::vector{BoardType::Leaderboard});
  EXPECT_FALSE(List());
}

TEST(LeaderboardApiClient, ReadsWhatStrangersWriteWithCare) {
  Services services;
  World world{services};
  Json answer;
  ApiPeer peer([&](const auto&, const Json&) { return answer; });
  LeaderboardSettings::Instance().ProductionServerURL = LeaderboardSettings::Instance().DevelopmentServerURL =
      peer.Url();
  // The task moves on only while the world is stepped, so it is stepped until the result is there.
  const auto ask = [&](auto task) {
    while (!task.Done()) world.Step();
    return task.Result();
  };
  LeaderboardApiClient client;
  answer = {{"error", "busy"}};
  EXPECT_FALSE(ask(client.ReportWinsLeaderboardScoreRequest("Ana", 5))) << "no id, no report";
  // Places are held between 0 and a billion: -7 becomes 0 and 1e300 the upper end. Null and the
  // text "3" are no numbers and count as 0.
  for (const auto& [written, read] : {std::pair<Json, int>(-7, 0), {1e300, 1'000'000'000}, {nullptr, 0}, {"3", 0}}) {
    answer = {{"Position", written}};
    EXPECT_EQ(ask(client.PositionInWorldLeaderboardRequest("me"))->position, read);
  }
  // Null and 5 are no entries and are skipped. The next two fill the page of 2, so the empty
  // object is dropped; "USERID" is read in spite of its capitals, and -1e300 becomes 0.
  answer = {nullptr, 5, {{"USERID", "x"}, {"value", nullptr}}, {{"value", {{"SCORE", -1e300}}}}, Json::object()};
  const auto page = ask(client.GetLeaderboardRequest(2, 0));
  ASSERT_EQ(page->size(), 2) << "never more than was asked for";
  EXPECT_EQ((*page)[0].userId, "x");
  EXPECT_EQ((*page)[1].value.Score, 0);
}
}  // namespace

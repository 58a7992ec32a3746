/*
 * Checks the bar that stays over the other screens: combo rewards, the coin counter, the tap hint
 * and the announcements. The fixture builds a small world from the camera and manager templates
 * instead of starting the whole game, and no level is played: tests raise level events themselves
 * and then step the world by hand. Open must come first in a test, since it creates the managers
 * and finds the bar that the helpers read.
 */
#include "ui/screens/universal_screen.h"

#include "app/bindings/services_installer.h"
#include "core/gui/gui_popup_manager.h"
#include "core/gui/gui_screen_manager.h"
#include "economy/record/statistics_manager.h"
#include "engine/scene/services.h"
#include "gameplay/game_manager.h"
#include "services/remote_config/remote_config_service.h"
#include "ui/announcers/combo_announcer.h"
#include "ui/announcers/combo_reward_control.h"
#include "ui/announcers/sky_diver_announcer.h"

namespace {
class TopBarTest : public testing::Test {
 protected:
  TopBarTest() {
    ServicesInstaller::InstallBindings(services_);
    for (const char* tutorial : {"is_upgrade_tutorial_finished", "is_hit_tutorial_finished",
                                 "is_amazing_hit_tutorial_finished", "is_duvivu_bison_ability_tutorial_finished"})
      CustomPrefs::SetBool(tutorial, true);
    // The expected balances start from these 10 coins: 11 after a reward of 1, 20 after a high
    // score, 1 244 after earning 1234.
    CustomPrefs::SetFloat("coins_count", 10);
  }
  void Open(int matches) {
    // Written before the managers are created, so that they start with this number of matches.
    CustomPrefs::SetInt("matches_count", matches);
    world_.Instantiate(*Asset<Template>("templates/gameplay/camera.json"));
    for (const char* name : {"record", "economy", "interface"})
      world_.Instantiate(*Asset<Template>(fmt::format("templates/managers/{}.json", name)));
    GameManager::OnGamePreLoad.Raise();
    bar_ = GUIScreenManager::Instance()->ScreenByType<UniversalScreen>(GUIScreenType::Universal);
    // Gives the bar time to settle before a test looks at it.
    Steps(30);
  }
  void Steps(int count) {
    while (count-- > 0) world_.Step();
  }
  // Paths start at the bar's own node. Nothing is checked for null, so a renamed node crashes the
  // test instead of failing an expectation.
  GUIControl& Part(const char* path) { return *bar_->GetNode().Find(path)->Get<GUIControl>(); }
  AnnouncerView& View(const char* name) {
    return *bar_->GetNode().Find(std::string("common/announcers/") + name)->Get<AnnouncerView>();
  }
  // Joins the texts of the reward labels now under the bar, so an empty string means that none is
  // left.
  std::string Labels() const {  // of the coins that rise now
    std::string text;
    for (const auto* label : bar_->GetNode().GetAllInChildren<ComboRewardControl>())
      text += label->GetNode().Find("text")->Get<Label>()->Text();
    return text;
  }

  // Must stay above world_, which takes it in its initializer: members are built in the order they
  // are declared and destroyed in reverse.
  Services services_;
  World world_{services_};
  Ref<UniversalScreen> bar_;
};

TEST_F(TopBarTest, PaysEachNewHitOfACombo) {
  Open(5);
  const auto record = StatisticsManager::Instance();
  const auto hit = [&](int number) { Level::OnCollisionWithObstacle.Raise(number, {}); };
  hit(1);
  EXPECT_EQ(Labels(), "+1");
  EXPECT_EQ(record->Coins(), 11);
  hit(1);  // the same one again
  hit(3);
  EXPECT_EQ(Labels(), "+1+3");
  hit(0);  // the ground
  hit(1);
  EXPECT_EQ(Labels(), "+1+3+1");
  // The repeated hit paid nothing and the ground began a new combo, so the sum is 1 + 3 + 1 = 5.
  EXPECT_EQ(record->ComboRewardOnLevel, 5);
  Level::OnLevelStateChanged.Raise(LevelState::Finish, {});
  EXPECT_EQ(Labels(), "");

  services_.Get<RemoteConfigService>().UpdateValues({{"MultiplierComboReward", "0.4"}});
  hit(2);
  // 2 * 0.4 gives 0.8, which is paid as a whole coin and not dropped to zero.
  EXPECT_EQ(Labels(), "+1");
}

TEST_F(TopBarTest, EarnedCoinsCountUpAsTheyLand) {
  Open(5);
  const auto* label = bar_->GetNode().Find("currencies/counters/balances/coins/coins text")->Get<Label>();
  // The bar hears of the flying coins before the balance grows, and the label must still show the
  // old 10 right after both calls.
  bar_->ReceiveCoins(1234, {});
  StatisticsManager::Instance()->AddCoins(1234, "", "test");
  EXPECT_EQ(label->Text(), "10");
  Steps(40);
  const std::string midway = label->Text();
  EXPECT_TRUE(midway != "10" && midway != "1 244") << midway;
  // With the 40 steps above this makes the flight time at 60 steps a second plus 2 steps, just
  // past the landing.
  Steps(static_cast<int>(UniversalScreen::kCoinsFlight * 60) - 38);
  EXPECT_EQ(label->Text(), "1 244");
}

TEST_F(TopBarTest, ANewPlayerSeesNoBalancesBeforeTheFirstMatch) {
  Open(0);
  EXPECT_TRUE(Part("currencies/counters").IsHidden());
  // The counters have to appear on the change of the count itself, without opening the bar again.
  StatisticsManager::Instance()->SetMatchesCount(1);
  Steps(30);
  EXPECT_TRUE(Part("currencies/counters").IsShown());
}

TEST_F(TopBarTest, StepsAsideForAPopupAndComesBack) {
  Open(5);
  GUIPopupManager::Instance()->ShowPopup(GUIPopupType::Settings, "test");
  Steps(60);
  EXPECT_TRUE(Part("currencies/counters").IsHidden());
  GUIPopupManager::Instance()->GetLastOpenPopup()->Hide();
  Steps(60);
  EXPECT_TRUE(Part("currencies/counters").IsShown());
  // The group must be fully opaque again, not merely active.
  EXPECT_EQ(bar_->GetNode().Find("common")->Get<CanvasGroup>()->alpha, 1);
}

TEST_F(TopBarTest, InvitesToTapUntilThePenguinJumps) {
  Open(5);
  Level::OnLevelStateChanged.Raise(LevelState::MainMenu, {});
  // The hint comes after a delay: it is still hidden right after the menu state and visible 70
  // steps later.
  EXPECT_TRUE(Part("common/help").IsHidden());
  Steps(70);
  EXPECT_TRUE(Part("common/help").IsShown());
  Level::OnLevelStateChanged.Raise(LevelState::WaitingJump, {});
  EXPECT_TRUE(Part("common/help").IsShown());
  // Starts with the hint visible, so the list checks that it leaves, returns with the menu, leaves
  // again and stays away between two other screens.
  for (const auto& [screen, isInvited] :
       std::initializer_list<std::pair<GUIScreenType, bool>>{{GUIScreenType::DailyGift, false},
                                                             {GUIScreenType::Menu, true},
                                                             {GUIScreenType::DailyGift, false},
                                                             {GUIScreenType::Roulette, false}}) {
    GUIScreenManager::Instance()->HideCurrentAndShow(screen, "test", {}, {.isNeedSwitchPlane = true});
    Steps(60);
    EXPECT_EQ(Part("common/help").GetNode().IsActiveInTree(), isInvited) << NameOf(screen);
  }
  Level::OnLevelStateChanged.Raise(LevelState::WaitingKick, {});
  Steps(30);
  EXPECT_TRUE(Part("common/help").IsHidden());

  Level::OnLevelStateChanged.Raise(LevelState::WaitingJump, {});
  Level::OnLevelStateChanged.Raise(LevelState::WaitingKick, {});
  Level::OnLevelStateChanged.Raise(LevelState::Flying, {});  // before the hint was due
  // Longer than the 70 steps that were enough above, so a hint still pending from WaitingJump
  // would have shown up by now.
  Steps(90);
  EXPECT_TRUE(Part("common/help").IsHidden());
}

TEST_F(TopBarTest, OneAnnouncementAtATime) {
  Open(5);
  auto& overlay = *bar_->GetNode().Find("common/announcers")->Get<AnnouncerScreen>();
  std::string told;
  const auto shown = overlay.AnnouncerShown.Subscribe([&] { told += "+"; });
  const auto hidden = overlay.AnnouncerHidden.Subscribe([&] { told += "-"; });
  overlay.ShowAnnouncer(AnnouncerType::Ouch);  // nobody drew it
  EXPECT_FALSE(overlay.IsAnnouncerShowing());

  overlay.ShowAnnouncer(AnnouncerType::HighScore);
  // The high score pays its 10 coins at once, not when the announcement ends.
  EXPECT_EQ(StatisticsManager::Instance()->Coins(), 20);
  overlay.ShowAnnouncer(AnnouncerType::Great);  // too early
  Steps(40);
  EXPECT_EQ(View("high_score").State(), AnnounceState::Visible);
  EXPECT_EQ(View("great").State(), AnnounceState::Hidden);
  // The same request that was ignored 40 steps ago is now accepted, because the first view has
  // become fully visible. Both views then animate together, one out and one in.
  overlay.ShowAnnouncer(AnnouncerType::Great);
  EXPECT_EQ(View("high_score").State(), AnnounceState::Hiding);
  EXPECT_EQ(View("great").State(), AnnounceState::Showing);
  Steps(150);
  EXPECT_EQ(View("high_score").State(), AnnounceState::Hidden);
  EXPECT_EQ(View("great").State(), AnnounceState::Hidden);
  // Two shown but one hidden: the replaced high score sends no hidden event, while the one that
  // ran its full time does.
  EXPECT_EQ(told, "++-");

  overlay.ShowAnnouncer(AnnouncerType::Cool);
  overlay.HideAnnouncer();
  // A second hide during the first must change nothing. Hiding on request adds no "-" either, so
  // the string grows by a single "+".
  overlay.HideAnnouncer();
  Steps(60);
  EXPECT_EQ(View("cool").State(), AnnounceState::Hidden);
  EXPECT_EQ(told, "++-+");

  overlay.ShowAnnouncer(AnnouncerType::Cool);
  // Steps one at a time to catch the moment the view starts to leave by itself; the limit of 300
  // keeps a view that never leaves from hanging the test.
  for (int i = 0; i < 300 && View("cool").State() != AnnounceState::Hiding; ++i) Steps(1);
  ASSERT_EQ(View("cool").State(), AnnounceState::Hiding);
  overlay.ShowAnnouncer(AnnouncerType::Great);  // replaces one that leaves by itself
  Steps(60);
  EXPECT_EQ(View("cool").State(), AnnounceState::Hidden);
}

TEST_F(TopBarTest, NumbersOfTheAnnouncementsEndAtTheirLastDigits) {
  Open(5);
  // A cast to a reference throws std::bad_cast if the node carries another kind of view.
  auto& combo = dynamic_cast<ComboAnnouncerView&>(View("combo"));
  auto& high = dynamic_cast<SkyDiverAnnouncerView&>(View("sky_diver"));
  const auto textOf = [](const AnnouncerView& view, const char* path) {
    return view.GetNode().Find(path)->Get<Label>()->Text();
  };
  // No leading zero is added to a single digit, and 150 stops at 99, the largest number of two
  // digits.
  for (const auto& [value, text] : std::map<int, std::string>{{7, "7"}, {42, "42"}, {150, "99"}}) {
    combo.SetValue(value);
    EXPECT_EQ(textOf(combo, "all/hop/count"), text);
  }
  // Two decimals, rounded: 3.456 becomes 3.46. Values past the limit stop at 99.99, as 100.2 does.
  for (const auto& [value, text] :
       std::map<float, std::string>{{0.05f, "0.05 s"}, {3.456f, "3.46 s"}, {12.5f, "12.50 s"}, {100.2f, "99.99 s"}}) {
    high.SetValue(value);
    EXPECT_EQ(textOf(high, "all/count"), text);
  }
}
}  // namespace

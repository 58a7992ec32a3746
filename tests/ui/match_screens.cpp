/*
 * Drives the screens shown around a match, built from their JSON templates on a bare canvas, and
 * checks what they do to the state behind them. The fixture registers its services first, then
 * Open builds and shows one control, and Steps moves the world on so that animations and delays
 * can run. Clicks call a control's OnClick directly, so no pointer or hit testing takes part.
 * Results are read from node scales, labels and singletons such as StatisticsManager and
 * GameManager, which the screens share with the tests.
 */
#include "core/audio/audio_manager.h"
#include "core/gui/gui_manager.h"
#include "core/gui/gui_screen_manager.h"
#include "core/platform/network_reachability_handler.h"
#include "economy/ads/custom_advertising_manager.h"
#include "economy/ads/in_game_ab_test_data.h"
#include "economy/bats/purchasable_bit_service.h"
#include "economy/record/statistics_manager.h"
#include "economy/record/vibration_manager.h"
#include "engine/scene/services.h"
#include "engine/ui/toggle.h"
#include "gameplay/boards/bigboard_map_view.h"
#include "gameplay/game_manager.h"
#include "gameplay/level/revive_service.h"
#include "tests/support/bats.h"
#include "tests/support/game_controller.h"
#include "ui/popups/pause_popup.h"
#include "ui/popups/tutorial_popup.h"
#include "ui/screens/leader_board_screen.h"
#include "ui/screens/revive_screen.h"

namespace {
// An offer that notes its answer.
class Offer : public IReviveService {
 public:
  Task<> Initialize() override { co_return; }
  bool IsReviveAvailable() const override { return true; }
  Task<ReviveParameters> ProcessRevive() override { co_return ReviveParameters{}; }
  int GetPrice() const override { return 20; }
  void ReviveByCurrency() override { Answer("gems "); }
  void ReviveByAds() override { Answer("video "); }
  void ReviveCancel() override { Answer("no "); }
  // Reads a public flag, so a test can withdraw the offer or renew it by hand.
  bool IsOfferPending() const override { return isPending; }
  void ResetRevivesCount() override {}
  bool isPending = true;
  std::string answers;

 private:
  // Appends the word and closes the offer in one go. Two payments would leave "gems gems " in
  // answers, so the text shows both how often and in what order the screen called.
  void Answer(const char* answer) {
    answers += answer;
    isPending = false;
  }
};

// The real templates on a canvas.
class MatchScreensTest : public testing::Test, protected WithBats {
 protected:
  // The services go in before Open builds a screen, so that they are there when the screen looks
  // for them. ads_ and bats_ come from WithBats.
  MatchScreensTest() {
    services_.Set<IReviveService>(offer_);
    services_.Set<CustomAdvertisingManager>(ads_);
    services_.Set<IPurchasableBitService>(bats_);
  }
  // Each call builds a canvas of its own and puts the template under it, so an earlier control
  // stays alive when a second one is opened. T has to sit on the root node of the template, as Get
  // looks there and the result is dereferenced at once.
  template <class T>
  T& Open(const std::string& path) {
    Node& canvas = world_.Instantiate(Template("canvas", R"({"name": "canvas", "components": [{"type": "Canvas"}]})"));
    T& control = *world_.Instantiate(*Asset<Template>("templates/" + path + ".json"), canvas).template Get<T>();
    control.Show("test");
    return control;
  }
  void Steps(int count) {
    while (count-- > 0) world_.Step();
  }
  static void Click(GUIControl& control, const std::string& path) {
    control.GetNode().Find(path)->Get<Selectable>()->OnClick();
  }

  // Members are destroyed in reverse order: the world with its nodes goes first, while the
  // services and the offer still exist.
  Offer offer_;
  Services services_;
  World world_{services_};
};

TEST_F(MatchScreensTest, AReviveIsPaidOnceAndOnlyWhileItIsOffered) {
  const auto statistics = StatisticsManager::Instance();
  auto& screen = Open<ReviveScreen>("screens/revive");
  EXPECT_EQ(screen.GetNode().Find("revive gems/revive gems text")->Get<Label>()->Text(), "20");
  Steps(60);
  EXPECT_EQ(screen.GetNode().Find("no thanks")->Scale(), Vec2());  // can't be hit by mistake
  Steps(90);
  EXPECT_EQ(screen.GetNode().Find("no thanks")->Scale(), Vec2(1, 1));

  // One gem short of the price of 20, so the click may neither take gems nor answer the offer.
  statistics->AddGems(19, "", "test");
  NetworkReachabilityHandler::Instance().isReachable = [] { return false; };
  Click(screen, "revive gems");   // too few
  Click(screen, "revive video");  // there is none without a network
  EXPECT_EQ(offer_.answers, "");
  EXPECT_EQ(statistics->Gems(), 19);

  // 19 + 21 = 40 pays for two revives, so a lack of gems can't be what stops the second payment
  // below.
  statistics->AddGems(21, "", "test");
  offer_.isPending = false;
  Click(screen, "revive gems");
  EXPECT_EQ(statistics->Gems(), 40);
  offer_.isPending = true;
  Click(screen, "revive gems");
  // The first click took 20 and closed the offer. This one and the refusal after it find nothing
  // pending, which leaves one answer and 40 - 20 = 20 gems.
  Click(screen, "revive gems");
  Click(screen, "no thanks");
  EXPECT_EQ(offer_.answers, "gems ");
  EXPECT_EQ(statistics->Gems(), 20);
}

TEST_F(MatchScreensTest, ResultsCanBeLeftOnceABoardStands) {
  auto& waiting = Open<LeaderBoardScreen>("screens/leader-board");
  const auto canContinue = [](LeaderBoardScreen& screen) {
    return screen.GetNode().Find("continue")->Get<Button>()->IsInteractable();
  };
  // Without a board the button frees itself somewhere between steps 175 and 185, so that nobody is
  // stuck on the results.
  Steps(175);
  EXPECT_FALSE(canContinue(waiting));
  Steps(10);  // no board has come
  EXPECT_TRUE(canContinue(waiting));

  auto& shown = Open<LeaderBoardScreen>("screens/leader-board");
  Steps(30);
  BigboardMapView::OnBigboardAppear.Raise();
  EXPECT_FALSE(canContinue(shown));
  // The event doesn't free the button within the same call, but two steps later it is free. That
  // is step 32, far short of the wait above, so it was the board that opened it.
  Steps(2);
  EXPECT_TRUE(canContinue(shown));
}

TEST_F(MatchScreensTest, PauseHoldsTheGameAndSwitchesMusicAndSoundsEachByItself) {
  // The controller stands before the popup opens, since the vibration row is only offered when
  // there is one.
  GameController controller;
  const auto audio = AudioManager::Instance();
  audio->DisableMusic();
  std::string told;
  const auto heard = GameManager::OnSettingsAction.Subscribe([&](const std::string& action) { told += action + " "; });
  auto& popup = Open<PausePopup>("popups/pause");
  EXPECT_TRUE(GameManager::Instance()->IsGamePaused());
  Click(popup, "panel/Sounds row/Sounds toggle");
  EXPECT_TRUE(audio->IsMusicEnabled() && !audio->IsSoundsEnabled());
  const auto shake = [&] {
    // Cleared first, so that the value returned comes from this one call and 0 means that nothing
    // reached the controller.
    controller.strongest = 0;
    VibrationManager::Instance()->PlayVibration(HapticType::HeavyImpact);
    return controller.strongest;
  };
  EXPECT_EQ(shake(), 0xFFFF);
  Click(popup, "panel/Vibration row/Vibration toggle");
  EXPECT_EQ(shake(), 0);
  EXPECT_FALSE(StatisticsManager::Instance()->IsVibrationAvailable);
  EXPECT_EQ(told, "music_on sounds_off vibration_off ");
  EXPECT_EQ(popup.GetNode().Find("panel/Sounds row/Sounds text")->Get<Label>()->Text(), "Sounds off");
  Click(popup, "panel/continue");
  EXPECT_FALSE(GameManager::Instance()->IsGamePaused());
  // The same popup is shown again and again, so each Show has to pause anew, and a plain Hide has
  // to release the game just as the button did.
  popup.Show();
  EXPECT_TRUE(GameManager::Instance()->IsGamePaused());
  popup.Hide();  // whoever closes it
  EXPECT_FALSE(GameManager::Instance()->IsGamePaused());
  popup.Show();
  popup.GetNode().Destroy();  // by whatever
  EXPECT_FALSE(GameManager::Instance()->IsGamePaused());
}

TEST_F(MatchScreensTest, VibrationIsOfferedToThoseWithAController) {
  auto& popup = Open<PausePopup>("popups/pause");
  auto& panel = *popup.GetNode().Find("panel");
  EXPECT_FALSE(panel.Find("Vibration row")->IsActive());
  // Taken while the row is hidden. The second Show has to look for a controller again and make the
  // panel more than 100 units taller.
  const float height = panel.Get<UiRect>()->size.y;
  const GameController controller;
  popup.Show();
  EXPECT_TRUE(panel.Find("Vibration row")->IsActive());
  EXPECT_GT(panel.Get<UiRect>()->size.y, height + 100);
}

TEST_F(MatchScreensTest, AMatchLeftForTheMenuDoesNotStayPaused) {
  // A bare menu provided from memory, so that the screen manager has something to go to without
  // the real menu and its managers.
  Asset<Template>::Provide("test/menu", std::make_shared<Template>("menu", R"({"name": "Menu", "components": [
      {"type": "UiRect"}, {"type": "GUIScreen", "screenType": "Menu"}]})"));
  world_.Instantiate(Template("screens", R"({"name": "Screens", "components": [{"type": "GUIScreenManager",
      "screensParent": "", "alwaysExistParent": "", "screenTemplates": ["test/menu"], "clearingHistoryScreens": [],
      "alwaysExistScreensTypes": []}]})"));
  Click(Open<PausePopup>("popups/pause"), "panel/menu");
  // Pause and input block live in singletons and would outlast the popup, so both are checked once
  // the change of screens is over.
  Steps(60);
  EXPECT_EQ(GUIScreenManager::Instance()->LastActiveScreenType(), GUIScreenType::Menu);
  EXPECT_FALSE(GameManager::Instance()->IsGamePaused());
  EXPECT_FALSE(GUIManager::Instance()->IsInputBlocked());
}

TEST_F(MatchScreensTest, ALessonPlaysOnAndCanBeLeftSoon) {
  // The lesson is chosen before the popup opens, here and in the second half.
  TutorialManager::Instance()->ShowAnimationPopupByType(TutorialType::KillerWhale);  // slow, then fast: 4.4 s
  std::vector<TutorialType> seen;
  const auto heard =
      TutorialPopupAnimationInfo::OnAnimationCycleEnded.Subscribe([&](TutorialType type) { seen.push_back(type); });
  auto& popup = Open<TutorialPopup>("popups/tutorial");
  const Node& way = *popup.GetNode().Find("panel/continue");
  Steps(30);
  EXPECT_EQ(way.Scale(), Vec2());  // nobody taps it away unseen
  Steps(32);
  EXPECT_EQ(way.Scale(), Vec2(1, 1));
  Steps(150);
  EXPECT_TRUE(seen.empty());
  // The list has to hold the type exactly once: neither a missing report nor a repeated one would
  // match.
  Steps(600);
  EXPECT_EQ(seen, std::vector{TutorialType::KillerWhale});

  TutorialManager::Instance()->ShowAnimationPopupByType(TutorialType::Elk);
  auto& next = Open<TutorialPopup>("popups/tutorial");
  // Just past the 62 steps after which the button stood at full size. Leaving this early still has
  // to use the lesson up.
  Steps(65);
  Click(next, "panel/continue");
  EXPECT_FALSE(TutorialManager::Instance()->IsTutorialAniamtionAvailable(TutorialType::Elk)) << "it would come again";
}
}  // namespace

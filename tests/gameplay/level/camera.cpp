/*
 * Plays throws in the whole game and checks what the view shows: the penguin, the hints of the
 * lessons and the offer after a landing. Places are mostly taken as shares of the window, so one
 * limit serves windows of different shapes. A test opens the game, kicks, and then either lets the
 * flight run or puts the penguin somewhere by hand, stepping the world in between so that the view
 * can follow. Window sizes are set before opening or, where the change itself is tested, in the
 * middle of a run.
 */
#include "core/gui/gui_popup_manager.h"
#include "economy/bats/bit_provider.h"
#include "economy/bats/bit_service.h"
#include "economy/upgrades/upgrade_manager.h"
#include "engine/ui/canvas.h"
#include "gameplay/level/camera/camera_controller.h"
#include "gameplay/tutorial_manager.h"
#include "gameplay/tutorial_sub_screen.h"
#include "tests/support/throw_run.h"
#include "ui/announcers/sky_diver_announcer.h"

namespace {
// What the player sees of a whole throw.
class CameraTest : public WholeGame {
 protected:
  // Raises each upgrade of the menu to a share of its highest level, with the product cut to a
  // whole number: half of 5 levels is 2.5, so it stops at 2. Levels are not lowered, so a smaller
  // share after a larger one changes nothing.
  void Strengthen(float share) {
    const auto upgrades = UpgradeManager::Instance();
    for (const UpgradeType type : upgrades->MenuUpgradesOrder()) {
      auto* upgrade = upgrades->GetUpgradeInfo(type);
      while (upgrade->Level() < static_cast<int>(share * upgrade->MaxLevel())) upgrade->UpgradeLevel("test", 0);
    }
  }
  static Rect View() { return CameraController::Instance()->View(); }
  // Where the penguin is in the window: (0, 0) lower left, (1, 1) upper right.
  static Vec2 Place() {
    // Dividing the pixels by the window size makes places comparable: in a 1280x720 window the
    // point (640, 180) becomes (0.5, 0.25).
    return CameraController::WorldToScreenPoint(PenguinPosition()) * Vec2{1 / Screen::size.x, 1 / Screen::size.y};
  }
  // Setting the size alone tells no listener, so the event is raised as well; the steps after it
  // give the view time to settle before anything is measured.
  void Resize(Vec2 size) {
    Screen::size = size;
    Screen::resized.Raise(size);
    StepFor(1.5);
  }
  static Vec2 PenguinPosition() { return Penguin().GetNode().WorldPosition(); }
};

class SightTest : public CameraTest, public testing::WithParamInterface<Vec2> {};
TEST_P(SightTest, ThePenguinIsInSightFromTheBatToTheBoard) {
  Screen::size = GetParam();
  Detach(services_.Get<IBitProvider>().Initialize());
  Detach(services_.Get<IPurchasableBitService>().Initialize());
  Open();
  // With the offer to revive switched off, nothing has to be answered between the landing and the
  // menu. The cast to a reference throws if the service is of another class, so a wrong setup
  // fails at once.
  dynamic_cast<ReviveService&>(services_.Get<IReviveService>()).IsEnabled = false;
  // The shares must rise, because Strengthen cannot take levels back and all three throws happen
  // in the same game.
  for (const float strength : {0.0f, 0.5f, 1.0f}) {
    Strengthen(strength);
    Kick();
    Vec2 before = Place();
    int steps = 0;
    bool hasLanded = false;
    const auto board = Level::OnBoardEndFalling.Subscribe([&] { hasLanded = true; });
    // The limit of 3600 steps, a minute at 60 a second, keeps a flight without a landing from
    // hanging the test; the check of hasLanded below then fails.
    for (; !hasLanded && steps < 60 * 60; ++steps) {
      // The button goes down at steps 20, 95, 170 and so on and comes up 30 steps later, so the
      // flight is also watched while the player holds and releases it.
      if (steps % 75 == 20) GameScreen::OnMainButtonClicked.Raise();
      if (steps % 75 == 50) GameScreen::OnMainButtonReleased.Raise();
      world_.Step();
      const Vec2 place = Place();
      // He may dip below the lower edge by 2% of the window's height.
      ASSERT_TRUE((Rect{{0, -0.02f}, {1, 1}}.Contains(place)))
          << place.x << ", " << place.y << " after " << steps << " steps at strength " << strength;
      // The limit is for a single step: in a 1280 pixel wide window 0.15 is 192 pixels sideways.
      // Both the penguin and the view move, so a jump of either one shows here.
      ASSERT_LT(Distance(place, before), 0.15f) << "a leap after " << steps << " steps at strength " << strength;
      before = place;
    }
    ASSERT_TRUE(hasLanded) << "no board at strength " << strength;
    // Clicks whichever of the two buttons is there on each try, until the menu is shown and a new
    // game may start. The next round's Kick depends on that.
    ASSERT_TRUE(StepUntil([] {
      for (const char* button : {"continue", "take"})
        if (auto* found = ThrowRun::Button(button)) found->OnClick();
      return ThrowRun::IsShown(GUIScreenType::Menu) && TheLevel().IsGameStartAvailable();
    }));
  }
}
TEST_P(SightTest, ThePlayerSeesWhatTheFirstLessonsAreAbout) {
  Screen::size = GetParam();
  // Cleared before the game opens, so that it starts with both lessons still ahead.
  for (const char* lesson : {"is_duvivu_bison_ability_tutorial_finished", "is_amazing_hit_tutorial_finished"})
    CustomPrefs::SetBool(lesson, false);
  Open();
  const auto lessons = TutorialManager::Instance();
  // A hint counts as seen when its parent is scaled above zero and its place, taken through the
  // canvas into window pixels, lies within the window. The place alone would not do, as a hint
  // folded to nothing still has one. Inactive screens are searched too, so the lookup does not
  // depend on the lesson being open.
  const auto isHintInSight = [](const char* name) {
    auto& hints = World::Current().Root().GetInChildren<TutorialSubScreen>(Node::Inactive::Include)->GetNode();
    const Node& hint = *hints.Find(name);
    const Vec2 place = hint.GetInParents<Canvas>()->View() * hint.WorldPosition();
    return hint.Parent()->Scale().x > 0 && Rect{{}, Screen::size}.Contains(place);
  };
  JumpUp();
  ASSERT_TRUE(StepUntil([&] { return lessons->IsHitTutorialFreezeActive(); }));
  StepFor(0.4);
  EXPECT_TRUE(isHintInSight("kick/finger"));
  // Answers the first lesson with the kick it asks for; the second one comes later in the same
  // flight.
  GameScreen::OnMainButtonClicked.Raise();

  ASSERT_TRUE(StepUntil([&] { return lessons->IsAbilityTutorialFreezeActive(); }));
  // The ability lesson is expected to have a popup open, which is closed before looking at the
  // hint and at the animals.
  GUIPopupManager::Instance()->GetLastOpenPopup()->Hide();
  StepFor(0.6);
  EXPECT_TRUE(isHintInSight("ability/finger"));
  EXPECT_TRUE(View().Contains(PenguinPosition()));
  const auto animals = World::Current().Root().GetAllInChildren<ObstacleGeneral>();
  EXPECT_TRUE(std::ranges::any_of(animals, [](const ObstacleGeneral* animal) {
    return animal->Kind() == ObstacleType::WalrusCarl && View().Contains(animal->GetNode().WorldPosition());
  }));
  // Turns the window on its side while the lesson still runs: 1280x720 becomes 720x1280. The
  // square window keeps its size, but the event is raised all the same.
  Resize({Screen::size.y, Screen::size.x});
  EXPECT_TRUE(View().Contains(PenguinPosition()));
}
TEST_P(SightTest, TheHintToDashLeavesRoomForThePenguin) {
  Screen::size = GetParam();
  Open();
  Kick();
  TutorialManager::Instance()->StartRizadoZivevAbilityMiniHelp(PenguinPosition());  // the view needn't move
  StepFor(1);
  const Node& hint = *World::Current().Root().GetInChildren<TutorialSubScreen>()->GetNode().Find("ability/text");
  const Affine view = hint.GetInParents<Canvas>()->View();
  // Puts him right behind the text: its place goes through the canvas to the window and from there
  // back into the world. The hint then has a tenth of a second to make way.
  Penguin().GetNode().SetWorldPosition(CameraController::ScreenToWorldPoint(view * hint.WorldPosition()));
  StepFor(0.1);
  // The pose is read again after the steps, so this is where the text stands now. Its bounds are
  // brought into window pixels, the same units as the penguin's point.
  const Rect text = BoundsOf(view * Affine::Of(hint.WorldPose()), hint.Get<UiRect>()->Local());
  EXPECT_FALSE(text.Contains(CameraController::WorldToScreenPoint(PenguinPosition())));
}
// The sizes name the tests, such as 1280x720. They are printed without decimals because a test
// name may not contain a point.
INSTANTIATE_TEST_SUITE_P(Windows, SightTest,
                         testing::Values(Vec2{1280, 720}, Vec2{1000, 1000}, Vec2{720, 1280}, Vec2{2560, 1080}),
                         [](const auto& info) { return fmt::format("{:.0f}x{:.0f}", info.param.x, info.param.y); });

// The view is still on its way to the resting penguin.
TEST_F(CameraTest, ANewWindowKeepsTheLandedPenguinWhereHeRests) {
  Screen::size = {1280, 720};
  Open();
  dynamic_cast<ReviveService&>(services_.Get<IReviveService>()).IsEnabled = false;
  Kick();
  ASSERT_TRUE(StepUntil([] { return TheLevel().Distance() > 50; }));
  // Ends the flight on the ground right here, so the landing does not depend on how far this throw
  // would have gone.
  Penguin().SetCharacterPositionAndFinishHim({PenguinPosition().x, 0});
  ASSERT_TRUE(StepUntil([] { return Is(LevelState::Finish); }));
  StepFor(0.2);
  Screen::size = {720, 1280};
  StepFor(3);
  // At rest he stands at 12% of the width from the left, about 86 pixels in a window 720 wide.
  EXPECT_NEAR(Place().x, 0.12f, 0.02f);
}

class SecondHitTest : public CameraTest, public testing::WithParamInterface<bool> {};
TEST_P(SecondHitTest, TheViewNeverLeaps) {
  const bool isAccepted = GetParam();
  Open();
  Kick();
  ASSERT_TRUE(StepUntil([] { return TheLevel().Distance() > 50; }));
  Penguin().SetCharacterPositionAndFinishHim({PenguinPosition().x, 0});
  auto& revives = services_.Get<IReviveService>();
  ASSERT_TRUE(StepUntil([&] { return revives.IsOfferPending(); }));
  // Answered only once the offer is pending; the two answers send the view to different places,
  // and neither way may contain a leap.
  isAccepted ? revives.ReviveByAds() : revives.ReviveCancel();
  Vec2 before = Place();
  // Three seconds at 60 steps a second, long enough for the view to arrive. Each step may shift
  // him by less than 5% of the window.
  for (int i = 0; i < 180; ++i) {
    world_.Step();
    EXPECT_LT(Distance(Place(), before), 0.05f) << i;
    before = Place();
  }
  EXPECT_TRUE(Is(isAccepted ? LevelState::Flying : LevelState::Finish));
  // The last place measured is the final one: 0.4 of the width when he flies again, 0.12 when he
  // rests.
  EXPECT_NEAR(before.x, isAccepted ? 0.4f : 0.12f, 0.02f);
}
INSTANTIATE_TEST_SUITE_P(, SecondHitTest, testing::Bool(),
                         [](const auto& info) { return info.param ? "Accepted" : "Declined"; });

TEST_F(CameraTest, ANewWindowSizeAfterTheLandingKeepsTheBearsOfferInSight) {
  Open();
  Kick();
  ASSERT_TRUE(StepUntil([] { return TheLevel().Distance() > 50; }));
  Penguin().SetCharacterPositionAndFinishHim({PenguinPosition().x, 0});
  ASSERT_TRUE(StepUntil([] { return Is(LevelState::WaitingRevive); }));
  StepFor(0.2);  // the view is still on its way
  for (const Vec2 size : {Vec2{900, 900}, Vec2{720, 1280}, Vec2{1280, 720}}) {
    Resize(size);
    // During the offer the view stands 500 world units further left than at the final rest. That
    // is a fixed length, so its share depends on the width of the view: at 2000 units it is 0.25,
    // which puts him at 0.37.
    EXPECT_NEAR(Place().x, 0.12f + 500 / View().Width(), 0.01f) << size.x << "x" << size.y;
  }
  services_.Get<IReviveService>().ReviveCancel();
  ASSERT_TRUE(StepUntil([] { return Is(LevelState::Finish); }));
  Resize({900, 900});
  // Once the offer is declined the extra 500 units are gone, and a new size must not bring them
  // back.
  EXPECT_NEAR(Place().x, 0.12f, 0.01f);
}

TEST_F(CameraTest, TheViewDivesWithThePenguinAndComesUpAgain) {
  Open();
  Kick();
  ASSERT_TRUE(StepUntil([] { return Penguin().CurrentFlyingCharacterState() == FlyingCharacterState::Flying; }));
  // Brings him down to the surface so that the view reaches its lowest ordinary place, which then
  // serves as the measure for the dive.
  Penguin().GetNode().SetWorldPosition({PenguinPosition().x, 0});
  ASSERT_TRUE(StepUntil([] { return View().min.y < -199; }, 2));
  const float rest = View().min.y;
  Penguin().StartSwimming({.xVelocity = -1500, .finishVelocity = {-1500, 800}, .duration = 1, .depth = 400});
  float deepest = rest;
  // Runs until he flies again, but not before the view has sunk at least once. Without that second
  // condition the loop could end at its first check, if he still counts as flying before the swim
  // has had a step.
  for (float before = rest;
       Penguin().CurrentFlyingCharacterState() != FlyingCharacterState::Flying || deepest == rest;) {
    world_.Step();
    EXPECT_LT(std::abs(View().min.y - before), 60);
    before = View().min.y;
    deepest = std::min(deepest, before);
  }
  // The swim goes 400 deep, and the view must follow for at least 300 of it.
  EXPECT_LT(deepest, rest - 300);
  EXPECT_TRUE(StepUntil([=] { return View().min.y >= rest - 1; }, 1));
}

TEST_F(CameraTest, WhoFliesAboveTheRestingViewIsASkyDiver) {
  Open();
  // Taken before the kick, while the view rests; later the view rises along with him and its top
  // would say nothing.
  const float top = View().max.y;
  int told = 0;
  float lowest = 1e9f;
  const auto heard = Level::SkyDiverChanged.Subscribe([&] {
    ++told;
    lowest = std::min(lowest, PenguinPosition().y);
  });
  Kick();
  // Sixty reports, one second's worth of steps, must bring the value to about 1, so it counts
  // seconds spent above the line. The lowest height seen in those reports shows that none came
  // from below it.
  ASSERT_TRUE(StepUntil([&] { return told == 60; }));
  EXPECT_GT(lowest, top);
  EXPECT_NEAR(TheLevel().SkyDiverValue(), 1, 0.1f);
  ASSERT_TRUE(StepUntil([=] { return PenguinPosition().y < top; }));
  EXPECT_EQ(TheLevel().SkyDiverValue(), 0);
}

TEST_F(CameraTest, OnlyALongFlightHighUpIsPraised) {
  Open();
  Strengthen(1);
  // The praise is hidden at first, so inactive nodes have to be searched as well.
  const auto* praise = World::Current().Root().GetInChildren<SkyDiverAnnouncerView>(Node::Inactive::Include);
  ASSERT_TRUE(praise);
  Kick();
  // The two checks enclose the moment of praise: at 0.8 it is too early, and by 1.3 it must have
  // begun.
  ASSERT_TRUE(StepUntil([] { return TheLevel().SkyDiverValue() > 0.8f; }));
  EXPECT_EQ(praise->State(), AnnounceState::Hidden);
  ASSERT_TRUE(StepUntil([] { return TheLevel().SkyDiverValue() > 1.3f; }));
  EXPECT_NE(praise->State(), AnnounceState::Hidden);
}
}  // namespace

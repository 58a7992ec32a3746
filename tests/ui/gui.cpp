/*
 * Checks how tweens, popups and screens take their turns, using tiny controls provided as
 * templates. GuiTest owns the world and a string, told_, to which callbacks append, so one
 * comparison covers both what happened and in which order. Popup tests listen to the static popup
 * signals; screen tests look at the children of the manager. Controls need 0.2 s, or 12 steps, to
 * show or hide, so the step counts decide whether a test looks at a change under way or at its
 * result. Input must be free again after each change, even a failed one.
 */
#include "core/gui/gui_manager.h"
#include "core/gui/gui_popup_manager.h"
#include "core/gui/gui_screen_manager.h"
#include "core/gui/tweens.h"
#include "engine/scene/services.h"
#include "engine/time/clock.h"

namespace {
class GuiTest : public testing::Test {
 protected:
  void Steps(int count) {
    while (count-- > 0) world_.Step();
  }
  Services services_;
  World world_{services_};
  std::string told_;
};

class TweenTest : public GuiTest {
 protected:
  // Sets the values while the component is being added. The duration comes first, so prepare may
  // still replace it.
  TweenScale& Add(const std::function<void(TweenScale&)>& prepare = {}) {
    auto& tween = world_.Root().AddChild("tween").Add<TweenScale>([&](TweenScale& t) {
      t.duration = 0.5f;
      if (prepare) prepare(t);
    });
    return tween;
  }
};

TEST_F(TweenTest, RunsThereAndBackFromWhereItStands) {
  auto& tween = Add();
  EXPECT_TRUE(tween.IsBeginStateSet());
  Clock::Main().SetPaused(true);  // interface runs on real time
  // Six steps use up the delay of 0.1 s. The next 15 are 0.25 s, half of the duration.
  tween.SetEndState(0.1f, [&](Tweener&) { told_ += "end "; });
  Steps(6);
  EXPECT_EQ(tween.Factor(), 0);
  EXPECT_FALSE(tween.IsBeginStateSet());  // it waits, and so it runs
  Steps(15);
  EXPECT_NEAR(tween.Factor(), 0.5f, 1e-4);
  // Turning back starts at the factor reached, so it takes 15 steps and not 30: after 14 the tween
  // still runs. The new order also replaces the old callback, and "end " is never told.
  tween.SetBeginState(0, [&](Tweener&) { told_ += "begin "; });
  Steps(14);
  EXPECT_TRUE(tween.IsRun());
  Steps(1);
  EXPECT_TRUE(tween.IsBeginStateSet());
  EXPECT_EQ(told_, "begin ");

  // An inactive node cannot animate, so the end state and its callback come within the call, in
  // spite of the 5 s delay.
  tween.GetNode().SetActive(false);
  tween.SetEndState(5, [&](Tweener&) { told_ += "at once"; });
  EXPECT_EQ(told_, "begin at once");
  EXPECT_EQ(tween.GetNode().Scale(), Vec2(1, 1));
}

TEST_F(TweenTest, LoopsAndSwings) {
  auto& loop = Add([](TweenScale& t) { t.style = TweenStyle::Loop; });
  auto& swing = Add([](TweenScale& t) { t.style = TweenStyle::PingPong; });
  loop.SetEndState();
  swing.SetEndState();
  // A run takes 30 steps, so after 45 both stand at 0.5, but the swing is on its way back. Six
  // more steps add 0.2 to the loop and take 0.2 from the swing, which tells the two apart.
  Steps(45);
  EXPECT_NEAR(loop.Factor(), 0.5f, 1e-3);
  EXPECT_NEAR(swing.Factor(), 0.5f, 1e-3);
  Steps(6);
  EXPECT_NEAR(loop.Factor(), 0.7f, 1e-3);
  EXPECT_NEAR(swing.Factor(), 0.3f, 1e-3);
}

// Shows and hides within 0.2 s.
void ProvideControl(const std::string& kind, const std::string& field, const std::string& type) {
  // The type serves both as the node's name and as the value of the given field, so a control can
  // be recognised by its node name. Doubled braces are single ones in the JSON.
  const auto text = fmt::format(
      R"({{"name": "{2}", "components": [{{"type": "UiRect"}}, {{"type": "{0}", "{1}": "{2}", "tweensData": [{{"tween": ""}}]}},
          {{"type": "TweenScale", "duration": 0.2}}]}})",
      kind, field, type);
  Asset<Template>::Provide("test/" + type, std::make_shared<Template>(type, text));
}

class PopupTest : public GuiTest {
 protected:
  PopupTest() {
    // The templates have to be there before the manager's own template names them.
    for (const char* type : {"Pause", "Settings", "RateUs"}) ProvideControl("GUIPopup", "popupType", type);
    const Template manager("manager", R"({"name": "Popups", "components": [{"type": "GUIPopupManager",
        "popupTemplates": ["test/Pause", "test/Settings", "test/RateUs"]}]})");
    manager_ = world_.Instantiate(manager).Get<GUIPopupManager>();
    // Each entry reads like "+Pause:tap:menu ", and closing writes "-" with the result instead of
    // reason and source.
    heard_.push_back(GUIPopup::PopupShowed.Subscribe(
        [this](GUIPopupType type, const std::string& reason, const std::string& source) {
          told_ += "+" + NameOf(type) + ":" + reason + ":" + source + " ";
        }));
    heard_.push_back(
        GUIPopup::PopupClosed.Subscribe([this](GUIPopupType type, const std::string&, const std::string& result) {
          told_ += "-" + NameOf(type) + ":" + result + " ";
        }));
  }
  void HideLast() {
    // Needs an open popup. Twenty steps are more than the 0.2 s of hiding, so the next in line has
    // already begun to show.
    manager_->GetLastOpenPopup()->Hide();
    Steps(20);
  }
  // Empties the string as it is read, so each check sees only what came since the last one.
  std::string Told() { return std::exchange(told_, {}); }
  Ref<GUIPopupManager> manager_;
  // A subscription lasts as long as its object. These go before told_ of the base class, to which
  // they write.
  std::vector<Subscription> heard_;
};

TEST_F(PopupTest, WaitTheirTurnUnlessTheyOverlay) {
  manager_->ShowPopup(GUIPopupType::Pause, "tap", {.source = "menu"});
  EXPECT_TRUE(GUIManager::Instance()->IsInputBlocked());
  manager_->ShowPopup(GUIPopupType::Pause, "again");  // no second one
  bool isWanted = true;
  // The condition is asked when the turn comes, not here. It is true now but false by the time
  // Pause closes, so Settings is passed over and RateUs opens.
  manager_->ShowPopup(GUIPopupType::Settings, "queued", {.canShow = [&] { return isWanted; }});
  // No template has this type, so nothing opens and the queue goes on undisturbed.
  manager_->ShowPopup(GUIPopupType::ErrorMessage, "nobody drew it", {.isOverlayedPopup = true});
  manager_->ShowPopup(GUIPopupType::RateUs, "queued",
                      {.onFinished = [&](GUIControl*) { told_ += "shown "; }, .source = "lost"});
  Steps(20);
  EXPECT_FALSE(GUIManager::Instance()->IsInputBlocked());
  EXPECT_EQ(Told(), "+Pause:tap:menu ");
  isWanted = false;
  // Reported as the result when the popup closes.
  manager_->GetLastOpenPopup()->ResultPopUp = "continue";
  HideLast();
  EXPECT_TRUE(manager_->IsPopupActive(GUIPopupType::RateUs) && !manager_->IsPopupActive(GUIPopupType::Pause));
  Steps(20);
  // A popup from the queue is announced with return_action and an empty source, not with the
  // reason and source it was asked for.
  EXPECT_EQ(Told(), "-Pause:continue +RateUs:return_action: shown ");

  // As an overlay it opens on top of RateUs without waiting for it to close.
  manager_->ShowPopup(GUIPopupType::Settings, "over", {.isOverlayedPopup = true});
  Steps(20);
  EXPECT_EQ(manager_->GetLastOpenPopup()->popupType, GUIPopupType::Settings);
  HideLast();
  HideLast();
  EXPECT_FALSE(manager_->IsAnyPopupActive());
  EXPECT_TRUE(manager_->GetNode().Children().Count() == 0);
}

// The faults have to show while the manager's template is being built, before anything is
// instantiated: two popups of one type, a popup of type None, and a screen among popups. The
// message must name the type or the template at fault.
TEST_F(PopupTest, EachTemplateNeedsATypeOfItsOwn) {
  ProvideControl("GUIPopup", "popupType", "None");
  ProvideControl("GUIScreen", "screenType", "Menu");
  for (const auto& [templates, problem] :
       {std::pair{R"(["test/Pause", "test/Pause"])", "both called Pause"}, std::pair{R"(["test/None"])", "test/None: "},
        std::pair{R"(["test/Pause", "test/Menu"])", "test/Menu: "}}) {
    const std::string text = fmt::format(
        R"({{"name": "Popups", "components": [{{"type": "GUIPopupManager", "popupTemplates": {}}}]}})", templates);
    try {
      const Template manager("manager", text);
      // Records a failure without throwing, so the catch below does not see it.
      ADD_FAILURE() << templates << " was taken";
    } catch (const std::exception& e) {
      EXPECT_NE(std::string(e.what()).find(problem), std::string::npos) << e.what();
    }
  }
}

TEST_F(PopupTest, InputIsFreeAgainHoweverAPopupEnds) {
  manager_->ShowPopup(GUIPopupType::Pause, "tap");
  // No step has passed, so the popup is still showing and holds the input. Switching off its node
  // has to release that hold, and so does destroying the node below.
  manager_->GetLastOpenPopup()->GetNode().SetActive(false);
  EXPECT_FALSE(GUIManager::Instance()->IsInputBlocked());
  manager_->ShowPopup(GUIPopupType::Settings, "tap", {.isOverlayedPopup = true});
  manager_->GetLastOpenPopup()->GetNode().Destroy();
  EXPECT_FALSE(GUIManager::Instance()->IsInputBlocked());
}

TEST_F(PopupTest, OneThatFailsToOpenStandsInNobodysWay) {
  // The exception comes in the middle of opening and reaches the caller of ShowPopup.
  auto failing = GUIPopup::OnShowStart.Subscribe([](GUIPopup&) { throw std::runtime_error("its content is missing"); });
  EXPECT_ANY_THROW(manager_->ShowPopup(GUIPopupType::Pause, "tap"));
  // Dropping the subscription ends the failures, so Settings can open. It does so within the call,
  // which shows that Pause holds no place in the queue.
  failing = {};
  EXPECT_FALSE(GUIManager::Instance()->IsInputBlocked());
  manager_->ShowPopup(GUIPopupType::Settings, "tap");
  EXPECT_TRUE(manager_->IsPopupActive(GUIPopupType::Settings));
}

class ScreenTest : public GuiTest {
 protected:
  ScreenTest() {
    for (const char* type : {"Menu", "Game", "Exchanger", "BoostersMenu"})
      ProvideControl("GUIScreen", "screenType", type);
    const Template manager(
        "manager",
        R"({"name": "Screens", "components": [{"type": "GUIScreenManager", "screensParent": "", "alwaysExistParent": "",
        "screenTemplates": ["test/Menu", "test/Game", "test/Exchanger", "test/BoostersMenu"], "clearingHistoryScreens": ["Menu"], "alwaysExistScreensTypes": []}]})");
    manager_ = world_.Instantiate(manager).Get<GUIScreenManager>();
  }
  Ref<GUIScreenManager> manager_;
};

TEST_F(ScreenTest, OneGivesWayToAnother) {
  const auto finished = [&](GUIControl* control) { told_ += control ? control->GetNode().name + " " : "none "; };
  // Game follows once Menu has hidden, which takes two times 0.2 s, or 24 steps; 40 leave some
  // room. Menu is destroyed on the way, so one child remains.
  manager_->ShowScreen(GUIScreenType::Menu, "start", finished);
  Steps(20);
  manager_->HideCurrentAndShow(GUIScreenType::Game, "tap", finished);
  Steps(40);
  EXPECT_EQ(told_, "Menu Game ");
  EXPECT_EQ(manager_->GetNode().Children().Count(), 1u);

  // There is no template for this type, so Game has to stay the current screen, with input free.
  manager_->HideCurrentAndShow(GUIScreenType::Revive, "nobody drew it", finished);
  Steps(40);
  EXPECT_EQ(manager_->LastActiveScreenType(), GUIScreenType::Game);
  EXPECT_FALSE(GUIManager::Instance()->IsInputBlocked());

  // The option keeps the screen being left: Game is switched off instead of destroyed.
  manager_->HideCurrentAndShow(GUIScreenType::Exchanger, "keeps it", {}, {.isNeedDestroyScreen = false});
  Steps(40);
  const Ref<GUIScreen> game = manager_->ScreenByType(GUIScreenType::Game);
  EXPECT_TRUE(game && !game->GetNode().IsActive());
  manager_->HideCurrentAndShow(GUIScreenType::Game, "back");
  Steps(40);
  // Going back wakes the same object rather than making a second one.
  EXPECT_TRUE(game == manager_->ScreenByType(GUIScreenType::Game) && game->GetNode().IsActive());
  manager_->ShowScreen(GUIScreenType::BoostersMenu, "over it");
  // Menu stands in clearingHistoryScreens, so showing it removes the screens beneath, both Game
  // and the boosters menu.
  manager_->ShowScreen(GUIScreenType::Menu, "clears the rest");
  Steps(20);
  EXPECT_EQ(manager_->GetNode().Children().Count(), 1u);
}

TEST_F(ScreenTest, TheBoostersMenuAloneGivesWayToo) {
  // With no other screen beneath, the boosters menu itself is the one to be replaced, and only
  // Game may remain.
  manager_->ShowScreen(GUIScreenType::BoostersMenu, "alone");
  Steps(20);
  manager_->HideCurrentAndShow(GUIScreenType::Game, "tap");
  Steps(40);
  EXPECT_EQ(manager_->LastActiveScreenType(), GUIScreenType::Game);
  EXPECT_EQ(manager_->GetNode().Children().Count(), 1u);
}
}  // namespace

/*
 * Runs tweens on real components in a stepped world and checks what they leave behind in nodes,
 * cameras, layouts and screens. The fixture builds each scene from JSON, and the tests then
 * alternate between giving an order and stepping, at 60 steps to a second, since a tween moves on
 * only as the world steps. The last test needs no world: it checks the named curve presets and the
 * rounding of a curve's ends.
 */
#include "core/gui/gui_manager.h"
#include "core/gui/gui_screen_manager.h"
#include "engine/render/camera.h"
#include "engine/render/particle_emitter.h"
#include "engine/scene/services.h"
#include "engine/scene/template.h"
#include "engine/ui/image.h"
#include "toolkit/gui/gui_bounce_control.h"
#include "toolkit/gui/loading_screen.h"
#include "toolkit/gui/tweens_curves.h"
#include "toolkit/gui/world_tweens.h"
#include "toolkit/layout/layouter.h"

namespace {
class TweensTest : public testing::Test {
 protected:
  // A count of zero or less makes no step.
  void Steps(int count) {
    while (count-- > 0) world_.Step();
  }
  Node& Load(const std::string& json) { return world_.Instantiate(Template("tweens", json)); }
  // Must stand before world_, which is built from it and is destroyed first.
  Services services_;
  World world_{services_};
};

// All tweens are stopped halfway: 30 steps are half a second, and each value has then covered half
// its range. The mover stands between (100, 0) and (200, 100), and the camera size between 100 and
// 300. The angle runs from 270, which is -90 counted from 0 to 360, down to 90, and so passes 180
// rather than 0.
TEST_F(TweensTest, MoveThingsOfTheWorld) {
  Node& root = Load(R"({"name": "world", "children": [
      {"name": "a", "position": [100, 0], "angle": -90}, {"name": "b", "position": [200, 100], "angle": 90},
      {"name": "mover", "components": [{"type": "TweenTransform", "beginTransform": "a", "endTransform": "b"}]},
      {"name": "camera", "components": [{"type": "Camera"}, {"type": "TweenCameraSize", "beginSize": 100, "endSize": 300}]},
      {"name": "snow", "components": [
          {"type": "ParticleEmitter", "size": [2, 4]}, {"type": "TweenParticleSystemStartSize"}]},
      {"name": "row", "components": [{"type": "GUILayouter"}], "children": [
          {"name": "grows", "components": [{"type": "GUILayoutCell", "sizeValue": 10},
                                           {"type": "TweenGUICellSize", "beginSize": 10, "endSize": 30}]},
          {"name": "next", "components": [{"type": "GUILayoutCell", "sizeValue": 40}]}]}]})");
  Steps(1);
  // Going through the base class starts every kind of tween in the scene with one call, those on
  // inactive nodes too.
  for (auto* tween : root.GetAllInChildren<Tweener>(Node::Inactive::Include)) tween->SetEndState();
  Steps(30);
  const auto near = [](Vec2 a, Vec2 b) { return (a - b).Length() < 0.1f; };
  EXPECT_TRUE(near(root.Find("mover")->Position(), {150, 50}));
  EXPECT_NEAR(root.Find("mover")->Angle(), 180, 0.1f);  // each angle counts from 0 to 360
  EXPECT_NEAR(root.Find("camera")->Get<Camera>()->size, 200, 0.1f);
  // Half of the upper size 4 in the JSON.
  EXPECT_NEAR(root.Find("snow")->Get<ParticleEmitter>()->size.to, 2, 0.01f);
  // The growing cell is 20 wide by now, halfway from 10 to 30, and its neighbour has to move along
  // with it.
  EXPECT_NEAR(root.Find("row/next")->Get<GUILayoutCell>()->ReceivedRect().min.x, 20, 1);
}

TEST_F(TweensTest, ABounceComesAgainAfterItsPauses) {
  Node& node = Load(R"({"name": "hint", "components": [{"type": "GUIBounceControl", "loopBounce": true,
      "duration": 0.5, "middleDelay": 0.5, "bounceSessionTime": 1.2, "bounceSessionDelay": 1}]})");
  auto& bounce = *node.Get<GUIBounceControl>();
  // The JSON names no TweenScale, so the bounce control has to bring its own.
  auto& tween = *node.Get<TweenScale>();
  std::vector<int> starts;  // in tenths of a second
  bounce.Show();
  bool wasMoving = false;
  for (int step = 0; step < 240; ++step) {
    Steps(1);
    // Resting at either end does not count as moving, so a pause separates two bounces.
    const bool isMoving = tween.Factor() > 0 && tween.Factor() < 1;
    // The exchange runs only while the tween moves and hands back the previous value, so a start
    // is noted once, at the first moving step. Six steps make a tenth of a second: step 60 gives
    // 10.
    if (isMoving && !std::exchange(wasMoving, isMoving)) starts.push_back(step / 6);
    wasMoving = isMoving;
  }
  // The second start comes 1 s after the first, the third 2 s after the second. The extra second
  // equals bounceSessionDelay.
  EXPECT_EQ(starts, (std::vector{0, 10, 30}));
  bounce.Stop(true);
  EXPECT_TRUE(tween.IsBeginStateSet());
  // Two seconds are as long as the longest gap above, so a bounce that was still scheduled would
  // show.
  Steps(120);
  EXPECT_FALSE(bounce.IsBouncing() || tween.IsRun());
}

TEST_F(TweensTest, ABusyScreenHoldsThePlayerUntilItHides) {
  // Has to be provided before the manager is loaded, whose screenTemplates refer to it by this
  // name.
  Asset<Template>::Provide("busy.json", std::make_shared<Template>("busy", R"({"name": "busy", "components": [
      {"type": "UiRect"}, {"type": "Image", "color": "#000000"}, {"type": "TweenColor", "duration": 0.2},
      {"type": "LoadingScreen", "screenType": "Loading", "isAffectMusicAndSoundsVolume": false,
       "_backgroundTweenColor": ""}]})"));
  Node& root = Load(R"({"name": "interface", "components": [{"type": "GUIManager"},
      {"type": "GUIScreenManager", "screenTemplates": ["busy.json"], "screensParent": "", "alwaysExistParent": ""}]})");
  const auto& sender = *root.Get<GUIScreenManager>();
  ShowLoadingScreen(sender, true, "saving");
  // Half a second, well beyond the 0.2 s of the colour tween. Input has to stay blocked even
  // though the fade has ended.
  Steps(30);
  const auto* screen = sender.ScreenByType(GUIScreenType::Loading);
  ASSERT_TRUE(screen);
  EXPECT_EQ(screen->Get<Image>()->color.a, 1);
  EXPECT_TRUE(GUIManager::Instance()->IsInputBlocked());
  ShowLoadingScreen(sender, false, "");
  Steps(30);
  EXPECT_FALSE(sender.ScreenByType(GUIScreenType::Loading) || GUIManager::Instance()->IsInputBlocked());
}

TEST(TweensCurvesTest, KeepsCurvesUnderTheirNames) {
  TweensCurves presets;
  // The presets start with a linear curve called default. A name that is taken gets _new added
  // until it is free, so nothing is overwritten: the falling line becomes default_new and quadIn
  // default_new_new.
  presets.AddCurve("default", Curve::Line(0, 1, 1, 0));
  presets.AddCurve("default", Curve::FromText("quadIn"));
  EXPECT_EQ(presets.IdList(), (std::vector<std::string>{"default", "default_new", "default_new_new"}));
  EXPECT_EQ((*presets.GetCurve("default"))(0.25f), 0.25f);
  EXPECT_EQ((*presets.GetCurve("default_new"))(0.25f), 0.75f);
  EXPECT_FALSE(presets.GetCurve("bounce"));

  Curve curve = Curve::Line(0.1f, 0.25f, 0.9f, 0.74f);
  // The end values go to multiples of 0.5: 0.25 is 0.5 steps and becomes 0, while 0.74 is 1.48
  // steps and becomes 0.5.
  RoundEdges(curve, 0, 1, 0.5f);
  EXPECT_EQ(curve(0), 0);  // a half goes to the even multiple
  EXPECT_EQ(curve(1), 0.5f);
}
}  // namespace

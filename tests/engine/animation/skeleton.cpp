#include "engine/animation/skeleton_animation.h"

#include "engine/scene/services.h"
#include "engine/scene/template.h"
#include "engine/scene/world.h"
#include "tests/engine/render/picture.h"

namespace {
Asset<Skeleton> Load(const std::string& name) { return Asset<Skeleton>("art/clips/" + name + ".json"); }

class PlayerTest : public testing::Test {
 protected:
  void SetUp() override {
    const auto clip = [&](const char* name, float duration, std::vector<Clip::Event> events) {
      skeleton_.clips[name] = {.name = name, .duration = duration, .events = std::move(events)};
    };
    clip("hop", 0.5f, {{0, "up"}, {0.1f, "top"}, {0.5f, "down"}});
    clip("rest", 1, {{0.25f, "yawn"}});
    heard_.push_back(player_.started.Subscribe([&](const Clip& c) { Say("+" + c.name); }));
    heard_.push_back(player_.ended.Subscribe([&](const Clip& c) { Say("-" + c.name); }));
    heard_.push_back(player_.completed.Subscribe([&](const Clip& c) { Say("!" + c.name); }));
    heard_.push_back(player_.event.Subscribe([&](const Clip&, const std::string& e) { Say(e); }));
  }
  const Clip& ClipOf(const char* name) { return *skeleton_.FindClip(name); }
  void Say(const std::string& what) { told_ += (told_.empty() ? "" : " ") + what; }
  std::string Told() { return std::exchange(told_, {}); }
  Skeleton skeleton_;
  SkeletonPlayer player_{skeleton_};
  std::vector<Subscription> heard_;
  std::string told_;
};

TEST_F(PlayerTest, TellsEverythingOnceHoweverLongTheStep) {
  player_.Set(ClipOf("hop"), true);
  for (int i = 0; i < 5; ++i) player_.Advance(1 / 60.f);
  EXPECT_EQ(Told(), "+hop up");
  player_.Advance(1 / 60.f);  // the sixth step is 0.1 s
  EXPECT_EQ(Told(), "top");
  player_.Advance(1.05f);
  EXPECT_EQ(Told(), "down !hop up top down !hop up top");
  EXPECT_NEAR(player_.Time(), 0.15f, 1e-5);
  player_.Add(ClipOf("rest"), false, 0.1f);
  player_.Advance(0.8f);
  EXPECT_EQ(Told(), "down !hop -hop +rest yawn");
  player_.Advance(5);
  player_.Advance(5);
  EXPECT_EQ(Told(), "!rest");
  EXPECT_TRUE(player_.IsComplete());
  player_.Clear();
  EXPECT_EQ(Told(), "-rest");
}

TEST_F(PlayerTest, AHandlerMayChangeTheAnimation) {
  auto change = player_.event.Subscribe([&](const Clip&, const std::string& e) {
    if (e == "top") player_.Set(ClipOf("rest"), false);
  });
  player_.Set(ClipOf("hop"), true);
  player_.Advance(10);  // what is left of the old clip is not told
  EXPECT_EQ(Told(), "+hop up top -hop +rest");
  auto again = player_.completed.Subscribe([&] { player_.Set(ClipOf("hop"), false); });
  player_.Advance(2);
  EXPECT_EQ(Told(), "yawn !rest -rest +hop");
}

TEST(Skeleton, EveryClipInAssetsLoadsAndPlays) {
  int clips = 0;
  for (const auto& path : Files::ListAssets("art/clips")) {
    if (!path.ends_with(".json")) continue;
    const Asset<Skeleton> skeleton(path);
    for (const auto& [skin, parts] : skeleton->skins) SkeletonPlayer(*skeleton).SetSkin(skin);
    for (const auto& [name, clip] : skeleton->clips) {
      SkeletonPlayer player(*skeleton);
      std::size_t events = 0, ends = 0;
      const auto heard = player.event.Subscribe([&] { ++events; });
      const auto ended = player.completed.Subscribe([&] { ++ends; });
      player.Set(clip, false);
      for (int step = 0; step < 60 * 8; ++step) player.Advance(1 / 60.f);
      EXPECT_TRUE(events == clip.events.size() && ends == 1) << path << " " << name;
      for (std::size_t bone = 0; bone < skeleton->bones.size(); ++bone)
        ASSERT_TRUE(std::isfinite(player.BonePosition(static_cast<int>(bone)).LengthSquared())) << path << " " << name;
      ++clips;
    }
  }
  EXPECT_GT(clips, 200);
}

TEST(Skeleton, RolesNameClipsEventsOrBones) {
  const auto penguin = Load("penguin");
  EXPECT_EQ(penguin->Role("FlySexy"), std::vector<std::string>{"fly_charm"});
  EXPECT_TRUE(penguin->Role("Nothing").empty());
  EXPECT_EQ(Load("seal")->Role("idleAnimationSequence").size(), 3u);
}

// The drawing stands on its origin, turns with its pivot, and wears what hangs on its bones.
TEST(Skeleton, LooksLikeTheDrawing) {
  Services services;
  World world(services);
  const Template scene("scene", R"({"name": "Scene", "children": [
    {"name": "Bear", "position": [700, -350], "components": [{"type": "SkeletonAnimation", "skeleton": "art/clips/bear.json", "clip": "strike_medium", "skin": "bat-07"}]},
    {"name": "Flying", "position": [-100, 100], "angle": -20, "components": [{"type": "SkeletonAnimation", "skeleton": "art/clips/penguin.json", "clip": "fly_superman"}]},
    {"name": "Magnet", "components": [{"type": "SkeletonAnimation", "skeleton": "art/clips/worn-magnet.json", "clip": "idle", "host": "Flying", "order": 1}]},
    {"name": "Moose", "position": [-700, -350], "components": [{"type": "SkeletonAnimation", "skeleton": "art/clips/moose.json", "clip": "idle"}]},
    {"name": "Sitting", "position": [150, -350], "components": [{"type": "SkeletonAnimation", "skeleton": "art/clips/penguin.json", "clip": "dead_sit", "isMirrored": true, "color": "#FFC0C0"}]}]})");
  Node& root = world.Instantiate(scene);
  for (int i = 0; i < 12; ++i) world.Step();
  auto& flying = *root.Find("Flying")->Get<SkeletonAnimation>();
  const Vec2 head = flying.BoneWorldPosition("head");
  EXPECT_GT(Distance(head, {-100, 100}), 50);
  ExpectPicture(Drawn([&](Painter& painter) {
                  painter.SetView({{0.25f, 0}, {0, 0.25f}, {284, 160}});
                  for (Drawable* drawable : Drawable::All()) drawable->Draw(painter);
                }),
                "skeletons");
}
}  // namespace

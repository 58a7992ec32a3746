/*
 * Checks skeletal animation from three sides: the player that runs clips and tells events, the
 * reader that turns JSON into a skeleton, and the component that puts a figure into a world. The
 * player tests gather what the handlers hear in one string and compare it after some steps, so the
 * order of the calls counts as much as their number. The figure tests drive a world in steps of
 * 1/60 s and compare bone positions with poses worked out apart. The last test draws a small scene
 * after twelve steps and hands it to the picture check.
 */
#include "engine/animation/skeleton_animation.h"

#include "engine/scene/services.h"
#include "engine/scene/template.h"
#include "engine/scene/world.h"
#include "engine/time/clock.h"
#include "tests/engine/render/picture.h"

namespace {
Asset<Skeleton> Load(const std::string& name) { return Asset<Skeleton>("art/clips/" + name + ".json"); }

// Runs a player on two made-up clips and writes down what it tells: + for started, / interrupted,
// - ended, ! completed, and events by their bare names. The order of the fields matters: the
// player is built from the skeleton declared before it, and the subscriptions are destroyed before
// the player.
class PlayerTest : public testing::Test {
 protected:
  void SetUp() override {
    const auto clip = [&](const char* name, float duration, std::vector<Clip::Event> events) {
      skeleton_.clips[name] = {.name = name, .duration = duration, .events = std::move(events)};
    };
    // Two events sit exactly on the edges of the clip, at 0 s and 0.5 s, where a loop could most
    // easily drop one or tell it twice.
    clip("hop", 0.5f, {{0, "up"}, {0.1f, "top"}, {0.5f, "down"}});
    clip("rest", 1, {{0.25f, "yawn"}});
    // These handlers subscribe before those of the tests, and the expectations count on it: "top"
    // is written down before a test's own handler reacts to it with a new clip.
    heard_.push_back(player_.started.Subscribe([&](const Clip& c) { Say("+" + c.name); }));
    heard_.push_back(player_.interrupted.Subscribe([&](const Clip& c) { Say("/" + c.name); }));
    heard_.push_back(player_.ended.Subscribe([&](const Clip& c) { Say("-" + c.name); }));
    heard_.push_back(player_.completed.Subscribe([&](const Clip& c) { Say("!" + c.name); }));
    heard_.push_back(player_.event.Subscribe([&](const Clip&, const std::string& e) { Say(e); }));
  }
  const Clip& ClipOf(const char* name) { return *skeleton_.FindClip(name); }
  void Say(const std::string& what) { told_ += (told_.empty() ? "" : " ") + what; }
  // Hands over the transcript and empties it, so an expectation sees just what came since the
  // previous call.
  std::string Told() { return std::exchange(told_, {}); }
  Skeleton skeleton_;
  SkeletonPlayer player_{skeleton_};
  std::vector<Subscription> heard_;
  std::string told_;
};

TEST_F(PlayerTest, TellsEverythingOnceHoweverLongTheStep) {
  player_.Set(ClipOf("hop"), true);
  // Five steps make 0.083 s, short of the top at 0.1 s.
  for (int i = 0; i < 5; ++i) player_.Advance(1 / 60.f);
  EXPECT_EQ(Told(), "+hop up");
  player_.Advance(1 / 60.f);  // the sixth step is 0.1 s
  EXPECT_EQ(Told(), "top");
  // From 0.1 s this leads to 1.15 s. The step passes the ends at 0.5 s and 1 s, tells both rounds
  // in order and leaves 0.15 s of the third on the clock.
  player_.Advance(1.05f);
  EXPECT_EQ(Told(), "down !hop up top down !hop up top");
  EXPECT_NEAR(player_.Time(), 0.15f, 1e-5);
  player_.Add(ClipOf("rest"), false, 0.1f);
  // From 0.15 s hop needs 0.35 s to its end and the delay takes 0.1 s, which leaves rest 0.35 s,
  // enough for its yawn at 0.25 s. No further "up" is told: a waiting clip ends the looping.
  player_.Advance(0.8f);
  EXPECT_EQ(Told(), "down !hop -hop +rest yawn");
  // The first step completes the clip and the second finds it standing at its end, so "!rest"
  // comes once. The "-rest" waits until Clear takes the clip away.
  player_.Advance(5);
  player_.Advance(5);
  EXPECT_EQ(Told(), "!rest");
  EXPECT_TRUE(player_.IsComplete());
  player_.Clear();
  EXPECT_EQ(Told(), "-rest");
}

TEST_F(PlayerTest, AHandlerMayChangeTheAnimation) {
  // The change falls into the middle of Advance(10). Some 9.9 s are left then, yet rest tells
  // neither yawn nor its completion: the remainder is not passed on to the new clip.
  auto change = player_.event.Subscribe([&](const Clip&, const std::string& e) {
    if (e == "top") player_.Set(ClipOf("rest"), false);
  });
  player_.Set(ClipOf("hop"), true);
  player_.Advance(10);  // what is left of the old clip is not told
  EXPECT_EQ(Told(), "+hop up top /hop -hop +rest");
  // Rest has run its full second when this handler replaces it, so it ends without the "/" of an
  // interruption.
  auto again = player_.completed.Subscribe([&] { player_.Set(ClipOf("hop"), false); });
  player_.Advance(2);
  EXPECT_EQ(Told(), "yawn !rest -rest +hop");
}

TEST_F(PlayerTest, AHandlerMayAdvanceThrowOrReplaceWhatJustEnded) {
  // Calls Set from inside Set. The second hop interrupts the first, whose end puts rest into the
  // player, and the outer call must then give way.
  auto onEnd = player_.ended.Subscribe([&](const Clip& c) {
    if (c.name == "hop") player_.Set(ClipOf("rest"), false);
  });
  player_.Set(ClipOf("hop"), false);
  player_.Set(ClipOf("hop"), false);  // never starts: the handler is faster
  EXPECT_EQ(Told(), "+hop /hop -hop +rest");
  auto onEvent = player_.event.Subscribe([&] {
    player_.Advance(0);  // poses are asked for at once; nothing may be told twice
    throw std::runtime_error("oh");
  });
  // The exception leaves Advance at the yawn, 0.25 s into the clip. The player has to stay usable
  // and remember what remains of the 2 s: once the throwing handler is gone, an advance of 0 is
  // enough to tell the completion.
  EXPECT_THROW(player_.Advance(2), std::runtime_error);
  onEvent = {};
  player_.Advance(0);  // what the step had left
  EXPECT_EQ(Told(), "yawn !rest");
}

TEST_F(PlayerTest, WaitsForTheDelayAlsoWithNothingBefore) {
  // Hop is due at 0.1 s and lasts until 0.6 s. The delay of rest counts from that end, so rest is
  // due at 0.7 s.
  player_.Add(ClipOf("hop"), false, 0.1f);
  player_.Add(ClipOf("rest"), false, 0.1f);
  for (int i = 0; i < 5; ++i) player_.Advance(1 / 60.f);
  EXPECT_EQ(Told(), "");
  player_.Advance(1 / 60.f);
  EXPECT_EQ(Told(), "+hop up");
  // Brings the clock to 0.69 s, just before rest. Hop is complete but has not ended, since it
  // keeps its place until the next clip starts.
  player_.Advance(0.59f);
  EXPECT_EQ(Told(), "top down !hop");
  // At scale 0 the five seconds count for nothing. At scale 2 the 0.13 s become 0.26 s: 0.01 s
  // until rest starts and 0.25 s up to its yawn.
  player_.timeScale = 0;
  player_.Advance(5);
  player_.timeScale = 2;
  player_.Advance(0.13f);
  EXPECT_EQ(Told(), "-hop +rest yawn");
}

TEST(Skeleton, EveryClipInAssetsLoadsAndPlays) {
  int clips = 0;
  for (const auto& path : Files::ListAssets("art/clips")) {
    if (!path.ends_with(".json")) continue;
    const Asset<Skeleton> skeleton(path);
    for (const auto& [skin, parts] : skeleton->skins) EXPECT_TRUE(SkeletonPlayer(*skeleton).SetSkin(skin));
    for (const auto& [name, clip] : skeleton->clips) {
      SkeletonPlayer player(*skeleton);
      std::size_t events = 0, ends = 0;
      // Lives outside the loop because the handlers compare it with the step in which a time
      // should be reached. A time of 0.1 s gives step 6 and a time of 0 gives step 1. The little
      // that is taken off before rounding up keeps a product just above 6 from becoming 7.
      int step = 0;
      // Each thing is told in the first step that reaches its time, however many went before.
      const auto stepOf = [](float time) { return std::max(1, static_cast<int>(std::ceil(time * 60 - 1e-3f))); };
      const auto heard = player.event.Subscribe([&](const Clip&, const std::string& event) {
        // Events must come in the order of the list. One too many makes at() throw, and one too
        // few shows in the count after the loop.
        const auto& [time, expected] = clip.events.at(events++);
        EXPECT_TRUE(step == stepOf(time) && event == expected) << path << " " << name << " " << event << " " << step;
      });
      const auto ended = player.completed.Subscribe([&] {
        ++ends;
        EXPECT_EQ(step, stepOf(clip.duration)) << path << " " << name;
      });
      player.Set(clip, false);
      // Eight seconds have to cover the longest clip. The steps after its end would reveal a
      // second completion.
      for (step = 1; step <= 60 * 8; ++step) player.Advance(1 / 60.f);
      EXPECT_TRUE(events == clip.events.size() && ends == 1) << path << " " << name;
      // A squared length is finite only if both coordinates are, so one check finds a NaN or an
      // infinity in either.
      for (std::size_t bone = 0; bone < skeleton->bones.size(); ++bone)
        ASSERT_TRUE(std::isfinite(player.BonePosition(static_cast<int>(bone)).LengthSquared())) << path << " " << name;
      ++clips;
    }
  }
  // Without a lower bound the test would also pass on an empty list of files.
  EXPECT_GT(clips, 200);
}

TEST(Skeleton, RolesNameClipsEventsOrBones) {
  const auto penguin = Load("penguin");
  // A role yields a list, which may hold one name or several. An unknown role gives an empty list
  // and is no error.
  EXPECT_EQ(penguin->Role("FlySexy"), std::vector<std::string>{"fly_charm"});
  EXPECT_TRUE(penguin->Role("Nothing").empty());
  EXPECT_EQ(penguin->Role("flyingCharacterFatalitySharkAnimationNames").size(), 4u);
}

TEST(Skeleton, TellsWhatIsWrongWithAFileAndWhere) {
  // Leaves the outermost brace open for the added text to close. The helper below closes three:
  // that of the clip, that of "clips" and the outermost.
  const auto with = [](const std::string& more) { return R"({"art": "penguin.svg", "origin": [172, 394], )" + more; };
  const auto clip = [&](const std::string& more) { return with(R"("clips": {"a": {"duration": 1, )" + more + "}}}"); };
  // Pairs a faulty file with a piece of the message it must cause. Most pieces name the place too,
  // such as the clip, the bone and the channel.
  const std::pair<std::string, std::string> cases[] = {
      {R"({"art": "nobody.svg"})", "art/nobody.svg"},
      {with(R"("clip": {}})"), R"(nothing is called "clip" here)"},
      {with(R"("setup": {"wing": {"part": "wings"}}})"), R"(setup: wing: no part "wings" in art/penguin.svg)"},
      {with(R"("setup": {"wing": {"parent": "torso"}}})"), R"(the parent of wing: no bone is called "torso")"},
      {with(R"("setup": {"a": {"parent": "b"}, "b": {"parent": "a"}}})"), "bones hang on each other in a circle"},
      {with(R"("skins": {"red": {"head": "props/red.svg"}}})"), "skins.red: head: "},
      {with(R"("roles": {"Idle": "idle"}})"), R"(roles.Idle: no clip, event, bone or skin is called "idle")"},
      {with(R"("clips": {"a": {"duration": 0}}})"), "clips.a: the duration must be positive"},
      {clip(R"("base": "a")"), "clips.a: the clip is its own base"},
      {clip(R"("events": [[2, "late"]])"), "clips.a: 2 s lies outside the clip"},
      {clip(R"("setup": {"head": {"angle": 3}})"), R"(clips.a: head: nothing is called "angle" here)"},
      {clip(R"("bones": {"haed": {"alpha": [[0, 1]]}})"), R"(clips.a: haed.alpha: no bone is called "haed")"},
      {clip(R"("bones": {"head": {"turn": [[0, 1]]}})"), "clips.a: head.turn: there is no such channel"},
      {clip(R"("bones": {"head": {"rotate": [[0, 1, "soft"]]}})"), R"(head.rotate: no ease is called "soft")"},
      {clip(R"("bones": {"head": {"rotate": [[0.5, 1], [0.2, 2]]}})"), "head.rotate: keys must be in order of time"},
  };
  for (const auto& [json, problem] : cases) {
    try {
      ReadSkeleton(json);
      ADD_FAILURE() << json;
    } catch (const std::runtime_error& e) {
      // The piece may stand anywhere in the message. An exception of another type is not caught
      // here and fails the test.
      EXPECT_NE(std::string(e.what()).find(problem), std::string::npos) << e.what() << "\ninstead of " << problem;
    }
  }
}

class FigureTest : public testing::Test {
 protected:
  // The name serves twice, for the node and for the skeleton file. The skeleton is set before
  // prepare runs, so prepare may use it.
  SkeletonAnimation& Add(const std::string& name, const std::function<void(SkeletonAnimation&)>& prepare = {}) {
    return world_.Root().AddChild(name).Add<SkeletonAnimation>([&](SkeletonAnimation& a) {
      a.skeleton = Load(name);
      if (prepare) prepare(a);
    });
  }
  static void ExpectNear(Vec2 a, Vec2 b) {
    EXPECT_LT(Distance(a, b), 0.01f) << a.x << " " << a.y << " instead of " << b.x << " " << b.y;
  }
  Services services_;
  World world_{services_};
};

TEST_F(FigureTest, ADestroyedOrSwitchedOffFigureTellsNothingMore) {
  auto& bear = Add("bear");
  int strikes = 0, ends = 0;
  // Destroys the figure from inside its own event. The strike that is due at the same moment must
  // then stay untold, and so must the completion.
  auto beat = bear.Player().event.Subscribe([&](const Clip&, const std::string& name) {
    if (name == "beat") bear.GetNode().Destroy();
    if (name == "strike") ++strikes;  // at the same time
  });
  auto completed = bear.Player().completed.Subscribe([&] { ++ends; });
  bear.Play("strike_low", false);
  for (int i = 0; i < 5; ++i) world_.Step();
  EXPECT_TRUE(bear.Alive());
  world_.Step();  // 0.1 s
  // Neither count can fall below zero, so a sum of zero speaks for both.
  EXPECT_EQ(strikes + ends, 0);
  for (int i = 0; i < 60; ++i) world_.Step();
  EXPECT_EQ(strikes + ends, 0);
}

TEST_F(FigureTest, RunsInTheGamesTimeOrItsOwn) {
  auto& seal = Add("seal", [](auto& a) { a.clip = "idle"; });
  auto& chest = Add("chest", [](auto& a) {
    a.clip = "idle";
    a.isUnscaled = true;
    a.isShown = false;
  });
  // With the main clock paused the seal gets no further than 0.05 s, three steps' worth, while the
  // chest runs its full second. The chest is hidden as well, which must not stop its clip.
  Clock::Main().SetPaused(true);
  for (int i = 0; i < 60; ++i) world_.Step();
  EXPECT_NEAR(seal.Player().Time(), 0.05f, 1e-4);
  EXPECT_NEAR(chest.Player().Time(), 1, 1e-4);
}

TEST_F(FigureTest, FadesOnlyFromWhatWasSeenAndNotIntoABlow) {
  auto& penguin = Add("penguin", [](auto& a) { a.clip = "dead"; });
  // Finds the head in the first pose of a clip, using a fresh player that has nothing to fade
  // from.
  const auto headOf = [&](const char* clip) {
    SkeletonPlayer still(*penguin.skeleton);
    still.Set(*penguin.skeleton->FindClip(clip), false);
    return still.BonePosition(penguin.skeleton->FindBone("head"));
  };
  // No step has run yet, so nobody saw the penguin in "dead" and idle must show at once.
  penguin.Play("idle", true);
  ExpectNear(penguin.BoneWorldPosition("head"), headOf("idle"));
  for (int i = 0; i < 72; ++i) world_.Step();  // one loop
  // The 72 steps make 1.2 s and bring idle back to its first pose. A fade starts from there, so at
  // the moment of the change the head has not moved.
  penguin.Play("fly", true);
  ExpectNear(penguin.BoneWorldPosition("head"), headOf("idle"));
  // A fade would leave the head where idle had it. The blow must show its own first pose
  // immediately.
  penguin.Play("stick", false);
  ExpectNear(penguin.BoneWorldPosition("head"), headOf("stick"));
  // While the node is inactive nothing is seen, so the clip chosen meanwhile appears without a
  // fade.
  penguin.GetNode().SetActive(false);
  penguin.Play("idle", true);
  penguin.GetNode().SetActive(true);
  ExpectNear(penguin.BoneWorldPosition("head"), headOf("idle"));
}

TEST_F(FigureTest, WhatFollowsABoneTurnsAndMirrorsWithIt) {
  auto& wheel = Add("roulette", [](auto& a) { a.isMirrored = true; });
  wheel.GetNode().SetWorldPose({{500, 100}, 0, 30, {2, 2}});
  const auto follow = [&](const char* bone, std::optional<Vec2> at, bool staysUpright) -> Node& {
    Node& node = wheel.GetNode().AddChild(bone);
    node.Add<BoneFollower>([&](BoneFollower& f) {
      f.skeleton = &wheel;
      f.bone = bone;
      f.at = at;
      f.staysUpright = staysUpright;
    });
    return node;
  };
  const Node& prize = follow("slot_3", {}, false);
  const Node& middle = follow("root", wheel.skeleton->origin + Vec2{10, 0}, true);
  ExpectNear(prize.WorldPosition(), wheel.BoneWorldPosition("slot_3"));  // before its first step
  // The point lies 10 to the right of the origin in the drawing. Mirroring and the scale of 2 turn
  // that into -20, which then turns by 30 degrees with the node.
  ExpectNear(middle.WorldPosition(), Vec2{500, 100} + Vec2{-20, 0}.Turned(30));
  wheel.Play("spin", false);
  for (int i = 0; i < 40; ++i) world_.Step();
  const Affine bone = wheel.Place() * wheel.Player().BoneMatrix(wheel.skeleton->FindBone("slot_3"));
  // Comparing the axes covers direction, size and mirroring, which a position alone would not
  // show.
  const Affine followed = Affine::Of(prize.WorldPose());
  ExpectNear(followed.x, bone.x);
  ExpectNear(followed.y, bone.y);
}

TEST_F(FigureTest, TurnsAboutTheClipsPivotInFlight) {
  auto& penguin = Add("penguin", [](auto& a) {
    a.clip = "fly";
    a.turnsAboutPivot = true;
  });
  penguin.GetNode().SetPosition({100, 50});
  // In the drawing y grows downwards, hence 394 - 255. The pivot lies 12 to the left of the origin
  // and 139 above it, at (88, 189) in the world.
  const Vec2 middle = Vec2{100, 50} + Vec2{160 - 172, 394 - 255};  // pivot and origin in the file
  const Affine level = penguin.Place();
  penguin.GetNode().SetAngle(90);
  // The inverse leads from the world back into the drawing, so both lines ask where the same drawn
  // point goes after the turn. The pivot stays, and a point 10 to its right ends up 10 above it.
  ExpectNear(penguin.Place() * (level.Inverse() * middle), middle);
  ExpectNear(penguin.Place() * (level.Inverse() * (middle + Vec2{10, 0})), middle + Vec2{0, 10});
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
  // Rules out a head that was left at the position of the node.
  EXPECT_GT(Distance(head, {-100, 100}), 50);
  ExpectPicture(Drawn([&](Painter& painter) {
                  // Shrinks the world to a quarter and puts its origin at (284, 160), so the
                  // bear's node at (700, -350) comes to (459, 72.5).
                  painter.SetView({{0.25f, 0}, {0, 0.25f}, {284, 160}});
                  for (Drawable* drawable : Drawable::All()) drawable->Draw(painter);
                }),
                "skeletons");
}
}  // namespace

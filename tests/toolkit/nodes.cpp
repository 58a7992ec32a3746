/*
 * Builds a small world for each test, a parent with one child under the root, and runs the scene
 * helpers on it. Many helpers act at once, while layout, animation, emission and pending frame
 * tasks advance with world_.Step(), so the tests step before they look at those. Components get
 * their settings from a function passed to Add, which matters for those that already act while
 * being added.
 */
#include "engine/animation/skeleton_animation.h"
#include "engine/render/particle_emitter.h"
#include "engine/scene/services.h"
#include "engine/time/clock.h"
#include "toolkit/scene/box_collider_scaler.h"
#include "toolkit/scene/effect_components.h"
#include "toolkit/scene/node_animation.h"
#include "toolkit/scene/node_utility.h"
#include "toolkit/scene/poolable_reference.h"
#include "toolkit/scene/sorting.h"
#include "toolkit/util/frame_tasks.h"

namespace {
class NodesTest : public testing::Test {
 protected:
  // Members are built in this order: the world refers to the services, and both nodes belong to
  // the world. They must not be rearranged.
  Services services_;
  World world_{services_};
  Node& parent_ = world_.Root().AddChild("parent");
  Node& node_ = parent_.AddChild("node");
};
}  // namespace

TEST_F(NodesTest, SingleCoordinates) {
  parent_.SetPosition({100, 50});
  SetGlobalPositionX(node_, 10);
  SetGlobalPositionZ(node_, 4);
  SetLocalPositionY(node_, 7);
  // World x 10 is reached by a local x of -90 under the parent at 100, while the local y of 7 adds
  // to the parent's 50.
  EXPECT_EQ(node_.WorldPosition(), (Vec2{10, 57}));
  EXPECT_EQ(node_.Local().z, 4);
  EXPECT_EQ(FullTransformName(&node_), "/World/parent/node");
  EXPECT_EQ(FullTransformName(nullptr), "");
}

TEST_F(NodesTest, ScaleInTheWorld) {
  // For x, 1 / 2 gives 0.5. The parent's y scale of 0 can't be undone by any local scale, so the
  // result only has to be finite rather than the infinity of a plain division.
  parent_.SetScale({2, 0});
  SetGlobalScale(node_, {1, 1});
  EXPECT_EQ(node_.Scale().x, 0.5f);
  EXPECT_TRUE(std::isfinite(node_.Scale().y));
  parent_.SetLocal({.position = {5, 6}, .angle = 90, .scale = {2, 4}});
  // The global reset has to cancel the parent's position, rotation and scale, which leaves
  // rounding errors; the local one just assigns, so it is compared exactly.
  GlobalReset(node_, 3);
  EXPECT_NEAR(node_.WorldPosition().Length(), 0, 1e-4);
  EXPECT_NEAR(node_.WorldPose().scale.x, 1, 1e-5);
  LocalReset(node_, 3);
  EXPECT_EQ(node_.Local(), Pose{.z = 3});
}

TEST_F(NodesTest, ComponentsAround) {
  node_.Add<BoxCollider>();
  EXPECT_EQ(GetComponentOnlyInParent<BoxCollider>(node_), nullptr);
  auto& above = parent_.Add<BoxCollider>();
  EXPECT_EQ(GetComponentOnlyInParent<BoxCollider>(node_), &above);

  Ref<CircleCollider> kept;
  auto& made = GetRequiredComponent(node_, kept);
  // The filled reference wins over the node that is passed, so the parent gets the child's
  // collider. Once that one is destroyed, the next call provides one on the parent itself.
  EXPECT_EQ(&GetRequiredComponent(parent_, kept), &made) << "it is known already";
  made.Destroy();
  world_.Step();
  EXPECT_EQ(&GetRequiredComponent(parent_, kept).GetNode(), &parent_);

  parent_.SetActive(false);
  EXPECT_EQ(GetRootComponent<BoxCollider>(parent_), &above);
}

TEST_F(NodesTest, LayersOfAllBelow) {
  auto& emitter = node_.Add<ParticleEmitter>([](auto& e) { e.order = 5; });
  SetLayerRecursively(parent_, Layer{3});
  // Without a third value the order within the layer is left as it was.
  SetSortingLayerRecursively(parent_, 2);
  EXPECT_EQ(node_.layer.index, 3);
  EXPECT_EQ(emitter.sortingLayer, 2);
  EXPECT_EQ(emitter.order, 5);
  SetSortingLayerRecursively(parent_, 2, 9);
  EXPECT_EQ(emitter.order, 9);
}

TEST_F(NodesTest, AColliderAsLargeAsItsRectangle) {
  // With the pivot in the corner the rectangle lies wholly to one side of the node, so the
  // collider needs an offset of half its size: (40, 20) / 2 = (20, 10).
  auto& rect = node_.Add<UiRect>([](auto& r) { r.pivot = {0, 0}; });
  auto& collider = node_.Add<BoxCollider>();
  node_.Add<Box2dColliderScaler>();
  rect.size = {40, 20};
  world_.Step();
  EXPECT_EQ(collider.Size(), (Vec2{40, 20}));
  EXPECT_EQ(collider.offset, (Vec2{20, 10}));
}

TEST_F(NodesTest, EverythingThatMovesBelow) {
  auto& emitter = node_.Add<ParticleEmitter>([](auto& e) {
    e.rate = 60;
    e.loop = true;
    e.playOnEnable = false;
  });
  auto& bear = node_.Add<SkeletonAnimation>([](auto& a) {
    a.skeleton = Asset<Skeleton>("art/clips/bear.json");
    a.clip = a.skeleton->clips.begin()->first;
  });
  PlayFX(parent_);
  SpeedFX(parent_, 2);
  for (int i = 0; i < 6; ++i) world_.Step();
  // Six steps of 1/60 s at double speed make 0.2 s for particles and skeleton alike: 60 per second
  // * 0.2 s = 12. The first or last particle may fall on either side of a step.
  EXPECT_NEAR(emitter.Count(), 12, 1);
  EXPECT_NEAR(bear.Player().Time(), 0.2f, 1e-3);
  // Time is still 0 after a further step, so the reset also holds the animation there. ResetFX
  // below sets it going again, even after StopFX has taken its clip away.
  ResetAnimationToStart(parent_);
  world_.Step();
  EXPECT_EQ(bear.Player().Time(), 0);
  StopFX(parent_, true);
  EXPECT_FALSE(emitter.IsAlive());
  EXPECT_EQ(bear.Player().Current(), nullptr);
  ResetFX(parent_);
  world_.Step();
  EXPECT_TRUE(emitter.IsPlaying() && bear.Player().Time() > 0);
}

TEST_F(NodesTest, FrameTasks) {
  int steps = 0, ends = 0;
  const auto end = [&] { ++ends; };
  FrameTasks::StartTask([] { return true; }, end);
  EXPECT_EQ(ends, 1) << "it was done already";
  // The condition is checked once inside StartTask and then once per frame, so it is met on the
  // second step. It isn't asked again afterwards: steps stays 3 over all five.
  FrameTasks::StartTask([&] { return ++steps == 3; }, end);
  EXPECT_EQ(steps, 1);
  auto stopped = FrameTasks::StartTask([] { return false; }, end);
  FrameTasks::StopTask(stopped);
  for (int i = 0; i < 5; ++i) world_.Step();
  EXPECT_EQ(steps, 3);
  EXPECT_EQ(ends, 2);
}

TEST_F(NodesTest, EffectsKeepTheirSequenceInTheirNewPlace) {
  Node& place = world_.Root().AddChild("place");
  auto& last = place.Add<ParticleEmitter>([](auto& e) { e.order = 7; });
  auto& first = place.AddChild("first").Add<ParticleEmitter>([](auto& e) { e.order = -2; });
  // Orders are dealt out from 100 by the old order, not by place in the tree: the child's -2 comes
  // before the parent's 7.
  ParticleSystemSorting::SortSystem(place, 100, 3);
  EXPECT_EQ(first.order, 100);
  EXPECT_EQ(last.order, 101);
  EXPECT_EQ(last.sortingLayer, 3);

  // The order must be set in this function, as it is applied while the component is added.
  auto& sorting = place.Add<SortingLayerRenderer>([](auto& s) { s.sortingOrder = 8; });
  EXPECT_EQ(last.order, 8);
  sorting.SetSortingLayerID(2);
  EXPECT_EQ(last.sortingLayer, 2);
}

TEST_F(NodesTest, EffectsAsComponentsOfAuthoredScenes) {
  Node& node = world_.Root().AddChild("place");
  const auto& creator = node.Add<EffectsCreator>([](auto& c) {
    c.effectName = "FxStars";
    c.targetLocalScale = {3, 3};
  });
  ASSERT_TRUE(creator.Effect());
  EXPECT_EQ(creator.Effect()->GetNode().Scale(), (Vec2{3, 3}));

  Node& snow = world_.Root().AddChild("snow");
  auto& emitter = snow.Add<ParticleEmitter>([](auto& e) { e.speed = {10, 20}; });
  snow.Add<EffectsScale>();
  EXPECT_EQ(emitter.speed.to, 40);
  EXPECT_EQ(snow.Scale(), (Vec2{2, 2}));
  auto& tint = snow.Add<ParticleSystemColor>();
  tint.SetColor({1, 0, 0, 1});
  EXPECT_EQ(emitter.color, (Color{1, 0, 0, 1}));
  EXPECT_EQ(tint.GetColor(), emitter.color);
  // Blue is masked out and keeps its 0; the other channels take the end colour.
  snow.Add<TweenColor>([](auto& t) {
        t.useChanelMask = {.b = false};
        t.endColor = {0, 1, 1, 0.5f};
      })
      .SetEndStateImmediately();
  EXPECT_EQ(emitter.color, (Color{0, 1, 0, 0.5f}));

  // The tint may come before the skeleton it colours. Until there is one it reports the default
  // colour.
  auto& skeletonTint = node_.Add<SkeletonColor>();
  EXPECT_EQ(skeletonTint.GetColor(), Color());
  const auto& bear = node_.Add<SkeletonAnimation>();
  skeletonTint.SetColor({1, 0, 0, 1});
  EXPECT_EQ(bear.color, (Color{1, 0, 0, 1}));
}

TEST_F(NodesTest, ReferencesToRecycledNodesEndWithTheirUse) {
  const Template stone("stone", R"({"name": "Stone", "components": [{"type": "ParticleEmitter"}]})");
  auto* emitter = ObjectPoolHelper::InstantiateFromPool<ParticleEmitter>(stone.Root(), &parent_);
  EXPECT_EQ(emitter->GetNode().Parent(), &parent_);
  PoolableReference<ParticleEmitter> reference(emitter);
  EXPECT_EQ(reference.Get(), emitter);
  ObjectPoolHelper::ReturnToPool(emitter->GetNode());
  // The pool hands out the very same object, so a plain pointer would seem valid again. The
  // reference is tied to the use it was made in and stays empty.
  EXPECT_EQ(ObjectPoolHelper::InstantiateFromPool<ParticleEmitter>(stone.Root(), nullptr), emitter) << "the same again";
  EXPECT_EQ(reference.Get(), nullptr);

  const Template other("other", R"({"name": "Other", "components": [{"type": "ParticleEmitter"}]})");
  Node& single = ObjectPoolHelper::Clone(other.Root(), false);
  EXPECT_EQ(single.Get<PoolableObjectInfo>(), nullptr);
  reference.Set(single.Get<ParticleEmitter>());
  EXPECT_EQ(reference.Get(), nullptr) << "it comes from no pool";
  // The flag admits an object without pool information, which is refused otherwise.
  reference.Set(single.Get<ParticleEmitter>(), true);
  EXPECT_NE(reference.Get(), nullptr);
}

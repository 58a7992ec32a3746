/*
 * Plays particle effects by name through ParticleSystemManager and checks where their nodes hang
 * as time passes. An effect from PlaySystemOnce goes back to its pool by itself when it is over,
 * while one from CreateSystem with true as second argument stays with the caller until
 * ObjectPoolHelper::ReturnToPool. Time passes through the fixture's steps of the world.
 */
#include "core/effects/particle_system_manager.h"
#include "engine/scene/services.h"
#include "engine/time/clock.h"
#include "engine/ui/canvas.h"

namespace {
class Effects : public testing::Test {
 protected:
  void Run(double seconds) {
    // A started step counts as a whole one, so at least the given time passes.
    for (int i = 0; i < seconds / Clock::kStep; ++i) world_.Step();
  }
  // The order of these members matters: world_ is built from services_, and the manager is asked
  // for once both exist.
  Services services_;
  World world_{services_};
  Ref<ParticleSystemManager> manager_ = ParticleSystemManager::Instance();
};
}  // namespace

TEST_F(Effects, PlayOnceAndGoBackWhenTheyAreOver) {
  Node& igloo = world_.Root().AddChild("igloo");
  igloo.SetPosition({100, 0});
  manager_->PlaySystemOnce("FxCoinPickUp", {10, 5}, 30, &igloo, TransformMode::Local);
  ASSERT_EQ(igloo.Children().Count(), 1);
  // Stays usable after the effect is over, because the node is pooled and not destroyed; the last
  // check needs it again.
  Node& coin = *igloo.Children().begin();
  // Local adds the offset to the parent's place: 100 + 10 and 0 + 5.
  EXPECT_EQ(coin.WorldPosition(), (Vec2{110, 5}));
  EXPECT_TRUE(coin.Get<ParticleSystemHandler>()->IsPlaying());
  Run(0.1);
  EXPECT_GT(coin.GetInChildren<ParticleEmitter>()->Count(), 0);
  Run(2);
  EXPECT_EQ(igloo.Children().Count(), 0);

  manager_->PlaySystemOnce("FxCoinPickUp", {}, 0, nullptr, TransformMode::World);
  EXPECT_EQ(coin.Parent(), &manager_->GetNode()) << "the same one again";
}

TEST_F(Effects, TakenByACallerStayHisUntilHeReturnsThem) {
  manager_->PlaySystemOnce("FxStars", {}, 0, nullptr, TransformMode::Local);
  Run(5);  // back in the pool
  Node& place = world_.Root().AddChild("place");
  // The pool now holds a copy that went back by itself once; in the hands of a caller it must not
  // do so.
  const auto stars = manager_->CreateSystem("FxStars", true, {}, 0, &place, TransformMode::Local);
  ASSERT_TRUE(stars);
  EXPECT_FALSE(stars->IsAlive()) << "the caller starts it";
  Run(2);
  EXPECT_EQ(stars->GetNode().Parent(), &place);
  stars->Play();
  Run(5);
  EXPECT_TRUE(stars->IsPlaying());

  ObjectPoolHelper::ReturnToPool(stars);
  EXPECT_FALSE(stars);
  const auto next = manager_->CreateSystem("FxStars", true, {}, 0, &place, TransformMode::Local);
  // The old handle is empty by now, so returning it again must not take the effect away from its
  // next holder.
  ObjectPoolHelper::ReturnToPool(stars);
  EXPECT_TRUE(next && next->GetNode().IsActive());
}

TEST_F(Effects, GoBackWithThePooledNodeTheyHangBelow) {
  const Template stone("stone", R"({"name": "Stone"})");
  Node* node = PoolManager::Instance()->PoolForObject(stone.Root()).Pop();
  node->SetParent(world_.Root());
  const auto snow = manager_->CreateSystem("FxPenguinSlide", true, {}, 0, node, TransformMode::Local);
  // Fetched before the return, which empties snow.
  Node& effect = snow->GetNode();
  snow->Play();
  ObjectPoolHelper::ReturnToPool(*node);
  EXPECT_FALSE(snow);
  // The effect goes to its own pool instead of resting below the stone, where the next user of the
  // stone would get it too.
  EXPECT_EQ(effect.Parent()->name, "SnowDustPool");
  EXPECT_EQ(node->Children().Count(), 0);
}

TEST_F(Effects, OnScreensDontStandStillWithTheGame) {
  Node& screen = world_.Root().AddChild("screen");
  screen.Add<Canvas>();
  // The game's clock stands still, yet an effect below a Canvas runs to its end.
  Clock::Main().SetPaused(true);
  manager_->PlaySystemOnce("FxCoinPickUp", {}, 0, &screen.AddChild("button"), TransformMode::Local);
  Node& button = *screen.Children().begin();
  Run(2);
  EXPECT_EQ(button.Children().Count(), 0);
}

TEST_F(Effects, UnknownNamesAreHarmless) {
  EXPECT_FALSE(manager_->CreateSystem("FxNobody", false, {}, 0, nullptr, TransformMode::Local));
  manager_->PlaySystemOnce("FxNobody", {}, 0, nullptr, TransformMode::Local);
}

TEST_F(Effects, PauseAndMoveAhead) {
  const auto effect = manager_->CreateSystem("FxPenguinSlide", true, {}, 0, nullptr, TransformMode::Local);
  EXPECT_TRUE(effect->IsStopped());
  effect->Play();
  effect->Pause();
  // Adds up the emitters, since an effect may consist of several.
  const auto count = [&] {
    int all = 0;
    for (const auto& emitter : effect->ParticleSystems()) all += emitter->Count();
    return all;
  };
  Run(0.5);
  EXPECT_TRUE(effect->IsPaused() && !effect->IsPlaying());
  EXPECT_EQ(count(), 0);
  // Simulate moves the effect ahead although it is paused.
  effect->Simulate(0.5f);
  EXPECT_GT(count(), 0);
}

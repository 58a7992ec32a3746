/*
 * Runs particle emitters and trails in a small world, step by step, and checks how many particles
 * live, where they are and when they end. One step is a sixtieth of a second, on which the counts
 * expected here rest. Emitters are set up in a callback passed to Add; time then passes through
 * Steps for the whole world, or through Simulate for one emitter. The last two tests use the
 * game's own effect files.
 */
#include "engine/math/random.h"
#include "engine/render/particle_effects.h"
#include "engine/render/particle_emitter.h"
#include "engine/render/particle_trail.h"
#include "engine/scene/services.h"
#include "engine/scene/world.h"
#include "engine/time/clock.h"
#include "tests/engine/render/picture.h"

namespace {
class ParticlesTest : public testing::Test {
 protected:
  ParticleEmitter& Add(const std::function<void(ParticleEmitter&)>& prepare) {
    return node_.Add<ParticleEmitter>(prepare);
  }
  void Steps(int count) {
    while (count-- > 0) world_.Step();
  }
  // The world is built with these services, so they come first and are destroyed last.
  Services services_;
  World world_{services_};
  Node& node_ = world_.Root().AddChild("effect");
};

TEST_F(ParticlesTest, ThrowsByRateAndInBursts) {
  auto& emitter = Add([](ParticleEmitter& e) {
    e.playOnEnable = false;
    e.duration = 0.5f;
    e.rate = 60;
    e.bursts = {{0, 5}, {0.25f, 7}};
    e.life = {10, 10};
  });
  Steps(5);
  EXPECT_FALSE(emitter.IsAlive());
  emitter.Play();
  Steps(1);
  // Five from the burst at the start and one from the rate, which at 60 a second gives one for
  // each step.
  EXPECT_EQ(emitter.Count(), 6);
  Steps(29);
  // Half a second gives 5 + 7 from the bursts and 30 from the rate. The duration is over then, so
  // 30 further steps add nothing, and a life of ten seconds keeps all 42.
  EXPECT_EQ(emitter.Count(), 42);
  Steps(30);
  EXPECT_TRUE(emitter.Count() == 42 && !emitter.IsPlaying() && emitter.IsAlive());
  emitter.Clear();
  EXPECT_FALSE(emitter.IsAlive());
  emitter.loop = true;
  emitter.Play();
  Steps(60);
  // One second holds two rounds of 42, as the bursts come again in each.
  EXPECT_EQ(emitter.Count(), 84);
  emitter.StopEmitting();
  Steps(10);
  EXPECT_EQ(emitter.Count(), 84);
}

TEST_F(ParticlesTest, LiveInTheWorldOrWithTheirNode) {
  const auto prepare = [](bool isLocal) {
    return [isLocal](ParticleEmitter& e) {
      e.bursts = {{0, 1}};
      e.duration = 0.1f;
      e.life = {0.5f, 0.5f};
      e.isLocal = isLocal;
      e.playOnEnable = true;
    };
  };
  auto& world = Add(prepare(false));
  auto& local = Add(prepare(true));
  Steps(1);
  node_.SetPosition({1000, 0});
  // Moving the node takes the local particle along at once, without a step, while the other stays
  // where it was thrown.
  EXPECT_TRUE(world.Bounds().Contains({0, 0}) && !local.Bounds().Contains({0, 0}));
  Steps(31);
  EXPECT_FALSE(world.IsAlive() || local.IsAlive());
}

TEST_F(ParticlesTest, WaitsPausesAndStartsAnew) {
  auto& emitter = Add([](ParticleEmitter& e) {
    e.delay = 0.1f;
    e.duration = 0.2f;
    e.bursts = {{0, 3}};
    e.life = {0.5f, 0.5f};
  });
  Steps(5);
  // The delay of 0.1 is six steps, so after five the emitter is playing but has thrown nothing;
  // the three steps that follow go past it.
  EXPECT_TRUE(emitter.IsPlaying() && emitter.Count() == 0);
  Steps(3);
  EXPECT_EQ(emitter.Count(), 3);
  emitter.SetPaused(true);
  Steps(60);
  EXPECT_TRUE(emitter.Count() == 3 && emitter.IsPaused() && !emitter.IsPlaying() && !emitter.IsStopped());
  emitter.Simulate(0.25f);  // by hand, as when the game's time stands still
  EXPECT_TRUE(emitter.Count() == 3);
  emitter.Play();
  Steps(60);
  EXPECT_TRUE(!emitter.IsAlive() && emitter.IsStopped());

  emitter.Play();
  emitter.Simulate(0.2f);
  emitter.Play();  // while the first ones still fly
  emitter.Simulate(0.2f);
  // Each Play waits its 0.1 again and then throws three. The first three are about 0.2 old by now,
  // well within their life of 0.5, and a new start does not remove them.
  EXPECT_EQ(emitter.Count(), 6);
  node_.SetActive(false);  // back to its pool
  EXPECT_FALSE(emitter.IsAlive());
  // Being switched on starts the emitter by itself, delay included: ten steps are enough for the
  // one burst.
  node_.SetActive(true);
  Steps(10);
  EXPECT_EQ(emitter.Count(), 3);
}

TEST_F(ParticlesTest, FollowTheGamesTimeUnlessToldOtherwise) {
  const auto prepare = [](bool isUnscaled) {
    return [isUnscaled](ParticleEmitter& e) {
      e.rate = 60;
      e.isUnscaled = isUnscaled;
    };
  };
  auto& scaled = Add(prepare(false));
  auto& unscaled = Add(prepare(true));
  Clock::Main().SetBaseScale(0);
  Steps(30);
  EXPECT_TRUE(scaled.Count() == 0 && unscaled.Count() == 30);
  // The main clock is shared, so a scale left at zero would stop the tests that follow.
  Clock::Main().SetBaseScale(1);
}

TEST_F(ParticlesTest, AFastEmitterLeavesAnEvenTrace) {
  auto& emitter = Add([](ParticleEmitter& e) {
    e.loop = true;
    e.rate = 240;
    e.isLocal = false;
    e.life = {0.05f, 0.05f};
  });
  for (int i = 0; i < 20; ++i) {
    node_.SetPosition({node_.Position().x - 120, 0});
    Steps(1);
  }
  // 240 a second are four for each step of 120 units, and a life of 0.05 lasts three steps. Twelve
  // particles have eleven gaps of 30 between them, hence 330; the tolerance is just over one gap.
  const Rect bounds = emitter.Bounds();  // 12 of them, 30 apart
  EXPECT_NEAR(bounds.min.x, node_.Position().x, 31);
  EXPECT_NEAR(bounds.Width(), 330, 31);
}

TEST_F(ParticlesTest, ATrailFollowsItsNodeAndCatchesUp) {
  auto& trail = node_.Add<Trail>([](Trail& t) {
    t.life = 0.25f;
    t.width = 10;
  });
  for (int i = 0; i < 60; ++i) {
    node_.SetPosition({node_.Position().x - 20, 0});
    Steps(1);
  }
  // A quarter of a second is 15 steps of 20 units, so 300. The 20 steps at rest below outlast
  // that, and what remains is the width on either side of the node.
  EXPECT_NEAR(trail.Bounds().Width(), 0.25f * 60 * 20, 50);
  Steps(20);
  EXPECT_NEAR(trail.Bounds().Width(), 2 * 10, 1);
}

// One run of everything the game calls by name.
TEST_F(ParticlesTest, EveryEffectShowsSomethingAndEnds) {
  std::set<std::string> named;
  for (const auto& [name, effect] : Asset<ParticleEffects>("effects/effects.json")->effects) {
    // Several names may share one effect, which is then run only once.
    if (!named.insert(effect.Path()).second) continue;
    Node& node = world_.Instantiate(*effect);
    const auto emitters = node.GetAllInChildren<ParticleEmitter>();
    const auto trails = node.GetAllInChildren<Trail>();
    EXPECT_FALSE(emitters.empty() && trails.empty()) << name;
    std::set<ParticleEmitter*> seen;
    for (int i = 0; i < 150; ++i) {
      Steps(1);
      for (auto* emitter : emitters) {
        if (emitter->Count() > 0) seen.insert(emitter);
        // Stays below the limit at each step, so that no effect is cut short by it.
        EXPECT_LT(emitter->Count(), emitter->maxCount) << name << " " << emitter->GetNode().name;
      }
    }
    EXPECT_EQ(seen.size(), emitters.size()) << name;
    for (auto* emitter : emitters) emitter->StopEmitting();
    // Nothing new is thrown any more, so after the longest life no particle may be left.
    for (auto* emitter : emitters) emitter->Simulate(emitter->life.to);
    EXPECT_TRUE(std::ranges::none_of(emitters, &ParticleEmitter::IsAlive)) << name;
    node.Destroy();
  }
  for (const auto& file : Files::ListAssets("effects"))
    EXPECT_TRUE(named.contains(file) || file == "effects/effects.json") << file << " has no name";
}

TEST_F(ParticlesTest, LookAsDrawn) {
  // Seeded before anything is thrown, so that the random values and thus the picture are the same
  // in each run.
  Random::Seed(5);
  const Asset<Template> burst("effects/chest-open.json"), trail("effects/trail-ability.json");
  world_.Instantiate(*burst, node_);
  Node& flyer = world_.Instantiate(*trail);
  flyer.SetPosition({900, 0});
  for (int i = 0; i < 16; ++i) {
    flyer.SetPosition(flyer.Position() + Vec2{-25, 10});
    Steps(1);
  }
  ExpectPicture(Drawn([&](Painter& painter) {
                  // A point p lands at 0.35 * p + (170, 140): the flyer, after 16 moves from (900,
                  // 0) to (500, 160), is seen at (345, 196).
                  painter.SetView({{0.35f, 0}, {0, 0.35f}, {170, 140}});
                  for (Drawable* drawable : Drawable::All()) drawable->Draw(painter);
                }),
                "particles");
}
}  // namespace

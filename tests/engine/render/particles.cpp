#include "engine/render/particle_emitter.h"
#include "engine/scene/services.h"
#include "engine/scene/world.h"

namespace {
class ParticlesTest : public testing::Test {
 protected:
  ParticleEmitter& Add(const std::function<void(ParticleEmitter&)>& prepare) {
    return node_.Add<ParticleEmitter>(prepare);
  }
  void Steps(int count) {
    while (count-- > 0) world_.Step();
  }
  Services services_;
  World world_{services_};
  Node& node_ = world_.Root().AddChild("effect");
};

TEST_F(ParticlesTest, ThrowsByRateAndInBursts) {
  auto& emitter = Add([](ParticleEmitter& e) {
    e.duration = 0.5f;
    e.rate = 60;
    e.bursts = {{0, 5}, {0.25f, 7}};
    e.life = {10, 10};
  });
  Steps(5);
  EXPECT_FALSE(emitter.IsAlive());
  emitter.Play();
  Steps(1);
  EXPECT_EQ(emitter.Count(), 6);
  Steps(29);
  EXPECT_EQ(emitter.Count(), 42);
  Steps(30);
  EXPECT_TRUE(emitter.Count() == 42 && !emitter.IsPlaying() && emitter.IsAlive());
  emitter.Clear();
  EXPECT_FALSE(emitter.IsAlive());
  emitter.loop = true;
  emitter.Play();
  Steps(60);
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
  EXPECT_TRUE(world.Bounds().Contains({0, 0}) && !local.Bounds().Contains({0, 0}));
  Steps(31);
  EXPECT_FALSE(world.IsAlive() || local.IsAlive());
}
}  // namespace

/*
 * Checks the life of singletons: a component is made at the first request, stays the same one
 * whatever is added later, and isn't made again after it was destroyed or while the world ends.
 * Settings are made on demand too and keep their defaults when there is no file.
 */
#include "core/singletons/settings_singleton.h"
#include "core/singletons/singleton_component.h"
#include "engine/scene/services.h"

namespace {
class Kitchen : public SingletonComponent<Kitchen> {
 public:
  REFLECT(Kitchen)
  void Construct(Services&) override { constructed = true; }
  // The one that is leaving must still be found here. The answer is static because the component
  // is gone when the test reads it.
  void OnDisable() override { seenInFarewell = Instance().Get() == this; }
  bool constructed = false;
  static inline bool seenInFarewell = false;
};
struct MissingSettings : SettingsSingleton<MissingSettings> {
  int spoons = 4;
  REFLECT(MissingSettings, spoons)
};

TEST(SingletonComponent, OneIsMadeOnDemandAndNoneAfterItHasGone) {
  Services services;
  auto world = std::make_unique<World>(services);
  // Asks without making one, unlike Instance.
  EXPECT_FALSE(Kitchen::InstanceIfExist());
  const auto kitchen = Kitchen::Instance();
  ASSERT_TRUE(kitchen);
  EXPECT_TRUE(kitchen->constructed && Kitchen::HasFoundInstance());
  EXPECT_EQ(world->Persistent().Find("AutoSingletons/Kitchen"), &kitchen->GetNode());
  EXPECT_EQ(Kitchen::Instance(), kitchen);

  Node& second = world->Root().AddChild("second");
  second.Add<Kitchen>();
  EXPECT_EQ(Kitchen::Instance(), kitchen);  // the first stays
  // The end of a second one must not make the first be forgotten.
  second.Destroy();
  world->Step();
  EXPECT_EQ(Kitchen::Instance(), kitchen);

  kitchen->GetNode().Destroy();
  EXPECT_TRUE(Kitchen::seenInFarewell);
  EXPECT_FALSE(Kitchen::Instance());  // in the same step
  world->Step();
  EXPECT_FALSE(Kitchen::Instance());
  EXPECT_EQ(world->Persistent().Find("AutoSingletons/Kitchen"), nullptr);
}

class Late : public SingletonComponent<Late> {
 public:
  REFLECT(Late)
};
class Asking : public Component {
 public:
  REFLECT(Asking)
  void OnDisable() override { found = static_cast<bool>(Late::Instance()); }
  // Starts as true, so that false proves that OnDisable ran and got nothing.
  static inline bool found = true;
};
TEST(SingletonComponent, NoneIsMadeWhileTheWorldEnds) {
  Services services;
  {
    // Ends before services does, and its end calls OnDisable, which asks for a singleton that
    // doesn't exist yet.
    World world(services);
    world.Root().AddChild("asking").Add<Asking>();
  }
  EXPECT_FALSE(Asking::found);
}

TEST(SettingsSingleton, DefaultsHoldWithoutAFile) {
  // Has to come before the first call of Instance, which makes the object.
  EXPECT_FALSE(MissingSettings::DoesInstanceExist());
  EXPECT_EQ(MissingSettings::Instance().spoons, 4);
  MissingSettings::Instance().spoons = 5;
  EXPECT_EQ(MissingSettings::Instance().spoons, 5);
  EXPECT_TRUE(MissingSettings::DoesInstanceExist());
}
}  // namespace

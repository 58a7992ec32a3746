/*
 * Checks how services are bound, made and looked up by type. Small classes that need one another
 * by reference show that constructor arguments come from the same container. Later bindings then
 * replace earlier ones, and what cannot be made throws.
 */
#include "engine/scene/services.h"

namespace {
struct IName {
  virtual ~IName() = default;
  virtual std::string Name() const = 0;
};
struct IAge {
  virtual ~IAge() = default;
  int age = 7;
};
struct Cat : IAge, IName {
  std::string Name() const override { return "cat"; }
};
struct Dog : IName {
  explicit Dog(IAge& a) : age(a) {}
  std::string Name() const override { return "dog" + std::to_string(age.age); }
  IAge& age;
};
struct Zoo {
  Zoo(const IName& n, IAge& a, Dog& d) : name(n), age(a), dog(d) {}
  const IName& name;
  IAge& age;
  Dog& dog;
};
// Each needs the other first, so neither can be made: asking must throw and not recurse for ever.
struct Egg;
struct Hen {
  explicit Hen(Egg&) {}
};
struct Egg {
  explicit Egg(Hen&) {}
};

// It has no constructor, so braces could fill its fields one by one; count must stay 4.
struct PlainValues {
  int count = 4;
  bool isOn = true;
};
TEST(Services, PlainValuesAreMadeFromTheirDefaults) {
  Services services;
  services.Bind<PlainValues>();
  EXPECT_EQ(services.Get<PlainValues>().count, 4);
}
}  // namespace

TEST(Services, MakeWhatIsAskedForOnceAndUnderEachInterface) {
  Services services;
  int made = 0;
  services.Bind<Cat, IAge, IName>([&](Services&) {
    ++made;
    return std::make_unique<Cat>();
  });
  services.Bind<Dog, Dog, IName>();
  services.Bind<Zoo>();
  // Binding alone makes nothing; the first Get does.
  EXPECT_EQ(made, 0);
  auto& zoo = services.Get<Zoo>();
  EXPECT_EQ(zoo.name.Name(), "dog7");  // the latest of two
  EXPECT_EQ(&zoo.dog.age, &services.Get<IAge>());
  const auto all = services.All<IName>();
  ASSERT_EQ(all.size(), 2u);
  EXPECT_EQ(all[0]->Name(), "cat");
  // Cat was reached as IAge and as IName, yet made once.
  EXPECT_EQ(made, 1);

  services.Rebind<Cat, IName>();
  EXPECT_EQ(services.Get<IName>().Name(), "cat");
  EXPECT_EQ(services.All<IName>().size(), 1u);
  EXPECT_EQ(zoo.name.Name(), "dog7");  // who has the old one keeps it

  Cat own;
  services.Set<Cat>(own);
  EXPECT_EQ(&services.Get<Cat>(), &own);
  EXPECT_EQ(services.Find<int>(), nullptr);
  EXPECT_THROW(services.Get<int>(), std::logic_error);
  services.Bind<Hen>();
  services.Bind<Egg>();
  EXPECT_THROW(services.Get<Hen>(), std::logic_error);
}

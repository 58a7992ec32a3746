/*
 * Registers small services and checks which of them a container builds, how long it keeps them and
 * how it refuses. A descriptor names the type, the constructors it may use (With), the types it is
 * found under (BindTo) and its lifetime; AddService checks it against those already there, and
 * GetService chooses a constructor and resolves its arguments. Containers are local to each test
 * or case, so registrations don't leak from one to the next.
 */
#include "toolkit/ioc/service_container.h"

#include <gtest/gtest.h>

namespace {
struct IShop {
  virtual ~IShop() = default;
  int id = ++made;
  static inline int made = 0;
};
struct Corner : IShop {};
struct Market : IShop {};
struct Unused {};
// Needs a shop; more when there is more.
struct Customer {
  // The three constructors leave different traces: a shop alone, a shop with unused, or a count.
  // The tests read from these which one was chosen.
  explicit Customer(std::shared_ptr<IShop> s) : shop(std::move(s)) {}
  Customer(std::shared_ptr<IShop> s, std::shared_ptr<Unused> u) : shop(std::move(s)), unused(std::move(u)) {}
  explicit Customer(const std::vector<std::shared_ptr<IShop>>& all) : count(all.size()) {}
  std::shared_ptr<IShop> shop;
  std::shared_ptr<Unused> unused;
  std::size_t count = 0;
};
// Hen and Egg need each other, which makes the shortest circle of two services.
struct Hen;
struct Egg {
  explicit Egg(const std::shared_ptr<Hen>&) {}
};
struct Hen {
  explicit Hen(const std::shared_ptr<Egg>&) {}
};
struct Nobody {
  explicit Nobody(int) {}
};

// Gives the message of a logic_error, or an empty text if nothing was thrown, so a case that
// wrongly succeeds fails the search for its message. Other exceptions pass through and fail the
// test.
std::string Failure(const std::function<void()>& work) {
  try {
    work();
  } catch (const std::logic_error& e) {
    return e.what();
  }
  return "";
}
constexpr auto kExclusive = ServiceBindingOptions::Exclusive;
}  // namespace

TEST(ServiceContainer, KeepsToItsRulesAndSaysWhich) {
  const struct {
    const char* expected;  // a part of the message
    std::function<void(ServiceContainer&)> work;
  } kCases[] = {
      {"contains a service with the same type",
       [](auto& c) {
         c.AddService(ServiceOf<Corner>().template BindTo<IShop>());
         c.AddService(ServiceOf<Corner>().template BindTo<Corner>());
       }},
      {"reserved by another service and marked as exclusive",
       [](auto& c) {
         // Exclusiveness works both ways: here the first service reserves IShop against later
         // ones, and in the next case a later one can't claim it because it is taken. Market's
         // other binding is in order, but it must be refused along with the bad one.
         c.AddService(ServiceOf<Corner>().template BindTo<IShop>(kExclusive));
         c.AddService(ServiceOf<Market>().template BindTo<Market>().template BindTo<IShop>());
       }},
      {"exclusive binding between a service of type '(anonymous namespace)::Market'",
       [](auto& c) {
         c.AddService(ServiceOf<Corner>().template BindTo<IShop>());
         c.AddService(ServiceOf<Market>().template BindTo<Market>().template BindTo<IShop>(kExclusive));
       }},
      {"There is no service of type 'IShop'.", [](auto& c) { c.template GetRequiredService<IShop>(); }},
      {"There is no service of type 'IShop'.", [](auto& c) { c.template GetRequiredServices<IShop>(); }},
      {"A suitable constructor for type 'Nobody'",
       [](auto& c) {
         c.AddService(ServiceOf<Nobody>().template BindTo<Nobody>());
         c.template GetService<Nobody>();
       }},
      {"No constructor for type 'Customer' can be instantiated",
       [](auto& c) {
         // The constructor is described but no IShop is registered. Nobody above differs: no
         // constructor was described for it at all.
         c.AddService(ServiceOf<Customer>().template With<IShop>().template BindTo<Customer>());
         c.template GetService<Customer>();
       }},
      {"constructors are ambiguous:\nCustomer(IShop)\nCustomer(IShop[])",
       [](auto& c) {
         c.AddService(ServiceOf<Corner>().template BindTo<IShop>());
         // Both constructors take one argument and both can be satisfied, so neither is richer and
         // the container refuses to guess.
         c.AddService(ServiceOf<Customer>()
                          .template With<IShop>()
                          .template With<std::vector<std::shared_ptr<IShop>>>()
                          .template BindTo<Customer>());
         c.template GetService<Customer>();
       }},
      {"A circular dependency was detected for the service of type 'Hen'.\nHen ->\nEgg ->\nHen",
       [](auto& c) {
         c.AddService(ServiceOf<Hen>().template With<Egg>().template BindTo<Hen>());
         c.AddService(ServiceOf<Egg>().template With<Hen>().template BindTo<Egg>());
         c.template GetService<Hen>();
       }},
      {"can only be a singleton",
       [](auto& c) { c.AddService(ServiceOf<Corner>().Instance(std::make_shared<Corner>()).AsScoped()); }},
  };
  for (const auto& [expected, work] : kCases) {
    ServiceContainer container;
    // A container starts with three services of its own.
    EXPECT_EQ(container.Count(), 3u);
    std::string wanted = expected;
    // The messages are compared without the namespace; 23 is the length of that prefix.
    if (const auto at = wanted.find("(anonymous namespace)::"); at != std::string::npos) wanted.erase(at, 23);
    const auto message = Failure([&] { work(container); });
    EXPECT_NE(message.find(wanted), std::string::npos) << wanted << " / " << message;
    EXPECT_EQ(container.GetService<Market>(), nullptr);  // a refused service leaves nothing behind
  }
}

TEST(ServiceContainer, ServicesLiveAsLongAsTheyWereRegisteredTo) {
  // Asks one scope twice and the other once, which tells the lifetimes apart: a singleton is the
  // same in both, a scoped service only within its scope, and a transient one nowhere.
  const auto ids = [](IServiceProvider& a, IServiceProvider& b) {
    const auto first = a.GetService<IShop>(), again = a.GetService<IShop>(), other = b.GetService<IShop>();
    return std::pair(first == again, first == other);
  };
  const struct {
    ServiceDescriptor shop;
    std::pair<bool, bool> same;  // in one scope, in two
  } kCases[] = {{ServiceOf<Corner>().BindTo<IShop>(), {true, true}},
                {ServiceOf<Corner>().BindTo<IShop>().AsScoped(), {true, false}},
                {ServiceOf<Corner>().BindTo<IShop>().AsTransient(), {false, false}}};
  for (const auto& [shop, same] : kCases) {
    ServiceContainer container;
    container.AddService(shop);
    const auto a = container.CreateScope(), b = container.CreateScope();
    EXPECT_EQ(ids(*a, *b), same);
    // Removal needs a descriptor that matches in its bindings too; the same type alone isn't
    // enough. After the removal even a singleton that was already made is no longer found.
    auto changed = shop;
    changed.bindings.clear();
    EXPECT_FALSE(container.RemoveService(changed));
    EXPECT_TRUE(container.RemoveService(shop));
    EXPECT_FALSE(container.RemoveService(shop));
    EXPECT_EQ(container.GetService<IShop>(), nullptr);
  }
}

TEST(ServiceContainer, ChoosesTheRichestConstructorAndTheLatestService) {
  ServiceContainer container;
  container.AddService(ServiceOf<Corner>().BindTo<IShop>());
  container.AddService(ServiceOf<Market>().BindTo<IShop>());
  // Of the constructors that can be satisfied, the one with most arguments wins. Unused isn't
  // registered yet, so the first is taken now and the second further down.
  const ServiceDescriptor customer =
      ServiceOf<Customer>().With<IShop>().With<IShop, Unused>().BindTo<Customer>().AsTransient();
  container.AddService(customer);
  EXPECT_FALSE(container.GetService<Customer>()->unused);
  // Services are listed in order of registration, so index 1 is Market, the latest, and that is
  // the one injected for a single IShop.
  EXPECT_EQ(container.GetService<Customer>()->shop, container.GetServices<IShop>()[1]);

  container.RemoveService(customer);
  container.AddService(ServiceOf<Unused>().BindTo<Unused>());
  container.AddService(customer);
  EXPECT_TRUE(container.GetService<Customer>()->unused);

  ServiceContainer lenient({.AllowToInjectDefaults = true});
  lenient.AddService(ServiceOf<Customer>().With<IShop, Unused>().BindTo<Customer>());
  lenient.AddService(ServiceOf<Hen>().With<Egg>().BindTo<Hen>());
  EXPECT_FALSE(lenient.GetService<Customer>()->shop);
  // Missing services may be replaced by null here, but a circle may not: once Egg is registered,
  // Hen fails as in a strict container.
  lenient.AddService(ServiceOf<Egg>().With<Hen>().BindTo<Egg>());
  EXPECT_NE(Failure([&] { lenient.GetService<Hen>(); }).find("circular"), std::string::npos);

  ServiceContainer all;
  all.AddService(ServiceOf<Corner>().BindTo<IShop>());
  all.AddService(ServiceOf<Market>().BindTo<IShop>());
  all.AddService(ServiceOf<Customer>().With<std::vector<std::shared_ptr<IShop>>>().BindTo<Customer>());
  EXPECT_EQ(all.GetService<Customer>()->count, 2u);
}

TEST(ServiceContainer, AFactoryMayAskAnotherContainerForTheSameType) {
  // The inner factory asks for IShop while IShop is being made. Detecting circles by type across
  // containers would wrongly report one here.
  ServiceContainer outer, inner;
  outer.AddService(ServiceOf<Corner>().BindTo<IShop>());
  // The factory must return the registered type, so the base pointer is cast back; outer holds a
  // Corner, which makes the static cast valid.
  inner.AddService(ServiceOf<Corner>()
                       .Factory([&](auto&) { return std::static_pointer_cast<Corner>(outer.GetService<IShop>()); })
                       .BindTo<IShop>());
  EXPECT_EQ(inner.GetRequiredService<IShop>(), outer.GetService<IShop>());
}

TEST(ServiceContainer, AScopeLetsItsServicesGoInReverse) {
  struct Noted {
    Noted(std::string& l, char n) : log(l), name(n) {}
    ~Noted() { log += name; }
    std::string& log;
    char name;
  };
  struct Inner : Noted {
    using Noted::Noted;
  };
  struct Outer : Noted {
    using Noted::Noted;
  };
  // Each destructor appends its letter here, so the text has to outlive the containers and scopes
  // of the loop.
  std::string gone;
  for (const bool captures : {false, true}) {
    ServiceContainer container({.CaptureDisposableTransientServices = captures});
    container.AddService(ServiceOf<Inner>()
                             .Factory([&](IServiceProvider&) { return std::make_shared<Inner>(gone, 'i'); })
                             .BindTo<Inner>()
                             .AsScoped());
    container.AddService(ServiceOf<Outer>()
                             .Factory([&](IServiceProvider& scope) {
                               // Inner is made before Outer is finished. The scope holds it, so
                               // the result needn't be kept, and in reverse order it goes last.
                               scope.GetService<Inner>();
                               return std::make_shared<Outer>(gone, 'o');
                             })
                             .BindTo<Outer>()
                             .AsTransient());
    auto scope = container.CreateScope();
    scope->GetService<Outer>();
    // An uncaptured transient belongs to the caller alone and dies at the end of the previous
    // statement. A captured one is held by the scope and goes with it, still ahead of Inner.
    EXPECT_EQ(gone, captures ? "" : "o");
    scope.reset();
    // Both ways end in the same order. The exchange also empties the text for the next round.
    EXPECT_EQ(std::exchange(gone, ""), "oi");
  }
}

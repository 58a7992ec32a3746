/*
 * Checks a store of values under dotted paths, the service that couples it to the preferences, and
 * a cache of callbacks that are called once. The state is tested alone first: paths, then
 * listeners and the groups they belong to. The service is one instance for the whole program, so
 * its tests use paths of their own. It looks in memory first and in the preferences after that,
 * and writes to the preferences when a call asks for it.
 */
#include "toolkit/state/data_state_service.h"

#include "toolkit/util/callback_cache.h"

TEST(DataState, KeepsValuesAndBranchesApart) {
  DataState state;
  state.Set("a.b.c", 5);
  EXPECT_EQ(state.Get<int>("a.b.c"), 5);
  // A path that only leads to other values holds none itself: Get gives the default of the type,
  // and TryGet tells that nothing is there.
  EXPECT_EQ(state.Get<int>("a.b"), 0);
  EXPECT_FALSE(state.TryGet<int>("a.b"));
  state.Remove("a.b");
  EXPECT_EQ(state.Get<int>("a.b.c"), 5) << "a.b holds no value, so nothing goes";
  state.Set("a.b", "text");
  state.Remove("a.b");
  // Once a.b has been given a value and lost it, the branch below it is gone as well.
  EXPECT_FALSE(state.TryGet<int>("a.b.c") || state.TryGet<std::string>("a.b"));
  state.Set("", 1);
  state.Set("x..y", 2);
  EXPECT_EQ(state.Get<int>("") + state.Get<int>("x..y"), 3);
}

TEST(DataState, TellsOldAndNew) {
  DataState state;
  std::string told;
  const auto tell = [&](const std::any& old, const std::any& now) {
    told += fmt::format("{}>{} ", std::any_cast<int>(old), std::any_cast<int>(now));
  };
  state.AddListener("x", tell);
  // The first call already gets an int 0 as the old value, or the cast in the listener would
  // throw. Setting an equal value is told again; a change below x is not.
  state.Set("x", 5);
  state.Set("x", 5);
  state.Set("x.y", 7);
  EXPECT_EQ(std::exchange(told, {}), "0>5 5>5 ");

  state.Listen("other");
  // Changes the listeners and the value while being called. Setting 6 reaches tell first, which is
  // then removed and so does not hear the 8 set from here. The test for 8 ends the recursion.
  state.AddListener("x", [&](const std::any&, const std::any& now) {
    state.RemoveListener("x");  // the first
    if (std::any_cast<int>(now) < 8) state.Set("x", 8);
  });
  state.Set("x", 6);
  EXPECT_EQ(std::exchange(told, {}), "5>6 ");
  EXPECT_EQ(state.Get<int>("x"), 8);
  state.AddListener("x", tell);
  // The listener just added belongs to "other", so it outlives this and still hears 9.
  state.Stop("default");
  state.Set("x", 9);
  EXPECT_EQ(std::exchange(told, {}), "8>9 ");
  state.Stop("other");
  EXPECT_TRUE(state.GetListeners("x").empty());
}

TEST(DataStateService, WritesThroughToThePreferences) {
  auto& service = DataStateService::Instance();
  EXPECT_EQ(service.Get("popup.answer", "none"), "none");
  EXPECT_EQ(service.TryGet<std::string>("popup.answer"), "none") << "kept in memory";
  EXPECT_FALSE(CustomPrefs::HasKey("popup.answer"));
  service.Set("popup.answer", "yes", true);
  service.Set("popup.seen", true, true);
  EXPECT_EQ(CustomPrefs::GetString("popup.answer"), "yes");
  EXPECT_EQ(CustomPrefs::GetInt("popup.seen"), 1);

  // The path holds a bool, and an int is refused before the preferences are touched.
  EXPECT_THROW(service.Set("popup.seen", 7, true), std::bad_any_cast);
  EXPECT_EQ(CustomPrefs::GetInt("popup.seen"), 1) << "nothing was written";
  service.Remove("popup.answer");
  EXPECT_FALSE(CustomPrefs::HasKey("popup.answer") || service.TryGet<std::string>("popup.answer"));
}

TEST(DataStateService, ReadsWhatWasStored) {
  auto& service = DataStateService::Instance();
  const DateTime date = DateTime::FromText("2026-12-25T09:30:00Z");
  CustomPrefs::SetInt("stored.int", 4);
  CustomPrefs::SetFloat("stored.float", 1.5f);
  CustomPrefs::SetDateTime("stored.date", date);
  CustomPrefs::SetObjectValue("stored.list", std::vector{1, 2});
  CustomPrefs::SetString("stored.broken", "[1,");
  // The type of the default decides how the stored text is read. Broken text throws instead of
  // giving the default.
  EXPECT_EQ(service.Get("stored.int", 0), 4);
  EXPECT_EQ(service.Get("stored.float", 0.f), 1.5f);
  EXPECT_EQ(service.Get("stored.date", DateTime()), date);
  EXPECT_EQ(service.Get("stored.list", std::vector<int>()), (std::vector{1, 2}));
  EXPECT_THROW(service.Get("stored.broken", std::vector<int>()), std::runtime_error);
  EXPECT_THROW(service.Get("stored.broken", DateTime()), std::invalid_argument);
}

namespace {
struct Counter {
  int sum = 0;
  void Add(int number) { sum += number; }
};
}  // namespace

TEST(CallbackCache, CallsOnceWhatWasAddedTwice) {
  CallbackCache<int> cache;
  Counter one, other;
  // The same object with the same method counts once, so its sum is 3 and not 6; another object
  // with that method counts separately.
  for (int i = 0; i < 2; ++i) cache.AddCallback("key", {&one, &Counter::Add});
  cache.AddCallback("key", {&other, &Counter::Add});
  EXPECT_TRUE(cache.DoesCallersExist("key"));
  EXPECT_TRUE(cache.Call("key", 3));
  EXPECT_FALSE(cache.Call("key", 3));
  EXPECT_EQ(one.sum, 3);
  EXPECT_EQ(other.sum, 3);

  // Callbacks are forgotten after a call that succeeds. After one that throws they stay until they
  // are removed.
  cache.AddCallback("key", [](int) { throw std::runtime_error("no"); });
  EXPECT_THROW(cache.Call("key", 1), std::runtime_error);
  EXPECT_TRUE(cache.DoesCallersExist("key"));
  cache.RemoveAll("key");
  EXPECT_FALSE(cache.DoesCallersExist("key"));
}

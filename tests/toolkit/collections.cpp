/*
 * Checks the collection helpers mostly at their edges: empty lists, indices out of range, lists of
 * one element. Helpers that draw random numbers take the draw as a function, so a fixed function
 * makes their result exact. Callbacks that note their arguments show in which order shuffling and
 * filling go through a list.
 */
#include "toolkit/util/collections.h"

namespace {
using Numbers = std::vector<int>;
// Passed as the draw where none may happen: a call fails the test by its exception.
int Never(int, int) { throw std::logic_error("nothing is to be drawn"); }
}  // namespace

TEST(Collections, PicksAndDefaults) {
  EXPECT_EQ(RandomObject(Numbers{}, Never), 0);
  // The upper bound is exclusive: the draw gets 0 and 3 and returns 2, the index of 6.
  EXPECT_EQ(RandomObject(Numbers{4, 5, 6}, [](int min, int max) { return min + max - 1; }), 6);
  EXPECT_EQ(FirstObject(Numbers{}), 0);
  EXPECT_EQ(FirstObject(Numbers{4, 5}), 4);
  EXPECT_EQ(LastObject(Numbers{4, 5}), 5);
  EXPECT_EQ(LastObject(std::vector<std::string>{}), "");
  const std::set set{3, 1, 2};
  EXPECT_EQ(ItemAtIndexLinear(set, 2), 3);
  EXPECT_EQ(ItemAtIndexLinear(set, 3), 0);
  EXPECT_EQ(ItemAtIndexLinear(set, -1), 0);
}

TEST(Collections, ShufflesFromTheEnd) {
  Numbers one{1};
  Shuffle(one, Never);
  Numbers numbers{0, 1, 2, 3};
  std::string draws;
  // Each draw of 0 swaps the first element with the last one not yet placed: 0123 becomes 3120,
  // then 2130, then 1230.
  Shuffle(numbers, [&](int min, int max) { return draws += fmt::format("{}-{} ", min, max), 0; });
  EXPECT_EQ(draws, "0-4 0-3 0-2 ");
  EXPECT_EQ(numbers, (Numbers{1, 2, 3, 0}));
}

TEST(Collections, SeveralByChance) {
  const Numbers numbers{1, 2, 3, 4, 5};
  // The count is kept between one and the length of the list, so 0 gives one element and 9 gives
  // five.
  EXPECT_EQ(RandomObjects(numbers, 0).size(), 1u);
  auto all = RandomObjects(numbers, 9);
  std::ranges::sort(all);
  EXPECT_EQ(all, numbers);
  EXPECT_TRUE(RandomObjects(Numbers{}, 3).empty());
}

TEST(Collections, EachOnce) {
  Numbers list{1, 2, 3};
  // An index outside the list is moved to the nearer end: 4 is appended, 0 goes to the front.
  EXPECT_TRUE(InsertExclusive(list, 10, 4));
  EXPECT_TRUE(InsertExclusive(list, -4, 0));
  EXPECT_FALSE(InsertExclusive(list, 0, 4));
  AddRangeExclusive(list, Numbers{4, 5, 5});
  EXPECT_EQ(list, (Numbers{0, 1, 2, 3, 4, 5}));
  EXPECT_EQ(Diff(Numbers{1, 2, 2, 3}, Numbers{2, 4}), (Numbers{1, 3, 4}));
}

TEST(Collections, LengthsAndPlaces) {
  Numbers array{1, 2, 3, 4, 5};
  EnsureLength(array, 3, true);
  EXPECT_EQ(array.size(), 5u);
  EXPECT_FALSE(RemoveAt(array, -1));
  EXPECT_FALSE(RemoveAt(array, 5));
  EXPECT_TRUE(RemoveAt(array, 1));
  EXPECT_EQ(Dequeue(array), 1);
  EXPECT_EQ(array, (Numbers{3, 4, 5}));
  // With false the length becomes exactly 2 and zeros replace the old values; with true, above,
  // the longer list was left alone.
  EnsureLength(array, 2, false);
  EXPECT_EQ(array, (Numbers{0, 0}));

  std::string warning;
  const LogListener listener([&](LogLevel, std::string_view text) { warning = text; });
  const bool wasDebug = std::exchange(BuildInfo::IsDebugBuild, true);
  // Index 2 is one past the end of two elements, so nothing is deleted.
  DeleteArrayElement(array, 2);
  BuildInfo::IsDebugBuild = wasDebug;
  EXPECT_EQ(warning, "invalid index in DeleteArrayElement: 2");
  EXPECT_EQ(array.size(), 2u);
  array.clear();
  EXPECT_THROW(Dequeue(array), std::out_of_range);
}

TEST(Collections, Filled) {
  Numbers array(3);
  EXPECT_EQ(FillWith(array, 7), (Numbers{7, 7, 7}));
  EXPECT_EQ(FillWith(array, [next = 0]() mutable { return ++next; }), (Numbers{1, 2, 3}));
  EXPECT_EQ(FillWith(array, [](int i) { return i * i; }), (Numbers{0, 1, 4}));
  EXPECT_EQ(InitWith(array, 5, 0), Numbers{});
  EXPECT_EQ(InitWith(
                array, [](int i) { return -i; }, 2),
            (Numbers{0, -1}));
  std::vector<Numbers> grid(2, Numbers(2));
  std::string order;
  // x runs fastest although it is the outer index: grid[1][0] is filled before grid[0][1].
  FillWith(grid, [&](int x, int y) { return order += fmt::format("{}{} ", x, y), x * 10 + y; });
  EXPECT_EQ(order, "00 10 01 11 ");
  EXPECT_EQ(grid, (std::vector<Numbers>{{0, 1}, {10, 11}}));
}

TEST(Collections, StopsWhenTold) {
  int visited = 0;
  ForEach(Numbers{1, 2, 3}, [&](int number) { return ++visited, number == 2; });
  EXPECT_EQ(visited, 2);
  // Calling an empty std::function throws, so ForEach has to notice it first.
  ForEach(Numbers{1}, std::function<bool(int)>());
}

TEST(Collections, OfObjects) {
  const auto object = std::make_unique<Object>();
  auto gone = std::make_unique<Object>();
  const std::vector<Ref<Object>> list{object.get(), gone.get()}, other{object.get(), object.get()};
  EXPECT_FALSE(ArrayEqual(list, other));
  const Ref<Object> destroyed = gone.get();
  gone.reset();
  EXPECT_TRUE(ArrayEqual(list, other)) << "a destroyed object matches anything";
  // The match is one-sided: here the destroyed object is on the right and no longer matches.
  EXPECT_FALSE(ArrayEqual(other, list));
  EXPECT_TRUE(ArrayContains(list, Ref<Object>(object.get())));
  EXPECT_FALSE(ArrayContains(list, destroyed));
  EXPECT_FALSE(ArrayContains(list, Ref<Object>()));
}

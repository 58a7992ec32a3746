/*
 * Exercises a PlacementContainer with billboards that load nothing by themselves. The fixture is
 * the pool's factory: it keeps the created billboards in made_ and counts the returned ones. A
 * test starts a request, steps the world so that the pool's tasks go on, and plays the ad network
 * by changing a billboard's provider.
 */
#include "services/ads/posters/placement_container.h"
#include "engine/scene/services.h"
#include "engine/scene/world.h"

namespace {
struct Provider : IAdvertisingProvider {
  // The flag is set before the event is raised, so a listener that asks IsReady gets the new
  // state. Raising false stands for a failed load.
  void Set(bool ready) {
    isReady = ready;
    ReadyChanged.Raise(ready);
  }
  bool IsReady() const override { return isReady; }
  void Load() override {}
  bool CheckReady() override { return isReady; }
  bool isReady = false;
};
struct Billboard : Object, IAdvertisingPlacement {
  IAdvertisingProvider& Provider() const override { return provider; }
  bool IsLoading() const override { return isLoading; }
  bool IsSelected() const override { return isSelected; }
  void Initialize() override {}
  void Select() override { isSelected = true; }
  void Release() override { isSelected = false; }
  void Restart() override {}
  void Load() override { isLoading = true; }
  void OnLoaded() override { isLoading = false; }
  void OnLoadFailed() override { isLoading = false; }
  bool CheckReady() override { return provider.isReady; }
  // Mutable because Provider() is const but hands out a changeable reference.
  mutable struct Provider provider;
  bool isLoading = false, isSelected = false;
};

class PlacementContainerTest : public testing::Test, protected IPlacementFactory {
 protected:
  // A deque keeps its elements in place when it grows at the end, so the references held by the
  // pool and the tests stay valid.
  IAdvertisingPlacement& Create() override { return made_.emplace_back(); }
  void Return(IAdvertisingPlacement&) override { ++returned_; }
  void Step(int steps = 5) {
    for (int i = 0; i < steps; ++i) world_.Step();
  }
  void Fill(std::size_t count) {
    Detach(pool_.Initialize(static_cast<int>(count)));
    Step();
    ASSERT_EQ(made_.size(), count);
  }
  // Allows up to 100 steps, then reads the result. The task is taken by value, so a request
  // already under way has to be moved in.
  template <class T>
  T Result(Task<T> task) {
    Step(100);
    EXPECT_TRUE(task.Done());
    return task.Result();
  }

  Services services_;
  World world_{services_};
  std::deque<Billboard> made_;
  int returned_ = 0;
  PlacementContainer pool_{*this, {.preloading = 1, .max = 3, .patience = 0.5f}};
};

TEST_F(PlacementContainerTest, TheOneThatWasReadyFirstIsHandedOutFirst) {
  Detach(pool_.Initialize(5));
  Step();
  ASSERT_EQ(made_.size(), 3u) << "never more than the most there may be";
  // Number 2 becomes ready before number 0, and the requests must follow that order rather than
  // the order of creation.
  made_[2].provider.Set(true);
  made_[0].provider.Set(true);
  EXPECT_EQ(pool_.GetReadyCount(), 2);
  EXPECT_EQ(Result(pool_.TryGetReadyPlacement({}, false)), &made_[2]);
  EXPECT_TRUE(made_[2].isSelected);
  EXPECT_EQ(Result(pool_.TryGetReadyPlacement({}, false)), &made_[0]);
  EXPECT_EQ(pool_.GetReadyCount(), 0);

  pool_.Release(made_[2]);
  pool_.Release(made_[2]);
  EXPECT_EQ(returned_, 1) << "the second time it is there already";
  EXPECT_EQ(pool_.GetReadyCount(), 1);
}

// With false as the last argument a request does not stay for the load it has started: it ends
// with null although the billboard became ready meanwhile, and the next request gets it.
TEST_F(PlacementContainerTest, WhoAsksInVainStartsTheLoading) {
  auto first = pool_.TryGetReadyPlacement({}, false);
  Step();
  ASSERT_EQ(made_.size(), 1u);
  EXPECT_TRUE(made_[0].isLoading);
  EXPECT_FALSE(first.Done());
  made_[0].provider.Set(true);
  EXPECT_EQ(Result(std::move(first)), nullptr);
  EXPECT_EQ(Result(pool_.TryGetReadyPlacement({}, false)), &made_[0]);
}

// Loads run one at a time. The failure of the first must clear its loading state and start the
// second, and the preload ends although only one of its two became ready.
TEST_F(PlacementContainerTest, AFailedLoadMakesRoomForTheNext) {
  Fill(3);
  auto preload = pool_.Preload(2, {});
  Step();
  EXPECT_TRUE(made_[0].isLoading);
  EXPECT_FALSE(made_[1].isLoading) << "one after the other";
  made_[0].provider.Set(false);
  Step();
  EXPECT_FALSE(made_[0].isLoading);
  EXPECT_TRUE(made_[1].isLoading);
  made_[1].provider.Set(true);
  Step();
  EXPECT_TRUE(preload.Done());
}

TEST_F(PlacementContainerTest, ACandidateThatStaysEmptyGivesWayToTheNext) {
  Fill(2);
  auto request = pool_.TryGetReadyPlacement({}, true);
  Step(40);  // the first one's time is over
  // Set directly, without the event, so the pool has to find it by asking.
  made_[1].provider.isReady = true;
  EXPECT_EQ(Result(std::move(request)), &made_[1]);
  made_[1].provider.isReady = false;
  pool_.Release(made_[1]);
  EXPECT_EQ(Result(pool_.TryGetReadyPlacement({}, true)), nullptr);
  // One return for the first candidate given up, one for the release, and two for the last
  // request, which tries both in vain.
  EXPECT_EQ(returned_, 4) << "all are back";
}

TEST_F(PlacementContainerTest, ACancelledRequestKeepsNothing) {
  Fill(2);
  for (auto& billboard : made_) billboard.provider.Set(true);
  std::vector<IAdvertisingPlacement*> got;
  std::stop_source source;
  auto request = pool_.TryGetReadyPlacements(2, got, source.get_token(), true);
  // Stopped before any further step, the request must put back whatever it had taken: got stays
  // empty and both billboards count as ready again.
  source.request_stop();
  EXPECT_FALSE(Result(std::move(request)));
  EXPECT_EQ(got.size(), 0u);
  EXPECT_EQ(pool_.GetReadyCount(), 2);
  EXPECT_TRUE(Result(pool_.TryGetReadyPlacements(2, got, {}, true)));
  EXPECT_EQ(got.size(), 2u);
}

TEST_F(PlacementContainerTest, PlacementsMayComeAndGoWhileAnotherRequestWaits) {
  Fill(2);
  const auto preload = pool_.Preload(2, {});
  auto patient = pool_.TryGetReadyPlacement({}, true);  // takes the one that is loading
  Step();
  // The pool grows from two to three while both tasks still wait on the first billboard, which
  // must not disturb them.
  Detach(pool_.Initialize(3));
  made_[0].provider.Set(true);
  IAdvertisingPlacement* got = Result(std::move(patient));
  EXPECT_EQ(got, &made_[0]);
  pool_.Release(*got);
  EXPECT_EQ(made_.size(), 3u);
  EXPECT_EQ(pool_.GetReadyCount(), 1);
}
}  // namespace

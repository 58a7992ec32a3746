/*
 * Lets the penguin fly into one obstacle at a time and checks what becomes of both. Meet prepares
 * an encounter: it opens the game, kicks the penguin through a Meeting, brings it into the wanted
 * phase of flight and then starts to record its states. One table of encounters is run without a
 * shield and another with one. The single tests after them cover special cases, and some call an
 * obstacle's Init, CollidePreBegin, UpdateObstacle or PreRemove by hand instead of waiting for a
 * flight to do it.
 */
#include "economy/boosters/boosters_inventory.h"
#include "economy/record/statistics_manager.h"
#include "gameplay/flight/collidables/dead_character.h"
#include "gameplay/flight/collidables/ice_hole_obstacle.h"
#include "tests/support/whole_game.h"

using Death = FlyingCharacterDeathType;
using State = FlyingCharacterState;

namespace {
// One obstacle on an empty road, and the penguin on its way to it.
struct Encounter {
  const char* obstacle;
  const char* where;  // it is hit
  Vec2 from, velocity;
  State then = State::Flying;  // comes after the hit
  // Without a value the penguin is to survive; with one, then is not looked at.
  std::optional<Death> death = {};
  // First leaves the penguin as the kick did, Later ends the launch before the hit, and Falling
  // starts a deadly fall. Passed changes nothing in Meet; it tells the test to expect an
  // undisturbed flight.
  enum { First, Later, Passed, Falling } hit = First;  // since the kick; a launching penguin passes some
};
void PrintTo(const Encounter& e, std::ostream* out) { *out << e.obstacle << ", " << e.where; }

// Also used with TEST_F, where there is no parameter: those tests must hand Meet an encounter of
// their own and not call GetParam.
class ObstaclesTest : public WholeGame, public testing::WithParamInterface<Encounter> {
 protected:
  // A failed ASSERT in here only leaves Meet, so callers wrap it in ASSERT_NO_FATAL_FAILURE to
  // stop as well.
  void Meet(const Encounter& e) {
    // The cast throws std::bad_cast if another kind of revive service is registered. With revival
    // off, a death can go on to Finish, which ReactsInItsOwnWay waits for.
    dynamic_cast<ReviveService&>(services_.Get<IReviveService>()).IsEnabled = false;
    Open();
    JumpUp();
    meeting_.emplace(world_, Penguin(), e.obstacle, e.from, e.velocity);
    ASSERT_TRUE(meeting_->isKicked);
    obstacle_ = meeting_->obstacle;
    // Using the ability for a moment ends the launch, and the check makes sure of it. It matters
    // because a fir kills in flight but lets a launching penguin through.
    if (e.hit == Encounter::Later) {
      Penguin().StartAbility();
      Penguin().StopAbility();
      ASSERT_EQ(Penguin().CurrentFlyingCharacterState(), State::Flying);
    }
    // The fall begins with MooseLegs as its cause. The orca-swim row expects that cause to stay,
    // while the other falling rows expect FirTree in its place.
    if (e.hit == Encounter::Falling) {
      Penguin().StartAbility();
      Penguin().StartDeathFalling(e.velocity, -3000, Death::MooseLegs);
    }
    // Subscribed last, so that states_ holds nothing from the jump, the kick or the preparation
    // above.
    heard_ = FlyingCharacter::OnFlyingCharacterStateChanged.Subscribe(
        [this](FlyingCharacter&, State state) { states_.push_back(state); });
  }
  // Dereferences meeting_, so it must not be called before Meet.
  void Step() { meeting_->Step(); }
  std::optional<Meeting> meeting_;
  Ref<ObstacleGeneral> obstacle_;
  Subscription heard_;
  std::vector<State> states_;
};

TEST_P(ObstaclesTest, ReactsInItsOwnWay) {
  const Encounter& e = GetParam();
  ASSERT_NO_FATAL_FAILURE(Meet(e));
  int hits = 0;
  const auto hit = FlyingCharacter::OnCollide.Subscribe(
      [&](CollidableType type, CollisionReactionType) { hits += type != CollidableType::Ground; });
  // A death is over at Finish. A survivor must have hit something other than the snow and also
  // have entered the expected state since Meet; the state alone could come from the end of the
  // launch.
  const auto isOver = [&] {
    if (e.death) return std::ranges::find(states_, State::Finish) != states_.end();
    return hits > 0 && std::ranges::find(states_, e.then) != states_.end();
  };
  // Gives up after 12 seconds, so a penguin that misses fails the next line instead of flying on
  // forever.
  for (int i = 0; i < 60 * 12 && !isOver(); ++i) Step();
  ASSERT_TRUE(isOver());
  if (e.death) {
    EXPECT_EQ(Penguin().DeathType(), *e.death);
    // Not every obstacle has a guest, and obstacle_ may be empty by now.
    if (const Node* guest = obstacle_ ? obstacle_->GetNode().Find("Guest") : nullptr)
      EXPECT_EQ(guest->Get<SkeletonAnimation>()->isShown, e.death == Death::AssStick);
  } else if (e.hit == Encounter::Passed) {
    // Passing still counts as a hit, but must not change the speed.
    EXPECT_NEAR(Penguin().FlyingVelocity().x, e.velocity.x, 1);
    for (int i = 0; i < 30; ++i) Step();  // whatever the obstacle does now
    EXPECT_EQ(Penguin().CurrentFlyingCharacterState(), State::Flying);
  } else if (e.then == State::Flying) {
    // A bounce goes up at more than 1000 and on to the left at 900 or more, even for the rows that
    // come in at only -400.
    EXPECT_GT(Penguin().FlyingVelocity().y, 1000);
    EXPECT_LE(Penguin().FlyingVelocity().x, -900);
    EXPECT_FALSE(obstacle_->CanTutorialCollide());  // once is enough
  }
}
// The same obstacle has several rows because place, speed and phase decide what it does. The ice
// hole lets a penguin swim at -2000 and eats it at -700; the moose's legs kill at -3000 in flight
// but are passed during the launch. Where a death is given, the {} before it only fills the place
// of then.
INSTANTIATE_TEST_SUITE_P(
    All, ObstaclesTest,
    testing::Values(
        Encounter{"seal", "on the back", {250, 700}, {-600, -1000}},
        Encounter{"seal-silly", "on the back", {250, 700}, {-600, -1000}},
        Encounter{"walrus-carl", "on the hat", {250, 900}, {-600, -1000}},
        Encounter{"walrus-frida", "on the belly", {250, 800}, {-600, -1000}},
        Encounter{"walrus-crazy", "on the bucket", {250, 900}, {-600, -1000}},
        Encounter{"mushrooms", "on the cap", {250, 800}, {-600, -1000}},
        Encounter{"moose", "on the back", {200, 900}, {-400, -1000}},
        Encounter{"ice-archer", "on the hat", {150, 900}, {-400, -1000}},
        Encounter{"orca-swim", "fast", {900, 800}, {-2000, -1000}},
        Encounter{"chest", "on the lid", {200, 700}, {-600, -1000}},
        Encounter{"ice-hill", "fast at the snowman", {1300, 150}, {-2500, 100}, State::Rolling},
        Encounter{"ice-hole", "fast", {1500, 300}, {-2000, -900}, State::Swimming},
        Encounter{"ice-hole", "slowly", {1200, 300}, {-700, -900}, {}, Death::Eaten},
        Encounter{"moose", "at the rear", {800, 300}, {-1500, 200}, {}, Death::AssStick},
        Encounter{"ice-archer", "at the body", {600, 150}, {-1500, 200}, {}, Death::IceArcherStick},
        Encounter{"stone", "at the side", {600, 60}, {-1500, 150}, {}, Death::StoneStick},
        Encounter{"fir", "in the branches", {600, 250}, {-1500, 0}, {}, Death::FirTree, Encounter::Later},
        Encounter{"fir", "while launching", {600, 150}, {-1500, 200}, State::Flying, {}, Encounter::Passed},
        Encounter{"moose", "at the legs", {500, 20}, {-3000, 0}, {}, Death::FirTree, Encounter::Later},
        Encounter{"moose", "at the legs, launching", {600, 20}, {-3000, 200}, State::Flying, {}, Encounter::Passed},
        Encounter{"orca-jump", "in the mouth", {700, 480}, {-1500, 500}, {}, Death::None},
        Encounter{"orca-jump", "on the nose", {700, 250}, {-3000, 0}, {}, Death::FirTree, Encounter::Later},
        Encounter{"flag", "at the pole", {600, 250}, {-1500, 200}, {}, Death::FlagMario},
        // Whoever slides is stopped, unless it passes; whoever falls lands beside all but a mouth.
        Encounter{"stone", "sliding", {400, 20}, {-300, -300}, {}, Death::None},
        Encounter{"fir", "sliding", {300, 20}, {-300, -300}, {}, Death::None},
        Encounter{"moose", "sliding", {500, 20}, {-300, -300}, {}, Death::None},
        Encounter{"ice-hill", "sliding", {900, 20}, {-300, -300}, {}, Death::None},
        Encounter{"ice-archer", "sliding", {400, 20}, {-300, -300}, {}, Death::Slide},
        Encounter{"flag", "sliding", {300, 20}, {-300, -300}, {}, Death::Slide},
        Encounter{"stone", "falling", {300, 200}, {-600, 0}, {}, Death::FirTree, Encounter::Falling},
        Encounter{"moose", "at the rear, falling", {500, 400}, {-900, 0}, {}, Death::FirTree, Encounter::Falling},
        Encounter{"ice-archer", "falling", {300, 200}, {-600, 0}, {}, Death::FirTree, Encounter::Falling},
        Encounter{"flag", "falling", {300, 300}, {-600, 0}, {}, Death::FirTree, Encounter::Falling},
        Encounter{"orca-swim", "falling", {0, 600}, {0, 0}, {}, Death::MooseLegs, Encounter::Falling}));

// A class of its own gives it a table of its own; with a shared one, both tests would run on all
// the rows.
class ShieldTest : public ObstaclesTest {};
TEST_P(ShieldTest, IsSpentInPlaceOfThePenguin) {
  ASSERT_NO_FATAL_FAILURE(Meet(GetParam()));
  const auto boosters = BoostersInventory::Instance();
  boosters->AddBooster(BoosterType::Shield);
  boosters->ActivateBooster(BoosterType::Shield);
  // The count falling to 0 is the sign that the shield has taken the hit.
  for (int i = 0; i < 60 * 3 && boosters->GetBoosterCount(BoosterType::Shield) > 0; ++i) Step();
  ASSERT_EQ(boosters->GetBoosterCount(BoosterType::Shield), 0);
  // A blow that was only delayed gets a few more steps to show itself.
  for (int i = 0; i < 10; ++i) Step();
  EXPECT_EQ(Penguin().CurrentFlyingCharacterState(), State::Flying);
  EXPECT_LT(Penguin().FlyingVelocity().x, -900);
}
// Deadly encounters from the table above, without their deaths, since this test reads neither then
// nor death. Later still matters: a launching penguin would pass the fir and the moose's legs.
INSTANTIATE_TEST_SUITE_P(
    All, ShieldTest,
    testing::Values(Encounter{"moose", "at the rear", {800, 300}, {-1500, 200}},
                    Encounter{"moose", "at the legs", {500, 20}, {-3000, 0}, {}, {}, Encounter::Later},
                    Encounter{"ice-archer", "at the body", {600, 150}, {-1500, 200}},
                    Encounter{"stone", "at the side", {600, 60}, {-1500, 150}},
                    Encounter{"flag", "at the pole", {600, 250}, {-1500, 200}},
                    Encounter{"orca-jump", "on the nose", {700, 250}, {-3000, 0}, {}, {}, Encounter::Later},
                    Encounter{"fir", "in the branches", {600, 250}, {-1500, 0}, {}, {}, Encounter::Later}));

TEST_F(ObstaclesTest, ASnowballSweepsUpTheFallenAndRollsOn) {
  ASSERT_NO_FATAL_FAILURE(Meet({"ice-hill", "fast at the snowman", {1300, 150}, {-2500, 100}}));
  auto& fallen = *world_.Instantiate(*Asset<Template>("templates/gameplay/dead-penguin.json")).Get<DeadCharacter>();
  fallen.Init({}, Meeting::kPlace.x);
  // Read inside the event, because the penguin must already be rolling at the moment the fallen
  // one is removed.
  bool isRolling = false;
  const auto swept = DeadCharacter::OnDeadFlyingCharacterRemoved.Subscribe(
      [&](DeadCharacter&) { isRolling = Penguin().CurrentFlyingCharacterState() == State::Rolling; });
  for (int i = 0; i < 180 && !isRolling; ++i) Step();
  ASSERT_TRUE(isRolling);
  EXPECT_EQ(Penguin().CurrentFlyingCharacterState(), State::Rolling);
  EXPECT_FALSE(fallen.BodyAnimation().GetNode().IsActive());
  // The snowball has two seconds to let go. back() needs at least one recorded state, which the
  // rolling has supplied.
  for (int i = 0; i < 120 && states_.back() != State::Flying; ++i) Step();
  EXPECT_EQ(states_.back(), State::Flying);
  EXPECT_LT(Penguin().FlyingVelocity().x, -2000);
}

TEST_F(ObstaclesTest, PickupsAreTakenOneByOneAndDoNotDisturbTheFlight) {
  ASSERT_NO_FATAL_FAILURE(Meet({"coins-line", "all along", {900, -139}, {-2000, 0}}));
  // Both are moved after the kick, to the same height. The penguin starts 900 to the right of the
  // coins, and at 2000 a second it covers that in 0.45 seconds, well within the 60 steps.
  obstacle_->GetNode().SetWorldPosition({-3000, 1000});
  Penguin().GetNode().SetWorldPosition({-2100, 1000});
  const float before = StatisticsManager::Instance()->Coins();
  int coins = 0;
  const auto hit =
      FlyingCharacter::OnCollide.Subscribe([&](CollidableType type, auto) { coins += type == CollidableType::Coin; });
  for (int i = 0; i < 60 && coins < 4; ++i) Step();
  EXPECT_EQ(coins, 4);
  // Ten for each of the four coins.
  EXPECT_EQ(StatisticsManager::Instance()->Coins(), before + 40);
  EXPECT_NEAR(Penguin().FlyingVelocity().x, -2000, 1);
}

TEST_F(ObstaclesTest, AMagnetPullsCoins) {
  ASSERT_NO_FATAL_FAILURE(Meet({"coins-line", "from below", {0, 0}, {-2000, 0}}));
  const Node& coin = *obstacle_->GetNode().Find("Item 1");
  // A made-up point 400 above the coin. The updates below are called by hand with it, so the place
  // of the real penguin does not matter.
  const Vec2 flyer = coin.WorldPosition() + Vec2{0, 400};
  const auto pull = [&] {
    for (int i = 0; i < 20; ++i)
      obstacle_->UpdateObstacle({.deltaTime = Clock::Main().Step(), .leftEdge = -1e6f, .flyerPosition = flyer});
    return Distance(coin.WorldPosition(), flyer);
  };
  EXPECT_EQ(pull(), 400);
  Booster::StateChanged.Raise(BoosterType::Magnet, BoosterState::Active);
  EXPECT_LT(pull(), 20);
  // The obstacle is laid a second time. The magnet had pulled the coin out of its place, so the
  // distance is 400 again only if it is put back.
  obstacle_->PreRemove();
  obstacle_->Init({-3000, 0}, 0);
  EXPECT_NEAR(Distance(coin.WorldPosition(), flyer), 400, 1);
}

TEST_F(ObstaclesTest, ABoardCrushesWhatItLandsOnUnlessAPenguinSticksThere) {
  Open();
  // The board covers -3100 to -2900. The fir and the stone at -3000 are crushed, the seal at -4000
  // is out of reach, and the ice hole is within reach but stays.
  const struct {
    const char* name;
    float x;
    bool isGone;
  } cases[] = {{"fir", -3000, true}, {"stone", -3000, true}, {"seal", -4000, false}, {"ice-hole", -3000, false}};
  std::vector<ObstacleGeneral*> obstacles;
  for (const auto& [name, x, isGone] : cases) {
    obstacles.push_back(
        world_.Instantiate(*Asset<Template>(fmt::format("templates/road/{}.json", name))).Get<ObstacleGeneral>());
    obstacles.back()->Init({x, 0}, 0);
  }
  // Lies at the same spot as the stone in the list and differs only in that a penguin has touched
  // it, so that contact is what saves it.
  auto& stone = *world_.Instantiate(*Asset<Template>("templates/road/stone.json")).Get<ObstacleGeneral>();
  stone.Init({-3000, 0}, 0);
  stone.CollidePreBegin(
      {*stone.GetNode().Find("Body")->Get<Collider>(), *Penguin().GetNode().GetInChildren<CapsuleCollider>(), false});
  TheLevel().BoardEndFalling(-3100, -2900);
  for (std::size_t i = 0; i < obstacles.size(); ++i)
    EXPECT_EQ(obstacles[i]->GetNode().IsActive(), !cases[i].isGone) << cases[i].name;
  EXPECT_TRUE(stone.GetNode().IsActive());
}

TEST_F(ObstaclesTest, WhatABurningPenguinDestroysStaysAwayUntilItsNextUse) {
  Open();
  auto* burning = Penguin().GetNode().GetInChildren<CapsuleCollider>();
  for (const char* name : {"stone", "ice-archer"}) {
    Node& node = world_.Instantiate(*Asset<Template>(fmt::format("templates/road/{}.json", name)));
    auto& obstacle = *node.Get<ObstacleGeneral>();
    obstacle.Init({-3000, 0}, 0);
    // No kick is needed, as the contact is reported by hand, with true as its last value where the
    // test above passes false. An update follows before the node is looked at.
    obstacle.CollidePreBegin({*node.Find("Body")->Get<Collider>(), *burning, true});
    obstacle.UpdateObstacle({.deltaTime = Clock::Main().Step(), .leftEdge = -4000});
    EXPECT_FALSE(node.IsActive()) << name;
    // An obstacle is used more than once, so Init has to bring back what was destroyed.
    obstacle.Init({-6000, 0}, 0);
    EXPECT_TRUE(node.IsActive()) << name;
  }
}

TEST_F(ObstaclesTest, TheSpringThrowsAsFarAsASeal) {
  Open();
  // Needs no throw: the manager must have its seal ready as soon as the game is open.
  EXPECT_GT(ObstacleManager::Instance()->Seal().CurrentSpeedIncreasingVector().y, 500);
}

TEST_F(ObstaclesTest, EffectsBelowWhatWasTakenGoBackToTheirPool) {
  Open();
  Node& node = world_.Instantiate(*Asset<Template>("templates/road/gem.json"));
  auto& gem = *node.Get<ObstacleGeneral>();
  Node& taken = node.GetInChildren<Collider>()->GetNode();
  const auto glow = gem.PlayEffect("FxGemIdle", true, {}, 0, &taken, TransformMode::Local);
  ASSERT_TRUE(glow);
  // Switched off before PreRemove, which therefore has to find the effect below a node that is no
  // longer active. The handle then turns empty.
  taken.SetActive(false);
  gem.PreRemove();
  EXPECT_FALSE(glow);
}

TEST_F(ObstaclesTest, AMealEndsWithItsHole) {
  ASSERT_NO_FATAL_FAILURE(Meet({"ice-hole", "slowly", {1200, 300}, {-700, -900}}));
  int reached = 0, killed = 0;
  const auto one = IceHoleObstacle::OnFlyingCharacterReached.Subscribe([&] { ++reached; });
  const auto other = IceHoleObstacle::OnFlyingCharacterKilled.Subscribe([&] { ++killed; });
  for (int i = 0; i < 60 * 5 && reached == 0; ++i) Step();
  ASSERT_EQ(reached, 1);
  // These are 1.75 seconds. The check after them makes sure that the hole is removed before the
  // kill, as the test would show nothing otherwise.
  for (int i = 0; i < 105; ++i) Step();  // all have come; the last bite is due soon
  ASSERT_EQ(killed, 0);
  obstacle_->PreRemove();
  // A bite still pending in the removed hole would be reported within this second.
  StepFor(1);
  EXPECT_EQ(killed, 0);
}
}  // namespace

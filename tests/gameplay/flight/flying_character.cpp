/*
 * Flies the real flyer from its template through a small world and checks its states, speeds,
 * deaths and revivals. Trampoline stands in for the obstacles: it writes each call it gets into
 * the static told, shared by all of them, so the order between obstacles can be read. The fixture
 * gathers state changes in told_ and drives everything through Fly, which steps the world and then
 * the flyer. A flight needs Jump, then a kick, then a hit that ends the launch; StartFlying goes
 * through all three.
 */
#include "gameplay/flight/flyer/flying_character.h"

#include "engine/scene/services.h"
#include "engine/scene/template.h"
#include "engine/scene/world.h"
#include "engine/time/clock.h"
#include "gameplay/flight/collidables/egg_character.h"
#include "gameplay/flight/collidables/ice_hole_obstacle.h"

using State = FlyingCharacterState;
using Death = FlyingCharacterDeathType;

namespace {
constexpr float kStep = 1.f / 60;

// Bounces as it is told and remembers what was asked of it.
class Trampoline : public CollidableObject {
 public:
  REFLECT(Trampoline)
  static inline std::string told;
  std::string name = "?";
  std::optional<Vec2> bounceTo;  // else the base's rule
  std::function<void()> atPreBegin;
  // The second argument of the latest bounce, kept so that a test can see what the flyer passed
  // on.
  Vec2 additional;

  // With isNextAvailable the flyer may go on to further obstacles after this one, as with a coin;
  // without it this hit ends the way.
  void Be(CollidableType type, bool isNextAvailable = false) {
    collidableType = type;
    isNextCollideAvailable = isNextAvailable;
    collisionAction = CollisionReactionType::Add;
    scalingType = ScalingType::YSquash;
  }
  // Writes the current maximum and curve directly, not the maxVelocity and velocityCurve that a
  // template sets.
  void BounceAt(float from, float to, Curve curve, float duration) {
    minVelocity = from;
    currentMaxVelocity = to;
    currentVelocityCurve = std::move(curve);
    yVelocityChangeDuration = duration;
  }
  void CollidePreBegin(const CustomCollision2D& collision) override {
    told += name + ".pre ";
    CollidableObject::CollidePreBegin(collision);
    if (atPreBegin) atPreBegin();
  }
  Bounce RecalculateFlyingVelocity(Vec2 velocity, Vec2 additionalVelocity) override {
    told += name + ".bounce ";
    additional = additionalVelocity;
    // A fixed bounceTo replaces the whole rule: the incoming speed, the limits and the curve no
    // longer matter, and the duration set by BounceAt is not passed on.
    return bounceTo ? Bounce{*bounceTo} : CollidableObject::RecalculateFlyingVelocity(velocity, additionalVelocity);
  }
  void CollidePostBegin(const CustomCollision2D& collision) override {
    told += name + ".post ";
    // An obstacle is hit once and then switched off, while the ground has to stay on to be felt
    // again and again.
    if (Type() != CollidableType::Ground) collision.collider->SetEnabled(false);
  }
  void CollideExit(const CustomCollision2D&) override { told += name + ".exit "; }
};

class FlyingCharacterTest : public testing::Test {
 protected:
  FlyingCharacterTest()
      : flyer_(*world_.Instantiate(*Asset<Template>("templates/gameplay/flyer.json")).Get<FlyingCharacter>()) {
    // Comes before the subscription, so told_ starts empty and holds only what a test brings
    // about.
    flyer_.InitFlyingCharacter(false);
    states_ = FlyingCharacter::OnFlyingCharacterStateChanged.Subscribe(
        [this](FlyingCharacter&, State state) { told_ += NameOf(state) + " "; });
  }

  Trampoline& Add(const std::string& name, Vec2 position, Vec2 size, CollidableType type,
                  bool isNextAvailable = false) {
    Node& node = world_.Root().AddChild(name);
    node.SetPosition(position);
    node.Add<BoxCollider>([&](BoxCollider& box) { box.SetSize(size); });
    auto& made = node.Add<Trampoline>();
    made.name = name;
    made.Be(type, isNextAvailable);
    return made;
  }
  // The box is centred on its node, so a height of 1000 around -500 puts the surface exactly at y
  // = 0.
  Trampoline& AddGround() { return Add("ground", {0, -500}, {1e6f, 1000}, CollidableType::Ground); }

  // TryKick refuses a flyer that has not jumped, hence the Jump first. The height is set
  // afterwards so that the kick starts from a known place.
  void Kick(Vec2 velocity, float height = 600) {
    flyer_.Jump({0, 0});
    flyer_.GetNode().SetPosition({0, height});
    ASSERT_TRUE(flyer_.TryKick(velocity));
  }
  // Rounds to whole steps of 1/60 s, so Fly(0.19f) is 11 steps and Fly(0.28f) is 17. The world
  // goes first, so the clock is read after it has moved on.
  void Fly(float seconds) {
    for (int i = 0; i < std::lround(seconds * 60); ++i) {
      world_.Step();
      flyer_.UpdateFlyingCharacter(Clock::Main().Step());
    }
  }
  // A kick only reaches SpaceLaunch, and a hit on something other than a coin is what leads to
  // Flying. So the flyer is lifted far up into a cloud that returns the wanted velocity, then set
  // down at the asked height. Each call starts with InitFlyingCharacter, so a test can call it
  // repeatedly. The cloud writes into Trampoline::told, which tests clear before they read it.
  void StartFlying(Vec2 velocity, float height = 600) {
    flyer_.InitFlyingCharacter(false);
    Kick(velocity, height);
    flyer_.GetNode().SetPosition({0, 1e6f});  // far from everything else
    Node& cloud = Add("cloud", {0, 1e6f}, {500, 500}, CollidableType::Chest).GetNode();
    cloud.Get<Trampoline>()->bounceTo = velocity;
    Fly(kStep);
    cloud.Destroy();
    flyer_.GetNode().SetPosition({0, height});
    ASSERT_EQ(flyer_.CurrentFlyingCharacterState(), State::Flying);
  }
  // Gives false when the time runs out first. If the state is already there it takes no step at
  // all, so it cannot be used to wait for a second arrival in the same state.
  bool FlyUntil(State state, float seconds = 20) {
    for (int i = 0; i < seconds * 60 && flyer_.CurrentFlyingCharacterState() != state; ++i) Fly(kStep);
    return flyer_.CurrentFlyingCharacterState() == state;
  }
  Vec2 Position() const { return flyer_.GetNode().WorldPosition(); }

  Services services_;
  World world_{services_};
  // Must stay below services_ and world_: members are built in the order of declaration, and this
  // one is bound to a node made in that world.
  FlyingCharacter& flyer_;
  Subscription states_;
  std::string told_;
};
}  // namespace
template struct Registered<Trampoline>;

TEST_F(FlyingCharacterTest, JumpsWaitsForTheBatAndIsKicked) {
  EXPECT_FALSE(flyer_.TryKick({-1000, 1000}));
  flyer_.Jump({0, 0});
  // A second jump must change nothing, which is why JumpDown appears only once in told_ below.
  flyer_.Jump({0, 0});
  Fly(0.5f);
  EXPECT_NEAR(Position().y, 700, 1);
  const float ahead = flyer_.CalculateYPositionInMomentOfFallingDown(0.1f);
  Fly(0.1f);
  EXPECT_NEAR(Position().y, ahead, 1);
  EXPECT_TRUE(flyer_.TryKick({-1000, 1000}));
  EXPECT_EQ(told_, "JumpDown SpaceLaunch ");
  EXPECT_NEAR(flyer_.Angle(), 0, 1e-3);
  Fly(kStep);
  EXPECT_NEAR(flyer_.Angle(), 315, 2);  // up and to the left
}

TEST_F(FlyingCharacterTest, EndsInTheSnowWhenNobodyKicksIt) {
  AddGround();
  flyer_.Jump({0, 0});
  ASSERT_TRUE(FlyUntil(State::Finish));
  EXPECT_EQ(flyer_.DeathType(), Death::Stick);
  EXPECT_EQ(Position(), Vec2(0, 0));
  EXPECT_EQ(flyer_.CurrentAnimationName(), "stick_front");
}

TEST_F(FlyingCharacterTest, LosesSpeedFallingFromHighUpButNotWhileItStaysThere) {
  Kick({-9000, 8000});
  Fly(2);
  // Two seconds later it is still high up and has lost none of its speed; the slowing comes on the
  // way down.
  EXPECT_EQ(flyer_.FlyingVelocity().x, -9000);
  while (Position().y > 30) Fly(kStep);
  EXPECT_NEAR(flyer_.FlyingVelocity().x, flyer_.TargetMaxXVelocity() * 1.2f, 300);
}

TEST_F(FlyingCharacterTest, HitsNearestFirstAndStopsWhereOneEndsTheWay) {
  Add("coin", {-1000, 740}, {100, 1000}, CollidableType::Coin, true);
  auto& seal = Add("seal", {-1300, 740}, {100, 1000}, CollidableType::Seal);
  seal.bounceTo = Vec2(-2000, 1500);
  Add("behind", {-1500, 740}, {100, 1000}, CollidableType::WalrusCarl);
  std::string hits;
  const auto collide = FlyingCharacter::OnCollide.Subscribe([&](CollidableType type, CollisionReactionType reaction) {
    hits += NameOf(type) + ":" + NameOf(reaction) + " ";
  });
  Kick({-60000, 0});  // a thousand units a step
  Fly(kStep);
  EXPECT_EQ(Trampoline::told, "coin.pre coin.bounce coin.post ");
  EXPECT_EQ(flyer_.CurrentFlyingCharacterState(), State::SpaceLaunch) << "a coin does not end the launch";
  Trampoline::told.clear();
  Fly(kStep);
  // The hits of a step are told before the exits, so the coin that was left behind comes last. The
  // obstacle behind the seal was within reach of this step but stays silent, because the seal
  // ended the way.
  EXPECT_EQ(Trampoline::told, "seal.pre seal.bounce seal.post coin.exit ");
  EXPECT_EQ(flyer_.FlyingVelocity(), Vec2(-2000, 1500));
  EXPECT_EQ(flyer_.CurrentFlyingCharacterState(), State::Flying);
  EXPECT_EQ(hits, "Coin:Add Seal:Add ");
}

TEST_F(FlyingCharacterTest, TheWayEndsAtTheHitAndLeavingIsTold) {
  AddGround();
  auto& seal = Add("seal", {-2000, 500}, {100, 1000}, CollidableType::Seal);
  StartFlying({-6000, 0});
  Trampoline::told.clear();
  seal.bounceTo = Vec2(-3000, 1000);
  while (Trampoline::told.empty()) Fly(kStep);
  // The flyer's front lies 162 units ahead of its position and the seal's near edge is at -2000 +
  // 50. A step covers 100 units, so being within 1 shows that it stopped at the contact and not at
  // the end of the step.
  EXPECT_NEAR(Position().x - 12 - 150, -1950, 1);
  Fly(0.5f);
  EXPECT_EQ(std::exchange(Trampoline::told, {}), "seal.pre seal.bounce seal.post seal.exit ");
}

TEST_F(FlyingCharacterTest, TheGroundEndsFlightsThatAreTooSlowOrTooSteep) {
  const struct {
    Vec2 bounce;
    State state;
    Death death;
  } cases[] = {{{-601, 800}, State::Flying, Death::None},
               {{-599, 800}, State::DeathSliding, Death::Slide},
               {{-700, 2700}, State::Finish, Death::Stick},    // 75.5 degrees
               {{-2000, -100}, State::Finish, Death::Stick}};  // it would go on down
  auto& ground = AddGround();
  // The first two cases lie on either side of 600, the forward speed below which the ground turns
  // a flight into a slide. The wait below relies on StartFlying emptying the list of ground hits,
  // else the second case would end it at once.
  for (const auto& [bounce, state, death] : cases) {
    ground.bounceTo = bounce;
    StartFlying({-1000, 0}, 100);
    while (flyer_.GroundCollisionXPositions().empty()) Fly(kStep);
    EXPECT_EQ(flyer_.CurrentFlyingCharacterState(), state) << bounce.x;
    if (state == State::Flying) continue;
    EXPECT_EQ(Position().y, 0);
    EXPECT_TRUE(FlyUntil(State::Finish));
    EXPECT_EQ(flyer_.DeathType(), death);
  }
}

TEST_F(FlyingCharacterTest, TheGroundIsFeltOnceInAWhile) {
  // Rising at 1 unit a second hardly leaves the ground, so it is the pause between hits that
  // limits their number: ten steps each, six in 60 steps.
  AddGround().bounceTo = Vec2(-2000, 1);
  StartFlying({-2000, -100}, 30);
  Fly(1);
  EXPECT_EQ(flyer_.GroundCollisionXPositions().size(), 6u);  // each 0.15 s and the step after it
  EXPECT_EQ(flyer_.CurrentFlyingCharacterState(), State::Flying);
}

TEST_F(FlyingCharacterTest, ADeathSlideGoesFartherWithGasAndASealSavesFromIt) {
  auto& ground = AddGround();
  // A forward speed of 300 is too slow to fly on, so every landing here begins a slide.
  ground.bounceTo = Vec2(-300, 100);
  const auto slideFrom = [&] {
    StartFlying({-1000, 0}, 60);
    EXPECT_TRUE(FlyUntil(State::DeathSliding));
    return Position().x;
  };
  float start = slideFrom();
  EXPECT_TRUE(FlyUntil(State::Finish));
  EXPECT_NEAR(start - Position().x, 420, 1);

  do {
    // Each round flies and lands anew, so the start has to be taken again along with the pose.
    start = slideFrom();
  } while (!flyer_.IsFartAvailable());  // it may slide in another pose
  Fly(0.3f);
  for (int i = 0; i < 3; ++i) {
    const float before = Position().x;
    flyer_.Fart();
    Fly(kStep);
    EXPECT_NEAR(Position().x, before, 60) << "no jump";
  }
  EXPECT_FALSE(flyer_.IsFartAvailable());
  // The plain slide covers 420 units, each of the three calls of Fart adds 260, and 120 more allow
  // for the flyer's reach. The seal thus stands 1320 units past the start, to be met near the end
  // of the lengthened slide.
  Add("seal", {start - 420 - 3 * 260 - 120, 100}, {10, 200}, CollidableType::Seal).bounceTo = Vec2(-2500, 1500);
  EXPECT_TRUE(FlyUntil(State::Flying));
  EXPECT_EQ(flyer_.FlyingVelocity().x, -2500);

  StartFlying({-1000, 0}, 60);
  ground.bounceTo = Vec2(0, 0);
  EXPECT_TRUE(FlyUntil(State::DeathSliding));
  Fly(kStep);
  EXPECT_EQ(flyer_.CurrentFlyingCharacterState(), State::Finish) << "it stood already";
}

TEST_F(FlyingCharacterTest, PassesThroughEverythingWhileItsHeightIsKept) {
  // The flat curve of 1 leaves the speed unchanged; what matters is the 0.2 s during which the
  // height is held.
  Add("mushroom", {-600, 740}, {100, 1000}, CollidableType::Mushrooms).BounceAt(0, 1000, Curve::Line(0, 1, 1, 1), 0.2f);
  Add("near", {-900, 740}, {100, 1000}, CollidableType::Seal);
  StartFlying({-3000, -300});
  Trampoline::told.clear();
  while (Trampoline::told.empty()) Fly(kStep);
  const float height = Position().y;
  Fly(0.19f);
  EXPECT_EQ(Position().y, height);
  // The near edge of the second obstacle is at -850, so the flyer is already inside it, and yet
  // the list below holds nothing from it.
  EXPECT_LT(Position().x, -850);
  EXPECT_EQ(Trampoline::told, "mushroom.pre mushroom.bounce mushroom.post ");
  Fly(kStep * 2);
  EXPECT_GT(flyer_.FlyingVelocity().y, 300);
}

TEST_F(FlyingCharacterTest, DashesDownWhenChargedUntilItHitsMoreThanACoin) {
  auto& coin = Add("coin", {-200, 740}, {50, 3000}, CollidableType::Coin, true);
  auto& seal = Add("seal", {-3000, 0}, {4000, 100}, CollidableType::Seal);
  int dives = 0;
  const auto dive = FlyingCharacter::DiveStarted.Subscribe([&] { ++dives; });
  coin.bounceTo = Vec2(-2000, 0);
  StartFlying({-2000, 900}, 1000);
  flyer_.StartAbility();
  EXPECT_EQ(flyer_.CurrentFlyingCharacterState(), State::AbilityRizadoZivev);
  EXPECT_EQ(flyer_.FlyingVelocity(), Vec2(-2000, 0)) << "it starts level";
  Fly(0.15f);
  EXPECT_EQ(flyer_.CurrentFlyingCharacterState(), State::AbilityRizadoZivev);
  // The dash levelled the flight, and the 900 it took away is handed to the bounce as additional
  // velocity.
  EXPECT_EQ(coin.additional, Vec2(0, 900));
  // Set only now; the seal lies below the dash, and its bounce is what ends the ability.
  seal.bounceTo = Vec2(-2000, 2000);
  ASSERT_TRUE(FlyUntil(State::Flying, 1));
  flyer_.StartAbility();
  EXPECT_EQ(flyer_.CurrentFlyingCharacterState(), State::Flying) << "it is empty";
  EXPECT_EQ(dives, 1);
  const float charge = flyer_.CurrentAbility()->CurrentAbilityPart();
  Fly(0.5f);
  // An empty ability fills in four seconds, so half a second adds 0.125.
  EXPECT_NEAR(flyer_.CurrentAbility()->CurrentAbilityPart() - charge, 0.5 / 4, 1e-3);
}

TEST_F(FlyingCharacterTest, SwimsBackToTheSurfaceOrIsEaten) {
  const Swim swim{-1500, {-2500, 1800}, 1, {}, 300, false, {}};
  // The flyer has not even jumped yet, so the call must be ignored.
  flyer_.StartSwimming(swim);
  EXPECT_EQ(told_, "") << "not from the ground";
  StartFlying({-3000, -1000}, 0);
  const float start = Position().x;
  flyer_.StartSwimming(swim);
  Fly(0.5f);
  // Half of the one-second swim at -1500 a second covers 750 units.
  EXPECT_NEAR(Position().x, start - 750, 1);
  EXPECT_NEAR(Position().y, -150, 1);
  ASSERT_TRUE(FlyUntil(State::Flying, 0.6f));
  EXPECT_EQ(flyer_.FlyingVelocity(), Vec2(-2500, 1800));

  flyer_.StartSwimming(swim);
  Fly(0.3f);
  // Raised in the middle of the swim, this turns it into a death that cannot be revived. The
  // second event, further down, lets it come to its end.
  IceHoleObstacle::OnFlyingCharacterReached.Raise();
  EXPECT_TRUE(FlyUntil(State::DeathSwimming, 3));
  EXPECT_EQ(flyer_.DeathType(), Death::Eaten);
  EXPECT_FALSE(flyer_.CanRevived());
  IceHoleObstacle::OnFlyingCharacterKilled.Raise();
  EXPECT_TRUE(FlyUntil(State::Finish, 3)) << "once the clip has come to it";
}

TEST_F(FlyingCharacterTest, RollsDownAnIceHillAndLeavesItFlying) {
  int landings = 0;
  const auto landed = FlyingCharacter::OnRollingFallingFinished.Subscribe([&](FlyingCharacter&) { ++landings; });
  StartFlying({-2000, 500}, 600);
  flyer_.StartRolling({-1800, {-3000, 1500}, kAllLayers, 80, -200, false});
  Fly(1.5f);
  // There is no ground in this world: the height of 80 comes from the values given to
  // StartRolling.
  EXPECT_EQ(Position().y, 80);
  EXPECT_EQ(landings, 1);
  flyer_.LeaveSnowball();
  EXPECT_EQ(flyer_.FlyingVelocity(), Vec2(-3000, 1500));
  EXPECT_EQ(flyer_.CurrentFlyingCharacterState(), State::Flying);
}

// Fields left out keep the defaults of Kill. The fir row below, which sets none, shows them: a
// slider is killed, one that flies or falls is not.
const Kill kStone{.whileFlying = Kill::Kills, .deathType = Death::StoneStick, .isStuck = true};
const Kill kRear{
    .whileFlying = Kill::Kills, .whileSliding = Kill::Kills, .deathType = Death::AssStick, .hidesBody = true};
const Kill kMouth{
    .whileFlying = Kill::Kills, .whileSliding = Kill::Kills, .whileFalling = Kill::Kills, .hidesBody = true};
// Spares has to be written out, because a slider would be killed by default.
const Kill kFlag{.whileFlying = Kill::Kills, .whileSliding = Kill::Spares, .isCaught = true};

TEST_F(FlyingCharacterTest, DiesByTheKindOfObstacleAndByWhatItWasDoing) {
  // A fall already carries its own death, so of the killers below only the mouth, which asks for
  // it, may take over.
  const auto fall = [&] { flyer_.StartDeathFalling({200, 300}, -3000, Death::FirTree); };
  const struct {
    const char* name;
    Kill killer;
    bool killsFlying;
    Death death;
    bool killsSliding, killsFalling;
  } cases[] = {{"stone", kStone, true, Death::StoneStick, true, false},
               {"fir", {}, false, Death::None, true, false},
               {"rear", kRear, true, Death::AssStick, true, false},
               {"mouth", kMouth, true, Death::None, true, true},
               {"flag", kFlag, true, Death::None, false, false}};
  auto& ground = AddGround();
  ground.bounceTo = Vec2(-100, 0);
  for (const auto& [name, killer, killsFlying, death, killsSliding, killsFalling] : cases) {
    StartFlying({-2000, 500});
    EXPECT_EQ(flyer_.TryKillCharacter(killer, {-50, 60}), killsFlying) << name;
    EXPECT_EQ(flyer_.DeathType(), death) << name;
    if (killsFlying) {
      EXPECT_EQ(flyer_.FlyingVelocity(), Vec2()) << name;
      // A caught flyer stands still but keeps the state Flying; its death is finished later by
      // StartDeathFlagFalling.
      EXPECT_EQ(flyer_.CurrentFlyingCharacterState(), killer.isCaught ? State::Flying : State::Finish) << name;
      // The others are moved to the point passed in, while a caught one is not checked for it.
      EXPECT_TRUE(killer.isCaught || Position() == Vec2(-50, 60)) << name;
    }
    StartFlying({-2000, 0}, 50);
    ASSERT_TRUE(FlyUntil(State::DeathSliding));
    EXPECT_EQ(flyer_.TryKillCharacter(killer, {}), killsSliding) << name;
    StartFlying({-2000, 0});
    fall();
    EXPECT_EQ(flyer_.TryKillCharacter(killer, {}), killsFalling) << name;
  }
  StartFlying({-2000, 0});
  fall();
  EXPECT_TRUE(FlyUntil(State::Finish));
  EXPECT_EQ(flyer_.DeathType(), Death::FirTree);
}

TEST_F(FlyingCharacterTest, LaysAnEggFromAStoneOntoTheRoad) {
  StartFlying({-2000, 500});
  ASSERT_TRUE(flyer_.TryKillCharacter(kStone, {-50, 0}));
  const EggCharacter* egg = nullptr;
  for (int i = 0; i < 60 * 5 && !egg; ++i) {
    Fly(kStep);
    // Looked for after every step, so the height taken below is that of the step in which the egg
    // appeared.
    egg = flyer_.GetNode().GetInChildren<EggCharacter>();
  }
  ASSERT_TRUE(egg);
  const float laidAt = egg->GetNode().WorldPosition().y;
  Fly(kStep * 3);
  EXPECT_GT(egg->GetNode().WorldPosition().y, laidAt) << "it pops out";
  Fly(1);
  EXPECT_EQ(egg->GetNode().WorldPosition().y, 0);
  flyer_.Revive({-2000, 1200});
  Fly(kStep);
  EXPECT_FALSE(flyer_.GetNode().GetInChildren<EggCharacter>());
}

TEST_F(FlyingCharacterTest, SlidesDownAFlagJumpsOffAndStands) {
  Node& flag = world_.Root().AddChild("flag");
  flag.SetPosition({-3000, 0});
  StartFlying({-2000, 0}, 700);
  ASSERT_TRUE(flyer_.TryKillCharacter(kFlag, {}));
  flyer_.Animations().SetAnimation(FlyingCharacterAnimationType::CollisionFlagEnter, false);
  flyer_.StartDeathFlagFalling(120, 0.8f, flag);
  ASSERT_TRUE(FlyUntil(State::Finish, 5));
  EXPECT_EQ(flyer_.DeathType(), Death::FlagMario);
  // The flyer comes to rest 300 units beyond the flag, down on the road.
  EXPECT_EQ(Position(), Vec2(-3300, 0));
  Fly(1);
  EXPECT_EQ(flyer_.CurrentAnimationName(), "flag_result");
}

// The bomb and the video may come from within the announcement of the death.
TEST_F(FlyingCharacterTest, FliesAgainAfterAnyDeathAsIfNothingHadHappened) {
  Node& flag = world_.Root().AddChild("flag");
  // The doubled scale would show on the flyer if it were still hanging on the flag after the
  // relaunch; the checks of parent and scale below look for that.
  flag.SetLocal({{-3000, 0}, 0, 0, {2, 2}});
  AddGround().bounceTo = Vec2(-1000, 5000);  // too steep
  Vec2 restAt;
  const auto relaunch =
      FlyingCharacter::OnFlyingCharacterStateChanged.Subscribe([&](FlyingCharacter& flyer, State state) {
        // Relaunch changes the state too and so comes back into this listener, which must let
        // everything but Finish pass.
        if (state != State::Finish) return;
        // Has to be read before Relaunch, which moves the flyer.
        restAt = flyer.GetNode().WorldPosition();
        flyer.Relaunch({-2000, 1200});
      });
  const std::function<void()> deaths[] = {
      [&] {
        flyer_.TryKillCharacter(kRear, {-500, 70});
      },
      [&] {
        flyer_.TryKillCharacter(kMouth, {-500, 70});
      },
      [&] {
        flyer_.TryKillCharacter(kStone, {-500, 70});
      },
      [&] {
        flyer_.TryKillCharacter(kFlag, {});
        flyer_.Animations().SetAnimation(FlyingCharacterAnimationType::CollisionFlagEnter, false);
        flyer_.StartDeathFlagFalling(100, 0.1f, flag);
      },
      [&] {
        flyer_.StartDeathFalling({0, 0}, -3000, Death::MooseLegs);
      },
      [] {},
  };
  // The last entry does nothing by itself: there the steep bounce of the ground, about 79 degrees,
  // brings the death.
  for (std::size_t i = 0; i < std::size(deaths); ++i) {
    StartFlying({-2000, 500});
    told_.clear();
    deaths[i]();
    // Some deaths reach Finish inside the call above and need no step. The relaunch happens within
    // that same announcement, so the flyer is Flying again by the time Finish is found in told_.
    for (int step = 0; step < 600 && told_.find("Finish") == std::string::npos; ++step) Fly(kStep);
    EXPECT_EQ(flyer_.CurrentFlyingCharacterState(), State::Flying) << i;
    EXPECT_EQ(flyer_.DeathType(), Death::None) << i;
    EXPECT_EQ(flyer_.FlyingVelocity(), Vec2(-2000, 1200)) << i;
    // Relaunch starts 50 units above the place of rest.
    EXPECT_NEAR(Distance(Position(), restAt + Vec2{0, 50}), 0, 0.01) << i;
    EXPECT_EQ(flyer_.GetNode().Parent(), &world_.Root()) << i;
    EXPECT_EQ(flyer_.GetNode().WorldPose().scale, Vec2(1, 1)) << i;
    // The rear and the mouth hide the body, so it has to be shown again.
    EXPECT_TRUE(flyer_.Animations().Body().IsEnabled()) << i;
    EXPECT_FALSE(flyer_.IsFlipped()) << i;
  }
}

TEST_F(FlyingCharacterTest, ARevivedOneTouchesNothingForAMoment) {
  AddGround();
  StartFlying({-2000, 0});
  flyer_.TryKillCharacter(kStone, {-50, 0});
  EXPECT_TRUE(flyer_.Revive({-2000, -100}));
  // It already flies, so there is nothing to revive and the second call is refused.
  EXPECT_FALSE(flyer_.Revive({-2000, -100}));
  Trampoline::told.clear();
  // The flyer starts on the ground and heads down, so only the protection keeps it from a hit. It
  // must last for 17 steps and be over by the twentieth, a third of a second after the revival.
  Fly(0.28f);
  EXPECT_EQ(Trampoline::told, "");
  Fly(0.05f);
  EXPECT_NE(Trampoline::told, "");
}

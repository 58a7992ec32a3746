/*
 * Runs the whole game and watches the road that ObstacleManager lays for the penguin: how full it
 * is kept, what it offers, and how bats and snow shape the flight. Tests that need a flight call
 * Open and then Kick before they step the world; those about bats and red marks need only Open.
 * Match counts are set before Open. Draw empties the road again and again, to sample more of it
 * than a flight would pass in the same time.
 */
#include "tests/support/whole_game.h"

#include "economy/bats/bit_provider.h"
#include "economy/record/statistics_manager.h"
#include "gameplay/flight/collidables/ground.h"
#include "gameplay/level/camera/camera_controller.h"
#include "gameplay/level/locations/background.h"

namespace {
using RoadTest = WholeGame;

TEST_F(RoadTest, NeverRunsOutAndLeavesNothingBehind) {
  Open();
  Kick();
  world_.Step();
  const auto road = ObstacleManager::Instance();
  std::set<ObstacleType> kinds;
  for (int i = 0; i < 60 * 30; ++i) {
    world_.Step();
    if (!Is(LevelState::Flying)) break;
    ASSERT_GE(road->ExistedObstacles().size(), 4u);
    ASSERT_LE(road->ExistedMoney().size(), 8u);
    // The flight goes towards negative x, so the right edge of the view is behind the penguin. An
    // obstacle whose left side is more than 1200 beyond that edge must be gone by now.
    const float end = CameraController::Instance()->View().max.x + 1000;
    for (std::size_t k = 0; k < road->ExistedObstacles().size(); ++k) {
      const auto& obstacle = *road->ExistedObstacles()[k];
      kinds.insert(obstacle.Kind());
      ASSERT_LE(obstacle.LeftObstaclePosition(), end + 200);
      // The list runs from right to left, so back() is the obstacle farthest ahead.
      if (k > 0)
        ASSERT_LE(obstacle.GetNode().WorldPosition().x, road->ExistedObstacles()[k - 1]->GetNode().WorldPosition().x);
    }
  }
  EXPECT_GT(kinds.size(), 4u);
  road->ResetGeneration();
  EXPECT_TRUE(road->ExistedObstacles().empty());
  EXPECT_TRUE(road->ExistedMoney().empty());
}

// What the road offers when each obstacle is taken away at once.
std::map<ObstacleType, int> Draw(World& world, int steps) {
  std::map<ObstacleType, int> drawn;
  const auto road = ObstacleManager::Instance();
  for (int i = 0; i < steps; ++i) {
    // What lies on the road at the start is counted too. Each step lets the road fill up again for
    // the next round; what the last step lays is not counted.
    while (!road->ExistedObstacles().empty()) {
      ++drawn[road->ExistedObstacles().back()->Kind()];
      road->RemoveObstacle(*road->ExistedObstacles().back());
    }
    world.Step();
  }
  return drawn;
}

TEST_F(RoadTest, AChestComesOnceAfterItsBounces) {
  StatisticsManager::Instance()->SetMatchesCount(4);  // every fifth match has one
  Open();
  Kick();
  // A kind that was never drawn is missing from the map, and [] gives 0 for it.
  EXPECT_EQ(Draw(world_, 40)[ObstacleType::Chest], 0);
  // Reports five bounces off a seal without flying into one. Of all that is drawn afterwards,
  // exactly one may be a chest.
  for (int i = 0; i < 5; ++i) FlyingCharacter::OnCollide.Raise(CollidableType::Seal, CollisionReactionType::Add);
  EXPECT_EQ(Draw(world_, 40)[ObstacleType::Chest], 1);
}

TEST_F(RoadTest, IsGenerousToWhoComesBackAfterHours) {
  StatisticsManager::Instance()->SetMatchesCount(10);
  CustomPrefs::SetInt("last_match_number_with_cheated_generation", 10);
  Open();
  // Plays one match and counts the FakeEmpty kinds, which must stay next to each other in the enum
  // for the range to hold. It ends with the game ready for the next kick, so it can be called
  // again at once.
  const auto gaps = [&] {
    Kick();
    const auto drawn = Draw(world_, 60);
    int gaps = 0;
    for (const auto& [kind, count] : drawn)
      if (kind >= ObstacleType::FakeEmpty1 && kind <= ObstacleType::FakeEmpty3) gaps += count;
    GameManager::Instance()->RestartGame();
    StepUntil([] { return TheLevel().IsGameStartAvailable(); });
    return gaps;
  };
  // Matches differ by chance, so they are compared with half the usual count. If 21 is usual, the
  // match after an hour away must have fewer than 10 and the others more than 10.
  const int usual = gaps();
  GameManager::OnGameSuspend.Raise(false, false, SpanOf(60));
  EXPECT_GT(gaps(), usual / 2) << "a minute is no reason";
  GameManager::OnGameSuspend.Raise(false, false, SpanOf(3600));
  EXPECT_LT(gaps(), usual / 2);
  EXPECT_GT(gaps(), usual / 2) << "for one match";
}

TEST_F(RoadTest, PickupsHangOnThePenguinsWay) {
  Open();
  Kick();
  const auto road = ObstacleManager::Instance();
  std::map<ObstacleType, int> hung, onWay;
  for (int i = 0; i < 60 * 60 && Is(LevelState::Flying); ++i) {
    while (!road->ExistedMoney().empty()) road->RemoveObstacle(*road->ExistedMoney().back());
    world_.Step();
    const auto& way = Penguin().PredictedCharacterPositions();
    for (const auto& pickup : road->ExistedMoney()) {
      const float y = pickup->GetNode().WorldPosition().y;
      ++hung[pickup->Kind()];
      // On the way means that some predicted point is at the same height, to within 0.1; x is not
      // compared.
      onWay[pickup->Kind()] += std::ranges::any_of(way, [=](Vec2 point) { return std::abs(point.y - y) < 0.1f; });
    }
  }
  for (const ObstacleType kind : {ObstacleType::Coin, ObstacleType::Gem}) {
    EXPECT_GT(hung[kind], 50) << NameOf(kind);
    EXPECT_GT(onWay[kind], 8) << NameOf(kind);  // the others hang where it will never be
  }
}

TEST_F(RoadTest, ABatChosenInTheMenuCountsFromTheNextThrowOn) {
  auto& bats = services_.Get<IPurchasableBitService>();
  services_.Set<IPurchasableBitService, IBitService>(bats);
  Detach(services_.Get<IBitProvider>().Initialize());
  Detach(bats.Initialize());
  Open();
  auto& ground = *TheLevel().CurrentBackground()->GetNode().GetInChildren<Ground>();
  // Asks the ground what it makes of one fixed fall, so that the answers before and after a change
  // of bat can be compared.
  const auto bounce = [&] { return ground.RecalculateFlyingVelocity({-2000, -2000}, {}).velocity.Length(); };
  const float usualSpeed = Penguin().TargetMaxXVelocity(), usualBounce = bounce();
  bats.SetCurrentBitType(BitType::Fish);
  EXPECT_FLOAT_EQ(Penguin().TargetMaxXVelocity(), usualSpeed * bats.GetBoosterMultiplier(BitBoosterType::Velocity));
  EXPECT_LT(Penguin().TargetMaxXVelocity(), usualSpeed);
  bats.SetCurrentBitType(BitType::Candy);
  EXPECT_GT(bounce(), usualBounce);
}

TEST_F(RoadTest, ABounceSkimsTheSnowAndLeavesAMark) {
  Open();
  Kick();
  // Widths come in the order of the children. A new mark adds its pieces at the end, which is why
  // its length is the last but one.
  const auto marks = [] {
    std::vector<float> widths;
    for (const auto* sprite : TheLevel()
                                  .CurrentBackground()
                                  ->GetNode()
                                  .GetInChildren<Ground>()
                                  ->GetNode()
                                  .GetAllInChildren<SpriteRenderer>())
      widths.push_back(sprite->Bounds().Width());
    return widths;
  };
  ASSERT_TRUE(StepUntil([] { return Penguin().CurrentFlyingCharacterState() == FlyingCharacterState::Flying; }));
  StepFor(0.2);  // what ended the launch leaves no length
  // Contacts made so far are left out, so the wait below ends at the next one.
  const auto bounces = Penguin().GroundCollisionXPositions().size();
  ASSERT_TRUE(StepUntil([=] {
    ObstacleManager::Instance()->ResetGeneration();  // nothing but snow
    return Penguin().GroundCollisionXPositions().size() > bounces;
  }));
  const float speed = std::abs(Penguin().FlyingVelocity().x);
  StepFor(0.2);
  const auto widths = marks();
  ASSERT_GE(widths.size(), 3);  // its start, its length and its end
  // At a speed of 2000 this allows 20 to 220, the way made in 0.01 to 0.11 seconds.
  EXPECT_NEAR(widths[widths.size() - 2], speed * 0.06f, speed * 0.05f);
}

TEST_F(RoadTest, AfterAWipeNewMarksAreRed) {
  Open();
  auto& ground = *TheLevel().CurrentBackground()->GetNode().GetInChildren<Ground>();
  auto& surface = *ground.GetNode().GetInChildren<Collider>();
  auto& penguin = *Penguin().GetNode().GetInChildren<CapsuleCollider>();
  const auto looks = [&] {
    std::set<const Texture*> looks;
    for (const auto* tile : ground.GetNode().GetAllInChildren<SpriteRenderer>()) looks.insert(tile->texture.Get());
    return looks;
  };
  ground.StartDrawing({0, 0});
  const auto snow = looks();
  // The penguin leaves the ground before the wipe, so what is drawn at -500 is a new mark.
  ground.CollideExit({surface, penguin, false});
  FlyingCharacter::OnWipeStart.Raise();
  EXPECT_EQ(looks(), snow) << "those that are drawn stay as they are";
  ground.StartDrawing({-500, 0});
  // The old mark keeps its textures, and the new one adds exactly one that was not there before.
  EXPECT_EQ(looks().size(), snow.size() + 1);
}
}  // namespace

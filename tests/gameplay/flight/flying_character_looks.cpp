/*
 * Checks what can be seen of the flying character: its animations, the magnet and shield on it,
 * its stretch after a kick and its trail. The fixture puts one flyer into a world of its own, and
 * the tests drive it by direct calls or by static events such as Booster::StateChanged. Time
 * passes only when a test asks for it, through Wait or UpdateFlyingCharacter, so delays can be
 * checked to within a few steps.
 */
#include "engine/math/random.h"
#include "engine/scene/services.h"
#include "engine/scene/template.h"
#include "engine/scene/world.h"
#include "gameplay/flight/flyer/flying_character.h"
#include "gameplay/level/level.h"

using AnimationType = FlyingCharacterAnimationType;

namespace {
class FlyerLooksTest : public testing::Test {
 protected:
  FlyerLooksTest() { flyer_.InitFlyingCharacter(false); }
  // Rounds to whole steps of a sixtieth: Wait(3.5) makes 210 steps, Wait(0.05) three, and anything
  // under half a step none.
  void Wait(double seconds) {
    for (int i = 0; i < std::lround(seconds * 60); ++i) world_.Step();
  }
  Services services_;
  World world_{services_};
  // Members are set up in the order they are declared, so this must stay below world_, and
  // animations_ below this.
  FlyingCharacter& flyer_ =
      *world_.Instantiate(*Asset<Template>("templates/gameplay/flyer.json")).Get<FlyingCharacter>();
  FlyingCharacterAnimationCache& animations_ = flyer_.Animations();
};
}  // namespace

TEST_F(FlyerLooksTest, EveryAnimationOfTheGameHasItsClip) {
  for (const AnimationType type : ValuesOf<AnimationType>()) {
    if (type == AnimationType::None) continue;
    animations_.SetAnimation(type, true);
    EXPECT_EQ(animations_.CurrentAnimation(), type) << NameOf(type);
  }
}

TEST_F(FlyerLooksTest, NeverFliesTheSameWayTwiceInARow) {
  animations_.SetAnimation(AnimationType::Fly, true);
  std::set<AnimationType> seen;
  // The draws are random, so it takes many to see all four kinds; the set comparison below also
  // fails if a fifth turns up.
  for (int i = 0; i < 200; ++i) {
    const AnimationType before = animations_.CurrentAnimation();
    animations_.PlayRandomFlyAnimation(false, false);
    EXPECT_NE(animations_.CurrentAnimation(), before);
    seen.insert(animations_.CurrentAnimation());
  }
  EXPECT_EQ(seen, (std::set{AnimationType::Fly, AnimationType::FlyCentrifuge, AnimationType::FlySuperman,
                            AnimationType::FlySexy}));
  animations_.SetAnimation(AnimationType::FlyAss, true);
  for (int i = 0; i < 20; ++i) animations_.PlayRandomFlyAnimation(false, true);
  EXPECT_TRUE(animations_.CurrentAnimation() == AnimationType::FlyAss ||
              animations_.CurrentAnimation() == AnimationType::FlyAssSway)
      << "rear first it stays";
}

TEST_F(FlyerLooksTest, ItIsBoredAfterThreeRoundsAndTheBearJoinsItsDances) {
  int dances = 0, seenDances = 0, specials = 0;
  const auto joined =
      FlyingCharacterAnimationCache::OnSynchronizedAnimationStart.Subscribe([&](AnimationType) { ++dances; });
  Wait(3.5);
  EXPECT_EQ(animations_.CurrentAnimation(), AnimationType::Idle);
  AnimationType last = AnimationType::Idle;
  for (int i = 0; i < 60 * 400; ++i) {
    Wait(1 / 60.);
    const AnimationType now = animations_.CurrentAnimation();
    // exchange hands back the previous animation while it stores the new one, so a clip that lasts
    // many steps is counted once, when it starts.
    if (now == std::exchange(last, now)) continue;
    specials += now != AnimationType::Idle;
    seenDances += IsSynchronized(now);
  }
  EXPECT_GT(specials, 30);
  EXPECT_GT(dances, 0);
  EXPECT_EQ(dances, seenDances);
}

TEST_F(FlyerLooksTest, RejoicesOnceAfterANewRecord) {
  Level::OnBestScoreLineReached.Raise();
  flyer_.SetCharacterPositionAndFinishHim({});
  // The list offers nothing but IdleClap, so IdleHappy can only come from the record. The second
  // call shows that the joy is used up, and the third that the animation just played is left out,
  // which leaves None.
  FlyingCharacterAnimationCache::AnimationInfos infos{{AnimationType::IdleClap, 1000}};
  EXPECT_EQ(animations_.CalculateNextAnimation(infos, AnimationType::None), AnimationType::IdleHappy);
  EXPECT_EQ(animations_.CalculateNextAnimation(infos, AnimationType::None), AnimationType::IdleClap);
  EXPECT_EQ(animations_.CalculateNextAnimation(infos, AnimationType::IdleClap), AnimationType::None);
}

TEST_F(FlyerLooksTest, MagnetAndShieldLeaveOnTheirOwn) {
  const auto isSeen = [&](const char* path) { return flyer_.GetNode().Find(path)->IsActive(); };
  Booster::StateChanged.Raise(BoosterType::Magnet, BoosterState::Active);
  Booster::StateChanged.Raise(BoosterType::Shield, BoosterState::Active);
  Wait(0.1);
  Booster::StateChanged.Raise(BoosterType::Magnet, BoosterState::Available);
  Wait(0.5);
  Booster::StateChanged.Raise(BoosterType::Shield, BoosterState::Available);
  Booster::StateChanged.Raise(BoosterType::Shield, BoosterState::Active);
  // The magnet still shows 0.9 seconds after it ended, and is gone at 1.1 seconds.
  Wait(0.4);
  EXPECT_TRUE(isSeen("Body/Magnet"));
  Wait(0.2);
  EXPECT_FALSE(isSeen("Body/Magnet"));
  // The shield came back at the moment it ended, so 1.6 seconds later the farewell of the old one
  // must not have hidden the new one.
  Wait(1);
  EXPECT_TRUE(isSeen("Shield"));
}

TEST_F(FlyerLooksTest, StretchesAfterAKickAndRegainsItsShape) {
  const auto scale = [&] { return flyer_.Animations().Body().GetNode().Scale(); };
  flyer_.Jump({});
  flyer_.TryKick({-4000, 3000});
  const auto fly = [&](int steps) {
    for (int i = 0; i < steps; ++i) flyer_.UpdateFlyingCharacter(1.f / 60);
  };
  fly(6);
  EXPECT_GT(scale().x, 1.1f);
  EXPECT_LT(scale().y, 0.95f);
  // After 26 steps, about 0.43 seconds, the scale has to be exactly one again, not merely close.
  fly(20);
  EXPECT_EQ(scale(), Vec2(1, 1));
}

TEST_F(FlyerLooksTest, LeavesAWakeInTheAirAgainAfterADashAndARevive) {
  const auto wake = [&] {
    animations_.SetAnimation(AnimationType::Fly, true);  // others bring hearts and stars
    Wait(0.05);
    const auto isSeen = [&](const char* path) {
      const Node* trail = flyer_.GetNode().Find(path);
      return trail && trail->IsActive();
    };
    return isSeen("Middle/TrailAir") || isSeen("Middle/TrailAirFast");
  };
  flyer_.Jump({});
  flyer_.TryKick({-2000, 3000});
  EXPECT_TRUE(wake());
  flyer_.StartAbility();
  EXPECT_FALSE(wake());
  flyer_.StopAbility();
  EXPECT_TRUE(wake());

  // The same flyer starts afresh, this time at -9000 instead of -2000, and has no air trail until
  // it is revived at the lower speed.
  flyer_.InitFlyingCharacter(false);
  flyer_.Jump({});
  flyer_.TryKick({-9000, 3000});  // it burns
  EXPECT_FALSE(wake());
  flyer_.SetCharacterPositionAndFinishHim({});
  flyer_.Revive({-2000, 3000});
  EXPECT_TRUE(wake());
}

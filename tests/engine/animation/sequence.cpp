#include "engine/animation/sequence.h"

#include "engine/scene/services.h"
#include "engine/scene/world.h"

namespace {
class SequenceTest : public testing::Test {
 protected:
  void Steps(int count) {
    while (count-- > 0) world_.Step();
  }
  Tween Move(float& value, float target, double duration) {
    return Tween::To<float>([&value] { return value; }, [&value](float v) { value = v; }, target, duration);
  }
  std::function<void()> Say(const std::string& what) {
    return [this, what] { told_ += what; };
  }
  Services services_;
  World world_{services_};
  Node& owner_ = world_.Root().AddChild("owner");
  std::string told_;
};

TEST_F(SequenceTest, RunsOneAfterTheOtherAndTogether) {
  float x = 10, y = 0;
  Sequence sequence(owner_);
  sequence.AppendCallback(Say("a")).Append(Move(x, 20, 0.1)).Join(Move(y, 1, 0.2)).AppendCallback(Say("b"));
  sequence.AppendInterval(0.1).Append(Move(x, 0, 0.1)).AppendCallback(Say("c")).InsertCallback(0.05, Say("i"));
  sequence.OnComplete(Say("!"));
  sequence.Play();
  Steps(6);
  EXPECT_FLOAT_EQ(x, 20);  // 0.1 s are six steps
  EXPECT_FLOAT_EQ(y, 0.5f);
  EXPECT_EQ(told_, "ai");
  Steps(6);
  EXPECT_EQ(told_, "aib");
  Steps(11);
  EXPECT_TRUE(sequence.IsPlaying());
  Steps(1);
  EXPECT_FALSE(sequence.IsPlaying());
  EXPECT_FLOAT_EQ(x, 0);
  EXPECT_EQ(told_, "aibc!");

  told_.clear();
  sequence.PlayBackwards();
  Steps(24);
  EXPECT_FLOAT_EQ(x, 10);
  EXPECT_FLOAT_EQ(y, 0);
  EXPECT_EQ(told_, "cbia!");
}

TEST_F(SequenceTest, LoopsAndYoyosTellEachPassOnce) {
  float x = 0;
  Sequence sequence(owner_);
  sequence.Append(Move(x, 1, 0.1)).AppendCallback(Say("e")).SetLoops(3, true).OnComplete(Say("!"));
  sequence.Play();
  Steps(3);
  EXPECT_FLOAT_EQ(x, 0.5f);
  Steps(6);
  EXPECT_FLOAT_EQ(x, 0.5f);
  Steps(9);
  EXPECT_FLOAT_EQ(x, 1);
  EXPECT_EQ(told_, "eee!");

  told_.clear();
  Sequence quick(owner_);  // a step jumps over several passes
  quick.AppendCallback(Say("q")).AppendInterval(0.004).SetLoops(Sequence::kForever);
  quick.Play();
  Steps(12);
  EXPECT_EQ(told_.size(), 50u);  // 0.2 s / 0.004 s
  quick.Kill();
  Steps(1);
  EXPECT_EQ(told_.size(), 50u);
}

TEST_F(SequenceTest, EndsWithItsOwnerAndMayBeKilledFromWithin) {
  float x = 0;
  Sequence killed(owner_), orphan(owner_);
  killed.AppendCallback([&] { killed.Kill(); }).AppendCallback(Say("never")).OnComplete(Say("never"));
  orphan.Append(Move(x, 1, 1));
  killed.Play();
  orphan.Play();
  Steps(1);
  const float before = x;
  owner_.Destroy();
  EXPECT_FALSE(orphan.IsPlaying());
  Steps(2);
  EXPECT_TRUE(x == before && before > 0 && told_.empty());
}

TEST_F(SequenceTest, RunsOnTheTimeItWasGiven) {
  float x = 0, y = 0;
  Sequence scaled(owner_), unscaled(owner_);
  scaled.Append(Move(x, 1, 1)).Play();
  unscaled.Append(Move(y, 1, 1)).SetUnscaled().Play();
  Clock::Main().SetBaseScale(0.5f);
  Steps(30);
  EXPECT_NEAR(x, 0.25f, 1e-4);
  EXPECT_NEAR(y, 0.5f, 1e-4);
}

TEST(Ease, GoesFromZeroToOne) {
  for (const Ease ease : ValuesOf<Ease>()) {
    EXPECT_NEAR(Eased(ease, 0), 0, 1e-5) << NameOf(ease);
    EXPECT_NEAR(Eased(ease, 1), 1, 1e-5) << NameOf(ease);
    const auto curve = Curve::FromText(NameOf(ease));
    if (ease != Ease::step) EXPECT_NEAR(curve(0.37f), Eased(ease, 0.37f), 0.02) << NameOf(ease);
  }
  EXPECT_NEAR(Eased(Ease::quadInOut, 0.25f), 0.125f, 1e-6);
  EXPECT_GT(Eased(Ease::backOut, 0.7f), 1);
}

TEST(Curve, GoesThroughItsKeysWithTheirSlopes) {
  const Curve curve({{1, 2, 0, 3}, {2, 4, -1, 0}});
  EXPECT_FLOAT_EQ(curve(0), 2);
  EXPECT_FLOAT_EQ(curve(5), 4);
  EXPECT_NEAR((curve(1.001f) - curve(1)) / 0.001f, 3, 0.02);
  EXPECT_NEAR((curve(2) - curve(1.999f)) / 0.001f, -1, 0.02);
  EXPECT_FLOAT_EQ(Curve::Line(0, 5, 10, 25)(3), 11);
  EXPECT_FLOAT_EQ(Curve()(3), 0);
}
}  // namespace

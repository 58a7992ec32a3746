/*
 * Runs sequences of tweens, pauses and callbacks step by step and compares values and the order of
 * callbacks with a timeline worked out by hand. A step is a sixtieth of a second, so 0.1 s are six
 * steps. Callbacks append letters to told_, which makes both their order and any repetition
 * visible. Sequences belong to owner_ and end with it. The last tests cover the eases and curves
 * that shape a tween.
 */
#include "engine/animation/sequence.h"

#include "engine/reflect/json.h"
#include "engine/scene/services.h"
#include "engine/scene/world.h"

namespace {
class SequenceTest : public testing::Test {
 protected:
  void Steps(int count) {
    while (count-- > 0) world_.Step();
  }
  // Holds the value by reference, so the variable has to outlive the sequence's last step.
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
  // Append starts where the longest part so far ends, Join together with the part before. So a is
  // at 0, x runs to 0.1, y to 0.2, b is at 0.2, the way back of x lasts from 0.3 to 0.4 and c ends
  // it: 24 steps.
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
  // Callbacks come in reverse, values return to their start, and completion is told at this end
  // too.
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
  // Nine steps are one pass and a half, so x is halfway back. The third pass goes forward again
  // and ends at 1.
  Steps(6);
  EXPECT_FLOAT_EQ(x, 0.5f);
  Steps(9);
  EXPECT_FLOAT_EQ(x, 1);
  EXPECT_EQ(told_, "eee!");

  told_.clear();
  Sequence quick(owner_);  // a step jumps over several passes
  quick.AppendCallback(Say("q")).AppendInterval(0.004).SetLoops(Sequence::kForever);
  quick.Play();
  // One step of about 16.7 ms covers more than four passes of 4 ms, and none of their callbacks
  // may be lost.
  Steps(12);
  EXPECT_EQ(told_.size(), 50u);  // 0.2 s / 0.004 s
  quick.Kill();
  Steps(1);
  EXPECT_EQ(told_.size(), 50u);
}

TEST_F(SequenceTest, EndsWithItsOwnerAndMayBeKilledFromWithin) {
  float x = 0;
  Sequence killed(owner_), orphan(owner_);
  // Killing skips both the callbacks still to come and OnComplete.
  killed.AppendCallback([&] { killed.Kill(); }).AppendCallback(Say("never")).OnComplete(Say("never"));
  orphan.Append(Move(x, 1, 1));
  killed.Play();
  orphan.Play();
  Steps(1);
  const float before = x;
  owner_.Destroy();
  EXPECT_FALSE(orphan.IsPlaying());
  Steps(2);
  // That before is above 0 shows the tween had really begun.
  EXPECT_TRUE(x == before && before > 0 && told_.empty());
}

TEST_F(SequenceTest, CallbacksMaySendItElsewhere) {
  int rounds = 0;
  Sequence again(owner_), back(owner_), grown(owner_);
  // The pause is shorter than a step. A restart drops the rest of the step, so five steps make
  // five rounds; carrying it over would make eight.
  again.AppendInterval(0.01).AppendCallback([&] {
    ++rounds;
    again.Restart();
  });
  back.AppendCallback(Say("a")).AppendInterval(0.1).AppendCallback([&] {
    told_ += "b";
    back.PlayBackwards();
  });
  grown.AppendCallback([&, text = std::string(100, 'g')] {  // its own place must not move meanwhile
    for (int i = 0; i < 20; ++i) grown.AppendCallback([] {});
    EXPECT_EQ(text, std::string(100, 'g'));
    grown.Kill();
  });
  again.Play();
  grown.Play();
  Steps(5);
  EXPECT_EQ(rounds, 5);
  again.Kill();

  back.Play();
  Steps(6);
  EXPECT_EQ(told_, "ab");
  // Just turned round, it must not tell b again, and a lies one more step away.
  Steps(5);
  EXPECT_EQ(told_, "ab");
  EXPECT_TRUE(back.IsPlaying());
}

TEST_F(SequenceTest, StopsAtOnceWhenACallbackDestroysItsOwner) {
  Sequence sequence(owner_);
  sequence.AppendCallback([&] { owner_.Destroy(); }).AppendCallback(Say("never")).OnComplete(Say("never"));
  sequence.Play();
  Steps(2);
  EXPECT_EQ(told_, "");
}

TEST_F(SequenceTest, ARestartAndANewLoopFindTheFirstValues) {
  float x = 1, y = 5;
  Sequence sequence(owner_);
  sequence.Append(Move(x, 2, 0.1)).Append(Move(y, 6, 0.1)).SetLoops(2);
  sequence.Play();
  // A pass takes 12 steps, so this is three steps into the second: x starts again from 1 and y is
  // back at 5.
  Steps(15);
  EXPECT_FLOAT_EQ(x, 1.5f);
  EXPECT_FLOAT_EQ(y, 5);
  Steps(9);
  EXPECT_TRUE(sequence.IsOver());
  x = 7;  // what it has let go of is no longer its own
  Steps(1);
  EXPECT_FLOAT_EQ(x, 7);
  // Starts from the remembered 1, not from the 7 set in between.
  sequence.Restart();
  Steps(3);
  EXPECT_FLOAT_EQ(x, 1.5f);
  EXPECT_FLOAT_EQ(y, 5);
}

TEST_F(SequenceTest, PlayedAtItsEndOrWhileTimeStandsStillItRepeatsNothing) {
  float x = 0;
  Sequence sequence(owner_);
  sequence.AppendCallback(Say("a")).Append(Move(x, 1, 0.1));
  sequence.Play();
  Clock::Main().SetBaseScale(0);
  // While time stands still, not even the callback at 0 is told.
  Steps(3);
  EXPECT_EQ(told_, "");
  Clock::Main().SetBaseScale(1e-6f);  // an ease through zero passes by there
  Steps(3);
  Clock::Main().SetBaseScale(1);
  Steps(7);
  sequence.Play();
  Steps(2);
  EXPECT_EQ(told_, "a");
  EXPECT_FLOAT_EQ(x, 1);
}

TEST_F(SequenceTest, CompletesAtOnceAndRunsAtAnySpeed) {
  float x = 0;
  Sequence endless(owner_), fast(owner_);
  endless.AppendCallback(Say("a")).Append(Move(x, 1, 1)).AppendCallback(Say("b")).OnComplete(Say("!"));
  endless.SetLoops(Sequence::kForever).Play();
  Steps(70);
  // Seventy steps have told aba. Complete finishes the running pass, with b and the end, even
  // though the loops are endless; a second call adds nothing.
  endless.Complete();
  endless.Complete();
  EXPECT_EQ(told_, "abab!");
  EXPECT_FLOAT_EQ(x, 1);
  fast.Append(Move(x, 3, 1)).SetSpeed(2).Play();
  // A quarter of a second at double speed is half the way from 1 to 3.
  Steps(15);
  EXPECT_NEAR(x, 2, 1e-5);
}

// Takes both by value, so that they live as long as the waiting task. The copy follows the same
// run as the caller's sequence.
Task<> TellTheEnd(Sequence sequence, Ref<Node> owner) {
  co_await sequence.Ended();
  owner->name = "ended";
}
TEST_F(SequenceTest, ATaskWaitsForItsEndNotForAPause) {
  Sequence sequence(owner_);
  sequence.AppendInterval(0.1).Play();
  const auto task = TellTheEnd(sequence, &owner_);
  Steps(2);
  sequence.Pause();
  Steps(10);
  EXPECT_EQ(owner_.name, "owner");
  sequence.Play();
  // Two and four steps make up the 0.1 s, the pause not counted; the task goes on one step later.
  Steps(4);
  EXPECT_EQ(owner_.name, "owner");
  Steps(1);
  EXPECT_EQ(owner_.name, "ended");
}

TEST_F(SequenceTest, RunsOnTheTimeItWasGiven) {
  float x = 0, y = 0;
  Sequence scaled(owner_), unscaled(owner_);
  scaled.Append(Move(x, 1, 1)).Play();
  unscaled.Append(Move(y, 1, 1)).SetUnscaled().Play();
  Clock::Main().SetBaseScale(0.5f);
  // Half a second passes, of which the scaled one sees half. The scale applies although it was set
  // after Play.
  Steps(30);
  EXPECT_NEAR(x, 0.25f, 1e-4);
  EXPECT_NEAR(y, 0.5f, 1e-4);
}

TEST(Ease, GoesFromZeroToOne) {
  for (const Ease ease : ValuesOf<Ease>()) {
    EXPECT_NEAR(Eased(ease, 0), 0, 1e-5) << NameOf(ease);
    EXPECT_NEAR(Eased(ease, 1), 1, 1e-5) << NameOf(ease);
    // A curve made from an ease's name only approximates it, hence the wider tolerance.
    const auto curve = Curve::FromText(NameOf(ease));
    for (float t = 0; t <= 1; t += 0.01f) EXPECT_NEAR(curve(t), Eased(ease, t), 2e-3) << NameOf(ease) << " " << t;
  }
  EXPECT_NEAR(Eased(Ease::quadInOut, 0.25f), 0.125f, 1e-6);
  EXPECT_GT(Eased(Ease::backOut, 0.7f), 1);
}

TEST(Curve, GoesThroughItsKeysWithTheirSlopes) {
  // A key is time, value, slope before and slope after. Outside the keys the first or last value
  // holds.
  const Curve curve({{1, 2, 0, 3}, {2, 4, -1, 0}});
  EXPECT_FLOAT_EQ(curve(0), 2);
  EXPECT_FLOAT_EQ(curve(5), 4);
  EXPECT_NEAR((curve(1.001f) - curve(1)) / 0.001f, 3, 0.02);
  EXPECT_NEAR((curve(2) - curve(1.999f)) / 0.001f, -1, 0.02);
  // 5 + 3 * (25 - 5) / 10 = 11.
  EXPECT_FLOAT_EQ(Curve::Line(0, 5, 10, 25)(3), 11);
  EXPECT_FLOAT_EQ(Curve()(3), 0);
}

struct Jump {
  Curve up, down;
  REFLECT(Jump, up, down)
};
TEST(Curve, IsAuthoredByEaseOrByKeys) {
  JsonSource source{"jump.json"};
  const auto jump = FromJson<Jump>(R"({"up": "quadIn", "down": {"keys": [[0, 1, 0, 0], [2, 3, 0, 0]]}})", source);
  source.ThrowProblems();
  EXPECT_NEAR(jump.up(0.5f), 0.25f, 1e-3);
  // Halfway between two flat keys the curve is halfway between 1 and 3.
  EXPECT_FLOAT_EQ(jump.down(1), 2);
  // Keys must run forwards in time. The mistake is collected in the source instead of thrown, and
  // leaving out up is not counted as one.
  FromJson<Jump>(R"({"down": {"keys": [[1, 0, 0, 0], [0, 0, 0, 0]]}})", source);
  EXPECT_EQ(source.problems.size(), 1u);
}
}  // namespace

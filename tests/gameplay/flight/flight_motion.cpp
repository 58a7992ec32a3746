/*
 * Checks the arithmetic of flight without a world: FlyingBody moves step by step, SpeedCap brings
 * a fast bounce back to its limit, and FreeFlight predicts the path in advance. Expected values
 * come from closed formulas or from flying the same path in very small steps. Flight goes to the
 * left, so a faster flyer has a smaller x velocity.
 */
#include "gameplay/flight/flyer/flight_motion.h"

namespace {
constexpr float kStep = 1.f / 60;
}

// Using only the velocity at the start of each step would put the ten-step flight 150 units too
// high, so Advance has to account for the change within the step.
TEST(FlyingBody, FliesTheParabolaWhateverTheStep) {
  for (const int steps : {10, 60, 240}) {
    FlyingBody body;
    body.velocity = {-2000, 1500};
    Vec2 position;
    for (int i = 0; i < steps; ++i) position += body.Advance(1.f / static_cast<float>(steps), -3000);
    EXPECT_NEAR(position.x, -2000, 0.5) << steps;
    EXPECT_NEAR(position.y, 1500 - 3000 / 2, 0.5) << steps;
    EXPECT_NEAR(body.velocity.y, 1500 - 3000, 0.5) << steps;
  }
}

TEST(FlyingBody, KeepsItsHeightWhileTheVerticalSpeedEases) {
  FlyingBody body;
  body.velocity = {-1000, -600};
  body.EaseYVelocity(1400, 0.1f);
  EXPECT_EQ(body.ComingYVelocity(), 1400);
  Vec2 position;
  int steps = 0;
  for (; body.IsYMoveFreeze(); ++steps) position += body.Advance(kStep, -3000);
  // Six steps of 1/60 s make up the 0.1 s, and gravity must not touch the height or the final 1400
  // in that time.
  EXPECT_EQ(steps, 6);
  EXPECT_EQ(position.y, 0);
  EXPECT_NEAR(position.x, -100, 0.1);
  EXPECT_EQ(body.velocity.y, 1400);
}

TEST(SpeedCap, AFasterBounceComesBackToItInTimeAndASlowerOneKeepsItsSpeed) {
  SpeedCap cap(-2500, 0.5f);
  cap.Watch(-4500);
  const float expected = cap.Distance(-4500, 2);
  // Half a second of easing from 4500 to 2500 averages 3500, and the remaining 1.5 s run at 2500:
  // 5500 units in all.
  EXPECT_NEAR(expected, -(3500 * 0.5 + 2500 * 1.5), 1);
  float x = -4500, way = 0;
  for (int i = 0; i < 120; ++i) {
    if (i == 15) {
      EXPECT_NEAR(x, -3500, 70);
    }
    if (i >= 31) {
      EXPECT_EQ(x, -2500);
    }
    way += x * kStep;
    x = cap.Eased(x, kStep);
  }
  EXPECT_NEAR(way, expected, 60);

  cap.Watch(-2000);
  EXPECT_EQ(cap.Eased(-2000, kStep), -2000);
  EXPECT_EQ(cap.Distance(-2000, 3), -6000);
  cap.decreaseTime = 0;  // at once
  cap.Watch(-4000);
  EXPECT_EQ(cap.Distance(-4000, 1), -2500);
  EXPECT_EQ(cap.Eased(-4000, kStep), -2500);
}

TEST(FreeFlight, PredictsTheWayThatIsFlown) {
  const struct {
    Vec2 from, velocity;
  } cases[] = {{{0, 500}, {-3000, 2200}}, {{-900, 0}, {-1500, 900}}, {{0, 1800}, {-2600, -700}}, {{0, 400}, {-800, 0}}};
  for (const auto& [from, velocity] : cases) {
    std::vector<Vec2> positions;
    // No bounce was watched by this cap, so even -3000 must stay as it is, just as the body below
    // is flown without easing.
    FreeFlight{from, velocity, -3000, -3500}.Predict(SpeedCap(-2500, 1), positions);
    FlyingBody body;
    body.velocity = velocity;
    Vec2 position = from;
    std::size_t next = 0;
    constexpr int kFine = 1000;  // steps a second
    for (int i = 0; position.y >= 0 && i < 10 * kFine; ++i) {
      if (i % (kFine / 10) == 0) {
        // The last position is the landing, which does not fall on a tenth of a second, so it is
        // left out here and compared after the loop.
        ASSERT_LT(next, positions.size() - 1);
        EXPECT_NEAR(Distance(position, positions[next]), 0, 5) << from.y << " " << velocity.y << " " << next;
        ++next;
      }
      position += body.Advance(1.f / kFine, body.velocity.y > 0 ? -3000.f : -3500.f);
    }
    EXPECT_NEAR(Distance(position, positions.back()), 0, 8) << from.y << " " << velocity.y;
    EXPECT_EQ(positions.size(), next + 1);
  }
  std::vector<Vec2> positions;
  FreeFlight{{-70, 0}, {-2000, 0}, -3000, -3500}.Predict(SpeedCap(), positions);
  EXPECT_EQ(positions, std::vector<Vec2>{Vec2(-70, 0)});
}

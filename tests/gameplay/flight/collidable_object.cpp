/*
 * Checks the velocity that a collidable gives back to whatever hits it, and the contact point
 * worked out when no cast supplies one. Rock adds nothing to CollidableObject, so the bounces are
 * those of the base class, with limits and curves read from a template. Velocities are given as
 * angle and length, and the flight goes to the left, so 180 degrees is straight ahead.
 */
#include "gameplay/flight/collidables/collidable_object.h"

#include "engine/scene/services.h"
#include "engine/scene/template.h"
#include "engine/scene/world.h"

namespace {
class Rock : public CollidableObject {
 public:
  REFLECT(Rock)
};
Vec2 Polar(float degrees, float length) { return Vec2{length, 0}.Turned(degrees); }
}  // namespace
template struct Registered<Rock>;

TEST(CollidableObject, BouncesOnwardAtTheAngleOfTheDescent) {
  Services services;
  World world(services);
  // Curved falls in a straight line from 2 to 1 between its limits: 2000 lies halfway from 1000 to
  // 3000, so it is multiplied by 1.5 and leaves at 3000. Speeds outside the limits take the factor
  // of the nearer end. Narrow has no span to divide by and must take the factor at 0, which is
  // 0.5.
  const Template rocks("rocks", R"({"name": "Rocks", "children": [
      {"name": "Plain", "components": [{"type": "Rock", "yVelocityChangeDuration": 0.2}]},
      {"name": "Curved", "components": [{"type": "Rock", "minVelocity": 1000, "maxVelocity": 3000,
                                         "velocityCurve": {"keys": [[0, 2, -1, -1], [1, 1, -1, -1]]}}]},
      {"name": "Narrow", "components": [{"type": "Rock", "minVelocity": 500, "maxVelocity": 500, "velocityCurve":
                                         {"keys": [[0, 0.5, 0, 0], [1, 9, 0, 0]]}}]}]})");
  Node& node = world.Instantiate(rocks);  // no step has passed: the limits must be there already
  // A descent of 40 degrees leaves at 40, but the angle is held between 10 and 80: 5 becomes 10,
  // and 85 becomes 80.
  const struct {
    const char* rock;
    Vec2 in, out;
  } cases[] = {{"Plain", Polar(180 + 40, 1000), Polar(180 - 40, 1000)},
               {"Plain", Polar(180 + 5, 1000), Polar(180 - 10, 1000)},
               {"Plain", Polar(180 + 85, 1000), Polar(180 - 80, 1000)},
               {"Plain", Polar(-45, 1000), Polar(180 - 80, 1000)},  // also when it came from ahead
               {"Plain", {-800, 300}, {-800, 300}},                 // it rises already
               {"Plain", {-800, 0}, {-800, 0}},
               {"Curved", Polar(180 + 45, 500), Polar(180 - 45, 1000)},
               {"Curved", Polar(180 + 45, 2000), Polar(180 - 45, 3000)},
               {"Curved", Polar(180 + 45, 5000), Polar(180 - 45, 5000)},
               {"Narrow", Polar(180 + 45, 1000), Polar(180 - 45, 500)}};
  for (const auto& [rock, in, out] : cases) {
    const Bounce bounce = node.Find(rock)->Get<CollidableObject>()->RecalculateFlyingVelocity(in, {});
    EXPECT_NEAR(Distance(bounce.velocity, out), 0, 0.1) << rock << " " << in.x << " " << in.y;
    EXPECT_EQ(bounce.yVelocityChangeDuration, rock == std::string("Plain") ? 0.2f : -1.f);
  }
}

TEST(CustomCollision2D, WithoutACastThePointLiesBetweenTheTwo) {
  Services services;
  World world(services);
  const auto add = [&](Vec2 position) -> Collider& {
    Node& node = world.Root().AddChild("ball");
    node.SetPosition(position);
    return node.Add<CircleCollider>();
  };
  Collider &flyer = add({0, 0}), &apart = add({300, 0}), &overlapping = add({40, 60});
  EXPECT_NEAR(Distance(CustomCollision2D(apart, flyer, false).point, {250, 0}), 0, 0.01);
  // The centres are only about 72 apart here, so the point is halfway between them instead of on
  // the edge of the one that was hit.
  EXPECT_NEAR(Distance(CustomCollision2D(overlapping, flyer, false).point, {20, 30}), 0, 0.01);
}

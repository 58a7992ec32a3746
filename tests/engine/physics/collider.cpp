/*
 * Checks the geometry of colliders: capsules cast along a motion, points tested for overlap, and
 * the closest points of two shapes. Most tests place colliders in a world and compare the hits
 * with values worked out by hand. One test instead compares the computed time of contact with a
 * plain search in many small steps, over random shapes. Poses are changed and queried without a
 * world step between, so the queries must follow the nodes immediately.
 */
#include "engine/physics/collider.h"

#include "engine/math/random.h"
#include "engine/scene/services.h"
#include "engine/scene/template.h"
#include "engine/scene/world.h"

namespace {
// Add puts a collider on a node of its own, and Cast returns the hits of one motion as a list.
class CastTest : public testing::Test {
 protected:
  template <class T>
  T& Add(Vec2 position, const std::function<void(T&)>& prepare = {}, float angle = 0, Vec2 scale = {1, 1}) {
    Node& node = world_.Root().AddChild("obstacle");
    node.SetLocal({position, 0, angle, scale});
    return node.Add<T>(prepare);
  }
  std::vector<CastHit> Cast(const CapsuleCast& cast, Vec2 motion, LayerMask layers = kAllLayers) {
    // Along fills the buffer it is given and returns how many hits it wrote, so the list is cut to
    // that length. More than 20 hits would not fit.
    std::vector<CastHit> hits(20);
    hits.resize(static_cast<std::size_t>(cast.Along(motion, layers, hits)));
    return hits;
  }
  Services services_;
  World world_{services_};
};

TEST_F(CastTest, MeetsEachShapeWhereGeometrySays) {
  const auto box = [](BoxCollider& b) { b.SetSize({20, 40}); };
  const auto circle = [](CircleCollider& c) { c.SetRadius(10); };
  const auto capsule = [](CapsuleCollider& c) { c.SetSize({20, 60}); };
  Add<BoxCollider>({100, 0}, box);
  Add<BoxCollider>({100, 1000}, box, 90);               // lies on its side
  // The scale makes the box 20 by 20 before it is turned, so its tip lies 10 * sqrt(2), about
  // 14.14, from the centre.
  Add<BoxCollider>({100, 2000}, box, 45, {1, 0.5f});    // a square on its tip
  Add<CircleCollider>({100, 3000}, circle, 0, {3, 1});  // the larger scale counts
  Add<CapsuleCollider>({100, 4000}, capsule);
  // The capsule cast at 5000 reaches up to 5020, which is the lowest point of this circle. They
  // touch just as the capsule passes beneath the centre, at x = 100.
  Add<CircleCollider>({100, 5030}, circle);  // met off centre
  Node& polygon = world_.Root().AddChild("polygon");
  const Template wedge(
      "wedge",
      R"({"name": "w", "components": [{"type": "PolygonCollider", "corners": [[0, -50], [50, 0], [0, 50]]}]})");
  world_.Instantiate(wedge, polygon);
  // Turned by 180 degrees the wedge points to the left, with its tip at 100 - 50 = 50.
  polygon.SetLocal({{100, 6000}, 0, 180, {1, 1}});
  const struct {
    float y, x;  // where the capsule (10 thick) touches
    Vec2 point;
  } cases[] = {
      {0, 90 - 5, {90, 0}},
      {1000, 80 - 5, {80, 1000}},
      {2000, 100 - 10 * std::sqrt(2.f) - 5, {100 - 10 * std::sqrt(2.f), 2000}},
      {3000, 70 - 5, {70, 3000}},
      {4000, 90 - 5, {90, 4000}},
      {5000, 100, {100, 5020}},
      {6000, 50 - 5, {50, 6000}},
  };
  for (const auto& [y, x, point] : cases) {
    const float halfHeight = y == 5000 ? 20.f : 5.f;
    // A height equal to the width makes the capsule a circle, except at 5000. The long motion
    // shows that nothing is jumped over.
    const auto hits = Cast({{-4000, y}, {10, 2 * halfHeight}}, {8000, 0});  // half a million units a second
    ASSERT_EQ(hits.size(), 1u) << y;
    // The fraction is a share of the whole motion. For the first box the contact at x = 85 is 4085
    // / 8000 = 0.5106.
    EXPECT_NEAR(-4000 + hits[0].fraction * 8000, x, 0.05) << y;
    EXPECT_NEAR(hits[0].point.x, point.x, 0.1) << y;
    EXPECT_NEAR(hits[0].point.y, point.y, 0.1) << y;
  }
}

TEST_F(CastTest, AnOverlapAtTheStartIsAHitAtZero) {
  Add<BoxCollider>({0, 0}, [](BoxCollider& b) { b.SetSize({200, 100}); });
  for (const Vec2 motion : {Vec2{}, Vec2{50, 0}, Vec2{-500, 300}}) {
    // The capsule spans 20 to 60 in height and the box ends at 50, so they overlap from the start.
    // The point reported lies on the top of the box, whichever way the motion goes, even for none.
    const auto hits = Cast({{10, 40}, {20, 40}}, motion);
    ASSERT_EQ(hits.size(), 1u);
    EXPECT_EQ(hits[0].fraction, 0);
    EXPECT_NEAR(hits[0].point.x, 10, 1e-3);
    EXPECT_NEAR(hits[0].point.y, 50, 1e-3);
  }
  // Here the capsule begins at 60, which is 10 above the box.
  EXPECT_TRUE(Cast({{0, 80}, {20, 40}}, {}).empty());
}

TEST_F(CastTest, NearestFirstOldestAmongEqualsAndOnlyTheChosenLayers) {
  // Made first but farthest away, so age must not outrank distance.
  const auto far = &Add<CircleCollider>({300, 0});
  const auto first = &Add<CircleCollider>({200, 0}), second = &Add<CircleCollider>({200, 0});
  const Layer ghosts = Layer::Named("Ghosts");
  const auto hidden = &Add<CircleCollider>({100, 0});
  hidden->GetNode().layer = ghosts;
  const auto order = [](const std::vector<CastHit>& hits) {
    std::vector<Collider*> colliders;
    for (const auto& hit : hits) colliders.push_back(hit.collider);
    return colliders;
  };
  const CapsuleCast cast{{-100, 0}, {10, 10}};
  EXPECT_EQ(order(Cast(cast, {1000, 0}, ~ghosts.Mask())), (std::vector<Collider*>{first, second, far}));
  EXPECT_EQ(order(Cast(cast, {1000, 0}, ghosts.Mask())), std::vector<Collider*>{hidden});
  // Too small for the four hits on the way. The nearest two must be kept, not the first two found.
  std::array<CastHit, 2> few;
  EXPECT_EQ(cast.Along({1000, 0}, kAllLayers, few), 2);
  EXPECT_TRUE(few[0].collider == hidden && few[1].collider == first);
  // Switching off and moving both take effect without a step: the circle moved to 0 is now met
  // before the others.
  first->SetEnabled(false);
  far->GetNode().SetPosition({0, 0});  // seen at once
  EXPECT_EQ(order(Cast(cast, {1000, 0})), (std::vector<Collider*>{far, hidden, second}));
}

TEST_F(CastTest, IsAsExactFarDownTheRoad) {
  // Near a million, neighbouring floats are 0.0625 apart. The tolerance of 0.01 below can be met
  // only by reckoning with differences of positions.
  Add<CircleCollider>({-1'000'064, 512});
  const auto hits = Cast({{-999'040, 512 + 59.5f}, {20, 20}}, {-2048, 0});  // grazes the top
  ASSERT_EQ(hits.size(), 1u);
  // The circle's radius of 50 and the capsule's 10 touch at a distance of 60. At 59.5 to the side,
  // sqrt(3600 - 3540.25), about 7.73, remains along the way, so contact comes after 1016.27. At
  // 60.5 to the side they miss.
  const float away = std::sqrt(60 * 60 - 59.5f * 59.5f);
  EXPECT_NEAR(hits[0].fraction * 2048, 1024 - away, 0.01);
  EXPECT_TRUE(Cast({{-999'040, 512 + 60.5f}, {20, 20}}, {-2048, 0}).empty());
}

TEST_F(CastTest, AMirroredPolygonTurnsItsOffsetToo) {
  const auto polygon = [](const std::string& corners) {
    return Template("ramp", R"({"name": "ramp", "components": [{"type": "PolygonCollider", "offset": [100, 0],
      "corners": )" + corners + "}]}");
  };
  // A corner on a straight side is fine.
  Node& ramp = world_.Instantiate(polygon("[[0, 0], [25, 0], [50, 0], [50, 50]]"));
  // The corners lie at 100 to 150 with the offset. Scaled by -2 they come to -200 to -300, and the
  // upright side is now on the left.
  ramp.SetLocal({{0, 0}, 0, 0, {-2, 1}});
  const auto& collider = *ramp.Get<PolygonCollider>();
  EXPECT_EQ(collider.Bounds(), (Rect{{-300, 0}, {-200, 50}}));
  // Undoing scale and offset gives (45, 40), below the slope, and (5, 40), above it.
  EXPECT_TRUE(collider.OverlapPoint({-290, 40}) && !collider.OverlapPoint({-210, 40}));
  // The corner at (10, 10) points inwards, and the next outline lies on a single line and has no
  // area. Both are refused when the template is made.
  EXPECT_THROW(polygon("[[0, 0], [50, 0], [10, 10], [0, 50]]"), std::exception);
  EXPECT_THROW(polygon("[[0, 0], [50, 0], [90, 0]]"), std::exception);
}

TEST_F(CastTest, TheNearestSurfacePointIsStraightOut) {
  const Shape capsule = Shape::Capsule({20, 60}, true);
  // The capsule has a radius of 10 around a core from -20 to 20. Beside the core the way out is
  // sideways; at (0, 25), beyond its end, it is straight up.
  for (const auto& [from, to] : {std::pair{Vec2{3, 5}, Vec2{10, 5}}, {{-40, -5}, {-10, -5}}, {{0, 25}, {0, 30}}}) {
    EXPECT_NEAR(Distance(NearestSurfacePoint(capsule, from), to), 0, 1e-4);
  }
  // From the centre both sides are equally near, so either sign will do.
  EXPECT_NEAR(std::abs(NearestSurfacePoint(capsule, {}).x), 10, 1e-4);
}

TEST_F(CastTest, AgreesWithManySmallSteps) {
  // A fixed seed gives the same 300 cases in each run.
  Random::Seed(5);
  const auto any = [](float size) { return Vec2{Random::Range(-size, size), Random::Range(-size, size)}; };
  int met = 0;
  for (int i = 0; i < 300; ++i) {
    const Shape shapes[] = {Shape::Box({Random::Range(5.f, 200.f), Random::Range(5.f, 200.f)}),
                            Shape::Capsule({Random::Range(5.f, 200.f), Random::Range(5.f, 200.f)}, i % 2 == 0),
                            Shape::Circle({}, Random::Range(5.f, 100.f))};
    const Shape other = shapes[i % 3].Moved(Affine::Move(any(100)) * Affine::Turn(Random::Range(0.f, 360.f)));
    const Shape moving =
        Shape::Capsule({20, 60}, true).Moved(Affine::Move(any(250)) * Affine::Turn(Random::Range(0.f, 360.f)));
    const Vec2 motion = any(600);
    constexpr int kSteps = 2000;
    int step = 0;
    // Moves the shape forward in 2000 parts until it touches. The counter ends at 2001 if it never
    // does.
    while (step <= kSteps &&
           ClosestPoints(moving.Moved(Affine::Move(motion * (static_cast<float>(step) / kSteps))), other).distance > 0)
      ++step;
    const float exact = TimeOfContact(moving, motion, other);
    if (step > kSteps) {
      // A graze may fall between two steps.
      EXPECT_TRUE(exact == kNoContact ||
                  ClosestPoints(moving.Moved(Affine::Move(motion * exact)), other).distance < 0.01f)
          << i;
    } else {
      // The search finds contact at the first step after it happened, up to 1/2000 late. Half a
      // step more allows for rounding.
      EXPECT_NEAR(exact, static_cast<float>(step) / kSteps, 1.5f / kSteps) << i;
      ++met;
    }
  }
  // Makes sure that enough of the random pairs really met.
  EXPECT_GT(met, 50);
}

TEST_F(CastTest, ClosestPointsOfTwoColliders) {
  const auto& box = Add<BoxCollider>({0, 0});
  const auto& circle = Add<CircleCollider>({200, 20}, [](CircleCollider& c) { c.SetRadius(30); });
  const auto [onBox, onCircle, distance] = ClosestPoints(box.WorldShape(), circle.WorldShape());
  // The box ends at 50 and the circle begins at 200 - 30 = 170, which leaves 120.
  EXPECT_NEAR(distance, 120, 1e-3);
  EXPECT_NEAR(onBox.x, 50, 1e-3);
  EXPECT_NEAR(onCircle.x, 170, 1e-3);
  EXPECT_NEAR(onCircle.y, 20, 1e-3);
  EXPECT_TRUE(box.OverlapPoint({49, -49}) && !box.OverlapPoint({51, 0}));
}
}  // namespace

/*
 * Runs the math helpers on small inputs whose results can be worked out by hand. Values are
 * compared exactly where the arithmetic gives round numbers, and with a tolerance for roots, hue
 * and saturation. Larger sets of cases sit in tables, and each case's text is streamed into the
 * assertion so that a failure names its row.
 */
#include "toolkit/math/bezier.h"
#include "toolkit/math/colors.h"
#include "toolkit/math/polynomials.h"
#include "toolkit/math/stack_randomizer.h"
#include "toolkit/math/vector2i.h"
#include "toolkit/math/vectors.h"

TEST(Vectors, OfTwoKinds) {
  const Vec3 space{1, 2, 3};
  const Vec2 plane{10, 20};
  // The first operand decides the type of the result: a Vec3 keeps its own z, here 3, and a Vec2
  // drops the other's.
  EXPECT_EQ(Add(space, plane), (Vec3{11, 22, 3}));
  EXPECT_EQ(Sub(space, plane), (Vec3{-9, -18, 3}));
  EXPECT_EQ(Add(plane, space), (Vec2{11, 22}));
  EXPECT_EQ(Sub(plane, space), (Vec2{9, 18}));
  EXPECT_EQ(Translate(plane, 1, 2, 3), (Vec3{11, 22, 3}));
  EXPECT_EQ(Translate(space, 1, 2, 3), (Vec3{2, 4, 6}));
  EXPECT_EQ(SetZ(FlipX(space), 0), (Vec3{-1, 2, 0}));
  EXPECT_EQ(SetX(FlipY(plane), 4), (Vec2{4, -20}));
  EXPECT_FALSE(CompareTo(space, Vec3{1, 2, 3.5f}, 0.5f)) << "nearer than epsilon, not as near";
  EXPECT_TRUE(CompareTo(space, Vec3{1, 2, 3.5f}, 0.6f));
  EXPECT_EQ(Clamp(Vec3{5, -5, 0.5f}, 0, 1), (Vec3{1, 0, 0.5f}));
  // Without a pivot the rectangle grows about its centre: (5, 10) plus and minus twice (5, 10).
  // About (0, 20) the lower y becomes 20 - 2 * 20 = -20 and the upper one stays.
  EXPECT_EQ(ScaleSizeBy(Rect{{0, 0}, {10, 20}}, 2), (Rect{{-5, -10}, {15, 30}}));
  EXPECT_EQ(ScaleSizeBy(Rect{{0, 0}, {10, 20}}, 2, {0, 20}), (Rect{{0, -20}, {20, 20}}));
}

TEST(Vector2i, ReadsWhatItWrites) {
  EXPECT_EQ((Vector2i{3, -4}.ToString()), "3  -4");
  // Two parts are needed, or the result is zero; extra spaces make no parts. A part that is no
  // number counts as 0 by itself, so the 7 of "a 7" survives.
  const std::pair<std::string_view, Vector2i> cases[] = {{"3  -4", {3, -4}}, {"", {}},      {"3", {}},
                                                         {"a 7", {0, 7}},    {"1 2 3", {}}, {" 8 9 ", {8, 9}}};
  for (const auto& [text, expected] : cases) EXPECT_EQ(Vector2i::FromString(text), expected) << text;
  EXPECT_EQ(Vector2i::Distance({1, 1}, {-2, 5}), 7);
  EXPECT_EQ(Vector2i::left + Vector2i::up, (Vector2i{-1, 1}));
}

TEST(Bezier, LeavesOutTheStart) {
  const Vec3 start{0, 0, 4}, end{8, 0, 0}, pivot{4, 8, 0};
  EXPECT_EQ(Bezier::GetLinearCurve(start, end, 4), (std::vector<Vec3>{{2, 0, 3}, {4, 0, 2}, {6, 0, 1}, {8, 0, 0}}));
  EXPECT_EQ(Bezier::GetQuadraticCurve(start, end, pivot, 2), (std::vector<Vec3>{{4, 4, 1}, end}));
  EXPECT_EQ(Bezier::GetCubicCurve(start, end, pivot, pivot, 3), Bezier::GetQuadraticCurve(start, end, pivot, 3));
  // The weights at 0.5 are 1/8, 3/8, 3/8 and 1/8, so y = 8 * 3/8 = 3 and z = 4 / 8 = 0.5.
  EXPECT_EQ(Bezier::GetCubicPoint(start, end, pivot, {4, 0, 0}, 0.5f), (Vec3{4, 3, 0.5f}));
  EXPECT_TRUE(Bezier::GetLinearCurve(start, end, 0).empty());
  EXPECT_THROW(Bezier::GetLinearCurve(start, end, -1), std::invalid_argument);
}
TEST(Bezier, BendsToTheSide) {
  const Vec3 start{0, 0, 0}, end{8, 0, 0};
  // A number instead of a pivot moves the pivot sideways from the middle: on a line of length 8,
  // 0.5 puts it 2 units to the right as seen from the start.
  EXPECT_EQ(Bezier::GetQuadraticCurve(start, end, 0.5f, 2), Bezier::GetQuadraticCurve(start, end, Vec3{4, -2, 0}, 2));
  EXPECT_EQ(Bezier::GetQuadraticCurve(start, end, 0.f, 2), Bezier::GetLinearCurve(start, end, 2));
  EXPECT_EQ(Bezier::GetQuadraticCurve(start, start, 1.f, 1), std::vector{start});
}

namespace {
// Compares in order, so the expected roots must stand as the solver returns them. The sizes are
// asserted first because the loop indexes both spans.
void ExpectRoots(std::span<const float> roots, std::span<const double> expected, const char* what) {
  ASSERT_EQ(roots.size(), expected.size()) << what;
  for (std::size_t i = 0; i < roots.size(); ++i) {
    if (std::isnan(expected[i]))
      EXPECT_TRUE(std::isnan(roots[i])) << what;
    else
      EXPECT_NEAR(roots[i], expected[i], 2e-3) << what << ", root " << i;
  }
}
}  // namespace

TEST(Polynomials, CubicRoots) {
  // Factors run from the cube down to the constant. Complex roots are left out and a repeated one
  // is listed once: x^3 - 3x + 2 = (x + 2)(x - 1)^2 gives -2 and 1. The factors of the last row
  // are inexact in float, yet its double root must neither split nor vanish.
  const struct {
    const char* what;
    std::array<float, 4> factors;
    std::vector<double> roots;
  } cases[] = {{"three", {1, -6, 11, -6}, {1, 3, 2}},
               {"a double one", {1, 0, -3, 2}, {-2, 1}},
               {"a double one below", {2, 0, -6, -4}, {2, -1}},
               {"a triple one", {1, -3, 3, -1}, {1}},
               {"one", {1, 0, 0, -8}, {2}},
               {"a double one of few digits", {1, -0.2f, -3.19f, 2.42f}, {-2, 1.1}}};
  for (const auto& [what, f, roots] : cases) ExpectRoots(CubicFunction::Solutions(f[0], f[1], f[2], f[3]), roots, what);
}

TEST(Polynomials, QuarticRoots) {
  const double none = std::nan("");
  // Unlike the cubic, four entries are expected in every row: a repeated root is repeated and a
  // complex one is NaN.
  const struct {
    const char* what;
    std::array<float, 4> factors;
    std::vector<double> roots;
  } cases[] = {
      {"even steps", {-10, 35, -50, 24}, {4, 1, 3, 2}},        {"uneven steps", {-12, 47, -72, 36}, {6, 1, 3, 2}},
      {"about zero", {0, -5, 0, 4}, {2, -2, 1, -1}},           {"two complex", {0, 0, 0, -1}, {1, -1, none, none}},
      {"all complex", {0, 0, 0, 1}, {none, none, none, none}}, {"one four times", {-4, 6, -4, 1}, {1, 1, 1, 1}}};
  for (const auto& [what, f, expected] : cases) {
    const auto roots = QuadraticFunction::Solutions(1, f[0], f[1], f[2], f[3]);
    ExpectRoots(roots, expected, what);
  }
}

TEST(StackRandomizer, TakesTurns) {
  StackRandomizer randomizer(3, 5);
  // The 5 is cut to 2, one less than the 3 indices. With the last two barred a single index
  // remains, so the fourth draw must equal the first.
  EXPECT_EQ(randomizer.StackSize(), 2u);
  const int first = randomizer.GetRandomIndex(), second = randomizer.GetRandomIndex();
  const int third = randomizer.GetRandomIndex();
  EXPECT_EQ((std::set{first, second, third}), (std::set{0, 1, 2}));
  EXPECT_EQ(randomizer.GetRandomIndex(), first);
  EXPECT_EQ(StackRandomizer(7, 1, 0).GetRandomIndex(), 7);
  EXPECT_THROW(StackRandomizer(0, 0).GetRandomIndex(), std::out_of_range);
}

TEST(Colors, InBytes) {
  const Color32 orange{255, 128, 0, 255};
  EXPECT_EQ(ToHex(orange), "#FF8000FF");
  EXPECT_EQ(ToHex(Color{2, 0.5f, -1, 1}), "#FF8000FF");
  // Alpha is the top byte here but comes last in the text. ToInt reads the same bits as signed.
  EXPECT_EQ(ToUInt(orange), 0xFFFF8000u);
  EXPECT_EQ(ToInt(orange), -32768);
  EXPECT_EQ(ToColor32(ToUInt(Color32{1, 2, 3, 4})), (Color32{1, 2, 3, 4}));
  EXPECT_EQ(Shift(Color32{250, 10, 0, 7}, 10), (Color32{255, 20, 10, 7}));
  EXPECT_EQ(SetG(orange, 7), (Color32{255, 7, 0, 255}));
  EXPECT_EQ(RandomColor32().a, 255);
}

TEST(Colors, HueSaturationBrightness) {
  // Brightness is the mean of the largest and smallest channel: (0.5 + 0.25) / 2 = 0.375. A hue of
  // -30 wraps to 330. Greys have no hue, so 0 is expected for them.
  const struct {
    Color color;
    float hue, saturation, brightness;
  } cases[] = {{{1, 0, 0}, 0, 1, 0.5f},        {{0, 1, 0}, 120, 1, 0.5f},
               {{0, 0, 1}, 240, 1, 0.5f},      {{1, 1, 1}, 0, 0, 1},
               {{0, 0, 0}, 0, 0, 0},           {{1, 0, 0.5f}, 330, 1, 0.5f},
               {{1, 0.5f, 0.5f}, 0, 1, 0.75f}, {{0.5f, 0.25f, 0.25f}, 0, 1 / 3.f, 0.375f}};
  for (const auto& [color, hue, saturation, brightness] : cases) {
    EXPECT_NEAR(GetHue(color), hue, 1e-3) << color.Hex();
    EXPECT_NEAR(GetSaturation(color), saturation, 1e-5) << color.Hex();
    EXPECT_NEAR(GetBrightness(color), brightness, 1e-5) << color.Hex();
  }
  EXPECT_EQ(Shift(Color{0.5f, 1, 0, 0.5f}, -0.25f), (Color{0.25f, 0.75f, 0, 0.5f}));
}

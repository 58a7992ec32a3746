/*
 * Answers questions of contact, distance and containment for convex shapes with rounded corners.
 * The core is TimeOfContact, which reduces two shapes to one hull of corner differences and asks
 * when a ray from the origin comes within both radii of it. ClosestPoints and Contains call it
 * without motion as their overlap test, so touching counts as overlap there too. Surface points
 * are first found on the bare edges and then pushed out by the radius.
 */
#include "engine/physics/shape.h"

namespace {
Vec2 NearestOnSegment(Vec2 a, Vec2 b, Vec2 point) {
  const Vec2 along = b - a;
  const float length = along.LengthSquared();
  // Projects onto the line and clamps to its ends. A segment of length 0 would divide by zero, so
  // it answers with its one point.
  return length > 0 ? a + along * Clamp01(Dot(point - a, along) / length) : a;
}

// The convex hull's corners, counter-clockwise, out of at most Capacity points.
template <std::size_t Capacity>
struct Hull {
  std::array<Vec2, Capacity> corners;
  int count = 0;

  // Sorts the caller's points in place and needs at least one, as size() - 1 would wrap round. One
  // pass from left to right builds the lower border, one back the upper. A corner that makes no
  // left turn is dropped, so points along a straight edge vanish.
  void Build(std::span<Vec2> points) {
    std::ranges::sort(points, [](Vec2 a, Vec2 b) { return a.x != b.x ? a.x < b.x : a.y < b.y; });
    const auto add = [&](Vec2 p, int floor) {
      // `floor` is the index where the lower border ends; the way back must not remove anything up
      // to there.
      while (count >= floor + 2 &&
             Cross(corners[Index(count - 1)] - corners[Index(count - 2)], p - corners[Index(count - 1)]) <= 0)
        --count;
      corners[Index(count++)] = p;
    };
    for (const Vec2 p : points) add(p, 0);
    // The first point is stored a second time before it is dropped, so Capacity must exceed the
    // number of points by one: a square's 4 corners take 5 places for a moment.
    const int lower = count - 1;
    for (std::size_t i = points.size() - 1; i-- > 0;) add(points[i], lower);
    if (count > 1) --count;  // the last is the first again
  }
  static std::size_t Index(int i) { return static_cast<std::size_t>(i); }
  // Wraps round, so that loops over edges may ask for corner i + 1 at the last one.
  Vec2 operator[](int i) const { return corners[Index(i % count)]; }
};

// When a point that starts at the origin enters the circle, if it does.
float EnterCircle(Vec2 motion, Vec2 centre, float radius) {
  const double mx = motion.x, my = motion.y, cx = centre.x, cy = centre.y;  // floats lose a graze from afar
  const double a = mx * mx + my * my, b = mx * cx + my * cy, cross = mx * cy - my * cx;
  // A negative root means that the line misses the circle. The caller has ruled out a start
  // inside, so a centre beside or behind (b <= 0) is not entered; this also catches a zero motion
  // before the division. Motion (10, 0) towards centre (6, 0) with radius 1 gives a = 100, b = 60,
  // root = 100 and so 0.5.
  const double root = a * radius * radius - cross * cross;
  if (root < 0 || b <= 0) return kNoContact;
  return static_cast<float>(std::max(0.0, (b - std::sqrt(root)) / a));
}

template <class Corners>
float DistanceToHull(const Corners& hull, Vec2 point) {
  // Inside means on the left of each edge, which relies on the hull being counter-clockwise. A
  // point or a line has no inside.
  bool inside = hull.count > 2;
  float nearest = std::numeric_limits<float>::max();
  for (int i = 0; i < hull.count; ++i) {
    const Vec2 a = hull[i], b = hull[i + 1];
    inside = inside && Cross(b - a, point - a) >= 0;
    nearest = std::min(nearest, Distance(point, NearestOnSegment(a, b, point)));
  }
  return inside ? 0 : nearest;
}
}  // namespace

Vec2 Shape::Centre() const {
  Vec2 sum;
  for (const Vec2 corner : Corners()) sum += corner;
  return sum / static_cast<float>(count);
}
Rect Shape::Bounds() const {
  Rect bounds{corners[0], corners[0]};
  for (const Vec2 corner : Corners()) bounds = bounds.Including(corner);
  return bounds.Grown(radius);
}
Shape Shape::Capsule(Vec2 size, bool upright) {
  // The size includes the round ends: 50 by 100 upright gives corners at y = 25 and -25 with
  // radius 25. One that is shorter than it is broad becomes a circle of its breadth.
  const float across = upright ? size.x : size.y, along = std::max(upright ? size.y : size.x, across);
  const Vec2 half = (upright ? Vec2{0, 1} : Vec2{1, 0}) * ((along - across) / 2);
  if (half == Vec2{}) return Circle({}, across / 2);
  return {{half, -half}, 2, across / 2};
}
Shape Shape::Box(Vec2 size) {
  const Vec2 h = size / 2;
  return {{-h, Vec2{h.x, -h.y}, h, Vec2{-h.x, h.y}}, 4, 0};
}
Shape Shape::Moved(const Affine& place) const {
  Shape moved = *this;
  for (int i = 0; i < count; ++i)
    moved.corners[static_cast<std::size_t>(i)] = place * corners[static_cast<std::size_t>(i)];
  return moved;
}

// The moving shape shrinks to a point and the other grows by it: then it is a ray against a rounded
// polygon, whose border is made of straight edges and arcs. All of it is relative to the moving shape,
// so that it is as exact far down the road as at the start.
float TimeOfContact(const Shape& moving, Vec2 motion, const Shape& other) {
  std::array<Vec2, std::size_t{Shape::kMaxCorners} * Shape::kMaxCorners> differences;
  std::size_t count = 0;
  for (const Vec2 a : other.Corners())
    for (const Vec2 b : moving.Corners()) differences[count++] = a - b;
  Hull<differences.size() + 1> grown;
  // Build finds its own order, so the corners of either shape may run in either direction.
  grown.Build(std::span(differences).first(count));
  const float radius = moving.radius + other.radius;

  if (DistanceToHull(grown, {}) <= radius) return 0;
  if (motion == Vec2{}) return kNoContact;
  float first = kNoContact;
  for (int i = 0; i < grown.count; ++i) {
    const Vec2 a = grown[i], b = grown[i + 1];
    // The arcs at the corners come first; a hull of one corner has nothing else. A hull of two is
    // walked there and back, which tests both of its sides.
    if (radius > 0) first = std::min(first, EnterCircle(motion, a, radius));
    if (grown.count < 2) break;
    const Vec2 along = b - a, outward = Vec2{along.y, -along.x}.Normalized();
    const float speed = Dot(motion, outward);
    if (speed >= 0) continue;  // leaves this side or slides along it
    // When the ray reaches the edge's line pushed out by the radius. For a side at x = 6 facing
    // left, radius 1 and motion (10, 0), that is (-6 + 1) / -10 = 0.5.
    const float t = (Dot(a, outward) + radius) / speed;
    // `along` is not normalized, so the place on the edge runs from 0 to its squared length.
    // Beyond either end the corner's arc decides.
    const float place = Dot(motion * t - a, along);
    if (t >= 0 && place >= 0 && place <= along.LengthSquared()) first = std::min(first, t);
  }
  return first <= 1 ? first : kNoContact;
}

ClosestPair ClosestPoints(const Shape& first, const Shape& second) {
  ClosestPair best{{}, {}, std::numeric_limits<float>::max()};
  // Between convex shapes that are apart, one of the two closest points can be a corner, so
  // corners against edges, both ways round, is enough.
  const auto consider = [&](const Shape& edges, const Shape& points, bool swapped) {
    for (const Vec2 point : points.Corners()) {
      for (int i = 0; i < edges.count; ++i) {
        const Vec2 near = NearestOnSegment(edges.corners[static_cast<std::size_t>(i)],
                                           edges.corners[static_cast<std::size_t>((i + 1) % edges.count)], point);
        const float distance = Distance(near, point);
        if (distance < best.distance)
          best = swapped ? ClosestPair{point, near, distance} : ClosestPair{near, point, distance};
      }
    }
  };
  consider(first, second, false);
  consider(second, first, true);
  // Edges that cross can have all their corners far away, so the distance found above does not
  // reveal an overlap.
  if (TimeOfContact(first, {}, second) == 0) best.distance = 0;
  const Vec2 towards = (best.onSecond - best.onFirst).Normalized();
  best.onFirst += towards * first.radius;
  best.onSecond -= towards * second.radius;
  if (best.distance > 0) best.distance = std::max(0.f, best.distance - first.radius - second.radius);
  return best;
}

bool Contains(const Shape& shape, Vec2 point) { return TimeOfContact(Shape::Circle(point, 0), {}, shape) == 0; }

Vec2 NearestSurfacePoint(const Shape& shape, Vec2 point) {
  Vec2 nearest = shape.corners[0], side;
  for (int i = 0; i < shape.count; ++i) {
    const Vec2 a = shape.corners[static_cast<std::size_t>(i)],
               b = shape.corners[static_cast<std::size_t>((i + 1) % shape.count)];
    const Vec2 on = NearestOnSegment(a, b, point);
    // The first edge is taken unconditionally to give `side` a value; for a single corner that
    // value is zero.
    if (i > 0 && Distance(on, point) >= Distance(nearest, point)) continue;
    nearest = on;
    side = Vec2{(b - a).y, -(b - a).x}.Normalized();
  }
  if (shape.radius == 0) return nearest;
  // Straight out of the polygon or line inside; from a point on it either side will do.
  Vec2 outward = (point - nearest).Normalized();
  // From inside the bare polygon the border lies ahead, so the direction from border to point
  // leads inwards and is reversed.
  if (shape.count > 2 && Contains({shape.corners, shape.count, 0}, point)) outward = -outward;
  if (outward == Vec2{}) outward = side == Vec2{} ? Vec2{0, 1} : side;
  return nearest + outward * shape.radius;
}

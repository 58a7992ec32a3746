/*
 * Records where a node has been and draws those points as a textured strip. Animate ages and drops
 * points and adds new ones, Draw turns the list into vertex pairs and triangles, and Bounds covers
 * the same points. OnEnable has to come first, since it reserves the capacity that Animate treats
 * as its limit.
 */
#include "engine/render/particle_trail.h"

#include "engine/scene/node.h"
#include "engine/time/clock.h"

template struct Registered<Trail>;

namespace {
constexpr float kSpacing = 6;  // closer points would only make the ribbon tremble
}

void Trail::OnEnable() {
  Drawable::OnEnable();
  Clear();
  const auto most = static_cast<std::size_t>(life / Clock::kStep) + 3;
  points_.reserve(most);
  vertices_.reserve(2 * most);
  indices_.reserve(6 * most);
}

void Trail::Animate(float) {
  const auto& clock = Clock::Main();
  const float dt = isUnscaled ? clock.UnscaledStep() : clock.Step();
  for (Point& point : points_) point.age += dt;
  std::erase_if(points_, [this](const Point& point) { return point.age >= life; });
  const Vec2 here = GetNode().WorldPosition();
  // The last point follows the node until it is kSpacing from the one before it; only then is it
  // left behind and a new one added. When the capacity is used up the last point is moved instead,
  // so the vector doesn't reallocate.
  const bool hasRoom = points_.size() < 2 || Distance(points_[points_.size() - 2].position, here) >= kSpacing;
  if (hasRoom && points_.size() < points_.capacity())
    points_.push_back({here, 0});
  else
    points_.back() = {here, 0};
}

void Trail::Draw(Painter& painter) {
  if (points_.size() < 2) return;
  vertices_.clear();
  indices_.clear();
  const Vec2 scale = GetNode().WorldPose().scale;
  // The geometric mean of both scales: width 40 at scale (4, 1) gives 20 * 2 = 40 to each side.
  const float half = width / 2 * std::sqrt(std::abs(scale.x * scale.y));
  for (std::size_t i = 0; i < points_.size(); ++i) {
    const Point& point = points_[i];
    const float t = point.age / life;
    const Vec2 before = points_[i > 0 ? i - 1 : 0].position,
               after = points_[std::min(i + 1, points_.size() - 1)].position;
    const Vec2 along = (after - before).Normalized();
    const Vec2 side = Vec2{-along.y, along.x} * (half * (widthOverLength.IsEmpty() ? 1 : widthOverLength(t)));
    const Color tint = color * colorOverLength(t);
    vertices_.push_back({point.position - side, tint, {t, 0}});
    vertices_.push_back({point.position + side, tint, {t, 1}});
    if (i == 0) continue;
    const int first = 2 * static_cast<int>(i) - 2;
    // Two triangles join this pair of vertices to the previous one: for i = 1 they are 0, 1, 2 and
    // 1, 3, 2.
    for (const int corner : {0, 1, 2, 1, 3, 2}) indices_.push_back(first + corner);
  }
  painter.Mesh(texture.Get(), vertices_, indices_);
}

Rect Trail::Bounds() const {
  const Vec2 here = GetNode().WorldPosition();
  Rect all{here, here};
  for (const Point& point : points_) all = all.Including(point.position);
  const Vec2 scale = GetNode().WorldPose().scale;
  return all.Grown(width * std::max(std::abs(scale.x), std::abs(scale.y)));
}

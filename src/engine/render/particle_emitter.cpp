#include "engine/render/particle_emitter.h"

#include "engine/math/affine.h"
#include "engine/render/painter.h"
#include "engine/scene/node.h"
#include "engine/time/clock.h"

template struct Registered<ParticleEmitter>;
template struct Registered<Trail>;

namespace {
constexpr float kTolerance = 1e-5f;  // sums of steps
}  // namespace

void ParticleEmitter::OnEnable() {
  Drawable::OnEnable();
  Clear();
  isPaused_ = false;
  if (playOnEnable) Play();
}
void ParticleEmitter::OnDisable() {
  Drawable::OnDisable();
  isEmitting_ = false;
  Clear();
}

void ParticleEmitter::Play() {
  isEmitting_ = true;
  isPaused_ = false;
  time_ = -delay;
  owed_ = 0;
}
void ParticleEmitter::StopEmitting() { isEmitting_ = false; }
void ParticleEmitter::Clear() { particles_.clear(); }

void ParticleEmitter::Animate(float dt) {
  if (!isPaused_) Simulate(isUnscaled ? Clock::Main().UnscaledStep() : dt);
}
void ParticleEmitter::Simulate(float seconds) {
  Move(seconds);
  if (!isEmitting_) return;
  float end = time_ + seconds;
  while (isEmitting_ && end >= duration - kTolerance) {
    EmitUntil(duration);
    end = std::max(0.f, end - duration);
    time_ = 0;
    isEmitting_ = loop;
  }
  if (isEmitting_ && end > kTolerance) EmitUntil(end);
}

void ParticleEmitter::EmitUntil(float time) {
  // What lies exactly on the start belongs to this pass, what lies on the end to the next one.
  for (const Burst& burst : bursts)
    if (burst.time >= time_ && burst.time < time) Emit(burst.count);
  if (time > 0) owed_ += rate * (time - std::max(0.f, time_));
  const auto whole = std::floor(owed_ + 1e-4f);
  Emit(static_cast<int>(whole));
  owed_ -= whole;
  time_ = time;
}

void ParticleEmitter::Emit(int count) {
  const Affine place = Affine::Of(GetNode().WorldPose());
  for (; count > 0 && Count() < maxCount; --count) {
    float towards = direction.Pick();
    Vec2 from;
    if (shape == EmitterShape::Circle) {
      const float around = Random::Range(0.f, 360.f);
      from = Vec2{shapeSize.x / 2 * std::sqrt(static_cast<float>(Random::Unit())), 0}.Turned(around);
      if (direction.to - direction.from >= 360) towards = around;
    } else if (shape != EmitterShape::Point) {
      from = {Random::Range(-0.5f, 0.5f) * shapeSize.x,
              shape == EmitterShape::Box ? Random::Range(-0.5f, 0.5f) * shapeSize.y : 0};
    }
    Particle particle{
        from,
        Vec2{speed.Pick(), 0}.Turned(towards),
        0,
        std::max(0.01f, life.Pick()),
        size.Pick(),
        angle.Pick(),
        spin.Pick(),
        textures.empty() ? 0 : static_cast<std::size_t>(Random::Range(0, static_cast<int>(textures.size())))};
    if (!isLocal) {
      particle.position = place * from;
      particle.velocity = place.Direction(particle.velocity);
      particle.size *= std::sqrt(std::abs(place.Determinant()));
    }
    particles_.push_back(particle);
  }
}

void ParticleEmitter::Move(float dt) {
  const float kept = std::exp(-drag * dt);
  for (Particle& p : particles_) {
    p.age += dt;
    p.velocity.y -= gravity * dt;
    p.velocity *= kept;
    p.position += p.velocity * dt;
    p.angle += p.spin * dt;
  }
  std::erase_if(particles_, [](const Particle& p) { return p.age >= p.life; });
}

void ParticleEmitter::Draw(Painter& painter) {
  const Affine place = isLocal ? Affine::Of(GetNode().WorldPose()) : Affine();
  for (const Particle& p : particles_) {
    const float t = p.age / p.life;
    const float scale = p.size * (sizeOverLife.IsEmpty() ? 1 : sizeOverLife(t));
    const Color tint = color * colorOverLife(t);
    const Affine where =
        place * Affine::Move(p.position) * Affine::Turn(p.angle + (alignToMotion ? p.velocity.Angle() : 0));
    if (textures.empty()) continue;
    const Texture& texture = *textures[p.texture];
    painter.Picture(texture, where * Affine::Stretch({scale, scale}) * Affine::Move(-texture.Area().Centre()), tint);
  }
}

Rect ParticleEmitter::Bounds() const {
  const Pose& pose = GetNode().WorldPose();
  Rect bounds{pose.position, pose.position};
  for (const Particle& p : particles_) bounds = bounds.Including(isLocal ? pose.ToWorld(p.position) : p.position);
  return bounds.Grown(200);  // the largest picture
}

void Trail::OnEnable() {
  Drawable::OnEnable();
  Clear();
}
void Trail::Animate(float dt) {
  for (Point& point : points_) point.age += dt;
  std::erase_if(points_, [&](const Point& point) { return point.age >= life; });
  const Vec2 here = GetNode().WorldPosition();
  if (points_.empty() || Distance(points_.back().position, here) >= minDistance) points_.push_back({here, 0});
}
void Trail::Draw(Painter& painter) {
  const Vec2 here = GetNode().WorldPosition();
  const std::size_t count = points_.size() + 1;
  if (count < 3) return;
  static std::vector<Vertex> vertices;  // kept for their memory
  static std::vector<int> indices;
  vertices.clear();
  indices.clear();
  const auto at = [&](std::size_t i) { return i == 0 ? here : points_[points_.size() - i].position; };
  for (std::size_t i = 0; i < count; ++i) {
    const float t = i == 0 ? 0 : points_[points_.size() - i].age / life;
    const Vec2 along = (at(std::min(i + 1, count - 1)) - at(i > 0 ? i - 1 : 0)).Normalized();
    const Vec2 side = Vec2{-along.y, along.x} * (width / 2 * (widthOverLength.IsEmpty() ? 1 - t : widthOverLength(t)));
    const Color tint = colorOverLength(t);
    vertices.push_back({at(i) + side, tint, {}});
    vertices.push_back({at(i) - side, tint, {}});
    if (i == 0) continue;
    const int v = static_cast<int>(i) * 2;
    for (const int index : {v - 2, v - 1, v, v - 1, v, v + 1}) indices.push_back(index);
  }
  painter.Mesh(nullptr, vertices, indices);
}
Rect Trail::Bounds() const {
  const Vec2 here = GetNode().WorldPosition();
  Rect bounds{here, here};
  for (const Point& point : points_) bounds = bounds.Including(point.position);
  return bounds.Grown(width);
}

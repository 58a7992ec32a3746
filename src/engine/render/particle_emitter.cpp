/*
 * Simulates and draws short-lived pictures thrown out by a node. Animate and Simulate both lead to
 * Advance, which first moves the living particles and then adds the new ones, already aged by the
 * part of the step since their birth. Emission runs in rounds, with time_ as the place in the
 * round and owed_ carrying fractions of a particle between steps. Sway, attraction and size over
 * life are not stored but worked out from a particle's age whenever it is drawn or measured.
 */
#include "engine/render/particle_emitter.h"

#include "engine/render/painter.h"
#include "engine/scene/node.h"
#include "engine/time/clock.h"

template struct Registered<ParticleEmitter>;

namespace {
constexpr float kTolerance = 1e-4f;  // sums of steps
constexpr float kTurn = 360 / kDegrees;
constexpr float kFar = std::numeric_limits<float>::max();
// Inside out, so that the first point included becomes the whole rectangle.
constexpr Rect kNowhere{{kFar, kFar}, {-kFar, -kFar}};
}  // namespace

std::string ParticleEmitter::Problem() const {
  if (life.from <= 0 || life.to <= 0) return "the life of a particle must be longer than 0";
  // EmitWithin leaves out the end of its span, so a burst exactly at the end of the round would
  // never come.
  const auto isLate = [this](const Burst& burst) { return burst.time >= duration; };
  return std::ranges::any_of(bursts, isLate) ? "a burst comes after the end of the round" : "";
}

void ParticleEmitter::OnEnable() {
  Drawable::OnEnable();
  // Add never goes beyond maxCount, so the vector needn't grow while it plays.
  particles_.reserve(static_cast<std::size_t>(maxCount));
  if (playOnEnable) Play();
}
void ParticleEmitter::OnDisable() {
  Drawable::OnDisable();
  isEmitting_ = isPaused_ = false;
  Clear();
}

void ParticleEmitter::Play() {
  const bool wasPaused = std::exchange(isPaused_, false);
  // A paused emitter goes on where it was, and a running loop is left alone; a running single
  // round starts over. Living particles stay in each case.
  if (isEmitting_ && (wasPaused || loop)) return;
  isEmitting_ = isFresh_ = true;
  time_ = -delay;
  owed_ = 0;
}
void ParticleEmitter::StopEmitting() { isEmitting_ = false; }
void ParticleEmitter::Clear() { particles_.clear(); }

void ParticleEmitter::ScaleBy(float factor, bool sizeToo) {
  // Only lengths and what is measured in them; times, angles and drag stay.
  const auto scale = [factor](Range& range) { range = {range.from * factor, range.to * factor}; };
  scale(speed);
  scale(sway);
  shapeSize *= factor;
  gravity *= factor;
  if (sizeToo) scale(size);
}

void ParticleEmitter::Animate(float dt) {
  if (!isPaused_ && IsAlive()) Advance(timeScale * (isUnscaled ? Clock::Main().UnscaledStep() : dt));
}
void ParticleEmitter::Simulate(float seconds) {
  constexpr auto kStep = static_cast<float>(Clock::kStep);
  // Long spans go in clock steps, so that warming up moves particles much as playing would.
  for (; seconds > kStep; seconds -= kStep) Advance(kStep);
  Advance(seconds);
}

void ParticleEmitter::Advance(float dt) {
  here_ = Affine::Of(GetNode().WorldPose());
  // The flag is cleared before Simulate, which comes back into Advance and would otherwise warm up
  // again without end. Resetting last_ keeps a move made before the start from counting as speed.
  if (std::exchange(isFresh_, false)) {
    last_ = here_.offset;
    if (particles_.empty()) Simulate(warmUp);
  }
  // Set only now, since warming up leaves its own step here. Move goes before Emit because newborn
  // particles already carry their age and would be moved twice.
  step_ = dt;
  Move();
  Emit();
  last_ = here_.offset;
}

void ParticleEmitter::Move() {
  // Local particles follow the node through Place, so they need no push of their own.
  const Vec2 along = isLocal ? Vec2{} : (here_.offset - last_) * follow;
  const Vec2 fall{0, -gravity * Scale() * step_};
  // Exponential, so the loss doesn't depend on the step: two steps of 0.5 s at drag 1 keep 0.37,
  // as one of 1 s does.
  const float kept = std::exp(-drag * step_);
  for (Particle& p : particles_) {
    p.age += step_;
    p.velocity = (p.velocity + fall) * kept;
    p.position += p.velocity * step_ + along;
    p.angle += p.spin * step_;
  }
  std::erase_if(particles_, [](const Particle& p) { return p.age >= p.life; });
}

void ParticleEmitter::Emit() {
  float left = step_;
  while (isEmitting_ && left > 0) {
    // Cuts the step where a round ends. At 0.9 of a looping round of 1 s, a step of 0.3 emits from
    // 0.9 to 1 with 0.2 left, then from 0 to 0.2 of the next. During the delay the end is still
    // below 0 and nothing is born.
    const bool ends = time_ + left >= duration - kTolerance;
    const float end = ends ? duration : time_ + left;
    left = ends && left - (end - time_) > kTolerance ? left - (end - time_) : 0;
    if (end > 0) EmitWithin(std::max(0.f, time_), end, left);
    time_ = ends ? 0 : end;
    if (ends) isEmitting_ = loop;
  }
}
// What is born between two moments of the round; `left` seconds of the step remain after it.
void ParticleEmitter::EmitWithin(float from, float to, float left) {
  // The start counts and the end doesn't, so a burst on the border of two steps comes once.
  for (const Burst& burst : bursts)
    if (burst.time >= from && burst.time < to)
      for (int i = 0; i < burst.count; ++i)
        // Each has its own slice of the directions, or some bursts would look lame.
        Add(left + to - burst.time,
            (static_cast<float>(i) + Random::Range(0.f, 1.f)) / static_cast<float>(burst.count));
  // At a rate of 50 and steps of 0.016 s, each adds 0.8: nothing at first, then 1.6 gives one
  // particle, born 0.6 / 50 = 0.012 s before the end, and 0.6 is carried on.
  owed_ += (to - from) * rate;
  for (; owed_ >= 1 - kTolerance; --owed_)
    Add(left + std::clamp((owed_ - 1) / rate, 0.f, to - from), Random::Range(0.f, 1.f));
}

Vec2 ParticleEmitter::Birthplace(float share) const {
  if (shape == EmitterShape::Point) return {};
  if (shape == EmitterShape::Line) return {(0.5f - share) * shapeSize.x, 0};
  if (shape == EmitterShape::Box) return Vec2{Random::Range(-0.5f, 0.5f), Random::Range(-0.5f, 0.5f)} * shapeSize;
  // The root spreads them evenly over the surface: a quarter of them fall within half the radius,
  // which is a quarter of the area.
  const float radius = fromRim ? 0.5f : std::sqrt(Random::Range(0.f, 0.25f));
  return Vec2{radius, 0}.Turned(360 * share) * shapeSize;
}

void ParticleEmitter::Add(float age, float share) {
  // What finds no room is dropped, not made up for later.
  if (Count() >= maxCount) return;
  Vec2 position = Birthplace(share);
  Vec2 velocity =
      Vec2{speed.Pick(), 0}.Turned(Lerp(direction.from, direction.to, share) + (isOutward ? position.Angle() : 0));
  // Dividing by step_ works because Emit adds nothing in a step of 0. A particle half a step old,
  // with follow at 0, starts halfway back to where the node was.
  if (!isLocal) {
    // From where the emitter was at that moment: a fast one leaves an even trace.
    position = here_ * position + (last_ - here_.offset) * (std::min(age / step_, 1.f) * (1 - follow));
    velocity = here_.Direction(velocity) + (here_.offset - last_) * (inherit / step_);
  }
  particles_.push_back({.position = position + velocity * age,
                        .velocity = velocity,
                        .age = age,
                        .life = life.Pick(),
                        .size = size.Pick() * Scale(),
                        .angle = angle.Pick(),
                        .spin = spin.Pick(),
                        .sway = sway.Pick() * Scale(),
                        .tumble = tumble.Pick(),
                        .phase = Random::Range(0.f, 1.f),
                        .texture = textures.empty() ? nullptr : Random::Pick(textures).Get(),
                        .color = colors.empty() ? Color() : Random::Pick(colors)});
}

// Particles in the world take on the node's size at birth; local ones get it from Place when
// drawn.
float ParticleEmitter::Scale() const { return isLocal ? 1 : std::sqrt(std::abs(here_.Determinant())); }
Affine ParticleEmitter::Place() const { return isLocal ? Affine::Of(GetNode().WorldPose()) : Affine(); }
Vec2 ParticleEmitter::PositionOf(const Particle& p) const {
  const Vec2 own =
      p.sway == 0 ? p.position : p.position + Vec2{p.sway * std::sin(kTurn * (p.age / swayTime + p.phase)), 0};
  if (!attractor) return own;
  constexpr float kFreely = 0.3f;  // of its life
  // Squared for a gentle start: at 65 % of its life way is 0.5, and the particle has gone a
  // quarter of the way; at the end it is there.
  const float way = std::max(0.f, p.age / p.life - kFreely) / (1 - kFreely);
  return Lerp(own, Place().Inverse() * attractor->WorldPosition(), way * way);
}
float ParticleEmitter::SizeOf(const Particle& p) const {
  return p.size * (sizeOverLife.IsEmpty() ? 1 : std::max(0.f, sizeOverLife(p.age / p.life)));
}

void ParticleEmitter::Draw(Painter& painter) {
  const Affine place = Place();
  for (const Particle& p : particles_) {
    const float scale = SizeOf(p);
    if (!p.texture || scale <= 0) continue;
    // Goes below 0 for half of each turn, which shows the picture mirrored, like the back of the
    // paper.
    const float height = p.tumble == 0 ? 1 : std::cos(kTurn * (p.age * p.tumble + p.phase));
    const float turned = alignToMotion ? p.angle + p.velocity.Angle() : p.angle;
    painter.Picture(*p.texture,
                    place * Affine::Move(PositionOf(p)) * Affine::Turn(turned) *
                        Affine::Stretch({scale, scale * height}) * Affine::Move(-p.texture->Area().Centre()),
                    color * p.color * colorOverLife(p.age / p.life));
  }
}

Rect ParticleEmitter::Bounds() const {
  const Affine place = Place();
  const float scale = std::max(place.x.Length(), place.y.Length());
  Rect all = kNowhere;
  float reach = 0;
  for (const Particle& p : particles_) {
    all = all.Including(place * PositionOf(p));
    // Half the diagonal covers the picture however it is turned.
    if (p.texture) reach = std::max(reach, SizeOf(p) * p.texture->Size().Length() / 2);
  }
  // Without particles this stays inside out.
  return all.Grown(reach * scale);
}

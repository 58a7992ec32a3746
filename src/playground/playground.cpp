/*
 * Plays one throw as a script and moves the penguin frame by frame. Throw runs the scene as a
 * coroutine and sets velocity_ and isFlying_; while that flag is set, Tick lets Fly move the
 * penguin. Bounce clears it once the penguin is too slow, which lets Throw go on to the result.
 * Flight goes towards negative x, and 100 units read as one metre.
 */
#include "playground/playground.h"

#include "engine/math/affine.h"
#include "engine/math/random.h"
#include "engine/render/painter.h"
#include "engine/scene/world.h"
#include "engine/time/waits.h"

template struct Registered<ParallaxStrip>;
template struct Registered<Playground>;

void ParallaxStrip::Draw(Painter& painter) {
  const Rect view = Camera::All().front()->View();
  // Tiles lie at shift plus whole widths, and the loop starts with the last one at or left of the
  // view's edge. With width 100, speed 0.25 and a view from 400 to 1000, shift is 700 * 0.75 =
  // 525, the floor gives -2 and the first tile stands at 325.
  const float width = texture->Size().x, shift = view.Centre().x * (1 - speed);
  for (float x = std::floor((view.min.x - shift) / width) * width + shift; x < view.max.x; x += width)
    painter.Picture(*texture, Affine::Move(Vec2{x, bottom} - texture->Area().min));
}
Rect ParallaxStrip::Bounds() const {
  Rect bounds = Camera::All().empty() ? Rect{} : Camera::All().front()->View();
  bounds.min.y = bottom;
  bounds.max.y = bottom + texture->Size().y;
  return bounds;
}

void Playground::OnCreate() {
  Listen(again->clicked, [this] { Start(Throw()); });
}

// Fresh obstacles also bring back the colliders that Bounce switched off.
void Playground::PlaceObstacles() {
  for (const auto& old : obstacles_)
    if (old) old->Destroy();
  obstacles_.clear();
  for (float x = -3000; x > -60000; x -= Random::Range(1200.f, 3000.f)) {
    Node& node = GetWorld().Instantiate(*obstacle, GetNode());
    node.SetPosition({x, 0});
    obstacles_.emplace_back(&node);
  }
}

Task<> Playground::Throw() {
  constexpr Vec2 kStart{-230, 0};
  PlaceObstacles();
  panel->SetActive(false);
  isFlying_ = false;
  penguin->GetNode().SetLocal({kStart});
  penguin->Play("idle_clap", true);
  bear->Play("idle", true);
  co_await Delay(1.2);
  penguin->Play("jump", true);
  bear->Play("strike_start", false);
  for (float t = 0; t < 0.5f; t += Clock::Main().Step()) {
    penguin->GetNode().SetPosition(kStart + Vec2{0, 500 * Eased(Ease::quadOut, t / 0.5f)});
    co_await NextFrame();
  }
  bear->Play("strike_medium", false);
  co_await Next(bear->Player().event);  // the bat arrives
  // Turning a leftward vector by a negative angle lifts it: 4000 at 30 degrees gives about {-3464,
  // 2000}.
  velocity_ = Vec2{-Random::Range(3200.f, 4200.f), 0}.Turned(-Random::Range(30.f, 50.f));
  isFlying_ = true;
  penguin->Play("fly_superman", true);
  snow->Play();
  co_await Until([this] { return !isFlying_; });
  penguin->Play("slide", false);
  penguin->Queue("dead", true);
  co_await Delay(1);
  result->SetText(fmt::format("{:.0f} m", -penguin->GetNode().Position().x / 100));
  panel->SetActive(true);
}

void Playground::Tick(float dt) {
  if (isFlying_) Fly(dt);
  distance->SetText(fmt::format("{:.0f} m", std::max(0.f, -penguin->GetNode().Position().x / 100)));
  FollowWithCamera(dt);
}

void Playground::Fly(float dt) {
  Node& node = penguin->GetNode();
  velocity_.y -= 3000 * dt;
  Vec2 motion = velocity_ * dt;
  std::array<CastHit, 4> hits;
  const CapsuleCast cast{node.Position() + Vec2{0, 140}, {180, 240}};
  if (cast.Along(motion, kAllLayers, hits) > 0) {
    motion *= hits[0].fraction;
    Bounce(hits[0]);
  }
  node.SetPosition(node.Position() + motion);
  node.SetAngle(isFlying_ ? velocity_.Angle() + 180 : 0);
}

void Playground::Bounce(const CastHit& hit) {
  snow->Play();
  if (auto* guest = hit.collider->GetNode().Get<SkeletonAnimation>()) {
    guest->Play("hit", false);
    guest->Queue("idle", true);
    velocity_ = {velocity_.x * 1.05f, 2200};
    // Without this the next frame's cast could hit the same guest again.
    hit.collider->SetEnabled(false);
    return;
  }
  // Each contact with anything but a guest leaves 80% of the sideways speed. From 3000, with no
  // guest between, the seventh leaves 629 and the eighth 503, which ends the flight.
  velocity_ = {velocity_.x * 0.8f, std::abs(velocity_.y) * 0.65f};
  if (std::abs(velocity_.x) > 600) return;
  isFlying_ = false;
  penguin->GetNode().SetPosition({penguin->GetNode().Position().x, 0});
}

void Playground::FollowWithCamera(float dt) {
  const Vec2 target = penguin->GetNode().Position();
  const float zoomedOut = 640 * (1 + Clamp01(target.y / 2500) * 0.8f);
  // The exponential keeps the pace independent of the frame rate: two steps of 1/60 s leave 0.905
  // * 0.905 = 0.819 of the gap, the same as one of 1/30 s.
  const float share = 1 - std::exp(-6 * dt);
  camera->size = Lerp(camera->size, zoomedOut, share);
  const Vec2 wanted{target.x - (isFlying_ ? 350.f : -100.f), std::max(target.y - 300, 0.f) + camera->size - 200};
  camera->GetNode().SetPosition(
      {Lerp(camera->GetNode().Position().x, wanted.x, isFlying_ ? 1 - std::exp(-12 * dt) : share),
       Lerp(camera->GetNode().Position().y, wanted.y, share)});
}

/*
 * Fits scenery sprites to the camera's current view in LateTick, taking the view and the blend
 * into space from CameraController. Skies, spans and strips follow the view and skip the step
 * while no camera exists. The gust runs on a clock instead: Blow starts it, then LateTick sweeps
 * it across, runs the callback and hides it.
 */
#include "gameplay/level/camera/scenery_views.h"

#include "engine/render/camera.h"
#include "engine/time/clock.h"
#include "gameplay/level/camera/camera_controller.h"

template struct Registered<SkyFill>;
template struct Registered<SpansView>;
template struct Registered<SkyStrip>;
template struct Registered<SpaceFade>;
template struct Registered<Gust>;

namespace {
Rect View() { return CameraController::Instance()->View(); }
}  // namespace

void SkyFill::LateTick() {
  const auto camera = CameraController::InstanceIfExist();
  if (!camera) return;
  const Rect view = camera->View();
  auto* sky = Get<SpriteRenderer>();
  const Vec2 picture = sky->texture->Size();
  // The larger ratio leaves no gap either way: a 1000 by 500 picture in a 2000 by 1500 view grows
  // threefold, to 3000 by 1500.
  sky->size = picture * std::max(view.Width() / picture.x, view.Height() / picture.y);
  // Space lies behind the place's sky, which hides it until it fades.
  const float factor = camera->GradientFactor();
  sky->color.a = !isSpace ? 1 - factor : factor > 0 ? 1 : 0;
  GetNode().SetWorldPosition(view.Centre());
}

void SpansView::LateTick() {
  if (!CameraController::InstanceIfExist()) return;
  const Rect view = View();
  Get<SpriteRenderer>()->size.x = view.Size().x;
  GetNode().SetWorldPosition({view.Centre().x, height});
}

void SkyStrip::LateTick() {
  const auto camera = CameraController::InstanceIfExist();
  if (!camera) return;
  const Rect view = camera->View();
  const float scale = view.Size().y / 1280;
  const float share = Clamp01((view.min.y - beginsAt) / (fullAt - beginsAt));
  auto* row = Get<SpriteRenderer>();
  row->color.a = share;
  const Vec2 tile = row->texture->Size();
  phase_ = std::fmod(phase_ + (std::exchange(previousX_, view.min.x) - view.min.x) * speed / scale, tile.x);
  // fmod keeps the sign, so a camera flying right gives a negative phase; this brings it back to
  // between 0 and one tile.
  if (phase_ < 0) phase_ += tile.x;
  // The row starts up to one tile left of the view, hence the spare tile.
  row->size = {tile.x * (std::ceil(view.Size().x / scale / tile.x) + 1), tile.y};
  GetNode().SetScale({scale, scale});
  GetNode().SetWorldPosition(view.min + Vec2{phase_ - tile.x, height - (1 - share) * tile.y / 2} * scale);
}

void SpaceFade::LateTick() {
  const auto camera = CameraController::InstanceIfExist();
  if (camera) Get<SpriteRenderer>()->color.a = Clamp01(2 * camera->GradientFactor());
}

void Gust::Show(bool isShown) const {
  for (const auto& part : {front, cover, back}) part->SetEnabled(isShown);
}

void Gust::OnEnable() { Show(time_ >= 0); }

void Gust::Blow(std::function<void()> whenCovered) {
  // A gust cut short still owes its callback, which runs before the new one replaces it.
  if (whenCovered_) std::exchange(whenCovered_, {})();
  whenCovered_ = std::move(whenCovered);
  time_ = 0;
  Show(true);
}

void Gust::LateTick() {
  if (time_ < 0) return;
  time_ += Clock::Main().Step();
  const Rect view = View();
  const float scale = view.Size().y / 1280, wing = 1000 * scale, body = view.Size().x * 1.5f;
  const float way = view.Size().x + body + 2 * wing;
  const float left = view.max.x - way * time_ / duration;  // of the whole front
  const auto place = [&](const Ref<SpriteRenderer>& part, float x, float width) {
    part->size = {width, view.Size().y};
    part->GetNode().SetWorldPosition({x + width / 2, view.Centre().y});
  };
  place(front, left, wing);
  place(cover, left + wing - 2, body + 4);
  place(back, left + wing + body, wing);
  // The cover is wider than the view, so it hides everything once its left edge gets there.
  // Emptying the callback first makes it run once.
  if (whenCovered_ && left + wing <= view.min.x) std::exchange(whenCovered_, {})();
  if (time_ < duration) return;
  time_ = -1;
  Show(false);
}

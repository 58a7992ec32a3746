#include "engine/ui/canvas.h"

#include "engine/platform/input.h"
#include "engine/render/camera.h"
#include "engine/render/painter.h"
#include "engine/scene/node.h"
#include "engine/ui/pointer.h"
#include "engine/ui/ui_rect.h"

template struct Registered<Canvas>;
template struct Registered<CanvasGroup>;
template struct Registered<Mask>;

namespace {
std::vector<Canvas*>& Canvases() {  // by order, then age
  static std::vector<Canvas*> all;
  return all;
}
}  // namespace

void Canvas::OnEnable() {
  Drawable::OnEnable();
  auto& all = Canvases();
  all.insert(std::ranges::upper_bound(all, order, {}, &Canvas::order), this);
  Pointer::Listen();
  Layout(GetNode());
}
void Canvas::OnDisable() {
  Drawable::OnDisable();
  std::erase(Canvases(), this);
}
std::vector<Canvas*> Canvas::TopFirst() {
  std::vector<Canvas*> all(Canvases().rbegin(), Canvases().rend());
  std::ranges::stable_partition(all, [](const Canvas* c) { return !c->isInWorld; });
  return all;
}

Vec2 Canvas::ScreenUnits() const { return Screen::size / Screen::Ratio(); }
Affine Canvas::View() const {
  if (const Canvas* outer = GetCanvas()) return outer->View();
  if (isInWorld) return Camera::All().empty() ? Affine() : Camera::All().front()->ToPixels();
  const float ratio = Screen::Ratio();
  return Affine::Move(Screen::size / 2) * Affine::Stretch({ratio, ratio}) * Affine::Of(GetNode().WorldPose()).Inverse();
}
Vec2 Canvas::ToWorld(Vec2 pixel) const { return View().Inverse() * pixel; }

void Canvas::LateTick() { Layout(GetNode()); }
void Canvas::Layout(Node& node) {
  if (auto* rect = node.Get<UiRect>()) rect->Place();
  for (Node& child : node.Children()) Layout(child);
}

Rect Canvas::Bounds() const {
  const auto* rect = Get<UiRect>();
  if (!isInWorld || !rect) return {{INFINITY, INFINITY}, {-INFINITY, -INFINITY}};  // never in a camera's view
  const Affine place = Affine::Of(GetNode().WorldPose());
  const Rect local = rect->Local();
  const Vec2 corner = place * local.min;
  return Rect{corner, corner}
      .Including(place * local.max)
      .Including(place * Vec2{local.min.x, local.max.y})
      .Including(place * Vec2{local.max.x, local.min.y});
}
void Canvas::Draw(Painter& painter) { DrawTree(painter, GetNode()); }

void Canvas::DrawAll(Painter& painter) {
  for (const Canvas* canvas : Canvases()) {
    if (canvas->isInWorld) continue;
    painter.SetView(canvas->View());
    canvas->DrawTree(painter, canvas->GetNode());
  }
}

void Canvas::DrawTree(Painter& painter, const Node& node) const {
  if (!node.IsActiveInTree()) return;
  const auto* group = node.Get<CanvasGroup>();
  if (group && group->alpha <= 0) return;
  const auto* rect = node.Get<UiRect>();
  const Affine view = painter.View();
  const float opacity = painter.Opacity();
  if (group) painter.SetOpacity(opacity * group->alpha);
  if (rect && (rect->drawScale != 1 || rect->drawOffset != Vec2{})) {
    const Vec2 middle = Affine::Of(node.WorldPose()) * rect->Local().Centre();
    painter.SetView(view * Affine::Move(middle + rect->drawOffset) *
                    Affine::Stretch({rect->drawScale, rect->drawScale}) * Affine::Move(-middle));
  }
  node.ForEach<Drawable>([&](Drawable& drawable) {
    if (drawable.IsEnabled() && &drawable != this && !dynamic_cast<Canvas*>(&drawable)) drawable.Draw(painter);
  });
  const bool isMasked = rect && node.Get<Mask>();
  if (isMasked) {
    const Pose& pose = node.WorldPose();
    const Rect local = rect->Local();
    painter.PushClip({pose.ToWorld(local.min), pose.ToWorld(local.max)});
  }
  for (const Node& child : node.Children())
    if (!child.Get<Canvas>()) DrawTree(painter, child);
  if (isMasked) painter.PopClip();
  painter.SetView(view);
  painter.SetOpacity(opacity);
}

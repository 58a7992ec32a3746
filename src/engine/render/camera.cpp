/*
 * Keeps the enabled cameras sorted by order and draws what each one sees. Draw sets the painter's
 * view from ToPixels, collects the drawables that pass its tests and draws them by depth.
 */
#include "engine/render/camera.h"

#include "engine/platform/input.h"
#include "engine/render/drawable.h"
#include "engine/render/painter.h"
#include "engine/scene/node.h"

template struct Registered<Camera>;

namespace {
std::vector<Camera*>& Cameras() {
  static std::vector<Camera*> cameras;
  return cameras;
}
}  // namespace

void Camera::OnEnable() {
  auto& all = Cameras();
  // Cameras of equal order stay in the order they were enabled. A later change of order moves the
  // camera only once it is enabled again.
  all.insert(std::ranges::upper_bound(all, order, {}, &Camera::order), this);
}
void Camera::OnDisable() { std::erase(Cameras(), this); }
const std::vector<Camera*>& Camera::All() { return Cameras(); }

float Camera::Aspect() const { return Screen::size.x / Screen::size.y; }
Rect Camera::View() const { return Rect::At(GetNode().WorldPosition(), {2 * size * Aspect(), 2 * size}); }
Affine Camera::ToPixels() const {
  // Pixels per world unit: a window 960 high with size 640 gives 960 / 1280 = 0.75.
  const float scale = Screen::size.y / (2 * size);
  return {{scale, 0}, {0, scale}, -View().min * scale};
}
Vec2 Camera::ScreenToWorld(Vec2 pixel) const { return ToPixels().Inverse() * pixel; }
Vec2 Camera::WorldToScreen(Vec2 position) const { return ToPixels() * position; }

void Camera::Draw(Painter& painter) const {
  painter.SetView(ToPixels());
  const Rect view = View();
  using Item = std::tuple<std::tuple<int, int, float>, std::size_t, Drawable*>;
  static std::vector<Item> visible;  // kept for its memory
  visible.clear();
  for (Drawable* drawable : Drawable::All())
    if ((drawable->GetNode().layer.Mask() & layers) && !drawable->GetCanvas() && drawable->Bounds().Overlaps(view))
      visible.emplace_back(drawable->Depth(), visible.size(), drawable);
  // The index settles equal depths in the order of Drawable::All(), so pointers are never
  // compared.
  std::ranges::sort(visible);
  for (const auto& [depth, index, drawable] : visible) drawable->Draw(painter);
}

/*
 * Lays out trees of UI nodes and draws them. Layout runs on enabling and in each LateTick: groups
 * are arranged from the leaves up, then rects are placed from the top down. DrawTree carries view,
 * opacity and clip along in the painter and puts them back after each node. DrawAll draws the
 * canvases whose outermost one is on the screen, in the reverse of TopFirst.
 */
#include "engine/ui/canvas.h"

#include "engine/platform/input.h"
#include "engine/render/camera.h"
#include "engine/render/painter.h"
#include "engine/scene/node.h"
#include "engine/ui/layout_group.h"
#include "engine/ui/pointer.h"
#include "engine/ui/ui_rect.h"

template struct Registered<Canvas>;
template struct Registered<CanvasGroup>;
template struct Registered<Mask>;

namespace {
std::vector<Canvas*>& Canvases() {  // the enabled ones by age
  static std::vector<Canvas*> all;
  return all;
}
float OpacityAbove(const Node& node) {
  // Starts at the parent, since DrawTree applies the node's own group. Two groups of 0.5 above
  // give 0.25.
  float opacity = 1;
  for (const Node* above = node.Parent(); above; above = above->Parent())
    if (const auto* group = above->Get<CanvasGroup>()) opacity *= group->alpha;
  return opacity;
}
}  // namespace

void Canvas::OnEnable() {
  Drawable::OnEnable();
  Canvases().push_back(this);
  Pointer::Listen();
  Layout();
}
void Canvas::OnDisable() {
  Drawable::OnDisable();
  std::erase(Canvases(), this);
}
std::vector<Canvas*> Canvas::TopFirst() {
  std::vector<Canvas*> all = Canvases();
  // A canvas nested in a world canvas is drawn by the one around it, see Holds.
  std::erase_if(all, [](const Canvas* c) { return c->GetCanvas() && c->Outermost().isInWorld; });
  // Sorted from the bottom up, then reversed: screen canvases at depths 1 and 2 and a world canvas
  // at 9 give screen 2, screen 1, world 9. At equal depth the one enabled later is on top.
  std::ranges::stable_sort(all, {}, [](const Canvas* c) { return std::pair(!c->Outermost().isInWorld, c->Depth()); });
  std::ranges::reverse(all);
  return all;
}

const Canvas& Canvas::Outermost() const {
  const Canvas* outer = GetCanvas();
  return outer ? outer->Outermost() : *this;
}
bool Canvas::Holds(const Node& child) const {
  const auto* own = child.Get<Canvas>();
  // On the screen a nested canvas is skipped here, because DrawAll draws it by its own depth. In
  // the world it is drawn in place, if enabled.
  return !own || (isInWorld && own->IsEnabled());
}
Vec2 Canvas::ScreenUnits() const { return Screen::size / Screen::Ratio(); }
Affine Canvas::View() const {
  if (const Canvas* outer = GetCanvas()) return outer->View();
  if (isInWorld) {
    const auto sees = [&](const Camera* camera) { return (camera->layers & GetNode().layer.Mask()) != 0; };
    const auto camera = std::ranges::find_if(Camera::All(), sees);
    return camera == Camera::All().end() ? Affine() : (*camera)->ToPixels();
  }
  const float ratio = Screen::Ratio();
  // Read from the right: into the canvas's own space, scaled to pixels, then moved to the window's
  // centre. With a window 1920 wide and a ratio of 2, x = 10 lands on pixel 980.
  return Affine::Move(Screen::size / 2) * Affine::Stretch({ratio, ratio}) * Affine::Of(GetNode().WorldPose()).Inverse();
}
Vec2 Canvas::ToWorld(Vec2 pixel) const { return View().Inverse() * pixel; }

void Canvas::LateTick() { Layout(); }
void Canvas::Layout() {
  ArrangeGroups(GetNode());
  const Node* parent = GetNode().Parent();
  const auto* rect = Get<UiRect>();
  PlaceRects(GetNode(), parent ? parent->Get<UiRect>() : nullptr, rect ? rect->ParentSize() : Vec2{});
}
// From the inside out: a group may take the size of its content.
void Canvas::ArrangeGroups(const Node& node) {
  for (const Node& child : node.Children()) ArrangeGroups(child);
  if (auto* group = node.Get<LayoutGroup>(); group && group->IsSwitchedOn()) group->Arrange();
}
void Canvas::PlaceRects(const Node& node, const UiRect* parent, Vec2 parentSize) {
  const auto* canvas = node.Get<Canvas>();
  const bool coversWindow = canvas && canvas->IsOnScreen();
  if (coversWindow) parentSize = canvas->ScreenUnits();
  auto* rect = node.Get<UiRect>();
  // A node without a rect hands its children no parent rect, and a size of zero unless it covers
  // the window.
  const Vec2 size = rect ? rect->PlaceIn(parent, parentSize) : coversWindow ? parentSize : Vec2{};
  for (const Node& child : node.Children()) PlaceRects(child, rect, size);
}

Rect Canvas::Bounds() const {
  const auto* rect = Get<UiRect>();
  if (!isInWorld || !rect) return {{INFINITY, INFINITY}, {-INFINITY, -INFINITY}};  // never in a camera's view
  return BoundsOf(Affine::Of(GetNode().WorldPose()), rect->Local());
}
void Canvas::Draw(Painter& painter) { DrawTree(painter, GetNode()); }

void Canvas::DrawAll(Painter& painter) {
  const auto all = TopFirst();
  for (const Canvas* canvas : std::views::reverse(all)) {
    if (canvas->Outermost().isInWorld) continue;
    painter.SetView(canvas->View());
    painter.SetOpacity(OpacityAbove(canvas->GetNode()));
    canvas->DrawTree(painter, canvas->GetNode());
  }
  painter.SetOpacity(1);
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
    // Scales around the rect's middle without touching its pose: with the middle at 100 and a
    // scale of 2, 110 is drawn at 120, plus the offset. Children inherit it through the view.
    const Vec2 middle = Affine::Of(node.WorldPose()) * rect->Local().Centre();
    painter.SetView(view * Affine::Move(middle + rect->drawOffset) *
                    Affine::Stretch({rect->drawScale, rect->drawScale}) * Affine::Move(-middle));
  }
  node.ForEach<Drawable>([&](Drawable& drawable) {
    // Canvases are left out: drawing this one here would walk the same tree without end.
    if (drawable.IsEnabled() && &drawable != this && !dynamic_cast<Canvas*>(&drawable)) drawable.Draw(painter);
  });
  // The clip begins after the node's own drawables, so it cuts only the children.
  const bool isMasked = rect && node.Get<Mask>();
  if (isMasked) {
    const Pose& pose = node.WorldPose();
    const Rect local = rect->Local();
    painter.PushClip({pose.ToWorld(local.min), pose.ToWorld(local.max)});
  }
  for (const Node& child : node.Children())
    if (Holds(child)) DrawTree(painter, child);
  if (isMasked) painter.PopClip();
  painter.SetView(view);
  painter.SetOpacity(opacity);
}

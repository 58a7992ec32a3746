/*
 * Routes taps, drags, scrolling, keys and typed text to the components they are meant for. Listen
 * subscribes the handlers; a press lives in a map by finger from Begin through Move to End, and
 * its targets for taps and for drags are chosen at the start. HitAt finds the topmost node that
 * stops taps, and TargetAbove climbs from there to a component that takes the event. Keys go to
 * the focus only while TapPlace finds it reachable, so a covered component doesn't hear them.
 */
#include "engine/ui/pointer.h"

#include "engine/scene/node.h"
#include "engine/ui/canvas.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/ui_element.h"

namespace {
constexpr float kDragStart = 12;  // design units: less is a tap with a shaky finger

// One finger, from down to up.
struct Press {
  Ref<PointerTarget> pressed, dragged;
  Ref<Canvas> canvas;
  Vec2 start, last;  // pixels
  bool isDragging = false;
};
std::map<int, Press> presses;
Ref<PointerTarget> focus;

Node& NodeOf(PointerTarget& target) { return dynamic_cast<Component&>(target).GetNode(); }

// Goes through the children before the node itself, as they are drawn over it, and lets later hits
// replace earlier ones. A child may reach beyond its parent's rectangle and still be hit, unless
// the parent has a Mask.
Node* FindTopmost(const Canvas& canvas, Node& node, Vec2 point) {
  if (!node.IsActiveInTree()) return nullptr;
  const auto* group = node.Get<CanvasGroup>();
  if (group && !group->blocksRaycasts) return nullptr;
  const auto* rect = node.Get<UiRect>();
  const bool isWithin = rect && rect->Contains(point);
  if (node.Get<Mask>() && !isWithin) return nullptr;
  Node* found = nullptr;  // the last child drawn is the topmost
  for (Node& child : node.Children())
    if (canvas.Holds(child))
      if (Node* hit = FindTopmost(canvas, child, point)) found = hit;
  if (found || !isWithin) return found;
  bool stops = false;
  node.ForEach<UiElement>([&](const UiElement& e) { stops = stops || (e.isRaycastTarget && e.IsEnabled()); });
  return stops ? &node : nullptr;
}

// HitAt starts a search at each canvas's own node, so FindTopmost doesn't see the groups above a
// nested canvas. They are asked here.
bool LetsTapsThrough(const Node* node) {
  for (; node; node = node->Parent())
    if (const auto* group = node->Get<CanvasGroup>(); group && !group->blocksRaycasts) return true;
  return false;
}
bool IsInteractable(const Node* node) {
  for (; node; node = node->Parent())
    if (const auto* group = node->Get<CanvasGroup>(); group && !group->isInteractable) return false;
  return true;
}
// The nearest node with a fitting, enabled component settles it. When a group forbids interaction
// there, the answer is null and not something higher up, so the tap doesn't fall to a parent.
Ref<PointerTarget> TargetAbove(Node* node, bool (PointerTarget::*takes)() const) {
  for (; node; node = node->Parent()) {
    PointerTarget* found = nullptr;
    node->ForEach<PointerTarget>([&](PointerTarget& t) {
      if (!found && dynamic_cast<Component&>(t).IsEnabled() && (t.*takes)()) found = &t;
    });
    if (found) return IsInteractable(node) ? Ref<PointerTarget>(found) : nullptr;
  }
  return {};
}

void Begin(const PointerEvent& event) {
  Pointer::isFocusShown = false;
  const auto hit = Pointer::HitAt(event.position);
  Press press{TargetAbove(hit.node, &PointerTarget::TakesTaps), TargetAbove(hit.node, &PointerTarget::TakesDrags),
              hit.canvas, event.position, event.position};
  presses[event.id] = press;
  // A press anywhere but on the focus takes the focus away, before the pressed component hears of
  // it.
  if (focus && focus != press.pressed) Pointer::SetFocus(nullptr);
  if (press.dragged) press.dragged->OnTouch();
  if (press.pressed) press.pressed->OnPointerDown(press.canvas->ToWorld(event.position));
}

void Move(Press& press, Vec2 pixel) {
  if (!press.canvas || !press.dragged) return;
  const Vec2 point = press.canvas->ToWorld(pixel);
  if (!press.isDragging) {
    // Both points are in pixels, so the design units are scaled: at a ratio of 2 the finger has to
    // travel 24 pixels.
    if (Distance(pixel, press.start) < kDragStart * Screen::Ratio()) return;
    press.isDragging = true;
    // A component that takes both stays pressed and hears OnPointerUp in End; there isDragging
    // prevents the click.
    if (press.pressed && press.pressed != press.dragged) {  // it was no tap after all
      press.pressed->OnPointerUp(point);
      press.pressed = nullptr;
    }
    if (press.dragged) press.dragged->OnBeginDrag(press.canvas->ToWorld(press.start));
  }
  // On the first pass `last` is still the start, so this movement includes the way to the
  // threshold and what is dragged catches up with the finger.
  const Vec2 movement = point - press.canvas->ToWorld(std::exchange(press.last, pixel));
  if (press.dragged) press.dragged->OnDrag(point, movement);
}

void End(const PointerEvent& event) {
  const auto found = presses.find(event.id);
  if (found == presses.end()) return;
  // Copied and erased before the callbacks, which thus find this press already over.
  const Press press = found->second;
  presses.erase(found);
  if (!press.canvas) return;
  const Vec2 point = press.canvas->ToWorld(event.position);
  if (press.isDragging && press.dragged) press.dragged->OnEndDrag(point);
  if (!press.pressed) return;
  // Settled before OnPointerUp, which may move or hide what lies under the finger. A press that
  // ends in another phase than Up, or while the pointer is closed, still gets OnPointerUp but no
  // click.
  const bool isSame = event.phase == PointerPhase::Up && !press.isDragging && Pointer::isOpen() &&
                      TargetAbove(Pointer::HitAt(event.position).node, &PointerTarget::TakesTaps) == press.pressed;
  press.pressed->OnPointerUp(point);
  if (isSame && press.pressed) press.pressed->OnClick();
}

void OnPointer(const PointerEvent& event) {
  if (event.phase == PointerPhase::Down) {
    if (Pointer::isOpen()) Begin(event);
  } else if (event.phase == PointerPhase::Move) {
    // A finger that went down while the pointer was closed has no entry, and its moves are
    // ignored.
    if (const auto found = presses.find(event.id); found != presses.end()) Move(found->second, event.position);
  } else {
    End(event);
  }
}

void OnScroll(const ScrollEvent& event) {
  if (!Pointer::isOpen()) return;
  if (const auto target = TargetAbove(Pointer::HitAt(event.position).node, &PointerTarget::TakesDrags))
    target->OnScroll(event.amount);
}

Rect WorldRect(const Node& node, const UiRect& rect) {
  const Rect local = rect.Local();
  return {node.WorldPose().ToWorld(local.min), node.WorldPose().ToWorld(local.max)};
}

// The pixel at which a tap would reach what wants the focus; nothing when something covers it. What a
// list has scrolled away can be reached by scrolling.
std::optional<Vec2> TapPlace(PointerTarget& target) {
  const Node& node = NodeOf(target);
  const auto* rect = node.Get<UiRect>();
  const auto* canvas = node.GetInParents<Canvas>();
  if (!rect || !canvas || !target.TakesFocus() || !dynamic_cast<Component&>(target).IsEnabled()) return std::nullopt;
  const Affine view = canvas->View();
  const Vec2 centre = WorldRect(node, *rect).Centre(), at = view * centre;
  const auto* list = node.GetInParents<ScrollView>();
  if (const auto* window = list ? list->Get<UiRect>() : nullptr; window && !window->Contains(centre)) {
    // The component is outside the list's window, so its own place can't be tested. Instead the
    // middle of the window must hit something in the list, which shows that the list isn't covered
    // there. The place returned may lie off the screen; it serves for order and direction.
    const Node* hit = Pointer::HitAt(view * WorldRect(list->GetNode(), *window).Centre()).node;
    while (hit && hit != &list->GetNode()) hit = hit->Parent();
    return hit && IsInteractable(&node) ? std::optional(at) : std::nullopt;
  }
  if (!Rect{{}, Screen::size}.Contains(at)) return std::nullopt;
  // Asks the same way as Begin does, so a child that would take the tap itself makes this one
  // unreachable.
  const bool isReached = TargetAbove(Pointer::HitAt(at).node, &PointerTarget::TakesTaps) == Ref<PointerTarget>(&target);
  return isReached ? std::optional(at) : std::nullopt;
}

struct Place {
  Ref<PointerTarget> target;
  Vec2 at;  // pixels
};
std::vector<Place> FocusPlaces() {  // in reading order
  std::vector<Place> places;
  for (const Canvas* canvas : Canvas::TopFirst()) {
    if (canvas->GetCanvas()) continue;  // found from the one above
    for (auto* target : canvas->GetNode().GetAllInChildren<PointerTarget>())
      if (const auto at = TapPlace(*target)) places.push_back({target, *at});
  }
  // With y pointing up, -y puts the top first, and equal heights go from left to right: (100,
  // 500), (300, 500), (50, 200).
  std::ranges::stable_sort(places, {}, [](const Place& p) { return std::pair(-p.at.y, p.at.x); });
  return places;
}

void GiveFocus(Ref<PointerTarget> target) {
  Pointer::SetFocus(target);
  if (!target) return;
  const Node& node = NodeOf(*target);
  // Reveal scrolls to it, since TapPlace also admits what its list has scrolled away.
  if (auto* list = node.GetInParents<ScrollView>()) list->Reveal(*node.Get<UiRect>());
}

// The nearest one in the key's direction; Tab goes on in reading order.
void MoveFocus(Key key, bool backwards) {
  const auto places = FocusPlaces();
  if (places.empty()) return;
  const auto current = std::ranges::find_if(places, [](const Place& p) { return p.target == focus; });
  // Without a focus, or with one that can't be reached now, any of these keys starts at the first
  // place.
  if (current == places.end()) return GiveFocus(places.front().target);
  const auto index = static_cast<std::size_t>(current - places.begin());
  // Going back is size - 1 steps forward, which keeps the unsigned index from falling below 0: of
  // 4 places, 0 goes to (0 + 3) % 4 = 3.
  if (key == Key::Tab) return GiveFocus(places[(index + (backwards ? places.size() - 1 : 1)) % places.size()].target);
  const Vec2 direction = key == Key::Left    ? Vec2{-1, 0}
                         : key == Key::Right ? Vec2{1, 0}
                         : key == Key::Up    ? Vec2{0, 1}
                                             : Vec2{0, -1};
  const Place* best = nullptr;
  float least = std::numeric_limits<float>::max();
  for (const Place& place : places) {
    const Vec2 way = place.at - current->at;
    const float ahead = Dot(way, direction);
    // Distance aside counts three times. Going right, a place 100 ahead costs 100 and beats one 40
    // ahead and 30 aside, which costs 40 + 90 = 130. The test for more than 1 ahead leaves out the
    // current place and those level with it.
    const float cost = ahead + 3 * std::abs(Cross(way, direction));
    if (ahead > 1 && cost < least) {
      least = cost;
      best = &place;
    }
  }
  if (best) GiveFocus(best->target);
}

Ref<PointerTarget> ReachableFocus() { return focus && TapPlace(*focus) ? focus : nullptr; }

void OnKey(const KeyEvent& event) {
  if (!event.down || !Pointer::isOpen()) return;
  Pointer::isFocusShown = true;
  const auto target = ReachableFocus();
  if (target && target->OnKey(event)) return;
  switch (event.key) {
    case Key::Enter:
    case Key::Space:
      if (target) target->OnClick();
      break;
    case Key::Left:
    case Key::Right:
    case Key::Up:
    case Key::Down:
    case Key::Tab:
      MoveFocus(event.key, event.shift);
      break;
    default:
      break;
  }
}
void OnText(const std::string& typed) {
  if (!Pointer::isOpen()) return;
  if (const auto target = ReachableFocus()) target->OnText(typed);
}
}  // namespace

void Pointer::Listen() {
  // Being static, these are made on the first call; later calls add no second set of handlers.
  static const Subscription pointer = Input::pointer.Subscribe(&OnPointer), scroll = Input::scroll.Subscribe(&OnScroll),
                            key = Input::key.Subscribe(&OnKey), text = Input::text.Subscribe(&OnText);
}

Pointer::Hit Pointer::HitAt(Vec2 pixel) {
  for (Canvas* canvas : Canvas::TopFirst()) {
    if (LetsTapsThrough(canvas->GetNode().Parent())) continue;
    if (Node* node = FindTopmost(*canvas, canvas->GetNode(), canvas->ToWorld(pixel))) return {node, canvas};
  }
  return {};
}
bool Pointer::IsOverInterface(Vec2 pixel) { return HitAt(pixel).node != nullptr; }

void Pointer::SetFocus(Ref<PointerTarget> target) {
  if (focus == target) return;
  // The new focus stands before anyone is told, so Focus() already gives it during the callbacks.
  // The first callback may move the focus again, hence the comparison before the second.
  const auto before = std::exchange(focus, target);
  if (before) before->OnFocusChanged(false);
  if (focus && focus == target) focus->OnFocusChanged(true);
}
Ref<PointerTarget> Pointer::Focus() { return focus; }

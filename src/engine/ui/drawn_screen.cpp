/*
 * Turns a list of JSON pieces in drawing order into elements that know their place, their parent
 * and, for texts, their drawn width. The constructor walks the list once with a stack of open
 * clips, and Add looks for each piece's parent among those added before it. The queries afterwards
 * change nothing and measure no text again. Elements keep pointers into the JSON passed in, so it
 * must outlive the screen.
 */
#include "engine/ui/drawn_screen.h"

#include "engine/platform/input.h"
#include "engine/ui/text_layout.h"
#include "engine/ui/ui_rect.h"

namespace {
using Json = DrawnScreen::Json;

constexpr float kGap = 10;  // between a text and its neighbours

Json StyleOf(const Json& data) {
  Json style{{"size", data.at("size")}, {"color", data.value("color", "#FFFFFF")}, {"wrap", false}};
  const std::string align = data.value("align", "centre");
  // A missing or unknown alignment becomes Centre.
  style["align"] = align == "left" ? "Left" : align == "right" ? "Right" : "Centre";
  if (data.value("font", "title") == "body") style["font"] = "fonts/Quicksand-Bold.ttf";
  if (data.contains("outline")) {
    style["outline"] = data["outline"];
    // An outline of 6 gets a drop of 4.
    style["drop"] = data["outline"].get<float>() * 2 / 3;
    style["outlineColor"] = data.value("outlineColor", "#232A5C");
  }
  return style;
}
float WidthOf(const std::string& text, const Json& style) {
  JsonSource source{.file = "layouts.json"};
  const auto read = FromJson<TextStyle>(style.dump(), source);
  source.ThrowProblems();
  return TextLayout(text, read, {}).Size().x;
}
bool IsCounter(const Json& data) {
  static const std::set<std::string> kNames{"coins", "coin", "coins text", "gems", "gem", "gems text"};
  // Both must match: a piece named "coins" with another anchor is an ordinary one.
  return data.value("anchor", "") == "tr" && kNames.contains(data.value("name", ""));
}
}  // namespace

bool DrawnScreen::Element::IsButton() const {
  return file.starts_with("button") || file.starts_with("screens/button-");
}
Rect DrawnScreen::Element::Area() const {
  const std::string align = data->value("align", "centre");
  const Vec2 shown{kind == "text" ? textWidth : size.x, size.y};
  // A left-aligned text is held at its left end: with its centre at x = 100 and a width of 60 it
  // covers 100 to 160, so the middle lies 30 further right.
  const float aside = align == "left" ? shown.x / 2 : align == "right" ? -shown.x / 2 : 0;
  return Rect::At(centre + Vec2{aside, 0}, shown);
}

DrawnScreen::DrawnScreen(const Json& elements, bool onlyCounters) {
  std::vector<const Element*> clips;
  for (const Json& data : elements) {
    const std::string kind = data.at("kind"), name = data.value("name", kind);
    if (kind == "end-scroll") clips.pop_back();
    // One reading keeps either the counters or all the rest, never both.
    if (kind == "end-scroll" || kind == "world" || IsCounter(data) != onlyCounters) continue;
    if (name.ends_with(" eyes")) {  // drawn over a character, whose clip has them
      // Joins the eyes to the element added last, so in the list they must come right after their
      // character. They become no element themselves.
      closedEyes_.push_back(&elements_.back());
      continue;
    }
    Add(data, clips.empty() ? nullptr : clips.back());
    if (kind == "clip") clips.push_back(&elements_.back());
    hasFade_ |= kind == "fade";
  }
}

void DrawnScreen::Add(const Json& data, const Element* clip) {
  const std::string kind = data.at("kind");
  Element element{.data = &data,
                  .kind = kind,
                  .name = UniqueName(data.value("name", kind)),
                  .file = data.value("file", ""),
                  .anchor = data.value("anchor", "c"),
                  .size = {data.value("w", 0.f), data.value("h", 0.f)},
                  .position = {data.value("x", 0.f), -data.value("y", 0.f)},
                  .turn = -data.value("turn", 0.f)};
  // The anchor is a share of the design, counted from its lower left corner; taking off a half
  // counts it from the middle. A share of (1, 1) becomes half the design's size, and the position
  // is added to that.
  element.centre = (Anchor::FromText(element.anchor).min - Vec2{0.5f, 0.5f}) * Screen::kDesignSize + element.position;
  // The search runs before the element joins the list, so it can't find itself, and before a text
  // gets its height below.
  element.parent = FindParent(element, clip);
  if (kind == "text") {
    element.style = StyleOf(data);
    element.textWidth = WidthOf(data.at("text"), element.style);
    element.size.y = data.at("size").get<float>() * 1.2f;
  }
  // A deque leaves its elements where they are when it grows at the end, which keeps the parent,
  // clip and eye pointers valid.
  elements_.push_back(std::move(element));
}

std::string DrawnScreen::UniqueName(const std::string& name) {
  // A new name starts from 0, so the first "row" keeps its name and the next becomes "row 2".
  const int count = ++names_[name];
  return count == 1 ? name : name + " " + std::to_string(count);
}

// The smallest earlier element that it stands on.
const DrawnScreen::Element* DrawnScreen::FindParent(const Element& element, const Element* clip) const {
  const auto area = [](const Element& e) { return e.size.x * e.size.y; };
  const auto isWithin = [](const Element* e, const Element* ancestor) {
    while (e && e != ancestor) e = e->parent;
    // Also true for the ancestor itself, so pieces directly on the clip and the clip count as
    // within it.
    return e == ancestor;
  };
  // These may have their centre up to 24 units outside what they belong to.
  const bool isOnEdge = element.kind == "three" || element.file == "screens/button-close.svg";
  // Inside a clip the clip is the answer unless something within it fits.
  const Element* best = clip;
  for (const Element& other : elements_) {
    if (other.kind == "fade" || other.kind == "text" || other.kind == "rig" || other.IsBarFill()) continue;
    if (other.kind == "image" && other.file != "screens/board.svg") continue;
    // A parent must be over 1.2 times as large: for an element of 100 × 100 more than 12000. The
    // first match replaces the clip whatever its size; after that only a smaller one wins, and of
    // equals the earlier stays.
    if (area(other) <= area(element) * 1.2f || (best && best != clip && area(other) >= area(*best))) continue;
    // Pieces with different anchors move apart when the window changes its shape, so one can't
    // carry the other.
    if (other.anchor != element.anchor || (clip && !isWithin(&other, clip))) continue;
    if (Rect::At(other.centre, other.size).Grown(isOnEdge ? 24 : 0).Contains(element.centre)) best = &other;
  }
  return best;
}

const DrawnScreen::Element& DrawnScreen::Find(const std::string& name) const {
  const auto found = std::ranges::find(elements_, name, &Element::name);
  if (found == elements_.end()) throw std::runtime_error("the screen has no element \"" + name + "\"");
  return *found;
}
std::vector<const DrawnScreen::Element*> DrawnScreen::Children(const Element* parent) const {
  std::vector<const Element*> children;
  // A null parent gives the elements that stand on nothing. The order is that of drawing, on which
  // RowSpacing relies.
  for (const Element& element : elements_)
    if (element.parent == parent) children.push_back(&element);
  return children;
}

bool DrawnScreen::StopsTaps(const Element& element) const {
  static constexpr std::array kSolid{"panel", "screens/card", "screens/row"};
  // With a fade on the screen the answer is yes for every element.
  return hasFade_ || element.IsButton() ||
         std::ranges::any_of(kSolid, [&](const char* start) { return element.file.starts_with(start); });
}
bool DrawnScreen::HasClosedEyes(const Element& character) const {
  // Compares addresses, so it needs the screen's own element; a copy is not found.
  return std::ranges::find(closedEyes_, &character) != closedEyes_.end();
}

Rect DrawnScreen::WholeBar(const Element& fill) const {
  const Rect drawn = Rect::At(fill.centre, fill.size);
  if (!fill.parent) return drawn;
  const Rect bar = Rect::At(fill.parent->centre, fill.parent->size);
  // Assumes the same margin at both ends. A fill starting at 10 in a bar from 4 to 200 may reach
  // 194. It is never shorter than the fill as drawn.
  return {drawn.min, {std::max(drawn.max.x, bar.max.x - (drawn.min.x - bar.min.x)), drawn.max.y}};
}

float DrawnScreen::Room(const Element& text) const {
  constexpr float kNarrowestScreen = 1600;
  // Neighbours are compared as upright rectangles, which says nothing about a turned text, so it
  // keeps its drawn width.
  if (text.turn != 0) return text.textWidth;
  if (!text.parent) return std::max(text.textWidth, kNarrowestScreen);
  const Rect own = text.Area(), below = Rect::At(text.parent->centre, text.parent->size);
  float left = below.min.x + kEdge, right = below.max.x - kEdge;
  for (const Element* other : Children(text.parent)) {
    const Rect area = other->Area();
    // Only what shares some height with the text can stand in its way.
    if (other == &text || area.min.y > own.max.y || area.max.y < own.min.y) continue;
    // A neighbour may overlap the text by 1 unit and still count as beside it; what overlaps more,
    // such as a picture behind it, is ignored.
    if (area.max.x <= own.min.x + 1) left = std::max(left, area.max.x + kGap);
    if (area.min.x >= own.max.x - 1) right = std::min(right, area.min.x - kGap);
  }
  const std::string align = text.data->value("align", "centre");
  // A centred text grows to both sides, so the nearer limit counts twice: with 100 free on the
  // left and 60 on the right it has 120.
  const float room = align == "left"    ? right - own.min.x
                     : align == "right" ? own.max.x - left
                                        : 2 * std::min(text.centre.x - left, right - text.centre.x);
  return std::max(text.textWidth, room);
}

std::optional<float> DrawnScreen::RowSpacing(const Element& button) const {
  if (!button.IsButton() || button.kind != "nine") return std::nullopt;
  const auto row = Children(&button);
  if (row.size() < 2) return std::nullopt;
  float gap = std::numeric_limits<float>::max();
  for (std::size_t i = 1; i < row.size(); ++i) {
    const Rect before = row[i - 1]->Area(), area = row[i]->Area();
    // The children must follow each other from left to right without overlap, their middles within
    // 8 units of height; otherwise it is no row. Pieces that touch are one, with spacing 0.
    if (std::abs(before.Centre().y - area.Centre().y) > 8 || area.min.x < before.max.x) return std::nullopt;
    // Uneven gaps are reduced to the smallest.
    gap = std::min(gap, area.min.x - before.max.x);
  }
  return gap;
}

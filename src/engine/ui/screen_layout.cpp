/*
 * Turns a screen drawn in layouts.json into the JSON text of a node template. ScreenLayoutTemplate
 * picks the screen by the part of the path before the slash, and a TemplateWriter writes all of it
 * or, with a name after the slash, that element and what it holds. Node chooses components by the
 * element's kind and comes back to itself through AddChildren, so the nodes nest as the elements
 * do.
 */
#include "engine/ui/screen_layout.h"

#include "engine/platform/files.h"
#include "engine/reflect/json.h"
#include "engine/ui/drawn_screen.h"

namespace {
using Json = DrawnScreen::Json;
using Element = DrawnScreen::Element;

constexpr float kSmallestText = 36;

Json List(Vec2 v) { return {v.x, v.y}; }

class TemplateWriter {
 public:
  explicit TemplateWriter(const DrawnScreen& screen) : screen_(screen) {}

  Json Root(const std::string& name) const {
    Json root{{"name", name},
              {"components", Json::array({Json{{"type", "UiRect"}, {"anchor", "fill"}, {"size", {0, 0}}}})}};
    AddChildren(root, nullptr);
    return root;
  }

  Json Node(const Element& element) const {
    Json node{{"name", element.name}};
    if (element.turn != 0) node["angle"] = element.turn;
    node["components"] = Json::array({RectOf(element)});
    Json& components = node["components"];
    if (element.kind == "fade") components.push_back({{"type", "Image"}, {"color", ColorOf(element, "color")}});
    if (element.kind == "text") components.push_back(LabelOf(element));
    if (element.kind == "clip") components.push_back({{"type", "Mask"}});
    if (element.kind == "rig") AddCharacter(node, element);
    // Asked before the picture kinds, so a toggle drawn as an image gets no Image component here.
    if (element.IsToggle()) {
      MakeToggle(node, element);
    } else if (element.kind == "image" || element.kind == "nine" || element.kind == "three") {
      components.push_back(ImageOf(element));
    }
    if (element.IsButton()) AddButton(components, element);
    // Has to come last: AddCharacter and MakeToggle assign the whole list of children and would
    // wipe out any added earlier.
    AddChildren(node, &element);
    return node;
  }

 private:
  void AddChildren(Json& node, const Element* parent) const {
    for (const Element* child : screen_.Children(parent)) node["children"].push_back(Node(*child));
  }

  Json RectOf(const Element& element) const {
    Json rect{{"type", "UiRect"}};
    if (element.kind == "fade") {
      rect["anchor"] = "fill";
      rect["size"] = {0, 0};
      return rect;
    }
    if (!element.parent) rect["anchor"] = element.anchor;
    // The fill of a bar gets the rectangle of the whole bar; ImageOf then shows only the drawn
    // part of it.
    const Rect area = element.IsBarFill() ? screen_.WholeBar(element) : Rect::At(element.centre, element.size);
    // Centres are measured on the screen, but a child's position from its parent's centre: 340 in
    // a parent at 300 becomes 40.
    rect["position"] = List(element.parent ? area.Centre() - element.parent->centre : element.position);
    rect["size"] = List(element.kind == "text" ? Vec2{screen_.Room(element), element.size.y} : area.Size());
    const std::string align = element.data->value("align", "centre");
    if (align != "centre") rect["pivot"] = {align == "left" ? 0.f : 1.f, 0.5f};
    return rect;
  }

  static std::string ColorOf(const Element& element, const char* key) {
    // Opacity becomes two hex digits behind the colour: 0.5 gives lround(127.5) = 128, so #FFFFFF
    // turns into #FFFFFF80.
    const auto opacity = static_cast<int>(std::lround(element.data->value("opacity", 1.f) * 255));
    return element.data->value(key, "#FFFFFF") + fmt::format("{:02X}", opacity);
  }

  Json LabelOf(const Element& element) const {
    Json label{{"type", "Label"}, {"text", element.data->at("text")}, {"style", element.style}};
    // Text drawn at 60 may shrink to 36, while text drawn at 28 keeps 28 as its limit and doesn't
    // shrink.
    label["smallest"] = std::min(kSmallestText, element.data->at("size").get<float>());
    // Goes with the LayoutGroup that AddButton gives the parent: its LimitTexts shares the free
    // width among labels with `fit`.
    if (element.parent && screen_.RowSpacing(*element.parent)) label["fit"] = true;
    return label;
  }

  Json ImageOf(const Element& element) const {
    const Json& data = *element.data;
    Json image{{"type", "Image"}, {"texture", "art/" + element.file}};
    // Opacity alone is enough, as a missing tint counts as white.
    if (data.contains("tint") || data.contains("opacity")) image["color"] = ColorOf(element, "tint");
    if (!screen_.StopsTaps(element)) image["isRaycastTarget"] = false;
    if (element.IsBarFill()) {
      image["fill"] = "Right";
      // A fill drawn 60 wide in a bar of 240 gives 0.25. The limit of 1 holds when it is drawn
      // wider than the bar.
      image["fillAmount"] = std::min(1.f, element.size.x / screen_.WholeBar(element).Width());
    }
    if (element.kind == "image") return image;
    image["mode"] = element.kind == "nine" ? "Sliced" : "Banded";
    image["corner"] = data.at("corner");
    image["cornerScale"] = data.value("scale", 1.f);
    return image;
  }

  void AddButton(Json& components, const Element& element) const {
    Json button{{"type", "Button"}};
    if (element.kind == "nine") button["disabledTexture"] = "art/screens/button-grey.svg";
    components.push_back(std::move(button));
    // No direction is written, so the group keeps its default, a horizontal row. With keepAcross
    // the children stay at their drawn heights.
    if (const auto spacing = screen_.RowSpacing(element))
      components.push_back(
          {{"type", "LayoutGroup"}, {"spacing", *spacing}, {"padding", {DrawnScreen::kEdge, 0}}, {"keepAcross", true}});
  }

  static void MakeToggle(Json& node, const Element& element) {
    node["template"] = "templates/ui/toggle.json";
    node["components"].push_back({{"type", "Toggle"}, {"isOn", element.file.ends_with("-on.svg")}});
    const bool isInRow = element.parent && element.parent->file.starts_with("screens/row");
    // In a row the whole row can be touched. The touch child is placed from the toggle's centre:
    // with the row at 500 and the toggle at 800 it stands at -300.
    const Element& touched = isInRow ? *element.parent : element;
    node["children"] =
        Json::array({Json{{"name", "touch"},
                          {"components", Json::array({Json{{"type", "UiRect"},
                                                           {"position", List(touched.centre - element.centre)},
                                                           {"size", List(touched.size)}}})}}});
  }

  // A character drawn in a pose: it gets its skeleton, and lives.
  void AddCharacter(Json& node, const Element& element) const {
    const std::string pose = element.data->value("pose", "");
    // These poses get a still picture and no skeleton: the part of the drawing that the pose
    // doesn't hide.
    if (pose.starts_with("hide=hole")) {
      const char* shown = pose == "hide=hole_front" ? "#hole_back" : "#hole_front";
      node["components"].push_back({{"type", "Image"}, {"texture", "art/" + element.file + shown}});
      return;
    }
    const auto name = std::filesystem::path(element.file).stem().string();
    const float scale = element.data->value("scale", 1.f);
    // The penguin's node moves down from the middle: at a height of 400 and scale 0.5 it stands at
    // -200 + 5 = -195. Other characters stay at 0.
    const float feet = name == "penguin" ? -element.size.y / 2 + 10 * scale : 0;
    node["children"] = Json::array(
        {Json{{"name", "character"},
              {"position", {0, feet}},
              {"scale", {scale, scale}},
              {"components", Json::array({Json{{"type", "SkeletonAnimation"},
                                               {"skeleton", "art/clips/" + name + ".json"},
                                               {"clip", screen_.HasClosedEyes(element) ? "idle_happy" : "idle"},
                                               {"isUnscaled", true}}})}}});
  }

  // Only borrowed, so the screen must outlive the writer.
  const DrawnScreen& screen_;
};
}  // namespace

std::string ScreenLayoutTemplate(const std::string& path) {
  // Read and parsed on the first call and kept, so later changes to the file aren't seen.
  static const Json screens = ParseJson<Json>(Files::ReadAsset("art/screens/layouts.json"));
  const auto slash = path.find('/');
  const std::string name = path.substr(0, slash);
  const bool isCounters = name == "counters";
  // The counters have no entry of their own: they are taken from the menu's elements, and the flag
  // tells DrawnScreen so.
  const auto found = screens.find(isCounters ? "menu" : name);
  if (found == screens.end()) throw std::runtime_error("no screen is laid out as \"" + name + "\"");
  const DrawnScreen screen(found->at("elements"), isCounters);
  const TemplateWriter writer(screen);
  // Only the first slash divides the path; any later one belongs to the name given to Find.
  return (slash == std::string::npos ? writer.Root(name) : writer.Node(screen.Find(path.substr(slash + 1)))).dump();
}

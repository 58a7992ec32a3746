#include "engine/ui/screen_layout.h"

#include "engine/platform/files.h"
#include "engine/platform/input.h"
#include "engine/ui/ui_rect.h"

namespace {
using Json = nlohmann::ordered_json;

struct Element {
  const Json* data = nullptr;
  std::string name;
  Vec2 centre, size;  // on the design's canvas, y up; from its middle
  int parent = -1;
  bool isClip = false;
};

float NumberOf(const Json& j, const char* key, float otherwise = 0) {
  const auto found = j.find(key);
  return found == j.end() ? otherwise : found->get<float>();
}

class ScreenReader {
 public:
  explicit ScreenReader(const Json& elements) {
    std::vector<int> clips;
    for (const Json& data : elements) {
      const std::string kind = data.at("kind");
      if (kind == "end-scroll") clips.pop_back();
      if (kind == "end-scroll" || kind == "world") continue;
      Element element{.data = &data, .name = UniqueName(data.value("name", kind)), .isClip = kind == "clip"};
      element.size = {NumberOf(data, "w"), NumberOf(data, "h")};
      const Anchor anchor = Anchor::FromText(data.value("anchor", "c"));
      element.centre =
          (anchor.min - Vec2{0.5f, 0.5f}) * Screen::kDesignSize + Vec2{NumberOf(data, "x"), -NumberOf(data, "y")};
      element.parent = FindParent(element, clips.empty() ? -1 : clips.back());
      elements_.push_back(element);
      if (element.isClip) clips.push_back(static_cast<int>(elements_.size()) - 1);
    }
  }

  Json Screen(const std::string& name) const {
    Json root{{"name", name},
              {"components", Json::array({Json{{"type", "UiRect"}, {"anchor", "fill"}, {"size", {0, 0}}}})}};
    AddChildren(root, -1);
    return root;
  }
  Json Single(const std::string& name) const {
    const auto found = std::ranges::find(elements_, name, &Element::name);
    if (found == elements_.end()) throw std::runtime_error("the screen has no element \"" + name + "\"");
    return Node(static_cast<int>(found - elements_.begin()));
  }

 private:
  std::string UniqueName(std::string name) {
    const int count = ++names_[name];
    return count == 1 ? name : name + " " + std::to_string(count);
  }
  int FindParent(const Element& element, int clip) const {
    int best = clip;
    float least = std::numeric_limits<float>::max();
    const float area = element.size.x * element.size.y;
    for (std::size_t i = 0; i < elements_.size(); ++i) {
      const Element& other = elements_[i];
      const std::string kind = other.data->at("kind");
      const float otherArea = other.size.x * other.size.y;
      if (kind == "fade" || kind == "text" || kind == "rig" || otherArea <= area * 1.2f || otherArea >= least) continue;
      if (kind == "image" && otherArea < 1000 * 500) continue;  // only a board carries something
      if (other.data->value("anchor", "c") != element.data->value("anchor", "c")) continue;
      if (clip >= 0 && !IsBelow(static_cast<int>(i), clip)) continue;
      if (!Rect::At(other.centre, other.size).Contains(element.centre)) continue;
      least = otherArea;
      best = static_cast<int>(i);
    }
    return best;
  }
  bool IsBelow(int element, int ancestor) const {
    for (; element >= 0; element = elements_[static_cast<std::size_t>(element)].parent)
      if (element == ancestor) return true;
    return false;
  }

  void AddChildren(Json& node, int parent) const {
    Json children = Json::array();
    for (std::size_t i = 0; i < elements_.size(); ++i)
      if (elements_[i].parent == parent) children.push_back(Node(static_cast<int>(i)));
    if (!children.empty()) node["children"] = std::move(children);
  }

  Json Node(int index) const {
    const Element& element = elements_[static_cast<std::size_t>(index)];
    const Json& data = *element.data;
    const std::string kind = data.at("kind"), align = data.value("align", "centre");
    Json node{{"name", element.name}};
    Json rect{{"type", "UiRect"}};
    if (kind == "fade") {
      rect["anchor"] = "fill";
      rect["size"] = {0, 0};
    } else {
      Vec2 position{NumberOf(data, "x"), -NumberOf(data, "y")};
      if (element.parent >= 0)
        position = element.centre - elements_[static_cast<std::size_t>(element.parent)].centre;
      else
        rect["anchor"] = data.value("anchor", "c");
      rect["position"] = {position.x, position.y};
      rect["size"] = {element.size.x, element.size.y};
    }
    if (align != "centre") rect["pivot"] = {align == "left" ? 0.f : 1.f, 0.5f};
    if (data.contains("turn")) node["angle"] = -data["turn"].get<float>();
    node["components"] = Json::array({rect});
    if (Json look = Look(data, kind); !look.is_null()) node["components"].push_back(std::move(look));
    if (kind == "clip") node["components"].push_back(Json{{"type", "Mask"}});
    if (kind == "rig") Pose(node, data);
    AddChildren(node, index);
    return node;
  }

  static std::string ColorOf(const Json& data, const char* key) {
    const auto opacity = static_cast<int>(std::lround(NumberOf(data, "opacity", 1) * 255));
    return data.value(key, "#FFFFFF") + fmt::format("{:02X}", opacity);
  }
  static Json Look(const Json& data, const std::string& kind) {
    if (kind == "fade") return {{"type", "Image"}, {"color", ColorOf(data, "color")}};
    if (kind == "text") {
      Json style{{"size", data.at("size")}, {"color", data.value("color", "#FFFFFF")}, {"wrap", false}};
      const std::string align = data.value("align", "centre");
      style["align"] = align == "left" ? "Left" : align == "right" ? "Right" : "Centre";
      if (data.value("font", "title") == "body") style["font"] = "fonts/Quicksand-Bold.ttf";
      if (data.contains("outline")) {
        style["outline"] = data["outline"];
        style["drop"] = data["outline"].get<float>() * 2 / 3;
        style["outlineColor"] = data.value("outlineColor", "#232A5C");
      }
      return {{"type", "Label"}, {"text", data.at("text")}, {"style", style}};
    }
    if (kind != "image" && kind != "nine" && kind != "three") return nullptr;
    Json image{{"type", "Image"}, {"texture", "art/" + data.at("file").get<std::string>()}};
    if (data.contains("tint") || data.contains("opacity")) image["color"] = ColorOf(data, "tint");
    if (kind == "image") return image;
    image["mode"] = kind == "nine" ? "Sliced" : "Banded";
    image["corner"] = data.at("corner");
    image["cornerScale"] = data.value("scale", 1.f);
    return image;
  }

  // A character drawn in a pose: it gets its skeleton, and lives.
  static void Pose(Json& node, const Json& data) {
    const std::string file = data.at("file"), pose = data.value("pose", "");
    const float scale = NumberOf(data, "scale", 1);
    if (pose.starts_with("hide=hole")) {
      const char* shown = pose == "hide=hole_front" ? "#hole_back" : "#hole_front";
      node["components"].push_back(Json{{"type", "Image"}, {"texture", "art/" + file + shown}});
      return;
    }
    const auto name = std::filesystem::path(file).stem().string();
    const float feet = name == "penguin" ? -NumberOf(data, "h") / 2 + 10 * scale : 0;
    node["children"] = Json::array({Json{{"name", "character"},
                                         {"position", {0, feet}},
                                         {"scale", {scale, scale}},
                                         {"components", Json::array({Json{{"type", "SkeletonAnimation"},
                                                                          {"skeleton", "art/clips/" + name + ".json"},
                                                                          {"clip", "idle"},
                                                                          {"isUnscaled", true}}})}}});
  }

  std::vector<Element> elements_;
  std::map<std::string, int> names_;
};
}  // namespace

std::string ScreenLayoutTemplate(const std::string& path) {
  static const Json screens = Json::parse(Files::ReadAsset("art/screens/layouts.json"));
  const auto slash = path.find('/');
  const std::string screen = path.substr(0, slash);
  if (!screens.contains(screen)) throw std::runtime_error("no screen is laid out as \"" + screen + "\"");
  const ScreenReader reader(screens[screen]["elements"]);
  return (slash == std::string::npos ? reader.Screen(screen) : reader.Single(path.substr(slash + 1))).dump();
}

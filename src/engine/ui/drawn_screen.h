#pragma once
#include <deque>
#include <map>
#include <nlohmann/json.hpp>
#include <optional>
#include <string>
#include <vector>

#include "engine/math/rect.h"

// One screen of art/screens/layouts.json, read as a designer would: what lies on what, which text has how
// much room, which pieces are buttons and bars. Points are on the design's canvas, y up, from its middle.
class DrawnScreen {
 public:
  using Json = nlohmann::ordered_json;
  static constexpr float kEdge = 24;  // kept free at both ends of what a text stands on
  struct Element {
    const Json* data = nullptr;
    std::string kind, name, file, anchor;
    Vec2 centre, size;  // a text's centre is where its alignment holds it
    Vec2 position;      // from the anchor
    float turn = 0;     // degrees
    const Element* parent = nullptr;
    Json style;           // of a text
    float textWidth = 0;  // as drawn

    bool IsButton() const;
    bool IsToggle() const { return file.starts_with("screens/toggle-"); }
    bool IsBarFill() const { return file == "bar-fill.svg"; }
    Rect Area() const;  // what it covers, turned or not
  };

  // The counters of the top bar are drawn on many screens, and read by themselves or not at all.
  DrawnScreen(const Json& elements, bool onlyCounters);
  DrawnScreen(const DrawnScreen&) = delete;
  DrawnScreen& operator=(const DrawnScreen&) = delete;

  const Element& Find(const std::string& name) const;  // throws when there is none
  std::vector<const Element*> Children(const Element* parent) const;
  bool StopsTaps(const Element& element) const;
  bool HasClosedEyes(const Element& character) const;
  Rect WholeBar(const Element& fill) const;                      // where a full one would lie
  float Room(const Element& text) const;                         // how wide it may become
  std::optional<float> RowSpacing(const Element& button) const;  // of a text and pictures side by side

 private:
  void Add(const Json& data, const Element* clip);
  std::string UniqueName(const std::string& name);
  const Element* FindParent(const Element& element, const Element* clip) const;

  std::deque<Element> elements_;  // in drawing order; they point at each other
  std::map<std::string, int> names_;
  std::vector<const Element*> closedEyes_;
  bool hasFade_ = false;
};

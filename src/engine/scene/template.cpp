/*
 * Turns JSON text into a tree of nodes that can be copied into a world. Nodes are read depth
 * first, each one new, copied from an included template or found inside such a copy, while the
 * components' fields are put aside until the whole tree stands. Including a template loads it
 * through the same loader, so loads can nest. Problems are collected on the way and raised
 * together at the end.
 */
#include "engine/scene/template.h"

#include "engine/platform/files.h"
#include "engine/ui/screen_layout.h"

namespace {
struct NodeData {
  std::string name;
  bool active = true;
  Layer layer;
  Vec2 position;
  float z = 0;
  float angle = 0;
  Vec2 scale{1, 1};
  REFLECT(NodeData, name, active, layer, position, z, angle, scale)
};
}  // namespace

// Builds all nodes and components first and reads the components' fields second: a reference may
// point ahead.
class TemplateReader {
 public:
  explicit TemplateReader(const std::string& file) : source_{.file = file} {}

  Node* Read(const std::string& text, Node& top) {
    const auto document = ParseJson(text, source_);
    if (document.is_object()) {
      source_.root = &ReadNode(document, top, "");
    } else if (source_.problems.empty()) {
      source_.Problem("expected an object");
    }
    if (source_.root) {
      // The path is set again for each component, because reading the tree has left it at the last
      // node visited.
      for (const auto& [component, fields, path] : pending_) {
        source_.path = path;
        ReadJson(fields, component->Data(), component->GetType().fields, source_);
      }
    }
    source_.ThrowProblems();
    return source_.root;
  }

 private:
  struct Pending {
    Component* component;
    nlohmann::json fields;
    std::string path;
  };

  // Takes its own copy of the JSON, because keys are erased from it along the way.
  Node& ReadNode(nlohmann::json json, Node& parent, const std::string& parentPath) {
    const std::string name = TextOf(json, "name");
    // Under the path "Menu/Panel" a node "Ok" gets "Menu/Panel/Ok"; the root's path is its bare
    // name.
    const std::string path = parentPath + (parentPath.empty() ? "" : "/") + name;
    source_.path = path;
    Node& node = FindOrMake(TextOf(json, "template"), name, parent);
    const auto components = ListOf(json, "components"), children = ListOf(json, "children");
    // What remains is read as fields of NodeData, which knows none of these three.
    for (const char* key : {"template", "components", "children"}) json.erase(key);

    const Pose& pose = node.Local();
    // Starts from the node's present values rather than the defaults of NodeData, so that an
    // included template's settings are the base for the changes.
    NodeData data{node.name, node.IsActive(), node.layer, pose.position, pose.z, pose.angle, pose.scale};
    ReadJson(json, &data, TypeOf<NodeData>(), source_);
    node.name = data.name;
    node.layer = data.layer;
    node.SetActive(data.active);
    node.SetLocal({data.position, data.z, data.angle, data.scale});

    ReadComponents(components, node, path);
    for (const auto& child : children) {
      if (child.is_object())
        ReadNode(child, node, path);
      else
        source_.Problem("a child must be an object");
    }
    return node;
  }

  // An included template, a part of the included template that is to be changed, or a new node.
  Node& FindOrMake(const std::string& included, const std::string& name, Node& parent) {
    if (!included.empty()) {
      try {
        return Asset<Template>(included)->Root().CopyTo(parent);
      } catch (const std::exception& e) {
        // After a failed include the reading goes on with an ordinary node, so that problems
        // further down are collected too.
        source_.Problem(e.what());
      }
    }
    // This is how a child entry reaches into an included template. It also means that two entries
    // with the same name under one parent, neither with an include of its own, describe the same
    // node.
    for (Node& child : parent.Children())
      if (child.name == name) return child;
    return parent.AddChild(name);
  }

  void ReadComponents(const nlohmann::json& list, Node& node, const std::string& path) {
    // Each entry claims one component of its type, in order. If the node came with two of a type
    // and the list names three, the first two entries change the existing ones and the third
    // attaches a new one.
    std::vector<const Component*> taken;
    for (auto fields : list) {
      const std::string typeName = fields.is_object() ? TextOf(fields, "type") : "";
      const auto type = ComponentTypes().find(typeName);
      if (type == ComponentTypes().end()) {
        source_.Problem("no component is called \"" + typeName + "\"");
        continue;
      }
      fields.erase("type");
      const auto isFree = [&](const auto& c) {
        return &c->GetType() == type->second && std::ranges::find(taken, c.get()) == taken.end();
      };
      const auto existing = std::ranges::find_if(node.components_, isFree);
      Component& component = existing != node.components_.end() ? **existing : node.Attach(*type->second);
      taken.push_back(&component);
      // Only a boolean sets the switch; any other value stays among the fields and is passed to
      // ReadJson.
      if (const auto enabled = fields.find("enabled"); enabled != fields.end() && enabled->is_boolean()) {
        component.switch_ = enabled->get<bool>();
        fields.erase(enabled);
      }
      // The pointer stays good while more components are attached, because the node holds them by
      // unique_ptr and only the pointers move when its list grows.
      pending_.push_back({&component, std::move(fields), path + ": " + typeName});
    }
  }

  // A missing key counts as empty text without complaint; a value of another kind is reported and
  // then treated the same way.
  std::string TextOf(const nlohmann::json& json, const char* key) {
    const auto found = json.find(key);
    if (found == json.end()) return "";
    if (found->is_string()) return found->get<std::string>();
    source_.Problem(std::string(key) + " must be a text");
    return "";
  }
  nlohmann::json ListOf(const nlohmann::json& json, const char* key) {
    const auto found = json.find(key);
    if (found == json.end()) return nlohmann::json::array();
    if (found->is_array()) return *found;
    source_.Problem(std::string(key) + " must be a list");
    return nlohmann::json::array();
  }

  JsonSource source_;
  std::vector<Pending> pending_;
};

Template::Template(const std::string& file, const std::string& text) : root_(TemplateReader(file).Read(text, top_)) {}

std::shared_ptr<Template> AssetLoader<Template>::Load(const std::string& path) {
  // Holds the paths being loaded, outermost first. If a includes b and b includes a, the nested
  // load of a finds its path here and throws instead of recursing without end.
  static std::vector<std::string> loading;
  if (std::ranges::find(loading, path) != loading.end())
    throw std::runtime_error(path + ": the template includes itself");
  // The destructor takes the path out again even when loading throws; otherwise a later attempt
  // would be mistaken for a circle.
  struct Entry {
    explicit Entry(const std::string& p) { loading.push_back(p); }
    ~Entry() { loading.pop_back(); }
  } const entry(path);
  // For "layout:shop" the text comes from ScreenLayoutTemplate("shop") instead of an asset file,
  // and is parsed like any other.
  constexpr std::string_view kLayout = "layout:";
  if (path.starts_with(kLayout))
    return std::make_shared<Template>(path, ScreenLayoutTemplate(path.substr(kLayout.size())));
  return std::make_shared<Template>(path, Files::ReadAsset(path));
}

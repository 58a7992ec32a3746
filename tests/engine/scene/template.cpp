/*
 * Checks that node trees are built from JSON and copied with their references intact, and that bad
 * JSON is refused with every problem told. The component types cover each kind of field that needs
 * resolving: references, lists and maps of them, and named actions. They are registered under
 * their names, by which the JSON asks for them. One test walks a built tree and its copy; the
 * other feeds faulty texts and searches the message.
 */
#include "engine/scene/template.h"

#include "engine/log.h"
#include "engine/scene/services.h"
#include "engine/scene/world.h"

namespace {
struct IHit {
  virtual ~IHit() = default;
  virtual int Hit() = 0;
};
class Bell : public Component {
 public:
  std::string tag = "bell";
  Ref<Node> clapper;
  int rung = 0;
  REFLECT(Bell, tag, (clapper, .optional = true))
  void Ring() { ++rung; }
  static ActionTable Actions() { return {{"Ring", NamedAction(&Bell::Ring)}}; }
};
// With the interface in front, a Door and its Component part usually have different addresses, so
// a lookup that skips the proper cast would show.
class Door : public IHit, public Component {  // the interface first, on purpose
 public:
  float speed = 1;
  std::vector<Ref<Bell>> bells;
  std::map<std::string, Ref<Node>> marks;
  ActionCall opened;
  REFLECT(Door, (speed, .min = 0, .max = 10), bells, marks, opened)
  int Hit() override { return static_cast<int>(speed); }
};
// Its JSON also sets speed, bells, marks and opened, so the fields of the base must be read too.
class SlowDoor : public Door {
 public:
  std::optional<int> delay;
  Ref<Bell> spare;
  REFLECT(SlowDoor, delay, (spare, .optional = true))
};
class Lock : public Component {
 public:
  Ref<Door> door;
  REFLECT(Lock, door)
};
const Layer kDoors = Layer::Named("Doors");
}  // namespace
template struct Registered<Bell>;
template struct Registered<Door>;
template struct Registered<SlowDoor>;
template struct Registered<Lock>;

TEST(Template, CopiesLeadToThemselves) {
  Services services;
  World world(services);
  // Paths start below the top node, even in a component deeper down: the bell on Front writes
  // "Front/Clapper", not "Clapper".
  const Template house("house", R"({
    "name": "House", "layer": "Doors",
    "components": [{"type": "SlowDoor", "speed": 3, "delay": 5, "bells": ["Front", "Back"],
                    "marks": {"c": "Front/Clapper"}, "opened": ["Back", "Ring"]}],
    "children": [
      {"name": "Front", "position": [1, 2], "components": [{"type": "Bell", "clapper": "Front/Clapper"}],
       "children": [{"name": "Clapper", "angle": 90}]},
      {"name": "Back", "components": [{"type": "Bell", "tag": "back", "enabled": false}]}]})");
  Node& one = world.Instantiate(house);
  // Copied from the living node, not from the template: references into the tree must turn to the
  // copy's own nodes.
  Node& two = world.Instantiate(one, world.Root());
  for (Node* node : {&one, &two}) {
    auto& door = *node->Get<SlowDoor>();
    EXPECT_TRUE(door.delay == 5 && node->Get<IHit>()->Hit() == 3 && node->layer == kDoors);
    ASSERT_EQ(door.bells.size(), 2u);
    EXPECT_EQ(door.bells[0], node->Find("Front")->Get<Bell>());
    EXPECT_EQ(door.bells[0]->clapper, node->Find("Front/Clapper"));
    EXPECT_EQ(door.marks.at("c"), node->Find("Front/Clapper"));
    EXPECT_FALSE(door.bells[1]->IsEnabled());
    door.opened();
    // Each Back bell is rung once by its own door. If the copy's action still led to the first
    // tree, its own bell would stay at 0.
    EXPECT_EQ(door.bells[1]->rung, 1);
  }
  // IHit is no Component, yet a reference to it must turn null when the node is destroyed.
  const Ref<IHit> hit = one.Get<IHit>();
  one.Destroy();
  EXPECT_FALSE(hit);
  // The copy does not lean on the original, which is gone by now.
  EXPECT_TRUE(two.Get<Door>()->bells[0]);
}

TEST(Template, TellsEverythingThatIsWrongWithFileAndPath) {
  const struct {
    const char* text;
    std::vector<std::string> problems;
  } cases[] = {
      {"{\n \"name\": ,}", {"f.json: line 2"}},
      {"[]", {"expected an object"}},
      {R"({"name": "A", "colour": 1, "layer": "Nowhere", "components": [{"type": "Dor"}]})",
       {"f.json: A: NodeData has no field \"colour\"", "no layer is called \"Nowhere\"",
        "no component is called \"Dor\""}},
      {R"({"name": "A", "components": [{"type": "Door", "sped": 1, "speed": 99, "bells": ["B", "C"], "marks": {"l": 7},
          "opened": ["B", "Sing"]}], "children": [{"name": "B"}]})",
       {"f.json: A: Door.speed: 99 is out of range", "bells[0]: the node at \"B\" has no such component",
        "bells[1]: no node at \"C\"", "marks.l: expected a path to a node", "no action \"Sing\"", "no field \"sped\""}},
      {R"({"name": "A", "children": [{"name": "B", "components": [{"type": "Lock"}]}]})",
       {"f.json: A/B: Lock: door is missing"}},
      {R"({"name": "A", "template": "templates/none.json"})", {"no asset \"templates/none.json\""}},
  };
  // Each text must throw, and a single message must hold all its problems: the Door case has six,
  // so reading goes on after the first. Only parts of the message are compared.
  for (const auto& [text, problems] : cases) {
    try {
      Template("f.json", text);
      ADD_FAILURE() << text;
    } catch (const std::runtime_error& e) {
      for (const auto& problem : problems)
        EXPECT_NE(std::string(e.what()).find(problem), std::string::npos) << problem << "\n" << e.what();
    }
  }
}

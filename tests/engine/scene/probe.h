/*
 * Writes the hooks of components into one shared text, so that a test can compare their whole
 * order with a single string. A Probe tells its tag and the hook, as in "a.tick ", and then calls
 * react. Taking the text empties it.
 */
#pragma once
#include "engine/scene/world.h"

// Tells each hook it sees, and may react to one.
struct Trace {
  static inline std::string text;
  static void Say(const std::string& what) { text += what + " "; }
  static std::string Take() { return std::exchange(text, {}); }
};

class Probe : public Component {
 public:
  std::string tag = "p";
  Ref<Node> target;
  std::function<void(Probe&, std::string)> react;
  REFLECT(Probe, tag, (target, .optional = true))

  void Construct(Services&) override { On("construct"); }
  void OnCreate() override { On("create"); }
  void OnEnable() override { On("enable"); }
  void OnStart() override { On("start"); }
  void Tick(float) override { On("tick"); }
  void Animate(float) override { On("animate"); }
  void LateTick() override { On("late"); }
  void OnDisable() override { On("disable"); }
  void OnDestroy() override { On("destroy"); }
  using Component::Listen, Component::Start;

 private:
  // Tells before it reacts: whatever react sets off stands later in the text.
  void On(const char* hook) {
    Trace::Say(tag + "." + hook);
    if (react) react(*this, hook);
  }
};

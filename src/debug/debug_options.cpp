/*
 * Adds two switches to the console, each showing or hiding an overlay of its own. The switch keeps
 * its state itself, and the overlay is built from its template only when the switch is first set.
 */
#include "debug/debug_options.h"

#include "core/singletons/singleton_component.h"
#include "debug/debug_console.h"
#include "debug/exception_handler.h"
#include "debug/fps_counter.h"
#include "engine/scene/template.h"

namespace {
// One that is there from its first use on, above everything.
template <class T>
T& Overlay(const char* file) {
  // One for each type T, so the file matters only when the overlay is made.
  static Ref<T> made;
  if (!made) made = World::Current().Instantiate(*Asset<Template>(file), AutoSingletonsRoot()).GetInChildren<T>();
  return *made;
}
template <class T>
void AddOverlay(DebugConsole& console, const char* name, const char* file) {
  // Shared by both functions below, which outlive this call.
  const auto isOn = std::make_shared<bool>(false);
  console.AddSwitch(
      name, [isOn] { return *isOn; },
      [isOn, file](bool on) {
        *isOn = on;
        Overlay<T>(file).SetShown(on);
      },
      "Debug");
}
}  // namespace

void DebugOptions::Add(DebugConsole& console) {
  AddOverlay<FpsCounter>(console, "Frame counter", "templates/debug/frame-counter.json");
  AddOverlay<ExceptionHandler>(console, "Last exception", "templates/debug/last-exception.json");
}

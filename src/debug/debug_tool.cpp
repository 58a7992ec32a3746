/*
 * Ties the console, the touch sequence and the view together. Completing the sequence enables the
 * tab and hides the corners; the tab then opens the console, whose visibility event is passed on
 * as DebugToolOpened or DebugToolClosed. Logger names and the provider's cheats become console
 * actions. The view is built on first need, so the console can be filled before there is a world.
 */
#include "debug/debug_tool.h"

#include "core/singletons/singleton_component.h"
#include "debug/debug_tool_view.h"
#include "debug/logger_extension.h"
#include "engine/scene/template.h"

DebugTool::DebugTool(Services& services)
    : services_(services), touchSequence_(TouchSequenceConfig::Instance().Sequence) {
  const auto& sequence = TouchSequenceConfig::Instance().Sequence;
  const auto isImpossible = [](const SequenceStep& step) { return step.clickCount > DebugToolView::kCorners; };
  if (sequence.empty() || std::ranges::any_of(sequence, isImpossible))
    LogError("You have invalid config, debug panel will not work");
  subscriptions_.push_back(touchSequence_.SequenceCompleted.Subscribe([this] { OnSequenceCompleted(); }));
  subscriptions_.push_back(console_.PanelVisibilityChanged.Subscribe(
      [this](bool isVisible) { (isVisible ? DebugToolOpened : DebugToolClosed).Raise(); }));
  subscriptions_.push_back(LoggerExtension::UniqueLoggerNameAdded.Subscribe(
      [this](const std::string& name) { OnUniqueLoggerNameAdded(name); }));
  // Names added before the subscription raise no event here, so they are taken over by hand.
  for (const std::string& name : LoggerExtension::LoggerNames()) OnUniqueLoggerNameAdded(name);
}

DebugToolView* DebugTool::View() {
  // Without a world, or while it is ending, no view is made and the result may be null; callers
  // must check it.
  if (!view_ && World::CurrentIfAny() && !World::Current().IsEnding()) {
    view_ = World::Current()
                .Instantiate(*Asset<Template>("templates/debug/tool.json"), AutoSingletonsRoot())
                .Get<DebugToolView>();
    view_->Init(console_, touchSequence_);
  }
  return view_.Get();
}
void DebugTool::SetCornersInteractable(bool isInteractable) {
  if (auto* view = View()) view->SetButtonsInteractable(isInteractable);
}
void DebugTool::OnSequenceCompleted() {
  console_.IsTriggerEnabled = true;
  DisableTouchSequence();
}
void DebugTool::Disable() {
  // Closing comes first and raises DebugToolClosed if the console was open.
  console_.SetVisible(false);
  console_.IsTriggerEnabled = false;
  DisableTouchSequence();
}
void DebugTool::OnUniqueLoggerNameAdded(const std::string& name) {
  console_.AddAction(
      name, [this, name] { console_.Filter = name; }, "Logs");
}

// ---- cheats ----
void DebugTool::InitCheatProvider() {
  if (CheatProviders().empty()) return LogWarning("Please implement the ICheatProvider interface");
  // With providers in several source files, which one is first depends on the order of static
  // initialisation, which the language does not fix between files.
  cheatProvider_ = CheatProviders().front()(services_);
}
void DebugTool::AddOptionalCheatsToOptions() {
  // InitCheatProvider has to run before this. Each call appends, so a second one would list the
  // cheats twice.
  if (!cheatProvider_) return;
  std::string category = "Cheats";
  for (auto& cheat : cheatProvider_->OptionalCheats()) {
    // The category carries over: with "", "Ball", "" the cheats land in "Cheats", "Ball" and
    // "Ball".
    if (!cheat.CategoryName.empty()) category = cheat.CategoryName;
    console_.AddAction(cheat.MethodName, std::move(cheat.MethodAction), category);
  }
}

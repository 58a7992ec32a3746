/*
 * Draws the console and passes the tester's input back to it. Init connects the view to the
 * console, whose events rebuild the panel; rebuilding destroys the old nodes, drops their
 * subscriptions and makes new ones from templates. The log raises no event, so Tick compares its
 * version and the filter with those last shown. Clicks on the corners go to the touch sequence.
 */
#include "debug/debug_tool_view.h"

#include "core/platform/build_version.h"
#include "engine/scene/world.h"
#include "engine/ui/toggle.h"

template struct Registered<DebugToolView>;
template struct Registered<HiddenButton>;

namespace {
void Clear(Node& list) {
  // Gathered first, so that destroying children does not disturb the list being walked.
  std::vector<Ref<Node>> children;
  for (Node& child : list.Children()) children.emplace_back(&child);
  for (const auto& child : children) child->Destroy();
}
}  // namespace

void DebugToolView::Init(DebugConsole& console, TouchSequence& touchSequence) {
  console_ = &console;
  touchSequence_ = &touchSequence;
  optionsChanged_ = console.OptionsChanged.Subscribe([this] {
    // A hidden panel can wait, since ShowPanel rebuilds the categories when it opens.
    if (console_->IsVisible()) ShowCategories();
  });
  visibilityChanged_ = console.PanelVisibilityChanged.Subscribe([this](bool isVisible) { ShowPanel(isVisible); });
  // The event reports changes only, so the present state is applied here.
  ShowPanel(console.IsVisible());
  versionText->SetText(fmt::format("Version {}", kBuildVersion));
}
void DebugToolView::OnEnable() {
  // These handlers read console_ and touchSequence_ when clicked, not now, so they may be attached
  // before Init has set the pointers.
  for (const auto& [corner, button] : corners)
    Listen(button->clicked, [this, pressed = corner] { touchSequence_->TryIncreaseSequenceTouchCount(pressed); });
  Listen(tab->clicked, [this] { console_->SetVisible(true); });
  Listen(closeButton->clicked, [this] { console_->SetVisible(false); });
  Listen(clearButton->clicked, [this] { console_->ClearLog(); });
  Listen(filter->changed, [this](const std::string& text) { console_->Filter = text; });
}
void DebugToolView::ShowPanel(bool isVisible) {
  panel->SetActive(isVisible);
  if (isVisible) ShowCategories();
}
void DebugToolView::SetButtonsInteractable(bool isInteractable) {
  // Switches the nodes themselves off, so the corners disappear and do not merely ignore clicks.
  for (const auto& [corner, button] : corners) button->GetNode().SetActive(isInteractable);
}
void DebugToolView::Tick(float) {
  tab->GetNode().SetActive(console_->IsTriggerEnabled && !console_->IsVisible());
  if (!console_->IsVisible()) return;
  // Catches a filter set from elsewhere, such as by an action under "Logs". When the tester types,
  // the field already holds the same text and is left alone.
  if (shownFilter_ != console_->Filter && filter->Text() != console_->Filter) filter->SetText(console_->Filter);
  if (shownLog_ != console_->LogVersion() || shownFilter_ != console_->Filter) ShowLog();
}

// ---- what there is to do ----
void DebugToolView::ShowCategories() {
  Clear(*categories);
  buttons_.clear();
  const auto names = console_->Categories();
  // Keeps the chosen category over a rebuild. If it is gone or none was chosen yet, the first
  // takes its place, or an empty name when there are none.
  if (std::ranges::find(names, category_) == names.end()) category_ = names.empty() ? "" : names.front();
  for (const std::string& name : names) {
    Node& made = GetWorld().Instantiate(*categoryTemplate, *categories);
    auto& text = *made.Find("text")->Get<Label>();
    text.SetText(name);
    if (name == category_) {
      auto style = text.Style();
      style.color = Color::FromText("#232A5C");
      text.SetStyle(style);
    }
    made.Get<Image>()->texture = name == category_ ? chosenPicture : otherPicture;
    buttons_.push_back(made.Get<Button>()->clicked.Subscribe([this, name] {
      // Stored before the rebuild, which reads it to pick the highlighted button and the options.
      category_ = name;
      ShowCategories();
    }));
  }
  ShowOptions();
}
void DebugToolView::ShowOptions() {
  Clear(*options);
  optionButtons_.clear();
  for (const auto* option : console_->OptionsOf(category_)) ShowOption(*option);
}
void DebugToolView::ShowOption(const DebugConsole::Option& option) {
  // An action wins over the switch flag; what is neither becomes a text field.
  const auto& made = option.action ? actionTemplate : option.isSwitch ? switchTemplate : valueTemplate;
  Node& row = GetWorld().Instantiate(*made, *options);
  row.Find("text")->Get<Label>()->SetText(option.name);
  if (option.action) {
    optionButtons_.push_back(row.Get<Button>()->clicked.Subscribe(option.action));
  } else if (option.isSwitch) {
    auto* toggle = row.Find("toggle")->Get<Toggle>();
    // The value is read only while the row is built, so later changes show at the next rebuild.
    // Setting it before subscribing keeps it from being written back.
    toggle->SetOn(option.get() == "1");
    optionButtons_.push_back(toggle->changed.Subscribe([set = option.set](bool on) { set(on ? "1" : "0"); }));
  } else {
    auto* field = row.Find("value")->Get<InputField>();
    field->SetText(option.get());
    // An option without a setter is shown but cannot be edited.
    field->SetInteractable(static_cast<bool>(option.set));
    if (option.set) optionButtons_.push_back(field->submitted.Subscribe(option.set));
  }
}

void DebugToolView::ShowLog() {
  // The version is noted before the lines are read. A line that another thread adds in between
  // leaves the noted version behind, and the next Tick draws again; the other way round it could
  // be missed.
  shownLog_ = console_->LogVersion();
  shownFilter_ = console_->Filter;
  log->Show(console_->Log());
}

/*
 * Declares the view of the testers' console and the button type that keyboard focus skips.
 * DebugTool makes the view from a template and must call Init before the first Tick, which uses
 * console_ unchecked. From then on the view rebuilds its lists on the console's events and its log
 * on what Tick finds changed.
 */
#pragma once
#include "debug/debug_log_view.h"
#include "debug/touch_sequence.h"
#include "engine/scene/template.h"
#include "engine/ui/input_field.h"

// One that testers know of: the keyboard's focus passes it by.
class HiddenButton : public Button {
 public:
  REFLECT(HiddenButton)
  bool TakesFocus() const override { return false; }
};

// The hidden corners, the tab at the edge, and the console itself.
class DebugToolView : public Component {
 public:
  // DebugTool also measures the configured sequence against this: a step with a higher clickCount
  // is reported as invalid.
  static constexpr int kCorners = 6;
  REFLECT(DebugToolView, corners, tab, panel, closeButton, versionText, categories, categoryTemplate, options,
          actionTemplate, valueTemplate, switchTemplate, chosenPicture, otherPicture, filter, clearButton, log)

  void Init(DebugConsole& console, TouchSequence& touchSequence);
  void SetButtonsInteractable(bool isInteractable);

  void OnEnable() override;
  void Tick(float dt) override;

 private:
  void ShowPanel(bool isVisible);
  void ShowCategories();
  void ShowOptions();
  void ShowOption(const DebugConsole::Option& option);
  void ShowLog();

  std::map<Corner, Ref<Button>> corners;
  Ref<Button> tab, closeButton;
  Ref<Node> panel;
  Ref<Label> versionText;
  Ref<Node> categories, options;
  Asset<Template> categoryTemplate, actionTemplate, valueTemplate, switchTemplate;
  Asset<Texture> chosenPicture, otherPicture;
  Ref<InputField> filter;
  Ref<Button> clearButton;
  Ref<DebugLogView> log;

  // Not owned. Both are members of DebugTool, set by Init and null until then.
  DebugConsole* console_ = nullptr;
  TouchSequence* touchSequence_ = nullptr;
  std::string category_, shownFilter_;
  // With shownFilter_, what the log on the screen was drawn from; Tick redraws when either differs
  // from the console's.
  std::uint64_t shownLog_ = 0;
  Subscription optionsChanged_, visibilityChanged_;
  // Kept apart because choosing options anew clears only the second, while new categories clear
  // both.
  std::vector<Subscription> buttons_, optionButtons_;
};

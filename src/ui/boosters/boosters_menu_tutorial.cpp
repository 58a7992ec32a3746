/*
 * Walks through the boosters that can be taken for free, one panel per step. TryStart finds the
 * first panel in the Free state and Lift raises it above the cover with the pointer on its button.
 * When that booster becomes Active, Explain plays its clip, and a later click on the cover reaches
 * EndStep, which looks for the next free panel or puts the cover away. panel_ carries the current
 * step from one callback to the next.
 */
#include "ui/boosters/boosters_menu_tutorial.h"

#include "core/gui/gui_popup_manager.h"
#include "engine/ui/canvas.h"

template struct Registered<BoostersMenuTutorial>;
template struct RegisteredSettings<BoosterTutorialsConfig>;

namespace {
constexpr int kInMenu = 4, kAboveCover = 7;  // a panel's canvas; popups lie above both
}

void BoostersMenuTutorial::OnStart() {
  Listen(Booster::StateChanged, &BoostersMenuTutorial::BoosterStateChanged);
  // The button lies over the menu from the start of a step, so a click must do nothing until the
  // hint shows.
  Listen(_continueButton->clicked, [this] {
    if (_continueHint->IsActive()) EndStep();
  });
  if (!BoostersInventory::Instance()->IsLevelFlying()) TryStart();
}

bool BoostersMenuTutorial::TryStart() {
  for (const auto& panel : Get<BoostersMenuScreen>()->Menu()->Panels())
    if (panel->ShownState() == BoosterState::Free) {
      Lift(*panel);
      return true;
    }
  return false;
}
void BoostersMenuTutorial::Lift(BoosterPanel& panel) {
  panel_ = &panel;
  panel.Get<Canvas>()->order = kAboveCover;
  _pointer->SetParent(panel.ActionButton().GetNode(), Keep::Local);
  _pointer->SetActive(true);
  _continueHint->SetActive(false);
  _continueButton->GetNode().SetActive(true);
  Get<BoostersMenuScreen>()->HideContinueLabel();
  // A compact panel gets its takeFree replaced by a popup; other panels keep theirs.
  if (!dynamic_cast<CompactBoosterPanel*>(&panel)) return;
  panel.takeFree = [type = panel.Type()] {
    BoostersInventory::Instance()->SelectedBoosterType = type;
    GUIPopupManager::Instance()->ShowPopup(GUIPopupType::BoosterAcquireTutorial, "boosters tutorial",
                                           {.isOverlayedPopup = true, .isDuplicationAllowed = true});
  };
}

void BoostersMenuTutorial::BoosterStateChanged(BoosterType type, BoosterState state) {
  // Explain hides the pointer, so a repeated Active report cannot start a second clip.
  if (panel_ && panel_->Type() == type && state == BoosterState::Active && _pointer->IsActive()) Explain();
}
void BoostersMenuTutorial::Explain() {
  constexpr float kTimeToLook = 3;
  _pointer->SetActive(false);
  const auto& tutorials = _boosterTutorialsConfig->BoosterTutorials;
  const auto tutorial =
      std::ranges::find(tutorials, panel_->Type(), &BoosterTutorialsConfig::BoosterTutorial::BoosterType);
  // A kind without a clip still gets its hint after the delay, so the step can end.
  if (tutorial != tutorials.end())
    animation_ = &GetWorld().Instantiate(*tutorial->TutorialAnimationTemplate, *_tutorialContainer);
  Scheduler::Instance().CallMethodWithDelay(
      this, [this] { _continueHint->SetActive(true); }, kTimeToLook, true);
}
void BoostersMenuTutorial::EndStep() {
  if (animation_) animation_->Destroy();
  panel_->Get<Canvas>()->order = kInMenu;
  panel_ = {};
  if (TryStart()) return;
  _continueHint->SetActive(false);
  _continueButton->GetNode().SetActive(false);
  Get<BoostersMenuScreen>()->ShowContinueLabel();
}

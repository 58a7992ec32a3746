#include "gameplay/tutorial_sub_screen.h"

#include "core/gui/gui_popup_manager.h"
#include "engine/scene/node.h"
#include "engine/time/clock.h"
#include "engine/ui/canvas.h"

template struct Registered<TutorialSubScreen>;

void TutorialSubScreen::OnEnable() {
  HideAll();
  touchBlocker->SetActive(false);
}
void TutorialSubScreen::HideAll() {
  kickTutorialControl->HideImmediately();
  abilityTutorialControl->HideImmediately();
}

void TutorialSubScreen::EnableTutorialAnimation(GUIControl& control, bool isEnabled) {
  if (!isEnabled) {
    if (!control.IsHidden()) control.Hide();
    return;
  }
  HideAll();
  control.Show("tutorial");
  touchBlocker->SetActive(true);
  blockedTime_ = delayBeforeTutorialPass;
}

void TutorialSubScreen::Tick(float) {
  const auto popups = GUIPopupManager::InstanceIfExist();
  Get<CanvasGroup>()->alpha = popups && popups->IsAnyPopupActive() ? 0 : 1;  // one lesson at a time
  if (blockedTime_ <= 0) return;
  blockedTime_ -= Clock::Main().UnscaledStep();
  if (blockedTime_ <= 0) touchBlocker->SetActive(false);
}

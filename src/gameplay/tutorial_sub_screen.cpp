#include "gameplay/tutorial_sub_screen.h"

#include "engine/scene/node.h"
#include "engine/time/clock.h"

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
  if (blockedTime_ <= 0) return;
  blockedTime_ -= Clock::Main().UnscaledStep();
  if (blockedTime_ <= 0) touchBlocker->SetActive(false);
}

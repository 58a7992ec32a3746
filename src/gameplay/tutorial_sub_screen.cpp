/*
 * Shows one hint at a time over the game and blocks taps for a moment after it appears.
 * EnableTutorialAnimation starts the blocking time, and Tick runs it down while keeping the dash
 * text clear of the penguin.
 */
#include "gameplay/tutorial_sub_screen.h"

#include "core/gui/gui_popup_manager.h"
#include "engine/scene/node.h"
#include "engine/time/clock.h"
#include "engine/ui/canvas.h"
#include "gameplay/level/camera/camera_controller.h"
#include "gameplay/level/levels_manager.h"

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
    // The blocker is left to Tick, which removes it when its time is up.
    if (!control.IsHidden()) control.Hide();
    return;
  }
  HideAll();
  control.Show("tutorial");
  touchBlocker->SetActive(true);
  blockedTime_ = delayBeforeTutorialPass;
}

// It ends before the penguin, wherever the flight has brought him.
void TutorialSubScreen::PlaceAbilityText() {
  constexpr float kNarrowest = 200, kWidest = 800, kEdge = 20;
  constexpr Vec2 kPenguin{110, 300};  // how far from him, and where he counts as beside the hint
  const auto level = LevelsManager::Instance()->CurrentLevel();
  if (!level || abilityTutorialControl->IsHidden()) return;
  auto& hint = *abilityTutorialControl->Get<UiRect>();
  // The last shift is taken back first, or the shifts would add up from tick to tick.
  hint.position.x -= std::exchange(abilityShift_, 0);
  const Vec2 penguin = CameraController::WorldToScreenPoint(level->CurrentFlyingCharacterPosition()) / Screen::Ratio();
  const Vec2 middle = hint.anchor.min * hint.ParentSize() + hint.position + Vec2{0, abilityText->position.y};
  const bool isBeside = std::abs(penguin.y - middle.y) < kPenguin.y;
  // With the penguin beside the hint at x 900 the end is 790 and the width 770; a middle at 500
  // then moves left by 95. Otherwise the width is 800 and nothing moves.
  const float end = isBeside ? penguin.x - kPenguin.x : std::numeric_limits<float>::max();
  abilityText->size.x = std::clamp(end - kEdge, kNarrowest, kWidest);
  abilityShift_ = std::min(0.f, end - abilityText->size.x / 2 - middle.x);
  hint.position.x += abilityShift_;
}

void TutorialSubScreen::Tick(float) {
  PlaceAbilityText();
  const auto popups = GUIPopupManager::InstanceIfExist();
  Get<CanvasGroup>()->alpha = popups && popups->IsAnyPopupActive() ? 0 : 1;  // one lesson at a time
  if (blockedTime_ <= 0) return;
  // Unscaled, because the dash freeze sets the time scale to 0 and the blocker would never go.
  blockedTime_ -= Clock::Main().UnscaledStep();
  if (blockedTime_ <= 0) touchBlocker->SetActive(false);
}

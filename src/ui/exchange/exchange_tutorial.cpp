/*
 * Moves the player from the introducing popup to the picture lesson, and from there to the
 * exchange screen.
 */
#include "ui/exchange/exchange_tutorial.h"

#include "core/gui/gui_screen_manager.h"
#include "engine/time/waits.h"

template struct Registered<ExchangePopup>;
template struct Registered<ExchangeTutorialScreen>;

namespace {
void GoTo(GUIScreenType screen, const char* reason) {
  GUIScreenManager::Instance()->HideCurrentAndShow(
      screen, reason, {}, {.isNeedSwitchPlane = true, .isNeedDestroyScreen = false, .isHideBeforeSwitchPlane = true});
}
}  // namespace

void ExchangePopup::OnEnable() {
  GUIPopup::OnEnable();
  Listen(_closeButton->clicked, [] { GoTo(GUIScreenType::ExchangeTutorialScreen, "exchange_popup"); });
}

void ExchangeTutorialScreen::OnEnable() {
  Listen(_continueButton->clicked, [] { GoTo(GUIScreenType::Exchanger, "tap"); });
  _continueButton->GetNode().SetActive(false);
  // Hides the whole row at once; PopIn shrinks a piece just when its turn comes, so later ones
  // would otherwise be visible from the start.
  for (const auto& element : _sequenceElements) element->SetScale({});
  Start(PlayShowAnimationsTask());
}
Task<> ExchangeTutorialScreen::PlayShowAnimationsTask() {
  co_await Delay(0.5);
  // Waits for each piece to settle: with PopIn's defaults 0.22 + 0.14 = 0.36 seconds apiece.
  for (const auto& element : _sequenceElements) co_await appearance.Play(*element).Ended();
  _continueButton->GetNode().SetActive(true);
}

/*
 * Runs the countdown of the break until its time is up or the player closes it; the outcome is
 * read from IsWatched and IsOver.
 */
#include "services/ads/local_video.h"

#include "core/util/localization_manager.h"
#include "engine/platform/input.h"
#include "engine/scene/template.h"
#include "engine/scene/world.h"
#include "engine/time/clock.h"
#include "engine/ui/canvas.h"

template struct Registered<LocalVideo>;

Ref<LocalVideo> LocalVideo::Open() {
  return World::Current().Instantiate(*Asset<Template>("templates/ui/local-video.json")).Get<LocalVideo>();
}

void LocalVideo::OnEnable() {
  secondsLeft_ = duration;
  ShowSecondsLeft();
  Listen(Input::pointer, [this](const PointerEvent& event) {
    if (event.phase == PointerPhase::Up && closeButton->Contains(Get<Canvas>()->ToWorld(event.position)))
      isClosed_ = true;
  });
  Listen(Input::key, [this](const KeyEvent& event) { isClosed_ |= event.key == Key::Escape && event.down; });
}

void LocalVideo::Tick(float) {
  // Once closed, the rest stays above zero, so a break that was closed can never count as watched.
  if (IsOver()) return;
  secondsLeft_ -= Clock::Main().UnscaledStep();
  ShowSecondsLeft();
}
void LocalVideo::ShowSecondsLeft() {
  // Rounded up: with 4.2 of 5 seconds left the label gets 5 and the bar is filled to 0.16.
  countdownLabel->SetText(
      LocalizationManager::GetTextWithNumber("ui.video.countdown", static_cast<int>(std::ceil(secondsLeft_))));
  progress->fillAmount = Clamp01(1 - secondsLeft_ / duration);
}

/*
 * Wraps the base show and hide in events, an input lock and, where the flag asks for it, a change
 * of the background volume. The lock is taken before the base call and released in its finish
 * callback, where the caller's own callback runs ahead of the closing event.
 */
#include "ui/screens/gui_screen.h"

#include "app/game/audio_manager.h"
#include "ui/gui_manager.h"

template struct Registered<GUIScreen>;

void GUIScreen::Show(const ShowRequest& request) {
  OnShowStart.Raise(*this);
  GUIManager::InputDisable(this);
  if (isAffectMusicAndSoundsVolume) AudioManager::Instance()->LowerBackgroundSoundsVolume();
  auto shown = request;
  shown.onFinished = [this, onFinished = request.onFinished](GUIControl* control) {
    GUIManager::InputEnable(this);
    if (onFinished) onFinished(control);
    OnShow.Raise(*this);
  };
  GUIControl::Show(shown);
}

void GUIScreen::Hide(const HideRequest& request) {
  OnHideStart.Raise(*this);
  GUIManager::InputDisable(this);
  if (isAffectMusicAndSoundsVolume) AudioManager::Instance()->RestoreBackgroundVolume();
  auto hidden = request;
  hidden.onFinished = [this, onFinished = request.onFinished](GUIControl* control) {
    GUIManager::InputEnable(this);
    if (onFinished) onFinished(control);
    OnHide.Raise(*this);
  };
  GUIControl::Hide(hidden);
}

// A screen disabled halfway may not reach its finish callback, so the lock is released here too.
void GUIScreen::OnDisable() { GUIManager::InputEnable(this); }

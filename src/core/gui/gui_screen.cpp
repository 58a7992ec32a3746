/*
 * Wraps the show and hide of GUIControl in events, music volume changes and an input block that
 * lasts until the control is at rest. Unlike a popup, a screen blocks the input itself when shown,
 * and its hide runs all tweens together.
 */
#include "core/gui/gui_screen.h"

#include "core/audio/audio_manager.h"
#include "core/gui/gui_manager.h"

template struct Registered<GUIScreen>;

void GUIScreen::Show(const ShowRequest& request) {
  OnShowStart.Raise(*this);
  GUIManager::InputDisable(this);
  if (isAffectMusicAndSoundsVolume) AudioManager::Instance()->LowerBackgroundSoundsVolume(*this);
  auto shown = request;
  // The caller's callback is kept inside the new one. It runs with this screen's block already
  // lifted, and before OnShow is raised.
  shown.onFinished = [this, onFinished = request.onFinished](GUIControl* control) {
    GUIManager::InputEnable(this);
    if (onFinished) onFinished(control);
    OnShow.Raise(*this);
  };
  try {
    GUIControl::Show(shown);
  } catch (...) {  // nobody would tell when it has come to rest
    // The block was set before the base class ran, so without this a failed show would leave the
    // input shut while the screen stays active.
    GUIManager::InputEnable(this);
    throw;
  }
}

void GUIScreen::Hide(const HideRequest& request) {
  OnHideStart.Raise(*this);
  GUIManager::InputDisable(this);
  if (isAffectMusicAndSoundsVolume) AudioManager::Instance()->RestoreBackgroundVolume(*this);
  auto hidden = request;
  hidden.onFinished = [this, onFinished = request.onFinished](GUIControl* control) {
    GUIManager::InputEnable(this);
    if (onFinished) onFinished(control);
    OnHide.Raise(*this);
  };
  try {
    GUIControl::Hide(hidden);
  } catch (...) {  // nobody would tell when it has come to rest
    GUIManager::InputEnable(this);
    throw;
  }
}

// Switching the node off ends the wait in GUIControl without a callback, so the block has to be
// lifted here.
void GUIScreen::OnDisable() { GUIManager::InputEnable(this); }

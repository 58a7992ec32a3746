/*
 * Starts a finishing scene by placing it, announcing its kind and playing its sound. The sound is
 * stopped when the MoneyFlying popup hides.
 */
#include "gameplay/level/fatality/fatality_base.h"

#include "core/audio/audio_manager.h"
#include "core/gui/gui_popup_manager.h"

template struct Registered<FatalityBase>;

void FatalityBase::OnEnable() {
  Listen(GUIPopup::OnHide, [this](GUIPopup& popup) {
    if (popup.popupType == GUIPopupType::MoneyFlying) AudioManager::Instance()->StopAudioWithKey(falalitySound);
  });
}

void FatalityBase::StartFatality(Vec2 position) {
  GetNode().SetWorldPosition(position);
  OnFatalityStarted.Raise(fatalityType);
  AudioManager::Instance()->PlayAudioWithKey(falalitySound);
}

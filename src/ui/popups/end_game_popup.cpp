/*
 * Shows a closing card with a looping hearts effect that Show starts and Hide stops; the OK button
 * just hides the popup.
 */
#include "ui/popups/end_game_popup.h"

#include "core/keys/particle_system_keys.h"
template struct Registered<EndGamePopup>;

void EndGamePopup::OnEnable() {
  GUIPopup::OnEnable();
  Listen(okButton->clicked, [this] { Hide(); });
}
void EndGamePopup::Show(const ShowRequest& request) {
  GUIPopup::Show(request);
  mainEffect_.Play(ParticleSystemKeys::POPUP_HEARTS, *effectParentTransform);
}
void EndGamePopup::Hide(const HideRequest& request) {
  GUIPopup::Hide(request);
  mainEffect_.Stop();
}

/*
 * Raises ButtonClicked with the chosen sound when a press comes from its own node.
 */
#include "core/gui/button_audio_reactor.h"

#include "engine/scene/node.h"

template struct Registered<ButtonAudioReactor>;

void ButtonAudioReactor::OnEnable() {
  Listen(Selectable::pressed, [this](const Selectable& pressed) {
    if (&pressed.GetNode() == &GetNode()) ButtonClicked.Raise(_soundType);
  });
}

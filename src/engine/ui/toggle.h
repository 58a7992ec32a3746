#pragma once
#include "engine/ui/image.h"
#include "engine/ui/selectable.h"

// A switch whose knob slides across and changes its face halfway.
class Toggle : public Selectable {
 public:
  Event<bool> changed;  // by the player
  REFLECT(Toggle, isOn, track, knob, trackOn, trackOff, knobOn, knobOff, travel)

  bool IsOn() const { return isOn; }
  void SetOn(bool on);  // at once, without the event
  void OnClick() override;
  void Animate(float dt) override;

 private:
  void Show();
  bool isOn = false;
  Ref<Image> track, knob;
  Asset<Texture> trackOn, trackOff, knobOn, knobOff;
  float travel = 92;
  float at_ = -1;  // 0: off, 1: on; -1: not shown yet
};

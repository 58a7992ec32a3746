#pragma once
#include "engine/ui/image.h"
#include "engine/ui/selectable.h"

// A switch whose knob slides across and changes its face halfway. The four pictures are parts of drawings
// of one size; the knob's slides from its pivot in one to its pivot in the other.
class Toggle : public Selectable {
 public:
  Event<bool> changed;  // by the player
  REFLECT(Toggle, isOn, track, knob, trackOn, trackOff, knobOn, knobOff)

  bool IsOn() const { return isOn; }
  void SetOn(bool on);                  // at once, without the event
  void SlideTo(bool on) { isOn = on; }  // without the event too
  void OnCreate() override { SetOn(isOn); }
  void OnClick() override;
  void Animate(float dt) override;

 private:
  void Show();
  bool isOn = false;
  Ref<Image> track, knob;
  Asset<Texture> trackOn, trackOff, knobOn, knobOff;
  float at_ = 0;  // 0: off, 1: on
};

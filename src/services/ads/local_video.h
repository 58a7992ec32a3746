#pragma once
#include "engine/ui/image.h"
#include "engine/ui/label.h"

// The break that the player takes where there are no real ads: a dance and a countdown over everything else. He
// may close it, and then gets nothing. Like a real ad it hears taps although the game's own input is blocked.
class LocalVideo : public Component {
 public:
  REFLECT(LocalVideo, duration, countdownLabel, progress, closeButton)
  static Ref<LocalVideo> Open();

  bool IsWatched() const { return secondsLeft_ <= 0; }
  bool IsOver() const { return isClosed_ || IsWatched(); }
  void OnEnable() override;
  void Tick(float dt) override;

 private:
  void ShowSecondsLeft();
  float duration = 5;
  Ref<Label> countdownLabel;
  Ref<Image> progress;
  Ref<UiRect> closeButton;
  float secondsLeft_ = 0;
  bool isClosed_ = false;
};

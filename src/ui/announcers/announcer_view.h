#pragma once
#include "engine/animation/sequence.h"
#include "engine/scene/component.h"
#include "engine/ui/canvas.h"

// Stored in authored lists.
ENUM(AnnouncerType, None = 0, Combo = 1, AmazingKick = 3, SkyDiver = 4, HighScore = 5, NewLeague = 6, Cool = 7,
     Excellent = 8, GoodJob = 9, Great = 10, NotBad = 11, Ouch = 12, Perfect = 13)
ENUM(AnnounceState, None = 0, Showing = 1, Visible = 2, Hiding = 3, Hidden = 4)

// How one announcement runs; durations are seconds.
struct AnnouncerInfo {
  AnnouncerType type = AnnouncerType::None;
  bool isNeedCameraFade = false;  // the game darkens behind it
  float announcerShowDelay = 0.1f;
  float initialDuration = 0.3f, middleDuration = 1, finalDuration = 0.2f;
  int reward = 0;  // coins
  std::string sound;
  REFLECT(AnnouncerInfo, type, isNeedCameraFade, announcerShowDelay, initialDuration, middleDuration, finalDuration,
          reward, sound)
};

// What the player sees of an announcement. Its curves give the scale over the time of each animation.
class AnnouncerView : public Component {
 public:
  AnnouncerInfo info;
  REFLECT(AnnouncerView, info, canvasGroup, rectTransform, curveShow, curveHide)
  AnnounceState State() const { return state_; }

  virtual Task<> Show();
  virtual Task<> Hide();
  void OnCreate() override;

 protected:
  using Parts = std::vector<Ref<Node>>;
  virtual Parts AnimatedParts() const { return {rectTransform}; }  // these come and go
  virtual void PrepareShow(Sequence& show);                        // made once
  static void SetScale(const Parts& parts, float scale);
  static Tween ScaleBy(const Curve& curve, double duration, Parts parts);

  Ref<CanvasGroup> canvasGroup;
  Ref<Node> rectTransform;
  Curve curveShow, curveHide;

 private:
  Task<> Run(Sequence animation, AnnounceState during, AnnounceState after);
  AnnounceState state_ = AnnounceState::None;
  Sequence show_, hide_;
};

// A word or two.
class CommonAnnouncerView : public AnnouncerView {
 public:
  REFLECT(CommonAnnouncerView)
};

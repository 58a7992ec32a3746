/*
 * Keeps a TweenScale going in a circle: Play calls Bounce, the tween's end calls BounceEnded, and
 * that calls Bounce again with the pause from NextDelay. The circle lasts as long as isBouncing_
 * holds. OnCreate has to run first, as the other methods use the tween unchecked.
 */
#include "toolkit/gui/gui_bounce_control.h"

#include "engine/math/random.h"
#include "engine/scene/node.h"

template struct Registered<GUIBounceControl>;

void GUIBounceControl::OnCreate() {
  bounceTween_ = Get<TweenScale>();
  if (!bounceTween_) bounceTween_ = &GetNode().Add<TweenScale>();
}
void GUIBounceControl::OnEnable() {
  // OnDisable leaves isBouncing_ set, so the bounce is taken up again here.
  if (isBouncing_) bounceTween_->Play(true);
}
void GUIBounceControl::OnDisable() { bounceTween_->Stop(); }
void GUIBounceControl::Show(const ShowRequest& request) {
  GUIControl::Show(request);
  Play();
}
void GUIBounceControl::Hide(const HideRequest& request) {
  GUIControl::Hide(request);
  Stop(request.immediately);
}

void GUIBounceControl::Play() {
  bounceTween_->duration = duration;
  sessionTime_ = 0;
  isBouncing_ = true;
  Bounce(startDelay);
}
void GUIBounceControl::Stop(bool immediately) {
  isBouncing_ = false;
  if (!immediately) return;
  bounceTween_->SetBeginStateImmediately();
  bounceTween_->Stop();
}
void GUIBounceControl::Tick(float dt) {
  if (isBouncing_) sessionTime_ += dt;
}

void GUIBounceControl::Bounce(float delay) {
  bounceTween_->SetBeginStateImmediately();
  bounceTween_->SetEndState(delay, [this](Tweener&) { BounceEnded(); });
}
void GUIBounceControl::BounceEnded() {
  isBouncing_ = isBouncing_ && loopBounce && GetNode().IsActiveInTree();
  if (isBouncing_) Bounce(NextDelay());
}
float GUIBounceControl::NextDelay() {
  float delay = middleDelay;
  // With a pause of 2 and 50 percent, the result lies between 1 and 3.
  if (randomMiddleDelay)
    delay += middleDelay * Random::Range(-randomMiddleDelayPercent, randomMiddleDelayPercent) / 100;
  if (bounceSessionTime <= 0 || sessionTime_ <= bounceSessionTime) return delay;
  // Starting below zero leaves the long pause out of the next session's time.
  sessionTime_ = -bounceSessionDelay;
  return delay + bounceSessionDelay;
}

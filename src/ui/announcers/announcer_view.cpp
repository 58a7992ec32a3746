/*
 * Plays the coming and going of a view as two sequences, built once in OnCreate and restarted for
 * each announcement. Both pass through Run, which pauses the other one and keeps state_ in step.
 * The alpha is raised before the first and dropped after the second.
 */
#include "ui/announcers/announcer_view.h"

#include "engine/scene/node.h"

template struct Registered<CommonAnnouncerView>;

void AnnouncerView::OnCreate() {
  canvasGroup->alpha = 0;
  state_ = AnnounceState::Hidden;
  show_ = Sequence(*this);
  hide_ = Sequence(*this);
  // PrepareShow and AnimatedParts are virtual, so a derived view decides here what moves.
  // Durations, curves and parts are copied now; later changes to them don't reach the sequences.
  PrepareShow(show_);
  hide_.Append(ScaleBy(curveHide, info.finalDuration, AnimatedParts()));
}

void AnnouncerView::SetScale(const Parts& parts, float scale) {
  for (const auto& part : parts) part->SetScale({scale, scale});
}
Tween AnnouncerView::ScaleBy(const Curve& curve, double duration, Parts parts) {
  return {duration, [curve, parts = std::move(parts)](float t) { SetScale(parts, curve(t)); }};
}
void AnnouncerView::PrepareShow(Sequence& show) {
  // With the default times the scale rests for 0.1 seconds and then moves until 0.4.
  show.AppendInterval(info.announcerShowDelay).Append(ScaleBy(curveShow, info.initialDuration, {rectTransform}));
}

Task<> AnnouncerView::Run(Sequence animation, AnnounceState during, AnnounceState after) {
  // A second Hide joins the running animation and waits for the same end, while Show starts over
  // every time.
  if (state_ != during || during == AnnounceState::Showing) {  // who hides already goes on
    show_.Pause();
    hide_.Pause();
    state_ = during;
    animation.Restart();
  }
  co_await animation.Ended();
  state_ = after;
}
Task<> AnnouncerView::Show() {
  SetScale(AnimatedParts(), curveShow(0));  // it is seen before the animation's first step
  canvasGroup->alpha = 1;
  co_await Run(show_, AnnounceState::Showing, AnnounceState::Visible);
}
Task<> AnnouncerView::Hide() {
  co_await Run(hide_, AnnounceState::Hiding, AnnounceState::Hidden);
  canvasGroup->alpha = 0;
}

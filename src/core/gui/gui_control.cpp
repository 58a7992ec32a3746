/*
 * Runs a tree of tweens and child controls towards one of two ends: shown is every tween's end
 * state, hidden its begin state. Show and Hide start the tweens, pass the request down to the
 * children with added delays, and leave a coroutine to poll until all is at rest. An immediate
 * hide skips the coroutine and finishes within the call.
 */
#include "core/gui/gui_control.h"

#include "core/logging/custom_debug.h"
#include "engine/math/random.h"
#include "engine/scene/node.h"
#include "engine/time/waits.h"

template struct Registered<GUIControl>;

namespace {
// The variance is the full width, centred on zero: 0.4 gives -0.2 to 0.2, so a start can also come
// earlier than its delay.
float Spread(float variance) { return variance > 0 ? Random::Range(-variance / 2, variance / 2) : 0; }
}  // namespace

void GUIControl::SetDeactivatedObjects(bool active) {
  for (const auto& object : deactivateOnHideObjects)
    if (object) object->SetActive(active);
}

void GUIControl::Show(const ShowRequest& request) {
  GetNode().SetActive(true);
  showReason_ = request.showReason;
  isHiding_ = false;
  SetDeactivatedObjects(true);
  const bool isVisible = GetNode().IsActiveInTree();
  // The node was switched on above, so only a parent can still hide it. The second pass has
  // immediately set and does not come back here.
  if (!isVisible && !request.immediately) {  // below something hidden: it is simply there
    auto atOnce = request;
    atOnce.immediately = true;
    return Show(atOnce);
  }
  ShowTweens(request);
  for (const auto& child : controlsData) {
    if (!child.control) {
      CustomDebug::LogError("{}: Child control on GUIControl component not set!", GetNode().name);
      continue;
    }
    // Delays add up on the way down: a request delay of 0.5 and a showDelay of 0.2 give the child
    // 0.7, and its tween with a delay of 0.1 starts after 0.8 s.
    child.control->Show({request.showReason,
                         {},
                         request.source,
                         request.immediately,
                         child.showDelay + Spread(child.showDelayVariance) + request.delay});
  }
  if (isVisible) Start(WaitForRest(request.onFinished));
}

void GUIControl::Hide(const HideRequest& request) {
  if (!GetNode().IsActiveInTree() && !request.immediately) {
    auto atOnce = request;
    atOnce.immediately = true;
    return Hide(atOnce);
  }
  isHiding_ = true;
  HideTweens(request);
  for (const auto& child : controlsData)
    if (child.control)
      child.control->Hide({{}, request.immediately, child.hideDelay + Spread(child.hideDelayVariance) + request.delay});
  if (!request.immediately) return Start(WaitForRest(request.onFinished));
  // This comes before the callback, which may destroy the control. The node itself stays active
  // after an immediate hide.
  SetDeactivatedObjects(false);
  if (request.onFinished) request.onFinished(this);
}

void GUIControl::ShowTweens(const ShowRequest& request) {
  for (const auto& data : tweensData) {
    if (!data.tween) {
      CustomDebug::LogError("{}: Tween on GUIControl component not set!", GetNode().name);
    } else if (request.immediately) {
      data.tween->SetEndStateImmediately();
      data.tween->Stop();
    } else {
      data.tween->scaleDuration = data.showDurationScale;
      // Every animated show starts from the begin state, even if a hide was only half done.
      // HideTweens makes no such jump.
      data.tween->SetBeginStateImmediately();
      data.tween->SetEndState(data.showDelay + Spread(data.showDelayVariance) + request.delay);
    }
  }
}
void GUIControl::HideTweens(const HideRequest& request) {
  for (const auto& data : tweensData) {
    if (!data.tween) continue;
    if (request.immediately) {
      data.tween->SetBeginStateImmediately();
      data.tween->Stop();
    } else {
      data.tween->scaleDuration = data.hideDurationScale;
      data.tween->SetBeginState(data.hideDelay + Spread(data.hideDelayVariance) + request.delay);
    }
  }
}

// Empty and exempt entries count as arrived. A control with no entries is therefore shown and
// hidden at once, and never animating.
bool GUIControl::IsShown() const {
  return std::ranges::all_of(tweensData,
                             [](const TweenData& d) {
                               return !d.tween || d.tween->notUsedForScreenAnimatingCondition ||
                                      d.tween->IsEndStateSet();
                             }) &&
         std::ranges::all_of(controlsData, [](const ControlData& d) {
           return !d.control || d.control->notUsedForScreenAnimatingCondition || d.control->IsShown();
         });
}
bool GUIControl::IsHidden() const {
  return std::ranges::all_of(tweensData,
                             [](const TweenData& d) {
                               return !d.tween || d.tween->notUsedForScreenAnimatingCondition ||
                                      d.tween->IsBeginStateSet();
                             }) &&
         std::ranges::all_of(controlsData, [](const ControlData& d) {
           return !d.control || d.control->notUsedForScreenAnimatingCondition || d.control->IsHidden();
         });
}

Task<> GUIControl::WaitForRest(ControlCallback onFinished) {
  constexpr double kInterval = 0.1;
  // Rest is either end; the loop does not ask whether it is the requested one. The callback can
  // come about 0.1 s after the last tween has arrived.
  while (IsAnimating()) {
    if (isAnimatingIgnoreTimeScale)
      co_await UnscaledDelay(kInterval);
    else
      co_await Delay(kInterval);
    // The callback is not called on this way out, so popups and screens free the input in
    // OnDisable as well.
    if (!GetNode().IsActiveInTree()) co_return;  // somebody switched it off halfway: its tweens stand still
  }
  const Ref<GUIControl> self = this;
  if (onFinished) onFinished(this);
  // The callback may have destroyed the control or shown it again. IsHidden alone would not tell,
  // since it is also true for a shown control without tweens.
  if (!self || !isHiding_ || !IsHidden()) co_return;
  SetDeactivatedObjects(false);
  const Vec2 scale = GetNode().Scale();
  // Only a control shrunk to almost nothing is switched off: a scale of (1, 0.005) is, while one
  // that slid away at (1, 1) stays active.
  if (std::min(scale.x, scale.y) < 0.01f) GetNode().SetActive(false);
}

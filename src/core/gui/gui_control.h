#pragma once
#include "core/gui/tweener.h"
#include "engine/scene/component.h"

// The base of every screen, popup and animated part of the interface. It shows and hides itself by its
// tweens and its child controls, each with its own delay, and tells when all has come to rest.
class GUIControl : public Component {
 public:
  using ControlCallback = std::function<void(GUIControl*)>;  // null: there was none to hide or show
  struct ShowRequest {
    std::string showReason;  // analytics reports it
    ControlCallback onFinished = {};
    std::string source = {};
    bool immediately = false;
    float delay = 0;
  };
  struct HideRequest {
    ControlCallback onFinished = {};
    bool immediately = false;
    float delay = 0;
  };

  // How an entry of the lists below takes part. Variances spread its start at random.
  struct ShowableObject {
    float showDelay = 0, showDelayVariance = 0, hideDelay = 0, hideDelayVariance = 0;
    REFLECT(ShowableObject, showDelay, showDelayVariance, hideDelay, hideDelayVariance)
  };
  struct TweenData : ShowableObject {
    Ref<Tweener> tween;
    float showDurationScale = 1, hideDurationScale = 1;
    REFLECT(TweenData, tween, showDurationScale, hideDurationScale)
  };
  struct ControlData : ShowableObject {
    Ref<GUIControl> control;
    REFLECT(ControlData, control)
  };

  bool notUsedForScreenAnimatingCondition = false;  // a parent control does not wait for this one
  bool isAnimatingIgnoreTimeScale = true;           // popups open over a paused game
  REFLECT(GUIControl, tweensData, controlsData, deactivateOnHideObjects, notUsedForScreenAnimatingCondition,
          isAnimatingIgnoreTimeScale)

  void Show(std::string showReason = "") { Show(ShowRequest{std::move(showReason)}); }
  void ShowImmediately(std::string showReason = "") {
    Show(ShowRequest{.showReason = std::move(showReason), .immediately = true});
  }
  void Hide() { Hide(HideRequest{}); }
  void HideImmediately() { Hide(HideRequest{.immediately = true}); }
  virtual void Show(const ShowRequest& request);
  virtual void Hide(const HideRequest& request);

  bool IsShown() const;
  bool IsHidden() const;
  bool IsAnimating() const { return !IsHidden() && !IsShown(); }
  const std::string& ShowReason() const { return showReason_; }

  std::vector<TweenData> tweensData;
  std::vector<ControlData> controlsData;

 private:
  void ShowTweens(const ShowRequest& request);
  void HideTweens(const HideRequest& request);
  Task<> WaitForRest(ControlCallback onFinished);
  void SetDeactivatedObjects(bool active);

  std::vector<Ref<Node>> deactivateOnHideObjects;  // switched on at every show, off when hidden
  std::string showReason_;
  bool isHiding_ = false;  // the latest request
};

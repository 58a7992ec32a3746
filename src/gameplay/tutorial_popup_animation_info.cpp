/*
 * Plays the listed clips in turn, each started by the end of the one before, and reports the first
 * full round after Show.
 */
#include "gameplay/tutorial_popup_animation_info.h"

template struct Registered<TutorialPopupAnimationInfo>;

void TutorialPopupAnimationInfo::OnEnable() {
  Listen(skeletonAnimation->Player().completed, &TutorialPopupAnimationInfo::AnimationCompleted);
}

void TutorialPopupAnimationInfo::Show() {
  isShowCycleMoreThanOneTime_ = false;
  currentAnimationIndex_ = 0;
  if (!animationsNames.empty()) PlayCurrent();
}

void TutorialPopupAnimationInfo::AnimationCompleted(const Clip& clip) {
  if (clip.name != animationsNames[currentAnimationIndex_]) return;
  currentAnimationIndex_ = (currentAnimationIndex_ + 1) % animationsNames.size();
  // With three clips the index goes 0, 1, 2, 0; the first return to 0 raises the event, later ones
  // only replay.
  if (currentAnimationIndex_ == 0 && !std::exchange(isShowCycleMoreThanOneTime_, true))
    OnAnimationCycleEnded.Raise(tutorialType);
  PlayCurrent();
}

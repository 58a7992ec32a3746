#pragma once
#include "engine/animation/skeleton_animation.h"
#include "gameplay/tutorial_manager.h"

// One obstacle explained: clips that play in turn, over and over.
class TutorialPopupAnimationInfo : public Component {
 public:
  static inline Event<TutorialType> OnAnimationCycleEnded;  // seen to its end, or left by the player
  REFLECT(TutorialPopupAnimationInfo, tutorialType, skeletonAnimation, animationsNames)
  TutorialType Type() const { return tutorialType; }
  void Show();
  void OnEnable() override;

 private:
  void AnimationCompleted(const Clip& clip);
  void PlayCurrent() { skeletonAnimation->Play(animationsNames[currentAnimationIndex_], false); }

  TutorialType tutorialType = TutorialType::None;
  Ref<SkeletonAnimation> skeletonAnimation;
  std::vector<std::string> animationsNames;
  std::size_t currentAnimationIndex_ = 0;
  bool isShowCycleMoreThanOneTime_ = false;
};

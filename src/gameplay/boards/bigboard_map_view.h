#pragma once
#include "engine/animation/sequence.h"
#include "engine/render/sprite_renderer.h"
#include "gameplay/boards/bigboard_checkpoint_view.h"
#include "gameplay/boards/bigboard_cup_view.h"
#include "gameplay/boards/bigboard_flag_view.h"

// The league map. It falls into the world behind a finished throw, scrolls to where the player was, and
// after a record fills up to the new distance; every league entered on the way opens and pays its gems.
class BigboardMapView : public Component {
 public:
  static inline Event<> OnBigboardAppear;  // it stands and has shown everything
  static inline Event<> OnScrollSkipped;   // the player has seen enough
  REFLECT(BigboardMapView, flagView, _locationsRect, _viewportRect, checkpointViews, checkpointCups, boardAnimation,
          backFadeSprite, backFadeSpriteTweenColor, appearAnimationName, endFallingEventName, appearSoundName,
          leftBorderOffset, rightBorderOffset, movingVelocity, focus)

  // Before the throw's distance counts as the best one: the difference is what it shows.
  void Show(Vec2 appearPosition, float distance);

  void OnEnable() override;

 private:
  using Checkpoint = Ref<BigboardCheckpointView>;
  Task<> Play(float bestDistance, float distance);
  void InitializeCheckpoints(float bestDistance);
  void OweRewards(float distance);
  Task<> OpenUpTo(float distance);
  Task<> Open(Checkpoint checkpoint, float progress);
  Task<> MoveTo(Vec2 point, Ease ease);  // until that point of the content is in focus
  void JumpTo(Vec2 point);
  float ScrollFor(Vec2 point) const;
  void ShowFinishFlag(float distance);
  void ResizeBackgroundFade();

  BigboardCheckpointView* CheckpointWithDistance(float distance) const;
  BigboardCheckpointView* GetNextCheckpoint(const BigboardCheckpointView& from) const;
  float LeagueProgress(const BigboardCheckpointView& checkpoint, float distance) const;
  BigboardCupView* CupOf(const BigboardCheckpointView& checkpoint) const;

  Ref<BigboardFlagView> flagView;
  Ref<UiRect> _locationsRect, _viewportRect;  // what scrolls, and the window it is seen through
  std::vector<Checkpoint> checkpointViews;    // along the road; the first one is the start
  std::vector<Ref<BigboardCupView>> checkpointCups;
  Ref<SkeletonAnimation> boardAnimation;
  Ref<SpriteRenderer> backFadeSprite;
  Ref<TweenColor> backFadeSpriteTweenColor;
  std::string appearAnimationName, endFallingEventName, appearSoundName;
  float leftBorderOffset = 0, rightBorderOffset = 0;
  float movingVelocity = 1000;
  float focus = 0;  // where in the window a league stands while it is shown: beside the penguin in front

  Sequence scrolling_;    // a tap ends it
  Checkpoint from_, to_;  // of the best distance so far, and of this throw
};

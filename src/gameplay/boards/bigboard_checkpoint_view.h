#pragma once
#include "core/gui/tweens.h"
#include "engine/animation/sequence.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "meta/leagues/league_manager.h"

// One league of the map: its circle on the road, its prize, and the way from here to the next circle,
// which fills as the player's distance grows. Positions are those of the map's content.
class BigboardCheckpointView : public Component {
 public:
  REFLECT(BigboardCheckpointView, leagueKey, offsetRoadFromCenter, timeBeforeCupShow, rewardGettingDelay,
          scalingDuration, checkpointFillingDelay, fillingDuration, tweenBounceDuration, fillCenterImage, fillRoadImage,
          fxPointTransform, rewardTexts, (nextCheckpointView, .optional = true),
          (priceLabelTweenScale, .optional = true), (leagueSpriteTweenScale, .optional = true),
          (checkpointRootTweenScale, .optional = true), (checkpointBackgroundPointTweenScale, .optional = true),
          checkpointFillSpriteTweenScale)

  void Initialize(const League& league);  // for a new showing
  const League& GetLeague() const { return *league_; }
  const std::string& LeagueKey() const { return leagueKey; }

  float Progress() const { return progress_; }
  void SetFill(float fill);
  Task<> FillProgress(float progress);  // only ever further
  // When the way is entered for the first time: celebrates and pays.
  Task<> TryOpenCheckpoint(float fromFillProgress, float toFillProgress);
  // The league's gems are paid once: when it opens, or when the map goes away before.
  void OweReward();
  void PayReward();
  void ShowAsNext(bool isImmediately);  // its prize and its emblem's shine: the goal of the next flight

  Vec2 CheckpointSpritePosition() const;
  Vec2 PositionOnRoad(float progress) const;  // on what is seen of the way, between the two circles

  void OnDisable() override;

 private:
  Task<> FillLeagueProgress(float from, float to);
  float RoadStart() const;
  void PlayEffect(const char* name) const;

  std::string leagueKey;
  float offsetRoadFromCenter = -1;
  float timeBeforeCupShow = 0.2f, rewardGettingDelay = 0.1f, checkpointFillingDelay = 0.3f;
  float scalingDuration = 0.3f, tweenBounceDuration = 0.1f;
  float fillingDuration = 0.4f;  // of the whole way
  Ref<Image> fillCenterImage, fillRoadImage;
  Ref<Node> fxPointTransform;
  std::vector<Ref<Label>> rewardTexts;
  Ref<BigboardCheckpointView> nextCheckpointView;
  Ref<TweenScale> priceLabelTweenScale, leagueSpriteTweenScale, checkpointRootTweenScale,
      checkpointBackgroundPointTweenScale, checkpointFillSpriteTweenScale;

  const League* league_ = nullptr;
  float progress_ = 0;
  bool isRewardOwed_ = false, isRoadSounding_ = false;
};

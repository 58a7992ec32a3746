/*
 * Declares a mission row whose widgets come in through reflection and whose mission is handed over
 * by Initialize, which has to run before a claim or a repaint.
 */
#pragma once
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "meta/missions/mission.h"

// One row of the list of missions, with the button that claims its reward.
class DailyMissionSlot : public Component {
 public:
  REFLECT(DailyMissionSlot, background, openPicture, reachedPicture, claimedPicture, iconImage, descriptionText,
          descriptionTextUnlockedColor, lockedTextCommonColor, rewardTexts, rewardImages, coinPicture, gemPicture,
          progressFill, progressText, progressGroup, reachedGroup, claimedGroup, claimButton, claimEffectParent,
          zbdRewardPanel, zbdRewardText)

  void Initialize(MissionBase& missionInfo);

  void Construct(Services& services) override;
  void OnEnable() override;

 private:
  // Uses the mission unchecked, so one must be bound.
  void Refresh();
  // Works without a mission as well, as the service's event may call it early.
  void RefreshZbdRewardPanel();
  void OnClaimButtonClicked();

  Ref<Image> background;
  Asset<Texture> openPicture, reachedPicture, claimedPicture;
  Ref<Image> iconImage;
  Ref<Label> descriptionText;
  // The second colour is for a claimed mission, the first for the other states.
  Color descriptionTextUnlockedColor, lockedTextCommonColor;
  std::vector<Ref<Label>> rewardTexts;   // beside the progress, and on the button
  std::vector<Ref<Image>> rewardImages;  // as well
  Asset<Texture> coinPicture, gemPicture;
  Ref<Image> progressFill;
  Ref<Label> progressText;
  Ref<Node> progressGroup, reachedGroup, claimedGroup;
  Ref<Button> claimButton;
  Ref<Node> claimEffectParent;
  Ref<Node> zbdRewardPanel;
  Ref<Label> zbdRewardText;

  // Null until Initialize, which may bind another mission to the same row later.
  Ref<MissionBase> mission_;
  // This and the settings may stay null, which keeps the extra reward hidden.
  IZbdService* zbdService_ = nullptr;
  const ZbdSettings* zbdSettings_ = nullptr;
};

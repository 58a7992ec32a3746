/*
 * Declares a popup that keeps a pool of rows and a single state for the bonus, from which its
 * groups, chest and effects follow.
 */
#pragma once
#include "core/gui/gui_popup.h"
#include "engine/scene/template.h"
#include "engine/ui/label.h"
#include "ui/missions/daily_mission_slot.h"
#include "ui/widgets/looping_effect.h"

// The list of today's missions, and the bonus for claiming them all.
class DailyMissionsPopup : public GUIPopup {
 public:
  REFLECT(DailyMissionsPopup, slotTemplate, container, rewardValueText, progressText, timerText, progressFill,
          progressGroup, countdownGroup, claimGroup, claimButton, tweenButtonBounceScale, tweenMainRewardScale,
          fxButtonContainer, iconFxContainer, iconFxFrontContainer, chest, closedChestPicture, openChestPicture)
  static inline Event<> OnNotificationStateChanged;  // for the badge in the menu

  using GUIPopup::Hide;
  using GUIPopup::Show;
  void Show(const ShowRequest& request) override;
  void Hide(const HideRequest& request) override;
  void OnEnable() override;
  void Tick(float dt) override;

 private:
  // None holds only until the progress is first worked out; after that exactly one of the others
  // applies, and each has its own group of widgets.
  enum class MainRewardStateType { None, InProgress, ReadyToClaim, Claimed };
  void InitializeItems();
  // Recomputes the state from the manager, so call it after anything that changes claims.
  void InitializeProgress();
  void UpdateTimerLabel();
  void OnClaimButtonClicked();
  void MissionsManager_OnMissionClaimed();

  Asset<Template> slotTemplate;
  Ref<Node> container;
  Ref<Label> rewardValueText, progressText, timerText;
  Ref<Image> progressFill;
  Ref<Node> progressGroup, countdownGroup, claimGroup;
  Ref<Button> claimButton;
  Ref<Tweener> tweenButtonBounceScale, tweenMainRewardScale;
  Ref<Node> fxButtonContainer, iconFxContainer, iconFxFrontContainer;
  Ref<Image> chest;
  Asset<Texture> closedChestPicture, openChestPicture;

  // Grows to the longest list seen; rows beyond the current missions are inactive.
  std::vector<Ref<DailyMissionSlot>> slots_;
  MainRewardStateType mainRewardState_ = MainRewardStateType::None;
  LoopingEffect idleShine_, idleBackShine_;
  // Unscaled seconds since the countdown was last due, starting over at one.
  float timer_ = 0;
};

/*
 * Declares the menu cell for the current offer and the entries that give it its look. Refresh
 * picks the entry whose proposalType matches the offer, and isEnabled_ tells MenuScreen whether
 * the cell counts in the layout.
 */
#pragma once
#include "core/effects/particle_system_handler.h"
#include "engine/ui/canvas.h"
#include "engine/ui/label.h"
#include "ui/menu/gui_moving_menu_control.h"
#include "ui/offers/proposal_manager.h"

// How the menu shows one kind of offer.
struct GUIProposalInfo {
  // Refresh returns before the search when there is no offer, so an entry left at None is not
  // used.
  MenuScreenProposalType proposalType = MenuScreenProposalType::None;
  Color backColor;
  Asset<Texture> Sprite;
  std::string descriptionTopLabel, descriptionBottomLabel, buttonLabel;  // text keys
  REFLECT(GUIProposalInfo, proposalType, backColor, Sprite, descriptionTopLabel, descriptionBottomLabel, buttonLabel)
};

// The menu's current offer: the daily gift, or a chest with its countdown. Without one there is no cell.
class GUIProposalControl : public GUIMovingMenuControl {
 public:
  REFLECT(GUIProposalControl, proposalInfos, notificationAlert, backgroundImage, proposalButton, descriptionTopLabel,
          descriptionBottomLabel, buttonLabel, animationEffectParentTransform, _canvasGroup)
  static inline Event<> OnFreeChestClicked;

  // The offer decides here, not the node's activity as in the base class, because Refresh switches
  // the canvas group and leaves the node active.
  bool IsCellEnabled() const override { return isEnabled_; }
  void Initialize(float size, float foldedSize, bool isVisible) override;
  void Refresh() override;
  void OnEnable() override;

 protected:
  void IconButton_OnClick() override;

 private:
  void ProposalButton_OnClick();
  void ShowTimeLeft(int seconds);
  void FreeChestStateChanged(bool isActive);

  std::vector<GUIProposalInfo> proposalInfos;
  Ref<Node> notificationAlert;
  Ref<Image> backgroundImage;
  Ref<Button> proposalButton;
  Ref<Label> descriptionTopLabel, descriptionBottomLabel, buttonLabel;
  Ref<Node> animationEffectParentTransform;
  Ref<CanvasGroup> _canvasGroup;
  // Empty until Initialize creates it.
  Ref<ParticleSystemHandler> proposalEffectHandler_;
  // Starts as true so that a first Refresh without an offer counts as a change and switches the
  // canvas group off.
  bool isEnabled_ = true;
};

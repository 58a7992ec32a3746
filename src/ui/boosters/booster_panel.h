#pragma once
#include "economy/boosters/boosters_inventory.h"
#include "engine/animation/skeleton_animation.h"
#include "engine/ui/button.h"

// One booster in the menu: how it stands, and the one thing to do about it.
class BoosterPanel : public Component {
 public:
  struct StateMark {
    Ref<Node> node;
    std::vector<BoosterState> states;  // in which it is seen
    REFLECT(StateMark, node, states)
  };
  REFLECT(BoosterPanel, _iconImage, _unlockAnimation, _stateMarks, _countIndicatorLabel, _actionButton)

  void Initialize(BoosterType type);
  BoosterType Type() const { return type_; }
  BoosterState ShownState() const { return state_; }
  Button& ActionButton() const { return *_actionButton; }
  std::function<void()> takeFree;  // in place of simply taking it

 protected:
  virtual void ShowState(BoosterState state);
  virtual void ActionButton_OnClick();
  virtual void TryBuy();
  virtual void HideLockStateVisuals();

  Ref<Image> _iconImage;
  Ref<Button> _actionButton;

 private:
  void UpdatePanelForBoosterState(BoosterState state);

  Ref<SkeletonAnimation> _unlockAnimation;
  std::vector<StateMark> _stateMarks;
  Ref<Label> _countIndicatorLabel;
  BoosterType type_{};
  BoosterState state_ = BoosterState::Locked;
};

// A row with name, description and a written button.
class ExtendedBoosterPanel : public BoosterPanel {
 public:
  struct ActionLook {
    Asset<Texture> background;
    TextStyle style;
    std::string textKey;  // none: the price
    REFLECT(ActionLook, background, style, (textKey, .optional = true))
  };
  REFLECT(ExtendedBoosterPanel, _nameLabel, _descriptionLabel, _activeStateBigMark, _actionButtonBackgroundImage,
          _actionButtonLabel, _actionLooks)

 protected:
  void ShowState(BoosterState state) override;
  void HideLockStateVisuals() override;

 private:
  Ref<Label> _nameLabel, _descriptionLabel;
  Ref<Node> _activeStateBigMark;  // in flight, where it can't be taken off
  Ref<Image> _actionButtonBackgroundImage;
  Ref<Label> _actionButtonLabel;
  std::map<BoosterState, ActionLook> _actionLooks;
};

// Just a picture. It shines until it was tapped for the first time; buying opens a popup.
class CompactBoosterPanel : public BoosterPanel {
 public:
  REFLECT(CompactBoosterPanel, _uiShiny)

 protected:
  void ShowState(BoosterState state) override;
  void ActionButton_OnClick() override;
  void TryBuy() override;
  void HideLockStateVisuals() override;

 private:
  std::string ShineKey() const { return "Boosters_" + NameOf(Type()) + "_ShineEnabled"; }
  Ref<Node> _uiShiny;
};

#pragma once
#include "core/gui/gui_popup.h"
#include "economy/boosters/boosters_inventory.h"

// Presents the selected booster and gives the first one away, or sells another.
class BoosterAcquirePopup : public GUIPopup {
 public:
  REFLECT(BoosterAcquirePopup, _titleLabel, _iconImage, _descriptionLabel, _actionButton, _actionButtonLabel)
  using GUIPopup::Hide;
  void Hide(const HideRequest& request) override;
  void OnEnable() override;

 private:
  void TakeFree();
  void Buy();

  Ref<Label> _titleLabel, _descriptionLabel, _actionButtonLabel;
  Ref<Image> _iconImage;
  Ref<Button> _actionButton;
  BoosterType type_{};
};

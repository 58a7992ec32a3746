#pragma once
#include "core/gui/gui_control.h"
#include "engine/scene/node.h"
#include "engine/ui/button.h"

// A cell of the menu's bottom panel. One of them is visible as a whole; the others are as small as their
// icons, and those behind the visible one are folded away to the right.
class GUIMovingMenuControl : public GUIControl {
 public:
  REFLECT(GUIMovingMenuControl, iconButton, iconImage, backgroundAnimation)
  static inline Event<GUIMovingMenuControl&> OnIconButtonClick;
  Event<GUIMovingMenuControl&, bool> EnabledChanged;

  UiRect& RectTransform() const { return *Get<UiRect>(); }
  bool IsVisible() const { return isVisible_; }
  virtual bool IsCellEnabled() const { return GetNode().IsActive(); }

  // `size` is the width that it and all behind it take; `foldedSize`, the same when they are folded.
  virtual void Initialize(float size, float foldedSize, bool isVisible);
  virtual void MarkVisible(bool isVisible, bool isImmediately);
  virtual void Unfold() {}
  virtual void Fold() {}
  virtual void Refresh() {}

  void OnEnable() override;

 protected:
  virtual void IconButton_OnClick() { OnIconButtonClick.Raise(*this); }
  using Animation = std::vector<Ref<Tweener>>;  // they run together
  static void Play(const Animation& animation, bool forward, bool isImmediately = false);

  Ref<Button> iconButton;
  Ref<Image> iconImage;

 private:
  Animation backgroundAnimation;  // from the icon to the whole cell
  bool isVisible_ = false;
};

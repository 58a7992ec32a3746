#pragma once
#include "engine/ui/text_layout.h"
#include "engine/ui/ui_element.h"

// A marked-up text in its rectangle. Its size shrinks to fit when `smallest` is given. With `fit`
// the rectangle takes the size of the text instead, within what a LayoutGroup around it has room for.
class Label : public UiElement {
 public:
  REFLECT(Label, text, style, smallest, fit)
  Label() { isRaycastTarget = false; }

  const std::string& Text() const { return text; }
  void SetText(std::string newText);
  const TextStyle& Style() const { return style; }
  void SetStyle(TextStyle newStyle);
  std::string LinkAt(Vec2 worldPoint) const;

  bool IsFitting() const { return fit; }
  void FitInto(float width);
  void OnCreate() override { FitRect(); }
  void Draw(Painter& painter) override;
  const TextLayout& Layout() const;
  Affine TextPlace() const;  // where the layout's origin lies in the world

 private:
  TextStyle Fitted(Vec2 box) const;
  void FitRect();
  std::string text;
  TextStyle style;
  float smallest = 0;
  bool fit = false;
  float widest_ = 0;  // 0: no limit
  mutable std::optional<TextLayout> layout_;
  mutable Vec2 laidOutFor_;
};

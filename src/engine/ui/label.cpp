/*
 * Keeps a text's layout until the words, the style, the width limit or the size of the rectangle
 * change, and builds it again when next asked. Drawing and link lookup share that layout and one
 * transform, so a tap is tested against what was drawn.
 */
#include "engine/ui/label.h"

#include "engine/scene/node.h"

template struct Registered<Label>;

void Label::SetText(std::string newText) {
  if (newText == text) return;
  text = std::move(newText);
  layout_.reset();
  FitRect();
}
void Label::SetStyle(TextStyle newStyle) {
  style = std::move(newStyle);
  layout_.reset();
  FitRect();
}

TextStyle Label::Fitted(Vec2 box) const {
  constexpr float kAny = std::numeric_limits<float>::max();
  // Here the rectangle follows the text, so measuring against it would go round in a circle; the
  // width limit alone counts.
  if (fit) box = {widest_ > 0 ? widest_ : kAny, kAny};
  TextStyle fitted = style;
  if (smallest > 0) fitted.size = TextLayout::BestFit(text, style, box, std::min(smallest, style.size), style.size);
  return fitted;
}
void Label::FitRect() {
  if (fit) GetRect().size = TextLayout(text, Fitted({}), {widest_, 0}).Size();
}
void Label::FitInto(float width) {
  if (std::exchange(widest_, width) == width) return;
  layout_.reset();
  FitRect();
}

const TextLayout& Label::Layout() const {
  const Vec2 box = GetRect().Size();
  if (layout_ && laidOutFor_ == box) return *layout_;
  laidOutFor_ = box;
  return layout_.emplace(text, Fitted(box), box);
}
Affine Label::TextPlace() const { return Affine::Of(GetNode().WorldPose()) * Affine::Move(GetRect().Local().Centre()); }
void Label::Draw(Painter& painter) { Layout().Draw(painter, TextPlace(), color); }
std::string Label::LinkAt(Vec2 worldPoint) const { return Layout().LinkAt(TextPlace().Inverse() * worldPoint); }

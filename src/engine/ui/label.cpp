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
  if (fitWidth > 0) box = {fitWidth, std::numeric_limits<float>::max()};
  TextStyle fitted = style;
  if (smallest > 0) fitted.size = TextLayout::BestFit(text, style, box, std::min(smallest, style.size), style.size);
  return fitted;
}
void Label::FitRect() {
  if (fitWidth > 0) GetRect().size = TextLayout(text, Fitted({}), {fitWidth, 0}).Size();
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

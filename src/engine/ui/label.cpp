#include "engine/ui/label.h"

#include "engine/scene/node.h"

template struct Registered<Label>;

void Label::SetText(std::string newText) {
  if (newText == text) return;
  text = std::move(newText);
  layout_.reset();
}
void Label::SetStyle(TextStyle newStyle) {
  style = std::move(newStyle);
  layout_.reset();
}

const TextLayout& Label::Layout() const {
  const Vec2 box = GetRect().Size();
  if (layout_ && laidOutFor_ == box) return *layout_;
  laidOutFor_ = box;
  TextStyle fitted = style;
  if (smallest > 0) fitted.size = TextLayout::BestFit(text, style, box, std::min(smallest, style.size), style.size);
  return layout_.emplace(text, fitted, box);
}
Affine Label::TextPlace() const { return Affine::Of(GetNode().WorldPose()) * Affine::Move(GetRect().Local().Centre()); }
void Label::Draw(Painter& painter) { Layout().Draw(painter, TextPlace(), color); }
std::string Label::LinkAt(Vec2 worldPoint) const { return Layout().LinkAt(TextPlace().Inverse() * worldPoint); }

/*
 * Passes clicks on and switches between the enabled and the disabled look, keeping the texture and
 * text styles it replaces to put them back later.
 */
#include "engine/ui/button.h"

#include "engine/scene/node.h"

template struct Registered<Button>;

void Button::OnClick() {
  if (!isInteractable) return Shake();
  const Ref<Button> self = this;
  // A copy, because a handler may destroy the button; self is then null and the remaining calls
  // are skipped.
  const auto calls = onClick;
  clicked.Raise();
  for (const auto& call : calls)
    if (self) call();
}

void Button::InteractableChanged() {
  if (looksDisabled_ == !isInteractable) return;
  looksDisabled_ = !isInteractable;
  auto* image = Get<Image>();
  for (auto* above : GetNode().GetAllInChildren<Image>(Node::Inactive::Include))
    if (pales && above != image) above->color.a *= looksDisabled_ ? 0.5f : 2;
  if (!image || !disabledTexture) return;
  if (looksDisabled_) {
    enabledTexture_ = std::exchange(image->texture, *disabledTexture);
    TurnTextsGrey();
  } else {
    image->texture = enabledTexture_;
    for (const auto& [label, style] : std::exchange(enabledStyles_, {}))
      if (label) label->SetStyle(style);
  }
}
void Button::TurnTextsGrey() {
  static const Color kRim = Color::FromText("#7D89AB");
  for (auto* label : GetNode().GetAllInChildren<Label>(Node::Inactive::Include)) {
    TextStyle style = label->Style();
    enabledStyles_.emplace_back(label, style);
    style.outlineColor = kRim;
    label->SetStyle(style);
  }
}

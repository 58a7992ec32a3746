#include "engine/ui/button.h"

#include "engine/scene/node.h"

template struct Registered<Button>;

void Button::OnClick() {
  if (!isInteractable) return;
  const Ref<Button> self = this;
  const auto calls = onClick;
  clicked.Raise();
  for (const auto& call : calls)
    if (self) call();
}

void Button::InteractableChanged() {
  for (const auto& image : icon)
    if (image) image->color.a = isInteractable ? 1 : 0.5f;
  auto* image = Get<Image>();
  if (!image || !disabledTexture) return;
  if (!enabledTexture_) enabledTexture_ = image->texture;
  image->texture = isInteractable ? enabledTexture_ : *disabledTexture;
}

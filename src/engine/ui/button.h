#pragma once
#include "engine/ui/image.h"
#include "engine/ui/selectable.h"

class Button : public Selectable {
 public:
  Event<> clicked;
  REFLECT(Button, onClick, disabledTexture, icon)

  void OnClick() override;

 protected:
  void InteractableChanged() override;

 private:
  std::vector<ActionCall> onClick;  // wired in data
  std::optional<Asset<Texture>> disabledTexture;
  std::vector<Ref<Image>> icon;  // fades with it
  Asset<Texture> enabledTexture_;
};

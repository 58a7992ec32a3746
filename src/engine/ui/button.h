#pragma once
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/selectable.h"

// Disabled, it turns grey if it has a picture for that, and what lies on it pales.
class Button : public Selectable {
 public:
  Event<> clicked;
  REFLECT(Button, onClick, disabledTexture, pales)

  void OnClick() override;

 protected:
  void InteractableChanged() override;

 private:
  void TurnTextsGrey();
  std::vector<ActionCall> onClick;  // wired in data
  std::optional<Asset<Texture>> disabledTexture;
  bool pales = true;  // not one that shows something all the same
  Asset<Texture> enabledTexture_;
  bool looksDisabled_ = false;
  std::vector<std::pair<Ref<Label>, TextStyle>> enabledStyles_;
};

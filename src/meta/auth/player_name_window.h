#pragma once
#include "engine/ui/button.h"
#include "engine/ui/input_field.h"

// Asks the player for the name that the world is to see. Over everything else.
class PlayerNameWindow : public Component {
 public:
  REFLECT(PlayerNameWindow, (shortest, .min = 1), field, saveButton, closeButton)
  static Task<std::string> Ask();  // "" when he would rather not

  void OnEnable() override;

 private:
  void Save();
  std::string Name() const;  // without blanks around it

  int shortest = 3;
  Ref<InputField> field;
  Ref<Button> saveButton, closeButton;
  std::string answer_;
  bool isOver_ = false;
};

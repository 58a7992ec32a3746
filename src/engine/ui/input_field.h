#pragma once
#include "engine/ui/label.h"
#include "engine/ui/selectable.h"

// One line of text that the player types into a label.
class InputField : public Selectable {
 public:
  Event<std::string> changed, submitted;  // submitted: with Enter
  REFLECT(InputField, label, (caret, .optional = true), placeholder, (maxLength, .min = 1), onlyDigits)

  std::string Text() const;  // UTF-8
  void SetText(const std::string& newText);

  void OnCreate() override { Show(); }
  void OnClick() override;
  void OnPointerDown(Vec2 point) override;
  void OnFocusChanged(bool hasFocus) override;
  bool OnKey(const KeyEvent& event) override;
  void OnText(const std::string& typed) override;
  void Animate(float dt) override;

 private:
  void Edited(const std::u32string& before);
  void Show();
  bool HasFocus() const;

  std::size_t ShownIndex(std::size_t letter) const;  // in the label, which holds more than was typed

  Ref<Label> label;
  Ref<UiRect> caret;  // lies on the label
  std::string placeholder;
  int maxLength = 64;
  bool onlyDigits = false;
  std::u32string text_;
  std::size_t place_ = 0;  // the caret stands before this letter
};

/*
 * Edits one line of text held as whole letters, with place_ as the caret between 0 and its length.
 * Typing, keys and taps change these two, and Show then brings label and caret up to date. Indices
 * in the label differ from those in the text, as brackets take two letters there; ShownIndex
 * converts.
 */
#include "engine/ui/input_field.h"

#include "engine/scene/node.h"
#include "engine/time/clock.h"
#include "engine/ui/markup.h"

template struct Registered<InputField>;

bool InputField::HasFocus() const { return Pointer::Focus() == this; }

std::string InputField::Text() const { return Utf8(text_); }
void InputField::SetText(const std::string& newText) {
  text_ = LettersOf(newText);
  place_ = text_.size();
  Show();
}

void InputField::OnClick() { Pointer::SetFocus(Ref<PointerTarget>(this)); }
void InputField::OnPointerDown(Vec2 point) {
  Selectable::OnPointerDown(point);
  // The tap that brings the focus leaves the caret alone; later ones move it.
  if (!HasFocus()) return;
  const std::size_t shown = label->Layout().LetterAt(label->TextPlace().Inverse() * point);
  // Looks for the first place at or past the tapped letter. In "a<b" the places are shown at 0, 1,
  // 3 and 4, so 2 leads to the place after the bracket.
  place_ = 0;
  while (place_ < text_.size() && ShownIndex(place_) < shown) ++place_;
  Show();
}
void InputField::OnFocusChanged(bool hasFocus) {
  Selectable::OnFocusChanged(hasFocus);
  Show();
}

void InputField::OnText(const std::string& typed) {
  const auto before = text_;
  for (const char32_t letter : LettersOf(typed)) {
    if (text_.size() >= static_cast<std::size_t>(maxLength) || letter < ' ') continue;
    if (onlyDigits && (letter < '0' || letter > '9')) continue;
    text_.insert(place_++, 1, letter);
  }
  // Raises changed at most once, however many letters came.
  Edited(before);
}
void InputField::Edited(const std::u32string& before) {
  // Comes first, so listeners find the label up to date. Moving only the caret raises nothing.
  Show();
  if (text_ != before) changed.Raise(Text());
}

bool InputField::OnKey(const KeyEvent& event) {
  const auto before = text_;
  switch (event.key) {
    case Key::Left:
      // The comparison counts as 0 or 1, which stops the caret at the ends.
      place_ -= place_ > 0;
      break;
    case Key::Right:
      place_ += place_ < text_.size();
      break;
    case Key::Home:
      place_ = 0;
      break;
    case Key::End:
      place_ = text_.size();
      break;
    case Key::Backspace:
      if (place_ > 0) text_.erase(--place_, 1);
      break;
    case Key::Delete:
      if (place_ < text_.size()) text_.erase(place_, 1);
      break;
    case Key::Enter:
      submitted.Raise(Text());
      return true;
    default:
      return event.key == Key::Space;  // it comes as text
  }
  Edited(before);
  return true;
}

void InputField::Animate(float dt) {
  Selectable::Animate(dt);
  // Shown for the first 0.6 of each second.
  if (caret) caret->GetNode().SetActive(HasFocus() && std::fmod(Clock::Main().UnscaledNow(), 1.0) < 0.6);
}

// The label has one letter more after each bracket.
std::size_t InputField::ShownIndex(std::size_t letter) const {
  return letter + static_cast<std::size_t>(std::ranges::count(text_ | std::views::take(letter), U'<'));
}
void InputField::Show() {
  const bool isEmpty = text_.empty() && !HasFocus();
  label->SetText(isEmpty ? placeholder : PlainText(Text()));
  label->color.a = isEmpty ? 0.5f : 1;
  if (!caret) return;
  const TextStyle& style = label->Style();
  // Needs the layout of the text set above. The caret is raised by half a capital: 14 for a height
  // of 0.7 at size 40.
  caret->position = label->Layout().CaretAt(ShownIndex(place_)) + Vec2{0, style.font->CapitalHeight() * style.size / 2};
}

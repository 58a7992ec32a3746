/*
 * Carries a consent window from its appearance to its end. Appear hides it for a few frames, then
 * shows it and hands the keys to the navigation component on its node; CloseOnNextFrame and
 * OnDisable both lead to Close, which does its work once. Write and Mirror fit authored labels and
 * toggles to the script of the language.
 */
#include "services/consent/windows/consent_window.h"

#include "engine/scene/node.h"
#include "engine/time/waits.h"
#include "services/consent/texts/unicode_to_kruti.h"
#include "services/consent/texts/user_consent_localization.h"

ConsentScript ScriptOf(const UserConsentLanguage& language) { return {language.IsHindi(), language.GoesOverflow()}; }

void ConsentWindow::Appear(Ref<Selectable> selected, bool canCancel) {
  canvasGroup->alpha = 0;
  Start(AppearLater(selected, canCancel));
}
Task<> ConsentWindow::AppearLater(Ref<Selectable> selected, bool canCancel) {
  constexpr int kLayoutFrames = 4;
  for (int i = 0; i < kLayoutFrames; ++i) co_await NextFrame();
  canvasGroup->alpha = 1;
  TakeInput(selected, canCancel);
}
void ConsentWindow::TakeInput(Ref<Selectable> selected, bool canCancel) {
  canvasGroup->isInteractable = true;
  auto* navigation = Get<GDPRWindowNavigation>();
  if (!navigation) navigation = &GetNode().Add<GDPRWindowNavigation>();
  const Ref<ConsentWindow> self = this;
  navigation->Cancelled = canCancel ? [self] { self->CloseOnNextFrame(); } : std::function<void()>();
  navigation->Activate(selected);
}
void ConsentWindow::GiveUpInput() {
  canvasGroup->isInteractable = false;
  if (auto* navigation = Get<GDPRWindowNavigation>()) navigation->Deactivate();
}

void ConsentWindow::CloseOnNextFrame() {
  // The first request sets isClosing_, so a second press before the next frame starts no second
  // task.
  if (!isClosed_ && !std::exchange(isClosing_, true)) Start(CloseLater());
}
Task<> ConsentWindow::CloseLater() {
  co_await NextFrame();
  Close();
}
void ConsentWindow::Close() {
  // The flag is set before anything else, because OnClosed may call back into Close and OnDisable
  // calls it too.
  if (std::exchange(isClosed_, true)) return;
  if (auto* navigation = Get<GDPRWindowNavigation>()) navigation->Deactivate();
  OnClosed();
  GetNode().Destroy();
}

void ConsentWindow::Write(Label& label, const std::string& text, const ConsentScript& script) const {
  TextStyle style = label.Style();
  // Font and conversion go together: the converted text is encoded for hindiFont and would be
  // unreadable in another.
  if (script.isHindi) style.font = hindiFont;
  label.SetStyle(style);
  label.SetText(script.isHindi ? UnicodeToKruti::Convert(text) : text);
}

void ConsentWindow::Mirror(Label& text) {
  TextStyle style = text.Style();
  style.align = TextAlign::Right;
  text.SetStyle(style);
  // Pivot and position flip from their present values, so call this once per label: pivot 0 at x
  // -120 becomes pivot 1 at x 120, and a second call would turn both back.
  auto* textRect = text.Get<UiRect>();
  textRect->pivot.x = 1 - textRect->pivot.x;
  textRect->position.x *= -1;
}
void ConsentWindow::Mirror(Toggle& toggle) {
  toggle.Get<UiRect>()->position.x *= -1;
  toggle.GetNode().SetScale({-1, 1});
}

/*
 * Adds sound, music volume, analytics events, a backdrop and input blocking to the show and hide
 * of GUIControl. Showing runs all tweens together, while an animated hide plays the appear tween
 * back first and then drops the rest at once. Show does not block input itself: GUIPopupManager
 * does so before calling it, and the finish callback here ends the block.
 */
#include "core/gui/gui_popup.h"

#include "core/audio/audio_manager.h"
#include "core/gui/gui_manager.h"
#include "core/gui/gui_popup_manager.h"
#include "core/keys/audio_keys.h"
#include "engine/platform/input.h"
#include "engine/ui/canvas.h"

template struct Registered<GUIPopup>;

namespace {
// A key belongs to the window on top, which may be no popup: whether a tap would reach the button.
bool IsWithinReach(const Button& button) {
  // One point is tested, the button's own position. The hit may be a label inside the button, so
  // its parents are searched too. Without a canvas the answer is no.
  const auto* canvas = button.GetNode().GetInParents<Canvas>();
  const Node* hit = canvas ? Pointer::HitAt(canvas->View() * button.GetNode().WorldPosition()).node : nullptr;
  while (hit && hit != &button.GetNode()) hit = hit->Parent();
  return hit != nullptr;
}
}  // namespace

void GUIPopup::OnCreate() {
  appearAnimation_ = &GetNode().Add<TweenAppear>([this](TweenAppear& appear) {
    appear.duration = appearSeconds;
    if (faderAnimation) appear.backdrop = &faderAnimation->GetNode();
  });
  // Being in the list, it is started by the base class and counts in IsShown and IsHidden.
  tweensData.push_back({.tween = appearAnimation_});
}
void GUIPopup::OnEnable() {
  Listen(Screen::resized, [this] {
    // Puts a popup at rest into its end state again for the new size. One that is still moving is
    // left alone.
    if (appearAnimation_->IsEndStateSet()) appearAnimation_->SetEndStateImmediately();
  });
  // Without a close button Escape does nothing either.
  if (!_closeButton) return;
  Listen(_closeButton->clicked, [this] { CloseButton_OnClick(); });
  Listen(Input::key, [this](const KeyEvent& event) {
    const bool isOnTop = GUIPopupManager::Instance() && GUIPopupManager::Instance()->GetLastOpenPopup() == this;
    if (event.down && event.key == Key::Escape && isOnTop && Pointer::isOpen() && IsWithinReach(*_closeButton))
      _closeButton->OnClick();
  });
}

void GUIPopup::Show(const ShowRequest& request) {
  OnShowStart.Raise(*this);
  AudioManager::Instance()->PlayAudioWithKey(AudioKeys::UI::POPUP_SHOWED);
  if (isAffectMusicAndSoundsVolume) AudioManager::Instance()->LowerBackgroundSoundsVolume(*this);
  PopupShowed.Raise(popupType, request.showReason, request.source);
  // Set anew at each show, so the result of an earlier closing is not reported again.
  ResultPopUp = "close";
  if (faderAnimation) faderAnimation->SetEndState();
  auto shown = request;
  // PopupShowed has already reported it; the child controls get an empty one.
  shown.source.clear();
  shown.onFinished = [this, onFinished = request.onFinished](GUIControl* control) {
    // Input is freed before the callbacks, so that a block they ask for stays in force.
    GUIManager::InputEnable(this);
    if (onFinished) onFinished(control);
    OnShow.Raise(*this);
  };
  GUIControl::Show(shown);
}

void GUIPopup::Hide(const HideRequest& request) {
  AudioManager::Instance()->PlayAudioWithKey(AudioKeys::UI::POPUP_HIDE);
  if (isAffectMusicAndSoundsVolume) AudioManager::Instance()->RestoreBackgroundVolume(*this);
  PopupClosed.Raise(popupType, ShowReason(), ResultPopUp);
  if (faderAnimation) faderAnimation->SetBeginState();
  auto hidden = request;
  hidden.onFinished = [this, onFinished = request.onFinished](GUIControl* control) {
    GUIManager::InputEnable(this);
    if (onFinished) onFinished(control);
    // This must stay last: GUIPopupManager destroys the popup's node in answer to it.
    OnHide.Raise(*this);
  };
  GUIManager::InputDisable(this);
  try {
    if (request.immediately) return GUIControl::Hide(hidden);
    // Set before the lambda copies the request. When the appear tween is back at its begin, the
    // base class hides the rest and calls onFinished in the same call.
    hidden.immediately = true;
    appearAnimation_->SetBeginState(request.delay, [this, hidden](Tweener&) { GUIControl::Hide(hidden); });
  } catch (...) {  // nobody would tell when it has come to rest
    GUIManager::InputEnable(this);
    throw;
  }
}

void GUIPopup::OnDisable() { GUIManager::InputEnable(this); }

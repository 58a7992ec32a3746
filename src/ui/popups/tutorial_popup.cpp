/*
 * Shows the clip for the current tutorial type and keeps the ad banner away meanwhile. Continue
 * raises the event that the cycle has ended, with that type, then hides the popup. The banner
 * returns when the hiding has finished.
 */
#include "ui/popups/tutorial_popup.h"

#include "economy/ads/custom_advertising_manager.h"
#include "engine/scene/services.h"

template struct Registered<TutorialPopup>;

void TutorialPopup::Construct(Services& services) {
  customAdvertisingManager_ = &services.Get<CustomAdvertisingManager>();
}
void TutorialPopup::OnEnable() {
  GUIPopup::OnEnable();
  // Puts the button at the start of its tween, from where Show sends it to the end after the
  // delay.
  buttonTweenScale->SetBeginStateImmediately();
  Listen(continueButton->clicked, &TutorialPopup::Continue);
}

void TutorialPopup::Show(const ShowRequest& request) {
  GUIPopup::Show(request);
  customAdvertisingManager_->HideBanner();
  // A clip may still be on from an earlier tutorial, so all go off first. If none fits the type,
  // the popup stays without a clip.
  for (const auto& animation : tutorialsAnimations) animation->GetNode().SetActive(false);
  buttonTweenScale->SetEndState(buttonDelay);
  const TutorialType type = TutorialManager::Instance()->CurrentTutorialType();
  const auto animation = std::ranges::find_if(tutorialsAnimations, [&](const auto& a) { return a->Type() == type; });
  if (animation == tutorialsAnimations.end()) return;
  (*animation)->GetNode().SetActive(true);
  (*animation)->Show();
}

void TutorialPopup::Continue() {
  TutorialPopupAnimationInfo::OnAnimationCycleEnded.Raise(TutorialManager::Instance()->CurrentTutorialType());
  Hide({.onFinished = [ads = customAdvertisingManager_](GUIControl*) { ads->ShowBanner(); }});
}

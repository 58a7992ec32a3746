/*
 * Runs the star rating popup: a click on a star lights the row up to it and unlocks the rate
 * button, and that button closes the popup, going on to the store first if the last star was
 * chosen. Each Show adds to the shown count in the statistics, and each Hide reports the rating to
 * analytics.
 */
#include "ui/offers/rate_us_popup.h"

#include "core/keys/particle_system_keys.h"
#include "economy/record/statistics_manager.h"
#include "services/analytics/common_events.h"
#include "ui/offers/rate_me_manager.h"

template struct Registered<StarItem>;
template struct Registered<RateUsPopup>;

void RateUsPopup::OnEnable() {
  GUIPopup::OnEnable();
  Listen(rateButton->clicked, &RateUsPopup::OnClickRateButton);
  for (const auto& star : stars) {
    Listen(star->Clicked, &RateUsPopup::OnStarClicked);
    star->SetSelected(false);
  }
  rateButton->SetInteractable(false);
}
void RateUsPopup::Show(const ShowRequest& request) {
  StatisticsManager::Instance()->RateUsShownCount += 1;
  shine_.Play(ParticleSystemKeys::POPUP_RATE_US_SHINE_STARS, *effectParentTransform);
  GUIPopup::Show(request);
}
void RateUsPopup::Hide(const HideRequest& request) {
  shine_.Stop();
  GUIPopup::Hide(request);
  // Stars count from 0 and the report from 1: the third star, index 2, is sent as 3. A 0 means
  // that the rate button was not pressed.
  CommonEvents::SendRateUs(ShowReason(), isRated_ ? currentRate_ + 1 : 0);
}

void RateUsPopup::OnStarClicked(int index) {
  currentRate_ = index;
  // With index 2, stars 0 to 2 light up and the rest go dark, so a lower choice also takes back a
  // higher one.
  for (int i = 0; const auto& star : stars) star->SetSelected(i++ <= index);
  rateButton->SetInteractable(true);
}
void RateUsPopup::OnClickRateButton() {
  ResultPopUp = "rated";
  // Has to be set before Hide, which reads it for the report.
  isRated_ = true;
  if (currentRate_ + 1 == static_cast<int>(stars.size())) RateMeManager::Instance()->RateAppAction();
  Hide();
}

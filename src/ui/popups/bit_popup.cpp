/*
 * Presents a bat with its picture and the player's MaxDistance, with a shine that loops until
 * Hide. The bat is whatever the service names as currently showing when Show runs. The claim
 * button hides the popup first and raises OnBitReceived after that.
 */
#include "ui/popups/bit_popup.h"

#include "core/keys/localization_keys.h"
#include "core/keys/particle_system_keys.h"
#include "core/util/localization_manager.h"
#include "economy/bats/bit_service.h"
#include "economy/record/statistics_manager.h"
#include "engine/scene/services.h"

template struct Registered<BitPopup>;

void BitPopup::Construct(Services& services) { purchasableBitService_ = &services.Get<IPurchasableBitService>(); }

void BitPopup::OnEnable() {
  GUIPopup::OnEnable();
  Listen(claimButton->clicked, [this] {
    ResultPopUp = "accept";
    Hide();
    OnBitReceived.Raise();
  });
}

void BitPopup::Show(const ShowRequest& request) {
  GUIPopup::Show(request);
  // The number stands between two localized halves, so a translation can word either side of it.
  topLabel->SetText(
      fmt::format("{} {} {}", LocalizationManager::GetTextByKey(LocalizationKeys::POPUP_BIT_LABEL_CENTRAL_TOP_LEFT),
                  LocalizationManager::FormatNumber(StatisticsManager::Instance()->MaxDistance),
                  LocalizationManager::GetTextByKey(LocalizationKeys::POPUP_BIT_LABEL_CENTRAL_TOP_RIGHT)));
  const BitInfo* bit = purchasableBitService_->CurrentShowingBitInfo();
  // Without a bat the icon is hidden, so no stale texture is seen; the label and the shine still
  // appear.
  bitIcon->GetNode().SetActive(bit != nullptr);
  if (bit) bitIcon->texture = bit->CommonSprite;
  shineEffect_.Play(ParticleSystemKeys::POPUP_SECOND_CHEST_SHINE, *effectParentTransform);
}
void BitPopup::Hide(const HideRequest& request) {
  shineEffect_.Stop();
  GUIPopup::Hide(request);
}

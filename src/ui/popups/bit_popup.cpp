#include "ui/popups/bit_popup.h"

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
  topLabel->SetText(fmt::format("{} {} {}", LocalizationManager::GetTextByKey("ui.popup.bit.label.central.top.left"),
                                LocalizationManager::FormatNumber(StatisticsManager::Instance()->MaxDistance),
                                LocalizationManager::GetTextByKey("ui.popup.bit.label.central.top.right")));
  const BitInfo* bit = purchasableBitService_->CurrentShowingBitInfo();
  bitIcon->GetNode().SetActive(bit != nullptr);
  if (bit) bitIcon->texture = bit->CommonSprite;
  shineEffect_.Play("FxPopupSecondChestShineIdle", *effectParentTransform);
}
void BitPopup::Hide(const HideRequest& request) {
  shineEffect_.Stop();
  GUIPopup::Hide(request);
}

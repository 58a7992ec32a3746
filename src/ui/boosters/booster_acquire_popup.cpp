/*
 * Offers the booster selected in the inventory and closes once it was taken or bought. OnEnable()
 * reads everything once, including the state that decides between TakeFree() and Buy(), so the
 * selection must be set before the popup is shown.
 */
#include "ui/boosters/booster_acquire_popup.h"

#include "core/audio/audio_manager.h"
#include "core/keys/audio_keys.h"
#include "core/keys/localization_keys.h"
#include "core/util/localization_manager.h"

template struct Registered<BoosterAcquirePopup>;

void BoosterAcquirePopup::OnEnable() {
  GUIPopup::OnEnable();
  const auto inventory = BoostersInventory::Instance();
  // Kept as a copy, because Hide() clears the selection; with none, Bomb is shown.
  type_ = inventory->SelectedBoosterType.value_or(BoosterType::Bomb);
  _titleLabel->SetText(inventory->GetBoosterLocalizedName(type_));
  _iconImage->texture = inventory->GetBoosterIconSprite(type_);
  _descriptionLabel->SetText(inventory->GetBoosterLocalizedDescription(type_));
  const BoosterState state = inventory->GetBoosterState(type_);
  _actionButton->SetInteractable(state == BoosterState::Free || state == BoosterState::Purchasable);
  _actionButtonLabel->SetText(state == BoosterState::Free ? LocalizationManager::GetTextByKey(LocalizationKeys::Free)
                                                          : inventory->GetBoosterPrice(type_).ToText());
  Listen(_actionButton->clicked,
         state == BoosterState::Free ? &BoosterAcquirePopup::TakeFree : &BoosterAcquirePopup::Buy);
}
void BoosterAcquirePopup::Hide(const HideRequest& request) {
  // The compact panel opens no popup for a booster that is still selected, so the selection has to
  // go with this popup.
  BoostersInventory::Instance()->SelectedBoosterType.reset();
  GUIPopup::Hide(request);
}

void BoosterAcquirePopup::TakeFree() {
  BoostersInventory::Instance()->TakeFreeBooster(type_);
  ResultPopUp = "get";
  Hide();
}
void BoosterAcquirePopup::Buy() {
  // A failed purchase leaves the popup open for another try.
  if (!BoostersInventory::Instance()->TryBuyBooster(type_)) {
    _actionButton->Shake();
    return AudioManager::Instance()->PlayAudioWithKey(AudioKeys::UI::BUTTON_DISABLE_CLICK);
  }
  Hide();
}

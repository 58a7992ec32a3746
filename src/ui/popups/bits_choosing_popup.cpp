/*
 * Builds the list of bats when shown and carries out the choice made in it. Show creates an item
 * for each listed type that has both info and a template, and the items report back through
 * OnBitSelected. A choice is stored in the bat service, marked on the items and followed by a
 * delayed Hide.
 */
#include "ui/popups/bits_choosing_popup.h"

#include "core/audio/audio_manager.h"
#include "core/keys/audio_keys.h"
#include "economy/bats/purchasable_bit_notification.h"
#include "engine/scene/services.h"
#include "engine/scene/template.h"
#include "engine/time/waits.h"

template struct Registered<BitsChoosingPopup>;

void BitsChoosingPopup::Construct(Services& services) {
  purchasableBitService_ = &services.Get<IPurchasableBitService>();
}

void BitsChoosingPopup::Show(const ShowRequest& request) {
  GUIPopup::Show(request);
  purchasableBitService_->PurchasableBitNotifications().SaveLastNotificationInfo();
  CreateItems();
}
void BitsChoosingPopup::Hide(const HideRequest& request) {
  // Raised before the base hides the popup, because the items stop their looping effects on it.
  OnPrePopupHide.Raise();
  GUIPopup::Hide(request);
  purchasableBitService_->PurchasableBitNotifications().ClearLastScrollItemsNotification();
}

void BitsChoosingPopup::CreateItems() {
  const BitType current = purchasableBitService_->CurrentBitType();
  for (const BitType type : bitsPriority) {
    const BitInfo* bit = purchasableBitService_->GetBitInfo(type);
    // A type without info and an unlock type without a template both give end(), so one check
    // below skips either.
    const auto made = bit ? itemTemplates.find(bit->unlockType) : itemTemplates.end();
    if (made == itemTemplates.end()) continue;
    auto& item = *GetWorld().Instantiate(*made->second, *scrollViewContentTransform).Get<GUIScrollItem>();
    item.InitScrollItem(*bit);
    item.UpdateLabels(type == current);
    if (type == current) item.PlayIdleEffect();
    Listen(item.OnBitSelected, &BitsChoosingPopup::OnBitSelected);
    scrollItems_.emplace_back(&item);
  }
}

void BitsChoosingPopup::OnBitSelected(BitType type, bool isBitJustBought) {
  // Keeps further clicks out during the delay before Hide; otherwise a second choice could start
  // another one.
  _graphicRaycaster->isInteractable = false;
  // Picking the bat already in use stores and reports nothing, but the effects still play and the
  // popup still closes.
  if (type != purchasableBitService_->CurrentBitType()) {
    purchasableBitService_->SetCurrentBitType(type);
    purchasableBitService_->SendAnalyticChangeBit(type, "change_bit");
  }
  for (const auto& item : scrollItems_) {
    // Run for the whole list, not just the chosen item, so that the previous choice loses its
    // selected look.
    item->UpdateLabels(item->Type() == type);
    item->StopSelectionEffect();
    if (item->Type() != type) continue;
    item->PlaySelectionEffect();
    item->PlayIdleEffect();
  }
  if (isBitJustBought) {
    AudioManager::Instance()->PlayAudioWithKey(AudioKeys::UI::FANFARE_SMALL);
    OnNewBitSelected.Raise();
  }
  Start(HideLater());
}
Task<> BitsChoosingPopup::HideLater() {
  co_await Delay(hideDelay);
  Hide();
}

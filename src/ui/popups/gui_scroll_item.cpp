/*
 * Fills one entry of the bat list and keeps its look up to date. InitScrollItem has to come first:
 * it stores the info that Type reads, and the authored colour and label style that UpdateLabels
 * returns to. A click on an available bat raises OnBitSelected, and on a locked one starts the
 * subclass's way of getting it.
 */
#include "ui/popups/gui_scroll_item.h"

#include "core/keys/localization_keys.h"
#include "core/util/localization_manager.h"
#include "economy/bats/purchasable_bit_notification.h"
#include "engine/scene/services.h"
#include "ui/popups/bits_choosing_popup.h"

template struct Registered<GUIScrollItem>;
template struct Registered<GUIScrollDefaultItem>;
template struct Registered<GUIScrollGemsItem>;

void GUIScrollItem::Construct(Services& services) { purchasableBitService_ = &services.Get<IPurchasableBitService>(); }
void GUIScrollItem::OnEnable() {
  // Availability is asked at the moment of the click, so a bat that became available since the
  // list was built is chosen straight away. The false says that this click did not buy it.
  Listen(button->clicked, [this] { IsAvailable() ? OnBitSelected.Raise(Type(), false) : StartBitGettingProcess(); });
  // A cheat may open the content while the list is on screen, so a change of its options redoes
  // the labels.
  if ((cheats_ = CheatController::Current()))
    Listen(cheats_->OnChangeOptions, [this] { UpdateLabels(Type() == purchasableBitService_->CurrentBitType()); });
  Listen(BitsChoosingPopup::OnPrePopupHide, [this] {
    selectionEffect_.Stop();
    idleEffect_.Stop();
  });
}
bool GUIScrollItem::IsAvailable() const {
  return purchasableBitService_->IsBitAvailable(Type()) || (cheats_ && cheats_->ForceOpenContent());
}

void GUIScrollItem::InitScrollItem(const BitInfo& info) {
  // Only the address is kept, so the info has to outlive the item.
  currentInfo_ = &info;
  // Saved before UpdateLabels first runs; later, the selected look could be taken for the default.
  buttonShadowImageDefaultColor_ = buttonShadowImage->color;
  buttonLabelStyle_ = buttonLabel->Style();
  itemImage->texture = info.CommonSprite;
  nameLabel->SetText(LocalizationManager::GetTextByKey(info.bitName));
  ShowBonuses();
}
void GUIScrollItem::ShowBonuses() {
  const auto* bonuses = purchasableBitService_->GetBitBoosters(Type());
  if (!bonuses || bonuses->empty()) return;  // the template's own words stay
  // With three boosters and three labels, count is 2 and the third label is hidden.
  const std::size_t count = std::min(bonuses->size(), MaxBoosterLabelsCount);
  for (std::size_t i = 0; i < boosterLabels.size(); ++i) {
    boosterLabels[i]->GetNode().SetActive(i < count);
    if (i >= count) continue;
    const auto& [type, percent, visual] = (*bonuses)[i];
    // A visible percentage of 25 gives "+ 25% ". It stands before the colour tag, so the tint
    // falls on the booster's text alone.
    const std::string prefix =
        purchasableBitService_->IsBoosterPercentVisible(type) ? fmt::format("+ {}% ", percent) : "";
    boosterLabels[i]->SetText(prefix + BoosterLabelStringColor + purchasableBitService_->GetBoosterText(type));
  }
}

void GUIScrollItem::UpdateLabels(bool isSelected) {
  // An item is selected, free to choose or locked. The selected one counts as unlocked without a
  // question to the service.
  const bool isLocked = !isSelected && !IsAvailable();
  buttonShadowImage->color = isSelected ? Color() : buttonShadowImageDefaultColor_;
  buttonBackground->SetActive(!isSelected);
  currencyGlyph->SetActive(isLocked);
  lockedSign->SetActive(isLocked);
  // Starts from the saved style on each call, so an item that is no longer selected gets its
  // colour, outline and drop back.
  TextStyle style = buttonLabelStyle_;
  if (isSelected) {
    style.color = buttonLabelSelectedColor;
    style.outline = style.drop = 0;
  }
  buttonLabel->SetStyle(style);
  // The button text of a locked item is left to UpdateUniqueLabels, where the gems item writes its
  // price.
  if (!isLocked)
    buttonLabel->SetText(
        LocalizationManager::GetTextByKey(isSelected ? LocalizationKeys::POPUP_BITCHOOSING_BUTTON_SELECTED_TEXT
                                                     : LocalizationKeys::POPUP_BITCHOOSING_BUTTON_CHOOSE_TEXT));
  // Called in every state, so that a subclass can also hide its extras again.
  UpdateUniqueLabels(isLocked);
}

void GUIScrollGemsItem::StartBitGettingProcess() {
  // Read right after the call, so the service has to run the callback before it returns. The
  // callback holds a reference to this local and must not be kept for later.
  bool isBought = false;
  purchasableBitService_->BoughtBitWithGems(Type(), [&] { isBought = true; });
  isBought ? OnBitSelected.Raise(Type(), true) : button->Shake();
}
void GUIScrollGemsItem::UpdateUniqueLabels(bool isElementsVisible) {
  const int newPrice = purchasableBitService_->PurchasableBitNotifications().GemsPriceForBitsScrollItemsNotification();
  // The alert goes by price and not by type: a locked item shows it when its priceGems equals the
  // price in the notification.
  notificationAlert->SetActive(isElementsVisible && newPrice == CurrentInfo().priceGems);
  priceBackground->SetActive(isElementsVisible);
  if (isElementsVisible)
    buttonLabel->SetText(LocalizationManager::FormatNumber(purchasableBitService_->GetBitPrice(Type()).Price));
}

/*
 * Draws one booster according to its state and turns a tap into the action that fits it.
 * Initialize() shows the present state and then follows Booster::StateChanged; changes go through
 * UpdatePanelForBoosterState() to the virtual ShowState(), whose overrides call the base first and
 * add their own widgets. Taps act on the state shown, not on the inventory's. Unlocking takes a
 * second: the lock animation plays, then a scheduled HideLockStateVisuals() finishes it.
 */
#include "ui/boosters/booster_panel.h"

#include "core/audio/audio_manager.h"
#include "core/gui/gui_popup_manager.h"
#include "core/keys/audio_keys.h"
#include "core/prefs/custom_prefs.h"
#include "core/scheduling/scheduler.h"
#include "core/util/localization_manager.h"

template struct Registered<ExtendedBoosterPanel>;
template struct Registered<CompactBoosterPanel>;

void BoosterPanel::Initialize(BoosterType type) {
  type_ = type;
  const auto inventory = BoostersInventory::Instance();
  UpdatePanelForBoosterState(inventory->GetBoosterState(type));
  Listen(Booster::StateChanged, [this](BoosterType changed, BoosterState state) {
    if (changed == type_) UpdatePanelForBoosterState(state);
  });
  Listen(_actionButton->clicked, [this] { ActionButton_OnClick(); });
}

void BoosterPanel::UpdatePanelForBoosterState(BoosterState state) {
  // The first one is taken between flights, where it is explained.
  const bool isTooEarly = state == BoosterState::Free && BoostersInventory::Instance()->IsLevelFlying();
  // Stored before the virtual call, so ShownState() already agrees with what is drawn. A free
  // booster in flight becomes Locked here, and the switch in ActionButton_OnClick() ignores its
  // tap.
  ShowState(state_ = isTooEarly ? BoosterState::Locked : state);
}

void BoosterPanel::ShowState(BoosterState state) {
  const auto inventory = BoostersInventory::Instance();
  _iconImage->texture = state == BoosterState::Locked ? inventory->GetBoosterLockedIconSprite(type_)
                                                      : inventory->GetBoosterIconSprite(type_);
  // A mark can serve several states; it is on when the shown one is in its list.
  for (const auto& mark : _stateMarks) mark.node->SetActive(std::ranges::find(mark.states, state) != mark.states.end());
  _countIndicatorLabel->SetText(std::to_string(inventory->GetBoosterCount(type_)));
  const bool isLockSeen = state == BoosterState::Locked || state == BoosterState::Free;
  _unlockAnimation->GetNode().SetActive(isLockSeen);
  if (state != BoosterState::Free) return;
  _unlockAnimation->Play("lock_unlock", false);
  // By the time this runs the state may have moved on, so an override has to ask ShownState()
  // again.
  Scheduler::Instance().CallMethodWithDelay(
      this, [this] { HideLockStateVisuals(); }, 1, true);
}
void BoosterPanel::HideLockStateVisuals() { _unlockAnimation->GetNode().SetActive(false); }

void BoosterPanel::ActionButton_OnClick() {
  const auto inventory = BoostersInventory::Instance();
  switch (state_) {
    case BoosterState::Locked:
      return;
    case BoosterState::Free:
      // The callback takes over completely: the booster isn't taken here.
      if (takeFree) return takeFree();
      return inventory->TakeFreeBooster(type_);
    case BoosterState::Purchasable:
      return TryBuy();
    case BoosterState::Available:
      return inventory->ActivateBooster(type_);
    case BoosterState::Active:
      // In flight an active booster stays on and the tap is ignored.
      if (!inventory->IsLevelFlying()) inventory->DeactivateBooster(type_);
  }
}
void BoosterPanel::TryBuy() {
  if (BoostersInventory::Instance()->TryBuyBooster(type_)) return;
  _actionButton->Shake();
  AudioManager::Instance()->PlayAudioWithKey(AudioKeys::UI::BUTTON_DISABLE_CLICK);
}

// ---- extended ----
void ExtendedBoosterPanel::ShowState(BoosterState state) {
  BoosterPanel::ShowState(state);
  const auto inventory = BoostersInventory::Instance();
  _nameLabel->SetText(inventory->GetBoosterLocalizedName(Type()));
  _descriptionLabel->SetText(state == BoosterState::Locked ? inventory->GetBoosterLocalizedRequirement(Type())
                                                           : inventory->GetBoosterLocalizedDescription(Type()));
  const bool isWorn = state == BoosterState::Active && inventory->IsLevelFlying();
  _activeStateBigMark->SetActive(isWorn);
  const auto look = _actionLooks.find(state);
  // A free booster's button stays hidden until HideLockStateVisuals(), though its look and text
  // are set below already. A state without a look gets no button here.
  _actionButton->GetNode().SetActive(look != _actionLooks.end() && !isWorn && state != BoosterState::Free);
  if (look == _actionLooks.end()) return;
  const auto& [background, style, textKey] = look->second;
  _actionButtonBackgroundImage->texture = background;
  _actionButtonLabel->SetStyle(style);
  _actionButtonLabel->SetText(textKey.empty() ? inventory->GetBoosterPrice(Type()).ToText()
                                              : LocalizationManager::GetTextByKey(textKey));
}

// The way to the first one opens with the lock.
void ExtendedBoosterPanel::HideLockStateVisuals() {
  BoosterPanel::HideLockStateVisuals();
  if (ShownState() == BoosterState::Free) _actionButton->GetNode().SetActive(true);
}

// ---- compact ----
void CompactBoosterPanel::ShowState(BoosterState state) {
  BoosterPanel::ShowState(state);
  const bool isNew = state == BoosterState::Locked || state == BoosterState::Free;
  // Shines unless a stored 0 says it was tapped; with nothing stored the default 1 counts.
  _uiShiny->SetActive(isNew && CustomPrefs::GetInt(ShineKey(), 1) != 0);
}
void CompactBoosterPanel::ActionButton_OnClick() {
  // Stored before the action, which can change the state and redraw the panel: ShowState() would
  // light the shine again.
  if (_uiShiny->IsActive()) CustomPrefs::SetInt(ShineKey(), 0, true);
  _uiShiny->SetActive(false);
  BoosterPanel::ActionButton_OnClick();
}
void CompactBoosterPanel::HideLockStateVisuals() {
  _uiShiny->SetActive(false);
  BoosterPanel::HideLockStateVisuals();
}
void CompactBoosterPanel::TryBuy() {
  const auto inventory = BoostersInventory::Instance();
  // Still selected means its popup is already open.
  if (inventory->SelectedBoosterType == Type()) return;
  const auto popups = GUIPopupManager::Instance();
  if (const auto open = popups->GetLastOpenPopup(); open && open->popupType == GUIPopupType::BoosterAcquire)
    open->Hide();
  // Set after the other popup is hidden, since its Hide() clears the selection, and before
  // ShowPopup(), since the new one reads it in OnEnable().
  inventory->SelectedBoosterType = Type();
  popups->ShowPopup(GUIPopupType::BoosterAcquire, "booster panel",
                    {.isOverlayedPopup = true, .isDuplicationAllowed = true});
}

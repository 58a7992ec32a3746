/*
 * Shows one upgrade in a menu cell and sells its next level. CurrentAction is the single place
 * that decides what the button does; the button's look, the alert and the click handler all ask
 * it, so they agree with each other. UpdateLayout recomputes whether the coins suffice and redraws
 * the cell, and runs whenever coins change, the cell is shown or a level is gained. The ways of
 * getting a level all end in CelebrateLevel. SetCurrentUpgradeInfo has to come before the first
 * showing, since without an upgrade UpdateLayout does nothing.
 */
#include "ui/menu/gui_upgrade_control.h"

#include "core/audio/audio_manager.h"
#include "core/effects/particle_system_manager.h"
#include "core/gui/gui_manager.h"
#include "core/keys/audio_keys.h"
#include "core/keys/localization_keys.h"
#include "core/keys/particle_system_keys.h"
#include "core/util/common_utility.h"
#include "core/util/localization_manager.h"
#include "economy/ads/custom_advertising_manager.h"
#include "economy/record/statistics_manager.h"
#include "economy/upgrades/upgrade_manager.h"
#include "engine/scene/services.h"
#include "ui/offers/invite_manager.h"
#include "ui/offers/proposal_manager.h"

template struct Registered<GUIUpgradeControl>;

void GUIUpgradeControl::Construct(Services& services) {
  customAdvertisingManager_ = services.Find<CustomAdvertisingManager>();
}
void GUIUpgradeControl::OnEnable() {
  GUIMovingMenuControl::OnEnable();
  Listen(_upgradeButton->clicked, &GUIUpgradeControl::UpgradeButton_OnClick);
  Listen(StatisticsManager::OnCoinsChanged, [this] { UpdateLayout(); });
  // The reward event reaches each upgrade cell; only the one whose type was chosen for the social
  // offer takes the level.
  Listen(InviteManager::OnRewardReceived, [this] {
    if (currentUpgradeInfo_ && currentUpgradeInfo_->Type() == ProposalManager::Instance()->CurrentSocialUpgradeType)
      ApplyLevel("social", 0);
  });
}

void GUIUpgradeControl::SetCurrentUpgradeInfo(UpgradeType upgradeType) {
  currentUpgradeInfo_ = UpgradeManager::Instance()->GetUpgradeInfo(upgradeType);
}
void GUIUpgradeControl::Initialize(float size, float foldedSize, bool isVisible) {
  // Folding slides the cell right until just foldedSize of it still shows: with a size of 500 and
  // a foldedSize of 120 it moves by 380.
  foldAnimation->endPosition = {size - foldedSize, 0};
  GUIMovingMenuControl::Initialize(size, foldedSize, isVisible);
  // Holds until UpdateLayout compares the price with the coins.
  isPurchaseAvailable_ = false;
  UpdateTutorialHand();
}
void GUIUpgradeControl::Show(const ShowRequest& request) {
  GUIMovingMenuControl::Show(request);
  UpdateLayout();
}
void GUIUpgradeControl::MarkVisible(bool isVisible, bool isImmediately) {
  GUIMovingMenuControl::MarkVisible(isVisible, isImmediately);
  // The hand depends on IsVisible, so it is updated after the base class has stored the new state.
  UpdateTutorialHand();
}

// Each upgrade cell gets this call, not just the taught one: while the tutorial runs, the others
// lock their buttons.
void GUIUpgradeControl::EnableTutorialMode(bool isTutorialEnabled, UpgradeType tutorialUpgradeType) {
  isTutorialActivated_ = isTutorialEnabled;
  isUpgradeForTutorial_ = currentUpgradeInfo_ && currentUpgradeInfo_->Type() == tutorialUpgradeType;
  // The layout reads both flags through CurrentAction, so they are set first.
  UpdateLayout();
  UpdateTutorialHand();
}
void GUIUpgradeControl::UpdateTutorialHand() {
  tutorialHand->SetActive(isTutorialActivated_ && isUpgradeForTutorial_ && IsVisible());
}

// ---- what the cell shows ----
bool GUIUpgradeControl::IsFreeUpgradeAvailable() const {
  return currentUpgradeInfo_ && !currentUpgradeInfo_->IsComplete() &&
         UpgradeManager::Instance()->IsFreeUpgradeAvailable(currentUpgradeInfo_->Type());
}
// Needs an upgrade to be set; CurrentAction calls it after its own null test. The video offer
// belongs to one upgrade type at a time.
bool GUIUpgradeControl::IsVideoUpgradeAvailable() const {
  const auto proposals = ProposalManager::Instance();
  return proposals->IsVideoUpgradeAvailable() && proposals->CurrentVideoUpgradeType == currentUpgradeInfo_->Type();
}
// The order is the priority. A finished upgrade offers nothing, the tutorial overrides the offers,
// a won free level goes before a video, and coins come last. With a free level waiting, a player
// with enough coins still gets Free and pays nothing.
GUIUpgradeControl::Action GUIUpgradeControl::CurrentAction() const {
  if (!currentUpgradeInfo_ || currentUpgradeInfo_->IsComplete()) return Action::None;
  if (isTutorialActivated_) return isUpgradeForTutorial_ ? Action::Buy : Action::None;
  if (IsFreeUpgradeAvailable()) return Action::Free;
  if (IsVideoUpgradeAvailable()) return Action::Video;
  return isPurchaseAvailable_ ? Action::Buy : Action::Blocked;
}

void GUIUpgradeControl::UpdateLayout() {
  // The methods called below use the upgrade without a test of their own.
  if (!currentUpgradeInfo_) return;
  // Computed before the button and the alert, since CurrentAction reads it. A finished upgrade is
  // ruled out before its price is looked at.
  isPurchaseAvailable_ = !currentUpgradeInfo_->IsComplete() &&
                         currentUpgradeInfo_->CurrentPrice() <= StatisticsManager::Instance()->Coins();
  UpdateButton();
  UpdateTexts();
  UpdateAlert();
}

void GUIUpgradeControl::UpdateButton() {
  const Action action = CurrentAction();
  const bool isComplete = currentUpgradeInfo_->IsComplete();
  // Blocked still uses the available text, as the level is on sale and only coins are lacking.
  // None on an unfinished upgrade means that the tutorial is teaching another one, so it reads as
  // locked.
  const std::string& topKey = action != Action::None ? _availableUpgradeButtonLabelKey
                              : isComplete           ? _completeUpgradeButtonLabelKey
                                                     : _lockedUpgradeButtonLabelKey;
  // Blocked shows the price too, so the player sees what to save for. For None the other text is
  // set, but its label is hidden below.
  const bool isForCoins = action == Action::Buy || action == Action::Blocked;
  const std::string bottom =
      isForCoins
          ? fmt::format("{} {}", LocalizationManager::FormatNumber(currentUpgradeInfo_->CurrentPrice()), Texts::Coin)
          : LocalizationManager::GetTextByKey(_videoFreeUpgradeButtonBottomLabelKey);
  _upgradeButtonTopLabel->SetText(LocalizationManager::GetTextByKey(topKey));
  _upgradeButtonBottomLabel->SetText(bottom);
  _upgradeButtonBottomLabel->GetNode().SetActive(action != Action::None);
  _actionButtonVideoGlyph->SetActive(action == Action::Video);

  const bool isAvailable = action != Action::None && action != Action::Blocked;
  _upgradeButton->Get<Image>()->texture =
      isAvailable ? _availableUpgradeButtonBackgroundSprite : _unavailableUpgradeButtonBackgroundSprite;
  for (const auto& label : {_upgradeButtonTopLabel, _upgradeButtonBottomLabel}) {
    // The style is copied, changed and set back, so the label keeps its other style settings.
    TextStyle style = label->Style();
    style.outlineColor = isAvailable ? _availableUpgradeButtonLabelColor : _unavailableUpgradeButtonLabelColor;
    label->SetStyle(style);
  }
}

void GUIUpgradeControl::UpdateTexts() {
  const int level = currentUpgradeInfo_->Level();
  iconImage->texture = currentUpgradeInfo_->Sprite();
  upgradeNameLabel->SetText(LocalizationManager::GetTextWithNumber(currentUpgradeInfo_->UpgradeName(), level));
  levelLabel->SetText(LocalizationManager::GetTextWithNumber(LocalizationKeys::UPGRADE_LEVEL, level));
  upgradeDescriptionLabel->SetText(LocalizationManager::GetTextByKey(currentUpgradeInfo_->UpgradeDescription()));
}
// The alert invites a tap on a cell that is reduced to its icon, so it is off while the cell is
// visible. MarkVisible doesn't update it; a Refresh has to follow, as in MenuScreen::ActivateCell.
void GUIUpgradeControl::UpdateAlert() {
  const Action action = CurrentAction();
  notificationAlert->SetActive(action != Action::None && action != Action::Blocked && !IsVisible());
}

// ---- what the button does ----
void GUIUpgradeControl::UpgradeButton_OnClick() {
  // Read before the level goes up, because the next level may have another price, and the same
  // amount is both taken and reported.
  const float price = currentUpgradeInfo_ ? currentUpgradeInfo_->CurrentPrice() : 0;
  switch (CurrentAction()) {
    case Action::None:
      return;
    case Action::Blocked:
      return _upgradeButton->Shake();
    case Action::Video:
      return BuyForVideo();
    case Action::Free:
      // ApplyLevel isn't used here, because the free upgrade has to be used up between the new
      // level and the celebration. Otherwise UpdateLayout would still count it and could offer
      // Free again.
      currentUpgradeInfo_->UpgradeLevel("free", 0);
      UpgradeManager::Instance()->DecrementFreeUpgrade(currentUpgradeInfo_->Type());  // saves both
      return CelebrateLevel();
    case Action::Buy:
      StatisticsManager::Instance()->DecreaseCoins(price, NameOf(currentUpgradeInfo_->Type()), "upgrade");
      return ApplyLevel("soft", price);
  }
}
void GUIUpgradeControl::BuyForVideo() {
  if (!customAdvertisingManager_) return;
  // Input stays off under this cell's name until the video's callback turns it on again.
  GUIManager::InputDisable(this);
  // The callback can come after the cell has been destroyed, so it holds a Ref and tests it
  // instead of using a bare this.
  customAdvertisingManager_->ShowVideo(
      [self = Ref<GUIUpgradeControl>(this)](bool isWatched) {
        if (!self) return;
        GUIManager::InputEnable(self.Get());
        if (!isWatched) return;
        // Claimed before the level is applied, so that the layout redrawn by ApplyLevel already
        // takes the claim into account.
        ProposalManager::Instance()->ClaimVideoUpgrade();
        self->ApplyLevel("ads", 1);
      },
      "FreeUpgrade");
}

// The price is passed on with the way of unlocking and takes no coins itself; the Buy case has
// done that before.
void GUIUpgradeControl::ApplyLevel(const std::string& unlockType, float price) {
  currentUpgradeInfo_->UpgradeLevel(unlockType, price);
  CelebrateLevel();
}
void GUIUpgradeControl::CelebrateLevel() {
  // Redraws first, so the effects play over the new level and price.
  UpdateLayout();
  const auto effects = ParticleSystemManager::Instance();
  effects->PlaySystemOnce(ParticleSystemKeys::SCREEN_SLOT_ICON_UNLOCK, &iconImage->GetNode());
  effects->PlaySystemOnce(ParticleSystemKeys::SCREEN_SLOT_BUTTON_SHINE, &_upgradeButton->GetNode());
  // Jumps back to the start before playing, so that a second purchase in quick succession shows
  // the whole animation again.
  Play(iconUpgradeAnimation, false, true);
  Play(iconUpgradeAnimation, true);
  AudioManager::Instance()->PlayAudioWithKey(AudioKeys::UI::BUTTON_UPGRADE_CLICK);
  VibrationManager::Instance()->PlayVibration(upgradeVibrationType);
  OnUpgradeBought.Raise(currentUpgradeInfo_->Type());
  // UpdateLayout leaves the hand alone, so it is switched off here, and stays so until
  // UpdateTutorialHand next runs.
  tutorialHand->SetActive(false);
}

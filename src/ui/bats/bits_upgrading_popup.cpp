/*
 * Shows the current bat, the next one and the bonuses between them, sells the upgrade and animates
 * it. InitializeFields() copies the service's state into the widgets, on opening and again near
 * the end of the animation. UpgradeButton_OnClick() buys first and then plays the sequence over
 * pictures and numbers that still show the old state, so they must not be refilled before its
 * callback. The tutorial popup opens on top until its own Show() has marked the tutorial as
 * finished.
 */
#include "ui/bats/bits_upgrading_popup.h"

#include "core/audio/audio_manager.h"
#include "core/gui/gui_popup_manager.h"
#include "core/keys/audio_keys.h"
#include "core/util/localization_manager.h"
#include "economy/record/statistics_manager.h"
#include "engine/scene/services.h"

template struct Registered<BitsUpgradingPopup>;
template struct Registered<BitsUpgradingTutorialInfoPopup>;

namespace {
constexpr float kLeaving = 200, kGrown = 1.25f;

// visualBoosterPercent wins when it is above 0, otherwise boosterPercent counts. Without a list,
// or without an entry for the type, the result is 0.
float VisualPercent(const std::vector<BitBoosterInfo>* bonuses, BitBoosterType type) {
  if (!bonuses) return 0;
  const auto found = std::ranges::find(*bonuses, type, &BitBoosterInfo::type);
  if (found == bonuses->end()) return 0;
  return found->visualBoosterPercent > 0 ? found->visualBoosterPercent : found->boosterPercent;
}
// Halves go to the even neighbour in the default rounding mode: 2.5 gives 2, 3.5 gives 4.
int Whole(float value) { return static_cast<int>(std::nearbyint(value)); }
void Fade(Image& image, float alpha) { image.color.a = alpha; }
UiRect& RectOf(const Ref<Image>& image) { return *image->Get<UiRect>(); }
}  // namespace

void BitsUpgradingPopup::Construct(Services& services) { bats_ = &services.Get<IUpgradableBitService>(); }
void BitsUpgradingPopup::OnEnable() {
  GUIPopup::OnEnable();
  Listen(upgradeBitButton->clicked, &BitsUpgradingPopup::UpgradeButton_OnClick);
  // Speeds the sequence up instead of cutting it off, as its callback is needed to refresh the
  // fields.
  Listen(skipAnimationButton->clicked, [this] { upgrade_.SetSpeed(multiplierAnimationSpeed); });
  Listen(StatisticsManager::OnCoinsChanged, [this] { RefreshAlert(); });
  Listen(StatisticsManager::OnGemsChanged, [this] { RefreshAlert(); });
}

void BitsUpgradingPopup::Show(const ShowRequest& request) {
  // Filled before the base shows the popup, so it doesn't appear with stale content.
  InitializeFields();
  GUIPopup::Show(request);
  bats_->SetNotificationViewed();
  if (!bats_->IsTutorialFinished())
    GUIPopupManager::Instance()->ShowPopup(GUIPopupType::BitsUpgradingTutorialInfoPopup, "bit_upgrading_show",
                                           {.isOverlayedPopup = true, .isDuplicationAllowed = true});
}
void BitsUpgradingPopup::Hide(const HideRequest& request) {
  GUIPopup::Hide(request);
  bats_->SetNotificationViewed();
}
void BitsUpgradingPopup::CloseButton_OnClick() {
  if (!upgrade_.IsPlaying()) GUIPopup::CloseButton_OnClick();
}

void BitsUpgradingPopup::InitializeFields() {
  const BitInfo* next = bats_->GetNextBitInfo();
  const auto* bonuses = bats_->GetBitBoosters(bats_->CurrentBitType());
  const auto* nextBonuses = next ? bats_->GetBitBoosters(next->type) : nullptr;
  for (const auto& view : modificationInfos) {
    const float percent = VisualPercent(bonuses, view->Type()), nextPercent = VisualPercent(nextBonuses, view->Type());
    // A type the next bat has no bonus for gives gain 0 rather than a negative one; 10% now and
    // 14% next give a gain of 4.
    view->Show(bats_->GetBoosterText(view->Type()), Whole(percent), nextPercent > 0 ? Whole(nextPercent - percent) : 0);
  }
  currentBitImage->texture = bats_->CurrentBitInfo().CommonSprite;
  ShowNextBit();
  // The sequence leaves the images moved, scaled and faded, so each refresh puts them back.
  for (const auto& image : {currentBitImage, nextBitImage}) {
    RectOf(image).drawOffset = {};
    RectOf(image).drawScale = 1;
    Fade(*image, 1);
  }
  Fade(*arrow, next ? 1 : 0);
  Fade(*glow, 0);
  Fade(*checkmark, 0);
  upgradeBitButton->GetNode().SetActive(next != nullptr);
  comingSoonButton->GetNode().SetActive(!next);
  skipAnimationButton->GetNode().SetActive(false);
  const auto price = bats_->GetNextBitPrice();
  priceUpgradeLevelText->SetText(LocalizationManager::FormatNumber(price.Price));
  if (const auto picture = currencyPictures.find(price.UnlockType); picture != currencyPictures.end())
    currencyImage->texture = picture->second;
  RefreshAlert();
}
void BitsUpgradingPopup::RefreshAlert() { alertPurchase->SetActive(bats_->IsPossibleUpgrade()); }
void BitsUpgradingPopup::ShowNextBit() {
  const BitInfo* next = bats_->GetNextBitInfo();
  // The level shown is one above the stored one: a stored 0 reads 1, and the next bat 2.
  const int level = bats_->CurrentBitLevel() + 1;
  nextBitImage->texture = next ? next->CommonSprite : comingSoonBitSprite;
  currentLevelText->SetText(LocalizationManager::GetTextWithNumber("ui.bats.level", level));
  plusLevelText->SetText(next ? LocalizationManager::GetTextWithNumber("ui.bats.level", level + 1) : "");
}

void BitsUpgradingPopup::UpgradeButton_OnClick() {
  // The playing check comes first, so a second click can't buy again during the animation.
  if (upgrade_.IsPlaying() || !bats_->TryUpgradeBit()) return;
  PlayUpgradeAnimation();
  OnNewBitSelected.Raise();
}
// The old bat leaves, the new one grows, gives all it has to the numbers and goes to the old one's place.
void BitsUpgradingPopup::PlayUpgradeAnimation() {
  constexpr double kLeave = 0.4, kCount = 1.2, kGo = 0.45, kNext = 0.3;
  AudioManager::Instance()->PlayAudioWithKey(AudioKeys::UI::FANFARE_SMALL);
  upgradeBitButton->GetNode().SetActive(false);
  alertPurchase->SetActive(false);
  skipAnimationButton->GetNode().SetActive(true);
  // Leads from the next bat's place to the current one's, so the full offset at t = 1 brings it
  // there.
  const Vec2 way = currentBitImage->GetNode().WorldPosition() - nextBitImage->GetNode().WorldPosition();
  upgrade_ = Sequence(*this);
  upgrade_.SetUnscaled()
      .Append({kLeave,
               [this](float t) {
                 RectOf(currentBitImage).drawOffset = {-kLeaving * t, 0};
                 Fade(*currentBitImage, 1 - t);
                 Fade(*arrow, 1 - t);
               },
               Ease::quadIn})
      .Join({kLeave, [this](float t) { RectOf(nextBitImage).drawScale = Lerp(1.f, kGrown, t); }, Ease::backOut})
      .Join({kLeave, [this](float t) { Fade(*glow, t); }})
      .AppendCallback([this] { upgradeParticle->Play(); });
  // The views still hold the numbers from before the purchase; their part runs from 0.4 s to 1.6
  // s.
  for (const auto& view : modificationInfos) view->AddTo(upgrade_, kLeave, kCount);
  upgrade_.Insert(kLeave + kCount, {kNext, [this](float t) {
                                      Fade(*checkmark, t);
                                      Fade(*glow, 1 - t);
                                    }});
  // Once the new bat has arrived, InitializeFields() shows it in the current image at that same
  // place, so the swap isn't noticed, and the next slot grows from 0 with its new picture. The
  // upgrade button can be back by then, but the playing check still holds off a purchase.
  upgrade_
      .Append({kGo,
               [this, way](float t) {
                 RectOf(nextBitImage).drawOffset = way * t;
                 RectOf(nextBitImage).drawScale = Lerp(kGrown, 1.f, t);
                 Fade(*checkmark, 1 - t);
               },
               Ease::cubicInOut})
      .AppendCallback([this] { InitializeFields(); })
      .Append({kNext, [this](float t) { RectOf(nextBitImage).drawScale = t; }, Ease::backOut});
  upgrade_.Play();
}

void BitsUpgradingTutorialInfoPopup::Construct(Services& services) { bats_ = &services.Get<IUpgradableBitService>(); }
void BitsUpgradingTutorialInfoPopup::Show(const ShowRequest& request) {
  GUIPopup::Show(request);
  bats_->SetTutorialFinished(true);
}

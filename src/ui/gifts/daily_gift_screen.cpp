/*
 * Draws the calendar and today's gift, then pays it once. CreateCells sorts the days into past,
 * current and coming and remembers today's cell and kind; ShowToday fixes the amount from that, so
 * it has to run second. A claim redraws the cell as past, raises OnGiftClaimed, pays, and leaves
 * after a short delay. The claim button and the back action share isClaimed_, so whichever comes
 * first settles how the screen is left.
 */
#include "ui/gifts/daily_gift_screen.h"

#include "core/effects/particle_system_manager.h"
#include "core/gui/gui_screen_manager.h"
#include "core/keys/localization_keys.h"
#include "core/keys/particle_system_keys.h"
#include "core/scheduling/scheduler.h"
#include "core/util/common_utility.h"
#include "core/util/localization_manager.h"
#include "economy/record/statistics_manager.h"
#include "economy/roulette/roulette_manager.h"

template struct Registered<GUIDailyGiftCell>;
template struct Registered<DailyGiftScreen>;

namespace {
// Relies on the order of the enum: GemsSmall and whatever follows it count as gems, whatever
// precedes it as coins.
bool IsGems(DailyGiftCellType type) { return type >= DailyGiftCellType::GemsSmall; }
std::string TextOf(DailyGiftCellType type, int reward) {
  return fmt::format("{} {}", LocalizationManager::FormatNumber(reward), IsGems(type) ? Texts::Gem : Texts::Coin);
}
}  // namespace

// Runs when the calendar is built and again on a claim, so it sets both the past and the open look
// in full.
void GUIDailyGiftCell::Initialize(const DailyGiftCellInfo& info, int dayNumber, int reward) {
  backgroundImage->color = info.mainBackColor;
  iconImage->texture = info.mainIconSprite;
  iconImage->GetNode().SetScale(info.mainIconSpriteScale);
  label->SetText(LocalizationManager::GetTextWithNumber(info.descriptionLabelTextKey, dayNumber));
  // The style is changed in a copy and handed back, which keeps its other settings.
  auto style = label->Style();
  style.color = info.descriptionLabelColor;
  label->SetStyle(style);
  const bool isPast = info.dayType == DailyGiftCellDayType::Previous;
  doneMark->SetActive(isPast);
  // A past day shows its mark instead of an amount, and a gift with no amount shows no panel.
  amountPanel->GetNode().SetActive(!isPast && reward > 0);
  amountPanel->color = info.secondaryColor;
  amountLabel->SetText(TextOf(info.cellType, reward));
}

void DailyGiftScreen::OnEnable() { Listen(claimButton->clicked, &DailyGiftScreen::ClaimButton_OnClick); }
void DailyGiftScreen::Show(const ShowRequest& request) {
  GUIScreen::Show(request);
  CreateCells();
  ShowToday();
}

void DailyGiftScreen::CreateCells() {
  const auto gifts = GiftManager::Instance();
  const int current = gifts->CurrentDailyGiftNumber();
  // Days count from 0 and are shown from 1: with current at 2, days 0 and 1 are past, and today's
  // label gets 3.
  int day = 0;
  for (const DailyGiftCellType type : gifts->CurrentGiftsSequence()) {
    using enum DailyGiftCellDayType;
    const auto dayType = day < current ? Previous : day == current ? Current : Next;
    auto& cell = *GetWorld().Instantiate(*dailyGiftCellTemplate, *cellsParent).Get<GUIDailyGiftCell>();
    // Without info for this kind and day the cell keeps the look of its template.
    if (const auto* info = gifts->CellInfoByType(type, dayType))
      cell.Initialize(*info, day + 1, gifts->RewardByType(type));
    // A chest sparkles today and on coming days, but no longer once its day is past.
    if (type == DailyGiftCellType::Chest && dayType != Previous)
      if (const auto sparkle = ParticleSystemManager::Instance()->CreateSystem(ParticleSystemKeys::DAILY_GIFT_SPARKLE,
                                                                               true, &cell.IconTransform()))
        sparkle->Play();
    // Later steps use these two without a check, so the sequence must contain the current day.
    if (dayType == Current) {
      currentDailyGiftCell_ = &cell;
      today_ = type;
    }
    ++day;
  }
}
void DailyGiftScreen::ShowToday() {
  const auto gifts = GiftManager::Instance();
  // Kept from here on, so that the claim pays the amount the player was shown.
  currentReward_ = gifts->RewardByType(today_);
  if (const auto* info = gifts->CellInfoByType(today_, DailyGiftCellDayType::Current))
    mainRewardImage->texture = info->mainIconSprite;
  mainRewardTopLabel->SetText(LocalizationManager::GetTextWithNumber(LocalizationKeys::DAILYGIFT_NEXT_DESCRIPTION,
                                                                     gifts->CurrentDailyGiftNumber() + 1));
  // A reward of 0 has no amount to print, so the spin text takes its place.
  mainRewardLabel->SetText(currentReward_ > 0 ? TextOf(today_, currentReward_)
                                              : LocalizationManager::GetTextByKey(LocalizationKeys::DAILYGIFT_SPIN));
}

void DailyGiftScreen::ClaimButton_OnClick() {
  // Sets the flag and tests its old value in one step, so a second click cannot pay again, nor can
  // one after the back action.
  if (std::exchange(isClaimed_, true)) return;
  claimButton->SetInteractable(false);
  const auto gifts = GiftManager::Instance();
  // Redrawn before the event below, so a listener that moves the calendar on cannot alter the day
  // number drawn here.
  if (const auto* opened = gifts->CellInfoByType(today_, DailyGiftCellDayType::Previous)) {
    currentDailyGiftCell_->Initialize(*opened, gifts->CurrentDailyGiftNumber() + 1, currentReward_);
    mainRewardImage->texture = opened->mainIconSprite;
  }
  OnGiftClaimed.Raise();
  if (today_ == DailyGiftCellType::Chest) RouletteManager::Instance()->KeepLeastPrize();
  Pay();
  // The wait leaves time for the effects started by Pay. The callback takes a copy of the kind and
  // calls a static method, so it reads nothing from the screen.
  Scheduler::Instance().CallMethodWithDelay(
      this,
      [type = today_] {
        if (type == DailyGiftCellType::Chest)
          Leave(GUIScreenType::Roulette, "from_dailygift_to_roulette");
        else
          Leave(GUIScreenType::Menu, "from_dailygift_to_menu_claim");
      },
      delayBeforeHide);
}
void DailyGiftScreen::Pay() {
  // With no amount there is neither a booking nor an income effect.
  if (currentReward_ <= 0) return;
  const auto record = StatisticsManager::Instance();
  const auto reward = static_cast<float>(currentReward_);
  if (IsGems(today_))
    record->AddGems(reward, "daily_reward", "action_reward");
  else
    record->AddCoins(reward, "daily_reward", "action_reward");
  // One effect plays at the large picture, by currency, and another at the icon of today's cell.
  const auto effects = ParticleSystemManager::Instance();
  effects->PlaySystemOnce(
      IsGems(today_) ? ParticleSystemKeys::DAILY_GIFT_INCOME_GEMS : ParticleSystemKeys::DAILY_GIFT_INCOME,
      &mainRewardImage->GetNode());
  effects->PlaySystemOnce(ParticleSystemKeys::DAILY_GIFT_ICON_INCOME, &currentDailyGiftCell_->IconTransform());
}

void DailyGiftScreen::Leave(GUIScreenType next, const char* reason) {
  GUIScreenManager::Instance()->HideCurrentAndShow(next, reason, {}, {.isNeedSwitchPlane = true});
}
// Once claimed, the way on is set.
void DailyGiftScreen::ApplyBackAction() {
  // Leaving this way pays nothing. After a claim it does nothing, as the delayed call already
  // leads to the roulette or the menu.
  if (!std::exchange(isClaimed_, true)) Leave(GUIScreenType::Menu, "from_dailygift_to_menu_back");
}

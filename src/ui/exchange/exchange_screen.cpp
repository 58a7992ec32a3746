/*
 * Builds the stall from the deals in ExchangeLotsData and carries out trades. Show creates the
 * lots, sets the pager to their number and lets them pop in one by one. A lot raises Claimed,
 * Exchange tries the trade on the data, and the result goes back to the lots and the merchant. The
 * flags for an open and a visited screen live in the shared data, not here.
 */
#include "ui/exchange/exchange_screen.h"

#include "core/audio/audio_manager.h"
#include "core/gui/gui_screen_manager.h"
#include "engine/scene/services.h"
#include "gameplay/game_manager.h"
#include "ui/screens/universal_screen.h"

template struct Registered<ExchangeScreen>;

namespace {
constexpr std::size_t kLotsOnAPage = 3;
constexpr double kSecondsBetweenLots = 0.075;
}  // namespace

void ExchangeScreen::Construct(Services& services) { data_ = &services.Get<ExchangeLotsData>(); }
void ExchangeScreen::OnEnable() {
  Listen(closeButton->clicked, &ExchangeScreen::ApplyBackAction);
  Listen(tutorialButton->clicked, [] { Leave(GUIScreenType::ExchangeTutorialScreen); });
  data_->isScreenOpen = true;
}
void ExchangeScreen::OnDisable() {
  GUIScreen::OnDisable();
  data_->isScreenOpen = false;
}

void ExchangeScreen::Show(const ShowRequest& request) {
  GUIScreen::Show(request);
  AudioManager::Instance()->LowerBackgroundMusicVolumeAndMuteSounds(*this);  // nobody hears the bear from here
  // Has to come before the lines below, which read the number of lots.
  CreateLots();
  for (const auto& element : exchangerElements) {
    // Three lots fit on a page, so these elements stay hidden at 3 and appear at 4.
    element->SetActive(createdLots_.size() > kLotsOnAPage);
    elementsAppearance.Play(*element);
  }
  pager->Init(static_cast<int>(createdLots_.size()));
  if (const auto universal = GUIScreenManager::Instance()->ScreenByType<UniversalScreen>(GUIScreenType::Universal))
    for (const auto& particles : exchangeCharacter->ParticleSystems())
      universal->RegisterParticlesAttractor(*particles);
  // The flag is read here and on the next line before it is set, so the greeting and the
  // one-second wait belong to the first visit.
  if (!data_->IsExchangeScreenVisited) exchangeCharacter->Greet();
  Start(ShowLots(data_->IsExchangeScreenVisited ? 0 : 1));
  data_->IsExchangeNotificationActive = false;
  data_->IsExchangeScreenVisited = true;
}
void ExchangeScreen::CreateLots() {
  // Showing the screen again keeps the lots it has, rather than adding a second set.
  if (!createdLots_.empty()) return;
  for (const auto& config : data_->Lots()) {
    auto& lot = *GetWorld().Instantiate(*lotTemplate, *lotsTransform).Get<ExchangeLot>();
    lot.Init(config, GetIconById(config.iconId));
    Listen(lot.Claimed, &ExchangeScreen::Exchange);
    createdLots_.emplace_back(&lot);
  }
}
Task<> ExchangeScreen::ShowLots(float firstLaunchDelay) {
  co_await Delay(firstLaunchDelay);
  // Lots are created at zero scale and stay unseen until their turn; the fourth starts 3 × 0.075 =
  // 0.225 seconds after the first.
  for (const auto& lot : createdLots_) {
    lot->ShowAnimation();
    co_await Delay(kSecondsBetweenLots);
  }
}
// An unknown id falls back to the first entry, so the list must not be empty.
const IconSettings& ExchangeScreen::GetIconById(int id) const {
  const auto found = std::ranges::find(iconSettingsList, id, &IconSettings::id);
  return found == iconSettingsList.end() ? iconSettingsList.front() : *found;
}

void ExchangeScreen::Exchange(ExchangeLot& lot) {
  // A failed trade ends here with a shake: nothing is reported and no animation plays.
  if (!data_->Exchange(lot.Config())) return lot.Refuse();
  GameManager::Instance()->SendExchange("main_screen", std::to_string(lot.Config().price),
                                        std::to_string(lot.Config().gemsCount));
  for (const auto& created : createdLots_) created->Refresh();
  exchangeCharacter->EnableExchangeAnimation(lot.AnimationId());
}
void ExchangeScreen::Leave(GUIScreenType next) {
  GUIScreenManager::Instance()->HideCurrentAndShow(next, "tap", {}, {.isNeedSwitchPlane = true});
}

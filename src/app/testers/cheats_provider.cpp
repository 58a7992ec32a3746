/*
 * Builds the list of cheats for the debug console, each with a name, an action and a category.
 * Services found in the constructor are captured by the actions as pointers, while the managers
 * are looked up through Instance() when an action runs. The actions don't hold the provider
 * itself, so they depend on the services staying alive and not on the provider. OptionalCheats
 * builds the whole list anew on each call.
 */
#include "app/testers/cheats_provider.h"

#include "core/gui/gui_popup_manager.h"
#include "core/gui/gui_screen_manager.h"
#include "debug/cheats_service.h"
#include "economy/ads/custom_advertising_manager.h"
#include "economy/bats/bit_service.h"
#include "economy/exchange/exchange_lots_data.h"
#include "economy/gifts/gift_manager.h"
#include "economy/record/statistics_manager.h"
#include "engine/scene/services.h"
#include "gameplay/boards/leaderboard_container.h"
#include "gameplay/level/levels_manager.h"
#include "gameplay/level/locations/background.h"
#include "meta/missions/missions_manager.h"
#include "services/remote_config/remote_config_app_version_requirement.h"
#include "ui/story/force_update_popup.h"

// An explicit instantiation creates the template's members for this provider here, static ones
// included, without any other code having to use them.
template struct RegisteredCheats<CheatsProvider>;

namespace {
// Goes round a ring of five locations, so the Colony leads back to the snow. A background outside
// the ring goes to StartLocation. Without a level or a background nothing happens.
void GoToNextLocation() {
  const auto level = LevelsManager::Instance()->CurrentLevel();
  const auto* background = level ? level->CurrentBackground() : nullptr;
  if (!background) return;
  using enum BackgroundType;
  static const std::map<BackgroundType, BackgroundType> kNext = {{SnowArcticLocation, IceArcticLocation},
                                                                 {IceArcticLocation, TundraLocation},
                                                                 {TundraLocation, MarioLocation},
                                                                 {MarioLocation, ColonyLocation},
                                                                 {ColonyLocation, SnowArcticLocation}};
  // The successor is looked up before the replacement, as the old background should not be read
  // after it. The iterator points into the static table and doesn't depend on that background.
  const auto next = kNext.find(background->Type());
  level->ReplaceBackground(next == kNext.end() ? StartLocation : next->second);
}
void CompleteAllMissions() {
  const auto missions = MissionsManager::Instance();
  // Held by value, so the loop walks a list of its own even if setting progress changes the
  // manager's.
  const auto current = missions->CurrentMissions();
  // Progress is a whole number while the needed value may have a fraction. Rounding up turns 2.5
  // into 3; a bare cast would give 2 and leave the mission short.
  for (const auto& mission : current)
    missions->SetMissionProgress(mission->Type(), static_cast<int>(std::ceil(mission->NeededValue())));
}
void LogLeaderboardInfo() {
  using Board = LeaderboardContainer;
  LogInfo("Leaderboard Info\nPosition - {}\nBefore - {}\nAfter - {}\nServer before - {}\nServer after - {}",
          Board::GUIPlayerPosition, Board::GUIBeforePlayerPositions, Board::GUIAfterPlayerPositions,
          Board::GUIReturnedBeforePlayerPositions, Board::GUIReturnedAfterPlayerPositions);
}
// Looks at the last opened popup only. The result is null when none is open, when the last is of
// another type, or when an update popup lies beneath another one.
ForceUpdatePopup* TopUpdatePopup() {
  return dynamic_cast<ForceUpdatePopup*>(GUIPopupManager::Instance()->GetLastOpenPopup().Get());
}
// Duplicates are allowed, so a caller that wants a single popup has to check for itself, as
// OpenUpdatePopup does.
void OpenPopup(GUIPopupType type) {
  GUIPopupManager::Instance()->ShowPopup(type, "debug", {.isDuplicationAllowed = true});
}
void OpenUpdatePopup(CurrentUpdateType type) {
  if (TopUpdatePopup()) return;
  OpenPopup(GUIPopupType::ForceUpdatePopup);
  // OpenPopup returns nothing, so the popup is looked up again. The check covers the case where
  // the one on top is not an update popup after all.
  if (auto* popup = TopUpdatePopup()) popup->ShowFor(type);
}
// The type is captured by value, because the action runs long after this function has returned.
CheatMethod OpensPopup(const char* name, GUIPopupType type) {
  return {name, [type] { OpenPopup(type); }, "Popups"};
}
CheatMethod OpensScreen(const char* name, GUIScreenType type) {
  return {name, [type] { GUIScreenManager::Instance()->HideCurrentAndShow(type, "debug"); }, "Screens"};
}
}  // namespace

CheatsProvider::CheatsProvider(Services& services)
    : cheatsService_(services.Get<ICheatsService>()),
      customAdvertisingManager_(services.Get<CustomAdvertisingManager>()),
      upgradableBitService_(services.Get<IUpgradableBitService>()),
      exchangeLotsData_(services.Get<ExchangeLotsData>()) {}

std::vector<CheatMethod> CheatsProvider::Switches() const {
  std::vector<CheatMethod> switches;
  // Adds a pair of entries, and the one labelled "Enable" comes first in either mode. With
  // isOffFirst the labels are swapped along with the order. For ADS, "Enable ADS" comes first and
  // calls Disable(NoAds); "Disable ADS" follows and calls Enable(NoAds). Without the flag, "Enable
  // Leaderboard" simply calls Enable(Leaderboard).
  const auto add = [&](const char* name, CheatType type, const char* category, bool isOffFirst = false) {
    const CheatMethod on{std::string(isOffFirst ? "Disable " : "Enable ") + name,
                         [cheats = &cheatsService_, type] { cheats->Enable(type); }, category};
    const CheatMethod off{std::string(isOffFirst ? "Enable " : "Disable ") + name,
                          [cheats = &cheatsService_, type] { cheats->Disable(type); }, category};
    switches.push_back(isOffFirst ? off : on);
    switches.push_back(isOffFirst ? on : off);
  };
  add("Amazing Kick", CheatType::IsAlwaysIdealKick, "Gameplay");
  add("Freeze Kick", CheatType::IsAlwaysFreeze, "Gameplay");
  add("Leaderboard", CheatType::Leaderboard, "Gameplay");
  add("ADS", CheatType::NoAds, "ADS", true);  // what is enabled there is their absence
  return switches;
}

std::vector<CheatMethod> CheatsProvider::OptionalCheats() {
  std::vector<CheatMethod> cheats = {
      {"Add Coins (1000000)", [] { StatisticsManager::Instance()->AddCoins(1'000'000, "cheat", "cheat"); }, "Wallet"},
      {"Add Gems (1000000)", [] { StatisticsManager::Instance()->AddGems(1'000'000, "cheat", "cheat"); }, "Wallet"},
      {"Remove dead characters",
       [] {
         // Outside a level there is nothing to delete, and the action does nothing.
         if (const auto level = LevelsManager::Instance()->CurrentLevel()) level->DeleteFlyingCharacters();
       },
       "Level"},
      {"BackLocation", GoToNextLocation, "Level"},
  };
  // Puts the eight switches between the wallet and level entries and the rest. They are moved out
  // of a temporary list that nobody else sees.
  std::ranges::move(Switches(), std::back_inserter(cheats));
  const CheatMethod others[] = {
      {"Show Video", [ads = &customAdvertisingManager_] { ads->ShowVideo([](bool) {}, "Default"); }, "ADS"},
      {"Show Interstitial", [ads = &customAdvertisingManager_] { ads->ShowInterstitial("Default", [] {}); }, "ADS"},
      {"Generate Missions", [] { MissionsManager::Instance()->GenerateNewMissions(); }, "Missions"},
      {"Complete All Missions", CompleteAllMissions, "Missions"},
      {"LogLeaderboardInfo", LogLeaderboardInfo, "Leaderboard"},
      {"Remove Day", [] { GiftManager::Instance()->RemoveDay(); }, "Daily Gift"},
      {"Reset Prefs", [] { CustomPrefs::DeleteAll(); }, "Player Data"},
      OpensPopup("Invite", GUIPopupType::Invite),
      OpensPopup("Likes", GUIPopupType::Like),
      OpensPopup("Comments", GUIPopupType::Comment),
      OpensPopup("RateUs", GUIPopupType::RateUs),
      {"ForceUpdate (Min)", [] { OpenUpdatePopup(CurrentUpdateType::Invalid); }, "Popups"},
      {"ForceUpdate (Rec)", [] { OpenUpdatePopup(CurrentUpdateType::RecommendedToUpdate); }, "Popups"},
      {"Hide ForceUpdate",
       [] {
         // The qualified name calls the base class's Hide without virtual dispatch, so an override
         // in ForceUpdatePopup would not run. A plain popup->Hide() could behave differently.
         if (auto* popup = TopUpdatePopup()) popup->GUIPopup::Hide();
       },
       "Popups"},
      OpensScreen("Daily Gift", GUIScreenType::DailyGift),
      OpensScreen("Roulette", GUIScreenType::Roulette),
      {"Reset Level", [bats = &upgradableBitService_] { bats->ResetLevel(); }, "Upgradable Bits"},
      {"Delete Save", [bats = &upgradableBitService_] { bats->DeleteSave(); }, "Upgradable Bits"},
      {"Delete Save Timers",
       [lots = &exchangeLotsData_] {
         // Both keys are deleted before Init is called, so that it finds neither of them.
         CustomPrefs::DeleteKey("ExchangeLotsDataKey");
         CustomPrefs::DeleteKey("ExchangeRewardLotsDataKey");
         lots->Init();  // else they run on until the menu is made anew
       },
       "Exchanger"}};
  std::ranges::copy(others, std::back_inserter(cheats));
  return cheats;
}

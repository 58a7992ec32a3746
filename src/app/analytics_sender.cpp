/*
 * Turns game events into analytics records. OnGamePreLoad triggers Init, which subscribes to
 * match, economy, menu and ad events; the handlers build JSON parameters and pass them to Send,
 * while coin and level milestones go to appsFlyer_ instead. A match keeps a record in the
 * preferences from its start to its finish, so one that was cut short is reported at the next
 * launch. The handlers also share a little memory, such as the last screen and the last popup
 * source, to drop repeats and fill in what later events lack.
 */
#include "app/analytics_sender.h"

#include "core/game_events.h"
#include "core/gui/gui_screen_manager.h"
#include "core/platform/network_reachability_handler.h"
#include "core/prefs/custom_prefs.h"
#include "core/util/strings.h"
#include "economy/bats/bit_service.h"
#include "economy/boosters/boosters_inventory.h"
#include "economy/record/statistics_manager.h"
#include "economy/upgrades/upgrade_manager.h"
#include "engine/platform/system_info.h"
#include "engine/scene/services.h"
#include "gameplay/game_manager.h"
#include "gameplay/level/levels_manager.h"
#include "meta/missions/mission.h"
#include "meta/rewards/zivazad_handler.h"
#include "services/analytics/apps_flyer_service.h"
#include "ui/offers/proposal_manager.h"

// The explicit instantiation emits the template's members for this class, static ones included,
// though nothing else here refers to them.
template struct Registered<AnalyticsSender>;

namespace {
// With another spelling, a record left by an earlier run would not be found.
constexpr auto kLevelStartKey = "analitics_level_start";  // stored so

// Starts from an explicit array, so no boosters gives [] and not null.
AnalyticsParameters NamesOf(const std::vector<BoosterType>& boosters) {
  auto names = AnalyticsParameters::array();
  for (const auto type : boosters) names.push_back(Lowered(NameOf(type)));
  return names;
}
// Null while there is no manager or no level. Callers use the pointer at once and don't keep it,
// as the level belongs to the manager.
const Level* CurrentLevel() {
  const auto levels = LevelsManager::InstanceIfExist();
  return levels ? levels->CurrentLevel().Get() : nullptr;
}
const char* ConnectionText() {
  const bool isOnline = NetworkReachabilityHandler::IsOnline();
  return isOnline ? "True" : "False";
}
}  // namespace

// Any of these may be missing. Init stops without analyticsSender_, and the other three are tested
// where they are used.
void AnalyticsSender::Construct(Services& services) {
  analyticsSender_ = services.Find<IAnalyticsSenderService>();
  appsFlyer_ = services.Find<AppsFlyerService>();
  bitService_ = services.Find<IBitService>();
  zivazadHandler_ = services.Find<ZivazadHandler>();
}
void AnalyticsSender::OnEnable() {
  Listen(GameEvents::OnGamePreLoad, &AnalyticsSender::Init);  // the managers are there
}

void AnalyticsSender::Init() {
  // A repeated event must not subscribe everything twice. The order of the test matters: without a
  // sender the flag is left alone, so a later event can still initialize. Past this line the
  // handlers use analyticsSender_ without a check.
  if (!analyticsSender_ || std::exchange(isInitialized_, true)) return;
  SendTechnicalStep("01_start_game");
  ListenToMatch();
  ListenToRecord();
  // Has to come before a new match starts, because OnLevelStart overwrites the same key.
  SendUnfinishedLevel();
  ListenToMenus();
  ListenToAds();
  ListenToBillboards();
}

// The event is handed to the service first; isPushed then asks it to send its buffer at once,
// which the match events use because the game may be closed soon after.
void AnalyticsSender::Send(const std::string& name, AnalyticsParameters parameters, bool isPushed) const {
  analyticsSender_->SendEvent(name, std::move(parameters), false, true);
  if (isPushed) analyticsSender_->SendBuffer();
}
// Only the presence of the key counts, not its value: first_start is 1 as long as it doesn't
// exist. The key is read here and not set, so several steps in one launch can all report 1.
void AnalyticsSender::SendTechnicalStep(const std::string& stepName) {
  const int isFirstStart = CustomPrefs::HasKey("analytic_no_first_play") ? 0 : 1;
  Send("technical", {{"step_name", stepName}, {"first_start", isFirstStart}}, true);
}
void AnalyticsSender::SendTechData() {
  const auto system = SystemInfo::Read();
  Send("tech_data", {{"ram", system.ram},
                     {"gpu_name", system.gpuName},
                     {"cpu_name", system.cpuName},
                     {"cpu_cores", system.cpuCores},
                     {"cpu_freq", system.cpuFrequency},
                     {"resolution", fmt::format("{}x{}", system.screenWidth, system.screenHeight)},
                     {"density", ShortestDouble(system.screenDensity)}});
}

// ---- the match ----
void AnalyticsSender::ListenToMatch() {
  Listen(CommonEvents::OnLevelStart, &AnalyticsSender::OnLevelStart);
  // The lambda drops the event's last argument, which isn't reported.
  Listen(CommonEvents::OnLevelFinish,
         [this](int seconds, LevelResult result, const std::string&) { OnLevelFinish(seconds, result); });
  Listen(CommonEvents::HitHappened, [this](const std::string& result, int distance) {
    Send("hit", {{"result", Lowered(result)}, {"distance", distance}});
  });
  // Milestones bypass Send and go only to appsFlyer_; without that service they are dropped.
  Listen(Level::MilestoneReached, [this](const std::string& milestone) {
    if (appsFlyer_) appsFlyer_->SendEvent(milestone);
  });
  Listen(CommonEvents::OnRateUs, [this](const std::string& reason, int result) {
    Send("rate_us", {{"show_reason", reason}, {"rate_result", result}});
  });
}
// Without the service the id is built from BitType::None, so the field is still there.
std::string AnalyticsSender::BatId() const {
  return "bit_" + NameOf(bitService_ ? bitService_->CurrentBitType() : BitType::None);
}
// Shared by the record stored at the start and the event sent at the finish, so both have the same
// basic fields. Result and time come from the caller, the rest from the live level, with NONE or 0
// when there is none.
AnalyticsParameters AnalyticsSender::LevelParameters(const std::string& result, int seconds) const {
  const Level* level = CurrentLevel();
  return {{"bat_id", BatId()},
          {"result", result},
          {"time", seconds},
          {"hit_power", NameOf(level ? level->KickType : BitKickType::NONE)},
          {"distance", level ? ShortestDouble(level->Distance()) : 0},
          {"max_combo", level ? level->ComboMax() : 0}};
}
void AnalyticsSender::OnLevelStart() {
  const auto boosters = BoostersInventory::Instance();
  const bool areAvailable = boosters && boosters->IsBoostersAvailable();
  Send("level_start",
       {{"bat_id", BatId()},
        {"boosters", areAvailable ? NamesOf(boosters->GetActiveBoosterTypes()) : AnalyticsParameters::array()}},
       true);
  // Opens the match for OnLevelFinish, which accepts one finish per start.
  levelStarted_ = true;
  // Written in advance as a match that was left after 0 seconds. If the program ends before the
  // finish, this is what SendUnfinishedLevel reports at the next launch, so distance and combo are
  // those of the start.
  CustomPrefs::SetString(kLevelStartKey, LevelParameters("leave", 0).dump(), true);
}
void AnalyticsSender::OnLevelFinish(int seconds, LevelResult result) {
  // A finish without a start, or a second one for the same match, is ignored. The exchange closes
  // the match in the same step.
  if (!std::exchange(levelStarted_, false)) return;
  auto parameters = LevelParameters(result == LevelResult::Complete ? "win"
                                    : result == LevelResult::Fail   ? "lose"
                                                                    : "leave",
                                    seconds);
  // False, not missing, when there is no handler.
  parameters["zivazad"] = zivazadHandler_ && zivazadHandler_->IsNeedShowZivazadWindow;
  const auto boosters = BoostersInventory::Instance();
  const bool areAvailable = boosters && boosters->IsBoostersAvailable();
  // All four keys are written even when boosters aren't available, with 0 then, so the event keeps
  // the same fields in every match.
  for (const auto type : {BoosterType::Bomb, BoosterType::Magnet, BoosterType::Spring, BoosterType::Shield})
    parameters[Lowered(NameOf(type))] = areAvailable ? boosters->GetBoosterUsage(type) : 0;
  // Lists the boosters activated during the match, while level_start lists those active at that
  // moment.
  parameters["boosters"] = areAvailable ? NamesOf(boosters->ActivatedBoosters()) : AnalyticsParameters::array();
  Send("level_finish", std::move(parameters), true);
  // An empty record means that no match is open. Without this the next launch would report the
  // finished match again as left.
  CustomPrefs::SetString(kLevelStartKey, "", true);
}
void AnalyticsSender::SendUnfinishedLevel() const {
  const auto stored = CustomPrefs::GetString(kLevelStartKey);
  if (stored.empty()) return;
  auto parameters = TryParseJson<AnalyticsParameters>(stored);
  // Only an object can serve as event parameters, so any other stored text goes to the log.
  if (parameters.is_object())
    Send("level_finish", std::move(parameters), true);
  else
    LogWarning("the record {} holds no match: {}", kLevelStartKey, stored);
  // Cleared in both cases, so an unreadable record doesn't come back at every launch.
  CustomPrefs::SetString(kLevelStartKey, "", true);
}

// ---- what the player has ----
void AnalyticsSender::ListenToRecord() {
  Listen(StatisticsManager::OnSoftChangeAnalytic,
         [this](const std::string& category, const std::string& itemId, int value) {
           // A change without an item is not reported, and returning here also keeps the skipped
           // money for the next change that is.
           if (itemId.empty()) return;
           Send("soft_currency", {{"category", category},
                                  {"item_id", itemId},
                                  {"value", value},
                                  {"skipped_money", CustomPrefs::GetInt(ProposalManager::SkippedMoneyForEventKey)}});
           // The skipped sum is reported once: if 300 was stored, this event carries 300 and the
           // next one 0, unless more is skipped in between.
           CustomPrefs::SetInt(ProposalManager::SkippedMoneyForEventKey, 0);
         });
  Listen(StatisticsManager::OnHardChangeAnalytic,
         [this](const std::string& category, const std::string& itemId, int value) {
           Send("hard_currency", {{"category", category}, {"item_id", itemId}, {"value", value}});
         });
  // Spending can't reach a milestone, so only growth is checked.
  Listen(StatisticsManager::OnCoinsChanged, [this](float coins, bool hasGrown) {
    if (hasGrown) SendCoinMilestones(coins);
  });
  Listen(StatisticsManager::OnUserProperty,
         [this](const std::string& name, const std::string& value) { analyticsSender_->SetUserProperty(name, value); });
  Listen(UpgradeManager::AnalyticUpgradeSend, [this](UpgradeInfo& upgrade, const std::string& reason, float price) {
    Send("upgrade", {{"upgrade_id", Lowered(NameOf(upgrade.Type()))},
                     {"level", upgrade.Level()},
                     {"reason", reason},
                     {"value", static_cast<int>(price)}});
  });
  // This event belongs to the service object, unlike the static ones around it, so there is
  // nothing to listen to without it. The handler relies on this test and doesn't repeat it.
  if (bitService_)
    Listen(bitService_->OnBitChangeAnalytic, [this](const BitInfo& bit, const std::string& reason) {
      Send("customize",
           {{"item_id", NameOf(bit.type)}, {"reason", reason}, {"value", bitService_->GetBitPrice(bit.type).Price}});
    });
  Listen(BoostersInventory::BoosterActionHappened,
         [this](BoosterType type, BoosterAction action, const std::string& placement,
                const BoostersInventory::BoosterPrice* price) {
           using enum BoosterAction;
           // Only these three actions have to do with a flight. For the others, or without a
           // level, the distance is sent as -1.
           const Level* level = action == Activate || action == Use || action == Deactivate ? CurrentLevel() : nullptr;
           // The category is "free" for Get, the name of the currency for Purchase and "nan" for
           // the rest. A purchase without a price gives JSON null, and its value becomes -1.
           // Distance and value are sent as text.
           AnalyticsParameters category = action == Get ? "free" : "nan";
           if (action == Purchase) category = price ? AnalyticsParameters(NameOf(price->Currency)) : nullptr;
           Send("booster", {{"action", Lowered(NameOf(action))},
                            {"source", placement},
                            {"booster_id", Lowered(NameOf(type))},
                            {"distance", fmt::format("{}", level ? level->Distance() : -1)},
                            {"category", category},
                            {"value", std::to_string(price ? price->Value : -1)}});
         });
  Listen(GameEvents::OnExchange, [this](const std::string& source, const std::string& spent, const std::string& got) {
    Send("exchange", {{"source", source}, {"soft_spent", spent}, {"hard_received", got}});
  });
  // The reward is one text made of the amount, an underscore and the name of the reward type.
  Listen(GameEvents::OnDailyAction, [this](const MissionBase& mission, const std::string& action) {
    Send("daily_mission", {{"mission_id", NameOf(mission.Type())},
                           {"action", action},
                           {"reward", fmt::format("{}_{}", mission.RewardValue(), NameOf(mission.RewardType()))}});
  });
}
void AnalyticsSender::SendCoinMilestones(float coins) const {
  // Leaving before the loop keeps the flags unset, so a launch without the service doesn't use up
  // a milestone.
  if (!appsFlyer_) return;
  const auto record = StatisticsManager::Instance();
  // The tuples hold pointers to the flags in the record, so setting one below lasts beyond the
  // loop and each milestone is sent once. A jump from 1500 to 3200 coins sends 2k_coins and
  // 3k_coins and leaves 4k_coins for later.
  for (const auto& [threshold, isSent, name] : {std::tuple{2000, &record->Is2kCoinsEventSent, "2k_coins"},
                                                std::tuple{3000, &record->Is3kCoinsEventSent, "3k_coins"},
                                                std::tuple{4000, &record->Is4kCoinsEventSent, "4k_coins"}}) {
    if (coins < static_cast<float>(threshold) || *isSent) continue;
    appsFlyer_->SendEvent(name);
    *isSent = true;
  }
}

// ---- screens, popups and what is done there ----
void AnalyticsSender::ListenToMenus() {
  Listen(GameEvents::OnTechniacalStepAction, &AnalyticsSender::SendTechnicalStep);
  Listen(GameEvents::SendTechDataRequested, &AnalyticsSender::SendTechData);
  Listen(GameEvents::OnLeaderBoardShown, [this](int seconds, const std::string& loadState) {
    Send("leaderboard",
         {{"global_league_place", StatisticsManager::Instance()->LeaderboardWorldPosition.Get()},
          {"time", seconds},
          {"result", loadState}},
         true);
  });
  Listen(GameEvents::OnResultShown, [this](const std::string& result, int coins) {
    Send("result_window", {{"result", result}, {"soft_reward", coins}}, true);
  });
  Listen(GameEvents::OnNarrativeAction, [this](const std::string& id, const std::string& action) {
    Send("narrative", {{"narrative_id", id}, {"action", action}}, true);
  });
  Listen(GameEvents::OnSettingsAction, [this](const std::string& action) {
    Send("settings", {{"action_name", action}});
  });
  Listen(GameEvents::OnForceUpdatePopup,
         [this](const std::string& action, bool isForced, const std::string& minimum, const std::string& recommended) {
           Send("update_pop_up",
                {{"action", action}, {"forcibly", isForced}, {"min_build", minimum}, {"rec_build", recommended}});
         });
  Listen(GUIScreenManager::onScreenShow, &AnalyticsSender::OnScreenShow);
  Listen(GUIPopup::PopupShowed, [this](GUIPopupType type, const std::string& reason, const std::string& source) {
    // The event for closing brings no source, so the one from showing is kept for SendPopup to
    // add. It must be set before the call below, which reads it.
    lastPopupSource_ = source;
    SendPopup(type, reason, "show");
  });
  Listen(GUIPopup::PopupClosed, &AnalyticsSender::SendPopup);
}
void AnalyticsSender::OnScreenShow(GUIScreenType type, const std::string& reason) {
  // Loading is skipped before the last screen is remembered, so Menu, Loading, Menu with the same
  // reason counts as one opening. The same screen with another reason is reported again.
  if (type == GUIScreenType::Loading || (type == lastScreenOpened_ && reason == lastShowReason_)) return;
  lastScreenOpened_ = type;
  lastShowReason_ = reason;
  Send("open_window", {{"window_id", Lowered(NameOf(type))}, {"reason", reason}});
}
// Serves both showing and closing: the result is "show" in the first case and comes from the event
// in the second.
void AnalyticsSender::SendPopup(GUIPopupType type, const std::string& reason, const std::string& result) {
  Send("pop_up",
       {{"pop_up_id", "popup_" + NameOf(type)},
        {"show_reason", reason},
        {"result", result},
        {"source", lastPopupSource_}},
       true);
}

// ---- ads ----
void AnalyticsSender::ListenToAds() {
  // This event brings loose values, so they are packed into the same structure that the other ad
  // events carry, with no extra data. The type is lowered here, while the others pass theirs
  // unchanged.
  Listen(CommonEvents::SendVideoAdsAvailable,
         [this](const std::string& type, const std::string& placement, const std::string& result, bool connection) {
           SendAd("video_ads_available", {Lowered(type), placement, result, connection, {}});
         });
  Listen(CommonEvents::OnVideoAdsAvailable,
         [this](const ADSAnalyticsInfo& info) { SendAd("video_ads_available", info); });
  Listen(CommonEvents::OnVideoAdsStarted, [this](const ADSAnalyticsInfo& info) { SendAd("video_ads_started", info); });
  Listen(CommonEvents::OnVideoAdsWatch, [this](const ADSAnalyticsInfo& info) { SendAd("video_ads_watch", info); });
}
void AnalyticsSender::SendAd(const std::string& name, const ADSAnalyticsInfo& info) const {
  AnalyticsParameters parameters{{"ad_type", info.adType},
                                 {"placement", info.placement},
                                 {"result", info.result},
                                 {"connection", info.connection}};
  // Copied only if the ad brought them, so absent details are left out of the event and not sent
  // as null.
  for (const char* key : {"network", "creo_id", "revenue"})
    if (info.data.contains(key)) parameters[key] = info.data[key];
  Send(name, std::move(parameters));
}

void AnalyticsSender::ListenToBillboards() {
  using Events = AdvertisingPlacementEvents;
  // Loading and failing share one event name; the result field tells them apart.
  const auto sendLoad = [this](const GadsmePlacementAdInfo& info) {
    SendBillboard("gadsme_ads_load", info, {{"result", info.Result}});
  };
  Listen(Events::ContentLoadedEvent, sendLoad);
  Listen(Events::ContentFailedEvent, sendLoad);
  // Pointers let Listen reach the original events and not copies. Each handler copies the pointer
  // to its name, which stays valid after the loop because it refers to a string literal.
  for (const auto& [event, name] : {std::pair{&Events::ContentVisibleEvent, "gadsme_ads_visible"},
                                    std::pair{&Events::ContentViewableEvent, "gadsme_ads_viewable"},
                                    std::pair{&Events::ContentClickedEvent, "gadsme_ads_click"}})
    Listen(*event, [this, name = name](const GadsmePlacementAdInfo& info) { SendBillboard(name, info); });
  Listen(Events::ImpressionEvent, &AnalyticsSender::SendImpression);
}
void AnalyticsSender::SendBillboard(const std::string& name, const GadsmePlacementAdInfo& info,
                                    AnalyticsParameters more) const {
  AnalyticsParameters parameters{{"placement_name", info.PlacementName},
                                 {"placement_id", info.PlacementId},
                                 {"format", info.Format},
                                 {"line_item_type", info.LineItemType}};
  // update needs an object, so a null value, meaning nothing to add, is skipped. A key that occurs
  // in both takes its value from more.
  if (!more.is_null()) parameters.update(more);
  Send(name, std::move(parameters), true);
}
// Formats outside the three known ones are sent as "unknown". The revenue is rounded to nine
// decimals, so 0.0012345678912 becomes 0.001234568.
void AnalyticsSender::SendImpression(const GadsmePlacementAdImpressionInfo& info) {
  constexpr double kAccuracy = 1e9;
  const auto& ad = info.ImpressionData;
  const auto format = Lowered(ad.adFormat);
  const bool isKnown = format == "audio" || format == "video" || format == "banner";
  Send("gadsme_ads_impression", {{"format", info.Format},
                                 {"ad_type", isKnown ? format : "unknown"},
                                 {"placement_name", info.PlacementName},
                                 {"connection", ConnectionText()},
                                 {"placement_id", info.PlacementId},
                                 {"currency", ad.currency},
                                 {"revenue", std::nearbyint(ad.netRevenue * kAccuracy) / kAccuracy},
                                 {"line_item_type", ad.lineItemType},
                                 {"country_code", ad.countryCode}});
  // The same impression also counts as a watched ad, so it joins the events from SendAd under the
  // same name. The push comes here, after both events have been handed over.
  Send("video_ads_watch",
       {{"ad_type", "gadsme"},
        {"placement", info.PlacementName},
        {"result", "watched"},
        {"connection", ConnectionText()}},
       true);
}

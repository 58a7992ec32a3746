/*
 * Checks how AnalyticsSender turns the game's events into analytics lines. Most tests replace the
 * sending service with Journal, raise an event and compare the exact text written down, including
 * its parameter order and whether it was flushed at once. A second fixture adds bats and an
 * attribution service for events that need them. The last test uses the real service instead and
 * reads the preferences file, to see what would survive if the game stopped at that moment.
 */
#include "app/analytics_sender.h"

#include "core/game_events.h"
#include "core/gui/gui_screen_manager.h"
#include "core/platform/network_reachability_handler.h"
#include "core/prefs/custom_prefs.h"
#include "economy/boosters/boosters_inventory.h"
#include "economy/record/statistics_manager.h"
#include "economy/upgrades/upgrade_manager.h"
#include "engine/platform/preferences.h"
#include "engine/scene/services.h"
#include "gameplay/level/level.h"
#include "meta/missions/mission.h"
#include "services/analytics/analytics_implementors.h"
#include "services/analytics/apps_flyer_service.h"
#include "services/analytics/local_data_services.h"
#include "tests/support/bats.h"

namespace {
// Writes down the events; "!" after one that is to leave at once.
struct Journal : IAnalyticsSenderService {
  std::vector<std::string> lines;
  // Consent counts as given and settled, so nothing is held back for want of an answer.
  bool HasUserConsent() const override { return true; }
  bool IsUserConsentResolved() const override { return true; }
  // Builds one line from the name and the parameters as JSON, in the order in which they were
  // added. Events sent without the global parameters get " without progress" at the end, so an
  // unexpected change of that flag breaks the comparison.
  void SendEvent(const std::string& name, AnalyticsParameters parameters, bool, bool hasGlobals) override {
    lines.push_back(name + " " + parameters.dump() + (hasGlobals ? "" : " without progress"));
  }
  void AddImplementor(AnalyticsServiceType, IAnalyticsImplementor&) override {}
  // Goes into the same list as the events, so a test sees both in the order they came.
  void SetUserProperty(const std::string& name, const std::string& value) override {
    lines.push_back("property " + name + " " + value);
  }
  void Register(IAnalyticsEventSender&) override {}
  // Marks the newest line, so at least one must have been written since the list was last cleared.
  void SendBuffer() override { lines.back() += "!"; }
  void ResolveUserConsent(bool) override {}
};

class AnalyticsSenderTest : public testing::Test {
 protected:
  AnalyticsSenderTest() {
    // This is where "connection":true in the expected advertising events comes from.
    NetworkReachabilityHandler::Instance().isReachable = [] { return true; };
    // The service is registered before the sender is added, so the sender can find it from the
    // start.
    services_.Set<Journal, IAnalyticsSenderService>(journal_);
    world_.Root().AddChild("Analytics").Add<AnalyticsSender>();
  }
  // Clears the journal first, so the result holds only what this one action caused. It returns a
  // copy, which the next call doesn't touch.
  std::vector<std::string> Told(const std::function<void()>& happen) {
    journal_.lines.clear();
    happen();
    return journal_.lines;
  }
  // The order of these members matters: the world, with the sender in it, is destroyed first,
  // while the services and the journal it uses still exist.
  Journal journal_;
  Services services_;
  World world_{services_};
};

// One row of the catalogue: an action and the exact lines it must cause. An empty list means that
// nothing may be told.
struct Source {
  std::function<void()> happen;
  std::vector<std::string> told;
};

TEST_F(AnalyticsSenderTest, TellsTheWholeCatalogue) {
  // Stored before anything is raised; the soft currency row below expects this 7 in its first
  // line.
  CustomPrefs::SetInt("skipped_money_for_soft_currency_change_event", 7);
  EXPECT_EQ(Told([] { GameEvents::OnGamePreLoad.Raise(); }),
            std::vector<std::string>{R"(technical {"step_name":"01_start_game","first_start":1}!)"});
  auto& mission = world_.Root().AddChild("mission").Add<MissionBase>();
  JsonSource source;
  // Fills the component through its field table, as an asset would be read. The dynamic_cast to
  // void* gives the address of the complete object, whichever base the reference names.
  ReadText(R"({"missionType": "Marathon", "missionRewardType": "Gem", "rewardValue": 100})",
           dynamic_cast<void*>(&mission), mission.GetType().fields, source);
  auto& upgrade = world_.Root().AddChild("upgrade").Add<UpgradeInfo>();
  ReadText(R"({"upgradeType": "BeatForce"})", dynamic_cast<void*>(&upgrade), upgrade.GetType().fields, source);
  // With a price, a booster event tells its currency and amount, here Coins and 100; the row that
  // passes nullptr gets "nan" and "-1" instead.
  const BoostersInventory::BoosterPrice price{CurrencyType::Coins, 100};
  // The extra parameters at the end are appended to the event after the fixed ones, as the
  // video_ads_watch row shows.
  const ADSAnalyticsInfo ad{
      "rewarded", "Chest", "watched", true, {{"network", "n"}, {"creo_id", "c"}, {"revenue", 0.5}}};
  const GadsmePlacementAdInfo board{"road", "id", "6x5", "direct"};
  using enum BoosterAction;
  // The rows run in order on the same sender, so some depend on those before them. The first
  // finish comes before a start and tells nothing; after the start, the same call with Exit is
  // told as "leave" with its time of 3. A new row placed between such a pair can change what the
  // later one tells. Values are also reshaped on the way: the 99.9 coins of the upgrade are told
  // as 99, and "Seal" becomes "seal".
  const Source sources[] = {
      {[] { GameEvents::OnTechniacalStepAction.Raise("02_load_screen"); },
       {R"(technical {"step_name":"02_load_screen","first_start":1}!)"}},
      {[] { CommonEvents::SendLevelFinish(3, LevelResult::Complete, "NORMAL"); }, {}},
      {[] { CommonEvents::SendLevelStart(); }, {R"(level_start {"bat_id":"bit_None","boosters":[]}!)"}},
      {[] { CommonEvents::SendLevelFinish(3, LevelResult::Exit, "NORMAL"); },
       {R"(level_finish {"bat_id":"bit_None","result":"leave","time":3,"hit_power":"NONE","distance":0.0,"max_combo":0,)"
        R"("zivazad":false,"bomb":0,"magnet":0,"spring":0,"shield":0,"boosters":[]}!)"}},
      {[] { CommonEvents::SendHit("Seal", 12); }, {R"(hit {"result":"seal","distance":12})"}},
      {[] { CommonEvents::SendRateUs("click", 4); }, {R"(rate_us {"show_reason":"click","rate_result":4})"}},
      {[] {
         // The change without an item tells nothing. The next one, -5, carries the stored 7 as
         // skipped money, and the one after it carries 0, so the stored amount is told once.
         StatisticsManager::OnSoftChangeAnalytic.Raise("c", "", 1);
         StatisticsManager::OnSoftChangeAnalytic.Raise("c", "i", -5);
         StatisticsManager::OnSoftChangeAnalytic.Raise("c", "i", 6);
       },
       {R"(soft_currency {"category":"c","item_id":"i","value":-5,"skipped_money":7})",
        R"(soft_currency {"category":"c","item_id":"i","value":6,"skipped_money":0})"}},
      {[] { StatisticsManager::OnHardChangeAnalytic.Raise("c", "i", 2); },
       {R"(hard_currency {"category":"c","item_id":"i","value":2})"}},
      {[] { StatisticsManager::OnUserProperty.Raise("matches_count", "5"); }, {"property matches_count 5"}},
      {[&] { UpgradeManager::AnalyticUpgradeSend.Raise(upgrade, "coins", 99.9f); },
       {fmt::format(R"(upgrade {{"upgrade_id":"beatforce","level":{},"reason":"coins","value":99}})",
                    upgrade.Level())}},
      {[&] { BoostersInventory::BoosterActionHappened.Raise(BoosterType::Bomb, Purchase, "menu", &price); },
       {R"(booster {"action":"purchase","source":"menu","booster_id":"bomb","distance":"-1","category":"Coins","value":"100"})"}},
      {[] { BoostersInventory::BoosterActionHappened.Raise(BoosterType::Bomb, Unlock, "level", nullptr); },
       {R"(booster {"action":"unlock","source":"level","booster_id":"bomb","distance":"-1","category":"nan","value":"-1"})"}},
      {[] { GameEvents::OnExchange.Raise("main_screen", "100", "5"); },
       {R"(exchange {"source":"main_screen","soft_spent":"100","hard_received":"5"})"}},
      {[&] { GameEvents::OnDailyAction.Raise(mission, "claimed"); },
       {R"(daily_mission {"mission_id":"Marathon","action":"claimed","reward":"100_Gem"})"}},
      {[] { GameEvents::OnLeaderBoardShown.Raise(9, "error"); },
       {R"(leaderboard {"global_league_place":2147483647,"time":9,"result":"error"}!)"}},
      {[] { GameEvents::OnResultShown.Raise("close", 40); }, {R"(result_window {"result":"close","soft_reward":40}!)"}},
      {[] { GameEvents::OnNarrativeAction.Raise("BeginHistory", "watch"); },
       {R"(narrative {"narrative_id":"BeginHistory","action":"watch"}!)"}},
      {[] { GameEvents::OnSettingsAction.Raise("music_on"); }, {R"(settings {"action_name":"music_on"})"}},
      {[] { GameEvents::OnForceUpdatePopup.Raise("show", true, "1.0", "2.0"); },
       {R"(update_pop_up {"action":"show","forcibly":true,"min_build":"1.0","rec_build":"2.0"})"}},
      {[] {
         // Four shows make two lines: the loading screen is left out, the repeated menu with
         // reason "a" is told once, and the menu with the new reason "b" is told again.
         for (const auto& [type, reason] : {std::pair{GUIScreenType::Loading, "a"},
                                            {GUIScreenType::Menu, "a"},
                                            {GUIScreenType::Menu, "a"},
                                            {GUIScreenType::Menu, "b"}})
           GUIScreenManager::onScreenShow.Raise(type, reason);
       },
       {R"(open_window {"window_id":"menu","reason":"a"})", R"(open_window {"window_id":"menu","reason":"b"})"}},
      {[] {
         // The closing event brings no source of its own, so its line repeats the "s" of the popup
         // shown before, although that was a popup of another type.
         GUIPopup::PopupShowed.Raise(GUIPopupType::RateUs, "r", "s");
         GUIPopup::PopupClosed.Raise(GUIPopupType::Bit, "q", "close");
       },
       {R"(pop_up {"pop_up_id":"popup_RateUs","show_reason":"r","result":"show","source":"s"}!)",
        R"(pop_up {"pop_up_id":"popup_Bit","show_reason":"q","result":"close","source":"s"}!)"}},
      {[] { CommonEvents::SendVideoAdsAvailable.Raise("Interstitial", "p", "success", true); },
       {R"(video_ads_available {"ad_type":"interstitial","placement":"p","result":"success","connection":true})"}},
      {[&] { CommonEvents::OnVideoAdsWatch.Raise(ad); },
       {R"(video_ads_watch {"ad_type":"rewarded","placement":"Chest","result":"watched","connection":true,)"
        R"("network":"n","creo_id":"c","revenue":0.5})"}},
      {[] { CommonEvents::SendAdAvailabilityCheck(AdModule::RewardedVideo, true, "Chest"); },
       {R"(video_ads_available {"ad_type":"rewarded","placement":"Chest","result":"success","connection":true})"}},
      {[] { CommonEvents::SendAdShow(AdModule::RewardedVideo, AdActionResultType::Error, "Chest", {}); },
       {R"(video_ads_started {"ad_type":"rewarded","placement":"Chest","result":"fail","connection":true})"}},
      {[&] { AdvertisingPlacementEvents::ContentLoadedEvent.Raise(board); },
       {R"(gadsme_ads_load {"placement_name":"road","placement_id":"id","format":"6x5","line_item_type":"direct","result":true}!)"}},
      {[&] { AdvertisingPlacementEvents::ContentClickedEvent.Raise(board); },
       {R"(gadsme_ads_click {"placement_name":"road","placement_id":"id","format":"6x5","line_item_type":"direct"}!)"}},
      {[] {
         // One impression makes two lines: its own, with the revenue cut from 0.12345678949 to
         // nine decimals, and a general video_ads_watch, which is the one that flushes. Both tell
         // the connection as the text "True" and not as a boolean.
         AdvertisingPlacementEvents::ImpressionEvent.Raise(
             {"road", "id", "6x5", {"FI", "USD", "direct", "Video", 0.12345678949}});
       },
       {R"(gadsme_ads_impression {"format":"6x5","ad_type":"video","placement_name":"road","connection":"True",)"
        R"("placement_id":"id","currency":"USD","revenue":0.123456789,"line_item_type":"direct","country_code":"FI"})",
        R"(video_ads_watch {"ad_type":"gadsme","placement":"road","result":"watched","connection":"True"}!)"}},
  };
  // Whole lists are compared, so a surplus line fails a row just as a missing or different one
  // does.
  for (const auto& [happen, told] : sources) EXPECT_EQ(Told(happen), told);
}

// A player with bats, and the service that asks where he came from.
class OwnershipAnalyticsTest : public AnalyticsSenderTest, protected WithBats {
 protected:
  // Keeps only the names, each followed by a space; the parameters are ignored.
  struct Attribution : LocalAttributionSdk {
    void SendEvent(const std::string& name, const std::map<std::string, std::string>&) override { told += name + " "; }
    std::string told;
  };
  OwnershipAnalyticsTest() {
    // The bats are initialized before the sender is added and the start is raised, so they are
    // ready when it looks for them.
    Detach(provider_.Initialize());
    Detach(bats_.Initialize());
    // Ownership goes to DataServices; the raw pointer kept here is only for reading, and holds as
    // long as that service isn't replaced.
    auto attribution = std::make_unique<Attribution>();
    attribution_ = attribution.get();
    DataServices::attribution = std::move(attribution);
    owned_.Set<Journal, IAnalyticsSenderService>(journal_);
    owned_.Set<PurchasableBitService, IBitService>(bats_);
    owned_.Set<AppsFlyerService>(appsFlyer_);
    // A second sender beside the one of the base fixture. Its services also include the bats and
    // AppsFlyer, and both senders write to the same journal.
    home_.Root().AddChild("Analytics").Add<AnalyticsSender>();
    GameEvents::OnGamePreLoad.Raise();
  }
  Attribution* attribution_;
  AppsFlyerService appsFlyer_{AppsFlyerConfig::Instance()};
  Services owned_;
  World home_{owned_};
};

TEST_F(OwnershipAnalyticsTest, TellsOfBatsAndMilestones) {
  // The price is looked up and not written out, so a change of the bat's price doesn't break the
  // test.
  EXPECT_EQ(Told([&] { bats_.SendAnalyticChangeBit(BitType::Pan, "chosen"); }),
            std::vector<std::string>{R"(customize {"item_id":"Pan","reason":"chosen","value":)" +
                                     std::to_string(bats_.GetBitPrice(BitType::Pan).Price) + "}"});

  const auto record = StatisticsManager::Instance();
  // The coins add up to 1500, 4200 and 4300. The first sum reaches no mark that is told, the
  // second passes 2000, 3000 and 4000 in one go and must tell all three, and the last adds none.
  for (const float coins : {1500, 2700, 100}) record->AddCoins(coins, "", "");
  Level::MilestoneReached.Raise("complete_level_5");
  EXPECT_EQ(attribution_->told, "2k_coins 3k_coins 4k_coins complete_level_5 ");
}

TEST_F(AnalyticsSenderTest, AMatchCutOffIsToldAtTheNextStart) {
  GameEvents::OnGamePreLoad.Raise();
  CommonEvents::SendLevelStart();
  // Stands in for a restart: a fresh sender hears the start event and finds what the earlier one
  // stored.
  const auto start = [this] {
    world_.Root().AddChild("next start").Add<AnalyticsSender>();
    GameEvents::OnGamePreLoad.Raise();
  };
  // The second line, after the one for the start itself. The match has no known end, so it is told
  // as left, with time 0 and without the booster fields.
  EXPECT_EQ(
      Told(start).at(1),
      R"(level_finish {"bat_id":"bit_None","result":"leave","time":0,"hit_power":"NONE","distance":0.0,"max_combo":0}!)");
  // One line is left: the first restart used up the record, so the match isn't told twice.
  EXPECT_EQ(Told(start).size(), 1);
  // A record that can't be read is passed over, and the start is told as usual.
  CustomPrefs::SetString("analitics_level_start", "nonsense");
  EXPECT_EQ(Told(start).size(), 1);
}

// What the next start would find if the game were killed now.
TEST(AnalyticsOnDisk, EachWriteHoldsTheEndOfAMatchOrTheRecordOfItsBeginning) {
  // Adds no global parameters, so the real service can run without the game's progress.
  struct NoGlobals : IGlobalParametersCollector {
    void CollectParameters(AnalyticsParameters&) override {}
  } noGlobals;
  // No test server listens here, so the events remain in the waiting list that is read below.
  DataServicesSettings::Instance().eventsAddress = "http://127.0.0.1:1";
  AppMetricaService wrapper({.ApiKey = "key", .IsDataSendingEnabledOnStart = true});
  AppMetricaServiceImplementor implementor(wrapper);
  AnalyticsAggregator aggregator;
  AnalyticsSenderService service(aggregator, noGlobals);
  implementor.Initialize("player");
  service.AddImplementor(AnalyticsServiceType::AppMetrica, implementor);
  // Consent is given before the sender is added, so the events below aren't withheld for lack of
  // it.
  aggregator.SetHasUserConsent(true);
  Services services;
  services.Set<AnalyticsSenderService, IAnalyticsSenderService>(service);
  World world(services);
  world.Root().AddChild("Analytics").Add<AnalyticsSender>();
  GameEvents::OnGamePreLoad.Raise();

  // Opens the file anew each time, so it sees only what has been written and not what the game
  // still holds in memory. The text ends with "and a match" while the record of a started match is
  // stored.
  const auto onDisk = [] {
    const Preferences disk(Files::DataFolder() / "preferences.json");
    std::string names;
    for (const auto& event : nlohmann::json::parse(disk.GetString("analytics_waiting_analytics")))
      names += event["name"].get<std::string>() + " ";
    return names + (disk.GetString("analitics_level_start").empty() ? "" : "and a match");
  };
  CommonEvents::SendLevelStart();
  EXPECT_EQ(onDisk(), "technical level_start and a match");
  CommonEvents::SendHit("Seal", 12);
  GUIPopup::PopupShowed.Raise(GUIPopupType::RateUs, "", "");
  world.Step();
  EXPECT_EQ(onDisk(), "technical level_start and a match") << "a flight isn't held up by writing";
  // The finish writes out the hit and the popup held back during the flight, and the match record
  // is gone in that same state. A game stopped here would therefore not tell the match a second
  // time as left.
  CommonEvents::SendLevelFinish(3, LevelResult::Complete, "NORMAL");
  EXPECT_EQ(onDisk(), "technical level_start hit pop_up level_finish ");
}
}  // namespace

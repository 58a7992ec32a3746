/*
 * Tests the two services that hand out bats: one sells them singly for gems, the other moves the
 * player along a track of priced upgrades. Both take the catalogue from the provider, prices and
 * bonuses from remote values, and the player's progress from the preferences. Those sources have
 * to be filled before Initialize, which works from them. A second service built on the same stores
 * plays the part of the next start. The popup tests go on to what the player reads and presses.
 */
#include "economy/bats/purchasable_bit_service.h"

#include "economy/ads/custom_advertising_manager.h"
#include "economy/ads/in_game_ab_test_data.h"
#include "economy/bats/upgradable_bit_service.h"
#include "economy/record/statistics_manager.h"
#include "engine/animation/skeleton.h"
#include "engine/scene/services.h"
#include "services/remote_config/remote_config_service.h"
#include "tests/support/bats.h"
#include "ui/popups/bits_choosing_popup.h"

namespace {
class BatsTest : public testing::Test, protected WithBats {
 protected:
  // Only the provider is initialised here. bats_ waits for Begin, so that a test can put
  // preferences and remote values in place first.
  BatsTest() {
    Detach(provider_.Initialize());
    services_.Set<IPurchasableBitService>(bats_);
  }
  void Begin(std::map<std::string, std::string> remoteValues = {}) {
    remote_.UpdateValues(std::move(remoteValues));
    Detach(bats_.Initialize());
  }
  static void Earn(float gems) { StatisticsManager::Instance()->AddGems(gems, "", "test"); }
  static float Gems() { return StatisticsManager::Instance()->Gems(); }

  Services services_;
  World world_{services_};
};

TEST_F(BatsTest, ABatIsPaidOnceAndStaysWithThePlayer) {
  // Pan is listed twice and the first entry counts: at a price of 1, the 199 gems below would
  // already buy it.
  Begin({{"BatPriceConfigs", R"([{"type": 4, "price": 200}, {"type": 4, "price": 1}])"}});
  std::string told;
  const auto heard = bats_.OnBitChangeAnalytic.Subscribe(
      [&](const BitInfo& bit, const std::string& reason) { told += NameOf(bit.type) + " " + reason + " "; });
  // The default bat is owned and stored from the first start on.
  EXPECT_EQ(CustomPrefs::GetString("received_bit_types"), "[1]");
  Earn(199);
  bats_.BoughtBitWithGems(BitType::Pan, {});
  EXPECT_FALSE(bats_.IsBitAvailable(BitType::Pan));
  Earn(51);
  bats_.BoughtBitWithGems(BitType::Pan, {});
  // 199 + 51 are 250, and the first call took 200. This one finds the bat owned, so it takes
  // nothing and announces nothing.
  bats_.BoughtBitWithGems(BitType::Pan, {});
  EXPECT_EQ(Gems(), 50);
  EXPECT_EQ(told, "Pan bought_gems ");
  EXPECT_EQ(CustomPrefs::GetString("received_bit_types"), "[1,4]");
  // Buying does not put the bat in use; that takes SetCurrentBitType.
  EXPECT_EQ(bats_.CurrentBitType(), BitType::Bit);
  EXPECT_TRUE(bats_.IsNewBitReceived());

  bats_.SetCurrentBitType(BitType::Pan);
  PurchasableBitService later(provider_, remote_, ads_, adSettings_);
  Detach(later.Initialize());
  EXPECT_TRUE(later.IsBitAvailable(BitType::Pan));
  EXPECT_EQ(later.CurrentBitType(), BitType::Pan);
}

TEST_F(BatsTest, MalformedDataFallsBackToTheCatalogueAndTheDefaultBat) {
  // Each text serves as prices and as bonuses: cut off, of the wrong outer type, with entries that
  // are no objects, or with fields missing or of the wrong kind.
  for (const char* bad :
       {"[1,", "{}", "7", R"(["Wand", 99, 0])", R"([{"type": 4}])", R"([{"Type": 1, "Boosters": 3}])"}) {
    SCOPED_TRACE(bad);
    CustomPrefs::SetString("received_bit_types", "");
    CustomPrefs::SetInt("current_bit_type", 99);
    remote_.UpdateValues({{"BatPriceConfigs", bad}, {"BitInfosConfig", bad}});
    PurchasableBitService bats(provider_, remote_, ads_, adSettings_);
    Detach(bats.Initialize());
    EXPECT_EQ(bats.CurrentBitType(), BitType::Bit);
    EXPECT_TRUE(bats.IsBitAvailable(BitType::Bit));
    EXPECT_FALSE(bats.IsBitAvailable(BitType::Pan));
    EXPECT_EQ(bats.GetBitPrice(BitType::Pan).Price, provider_.FindBitInfo(BitType::Pan)->priceGems);
    bats.SetCurrentBitType(BitType::Fish);
    // Only the last text yields a usable list, and its one entry is for type 1. Fish is left out
    // of it and loses its bonus; the other texts are dropped whole, and the catalogue's Velocity
    // remains.
    EXPECT_EQ(bats.IsBoosterAvailable(BitBoosterType::Velocity),
              std::string(bad).find("Type\": 1") == std::string::npos);
  }
}

TEST_F(BatsTest, ADamagedListKeepsTheBatsThatWerePaid) {
  // What can still be read is kept in its order, then the default bat 1 and the bat in use, 12,
  // are added if absent. The first text keeps 8 and 4 and becomes 8,4,1,12; in the second, the
  // missing bracket costs no bat.
  const std::pair<const char*, const char*> cases[] = {
      {"[8, 4, \"Wand\", 99, null]", "[8,4,1,12]"},
      {"[1, 4, 8", "[1,4,8,12]"},
      {"{}", "[1,12]"},
  };
  for (const auto& [bad, kept] : cases) {
    CustomPrefs::SetString("received_bit_types", bad);
    CustomPrefs::SetInt("current_bit_type", 12);
    PurchasableBitService bats(provider_, remote_, ads_, adSettings_);
    Detach(bats.Initialize());
    EXPECT_EQ(CustomPrefs::GetString("received_bit_types"), kept) << bad;
    // The text as it was stays under a second key, since the repaired list takes its place under
    // the first.
    EXPECT_EQ(CustomPrefs::GetString("received_bit_types_damaged"), bad);
    EXPECT_EQ(bats.CurrentBitType(), BitType::Unicorn) << bad;
  }
}

TEST_F(BatsTest, TunedBonusesCountForTheFlightAndLeaveTheListsAlone) {
  // 500 percent on top of the plain 1 make 6. The second entry for the same bonus is ignored;
  // added up, the two would give 6.03.
  Begin({{"BitInfosConfig",
          R"([{"Type": 4, "Boosters": [{"Type": 1, "BoosterPercent": 500}, {"Type": 1, "BoosterPercent": 3}]}])"}});
  bats_.SetCurrentBitType(BitType::Pan);
  EXPECT_EQ(bats_.GetBoosterMultiplier(BitBoosterType::BitForce), 6);
  EXPECT_EQ(bats_.GetBoosterMultiplier(BitBoosterType::Rebound), 1);
  bats_.SetCurrentBitType(BitType::Fish);  // left out
  EXPECT_FALSE(bats_.IsBoosterAvailable(BitBoosterType::Velocity));
  // Compares addresses: the lists keep using the catalogue's own bonuses, whatever the remote
  // values do to the flight.
  EXPECT_EQ(bats_.GetBitBoosters(BitType::Fish), &provider_.FindBitInfo(BitType::Fish)->boosterInfos);
}

TEST_F(BatsTest, EachDearerBatIsAnnouncedOnce) {
  Begin();
  auto& badge = bats_.PurchasableBitNotifications();
  EXPECT_FALSE(bats_.IsNeedShowBitNotification());
  Earn(35);  // for the second cheapest
  EXPECT_TRUE(bats_.IsNeedShowBitNotification());
  EXPECT_EQ(badge.GemsPriceForBitsScrollItemsNotification(), 30);
  // This marks the bat for 30 gems as announced. 36 gems reach nothing new, hence the -1 below; at
  // 40 a dearer bat is within reach and the notice returns.
  badge.SaveLastNotificationInfo();
  EXPECT_FALSE(bats_.IsNeedShowBitNotification());
  Earn(1);
  EXPECT_EQ(badge.GemsPriceForBitsScrollItemsNotification(), -1);
  Earn(4);
  EXPECT_TRUE(bats_.IsNeedShowBitNotification());
}

TEST_F(BatsTest, ABatIsBoughtAndChosenInTheList) {
  Begin();
  Earn(25);
  Node& canvas = world_.Instantiate(Template("canvas", R"({"name": "canvas", "components": [{"type": "Canvas"}]})"));
  auto& popup = *world_.Instantiate(*Asset<Template>("templates/popups/bats.json"), canvas).Get<BitsChoosingPopup>();
  popup.Show("test");
  // Items are addressed by position below: 0 is the default bat, 1 is Pan.
  const auto items = popup.GetNode().GetAllInChildren<GUIScrollItem>();
  ASSERT_EQ(items.size(), provider_.BitInfos().size());
  // Ties the catalogue to the artwork: the skin named for a bat has to exist in the bear's
  // skeleton.
  for (const auto& bat : provider_.BitInfos())
    EXPECT_TRUE(Asset<Skeleton>("art/clips/bear.json")->skins.contains(bat.beatingCharacterSkinName))
        << NameOf(bat.type);
  const auto textOf = [&](std::size_t item, const char* path) {
    return items[item]->GetNode().Find(path)->Get<Label>()->Text();
  };
  EXPECT_EQ(textOf(0, "button/row/text"), "Selected");
  EXPECT_EQ(textOf(1, "button/row/text"), "20");
  EXPECT_EQ(textOf(1, "bonus 1"), "+ 5% <color=#ceffff>hit power");
  // Pan has a single bonus, so the row for a second one is switched off.
  EXPECT_FALSE(items[1]->GetNode().Find("bonus 2")->IsActive());

  int newBats = 0;
  const auto heard = BitsChoosingPopup::OnNewBitSelected.Subscribe([&] { ++newBats; });
  const auto press = [&](std::size_t item) { items[item]->GetNode().Find("button")->Get<Button>()->OnClick(); };
  press(2);  // too dear
  EXPECT_EQ(Gems(), 25);
  // 25 - 20 leave 5. Unlike a bare call of BoughtBitWithGems, buying in the list also puts the bat
  // in use.
  press(1);
  EXPECT_EQ(Gems(), 5);
  EXPECT_EQ(newBats, 1);
  EXPECT_EQ(bats_.CurrentBitType(), BitType::Pan);
  EXPECT_EQ(textOf(0, "button/row/text"), "Choose");
  EXPECT_EQ(textOf(1, "button/row/text"), "Selected");
}

// ---- the track ----
class BatTrackTest : public BatsTest {
 protected:
  // Plays a new start of the game. The old service is destroyed before the next one is built, so
  // the two never exist side by side; a reference from an earlier call is dead afterwards.
  UpgradableBitService& Track() {
    track_.reset();
    track_ = std::make_unique<UpgradableBitService>(provider_, remote_, ads_, adSettings_);
    Detach(track_->Initialize());
    return *track_;
  }
  static float Coins() { return StatisticsManager::Instance()->Coins(); }
  std::unique_ptr<UpgradableBitService> track_;
};

TEST_F(BatTrackTest, AnUpgradeCostsItsOwnPriceAndStays) {
  // Places count from 0: the free default bat, Pan for 500 coins, Leg for 100 coins, then Pan
  // again for 3 gems. As Pan occurs twice, a price has to be found by place; by type, the last
  // step would cost 500 coins again.
  remote_.UpdateValues({{"UpgradeBitPriceConfigs",
                         R"([{"type": 1, "price": 0}, {"type": 4, "unlockType": 2, "price": 500},
                             {"type": 9, "unlockType": 2, "price": 100}, {"type": 4, "unlockType": 8, "price": 3}])"}});
  auto& track = Track();
  EXPECT_TRUE(track.IsTutorialFinished());
  StatisticsManager::Instance()->AddCoins(499, "", "test");
  EXPECT_FALSE(track.TryUpgradeBit());
  EXPECT_FALSE(track.IsNeedShowBitNotification());
  // 499 + 101 are 600, exactly 500 + 100, so the two upgrades leave nothing.
  StatisticsManager::Instance()->AddCoins(101, "", "test");
  EXPECT_TRUE(track.IsNeedShowBitNotification());
  for (const auto type : {BitType::Pan, BitType::Leg}) {
    EXPECT_TRUE(track.TryUpgradeBit());
    EXPECT_EQ(track.CurrentBitType(), type);
  }
  EXPECT_EQ(Coins(), 0);
  EXPECT_EQ(track.GetNextBitPrice().UnlockType, BitUnlockType::Gems);  // the same bat again, at its second price
  EXPECT_EQ(track.GetNextBitPrice().Price, 3);
  // From here on track must not be used. The level comes back from the preferences.
  auto& later = Track();
  EXPECT_EQ(later.CurrentBitLevel(), 2);
  Earn(3);
  EXPECT_TRUE(later.TryUpgradeBit());
  EXPECT_FALSE(later.IsAvailableUpgrade());
}

TEST_F(BatTrackTest, PlacesThePlayerWhereHisRecordSays) {
  // Clears the three keys first so that no case inherits the record of the one before. A null list
  // or an empty level leaves its key absent.
  const auto levelFor = [&](const char* bats, std::optional<int> level, const char* prices) {
    for (const char* key : {"received_bit_types", "current_bit_level_progress", "upgradable_bit_tutorial_finished"})
      CustomPrefs::DeleteKey(key);
    if (bats) CustomPrefs::SetString("received_bit_types", bats);
    if (level) CustomPrefs::SetInt("current_bit_level_progress", *level);
    remote_.UpdateValues({{"UpgradeBitPriceConfigs", prices}});
    return Track().CurrentBitLevel();
  };
  constexpr auto kTrack =
      R"([{"type": 1, "price": 0}, {"type": 4, "price": 1}, {"type": 12, "price": 1}, {"type": 2, "price": 1}])";
  EXPECT_EQ(levelFor(nullptr, {}, kTrack), 0);
  // Without a stored level the owned bats decide: 12 is the furthest of them and stands at place
  // 2.
  EXPECT_EQ(levelFor("[1,4,12]", {}, kTrack), 2);
  EXPECT_TRUE(track_->IsNeedShowBitNotification());  // who collected bats is told of the track
  EXPECT_EQ(levelFor("[1,", {}, kTrack), 0);
  EXPECT_EQ(levelFor(nullptr, -7, kTrack), 0);
  // A level past the end is kept as a number, while the bat is the last one of the track and no
  // upgrade is offered.
  EXPECT_EQ(levelFor(nullptr, 40, kTrack), 40);
  EXPECT_EQ(track_->CurrentBitType(), BitType::ThorHammer);
  EXPECT_FALSE(track_->IsAvailableUpgrade());
  for (const char* bad : {"", "[", "{}"}) {
    EXPECT_EQ(levelFor(nullptr, {}, bad), 0);
    EXPECT_TRUE(track_->IsAvailableUpgrade()) << "the catalogue's order";
  }
}

TEST_F(BatTrackTest, ItsPopupTellsWhatTheBatIsWorth) {
  CustomPrefs::SetInt("current_bit_level_progress", 1);
  CustomPrefs::SetBool("upgradable_bit_tutorial_finished", true);
  // Builds a fresh service and popup for each set of bonuses; the service is registered before the
  // popup is created, so that the popup shows its values.
  const auto shownSpeed = [&](const char* bonuses) {
    remote_.UpdateValues({{"UpgradeBitPriceConfigs", R"([{"type": "Bit", "price": 0}, {"type": "Fish", "price": 1}])"},
                          {"UpgradeBitInfosConfig", bonuses}});
    services_.Set<IUpgradableBitService>(Track());
    Node& canvas = world_.Instantiate(Template("canvas", R"({"name": "canvas", "components": [{"type": "Canvas"}]})"));
    auto& popup = *world_.Instantiate(*Asset<Template>("templates/popups/bat-track.json"), canvas).Get<GUIPopup>();
    popup.Show("test");
    return popup.GetNode().Find("panel/speed/value")->Get<Label>()->Text();
  };
  // Only Pan is tuned here, and Fish keeps its 6%. In the flight bonuses tested further up, a bat
  // left out of the remote list has none.
  EXPECT_EQ(shownSpeed(R"([{"Type": "Pan", "Boosters": []}])"), "6%") << "the catalogue's";
  EXPECT_EQ(shownSpeed(R"([{"Type": "Fish", "Boosters": [{"Type": "Velocity", "BoosterPercent": 4}]}])"), "4%");
  // VisualPercent goes before BoosterPercent in the text: 9% is shown although the bonus is 4.
  EXPECT_EQ(shownSpeed(R"([{"Type": "Fish", "Boosters": [{"Type": "Velocity", "BoosterPercent": 4,
                                                          "VisualPercent": 9}]}])"),
            "9%");
}
}  // namespace

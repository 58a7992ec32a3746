/*
 * Drives the whole game through story and update popups and compares what the player sees with
 * what the game reports. The fixture listens to two game events and appends them to one string, so
 * a test checks the order and the number of reports in a single comparison. Popups are reached
 * through the popup manager, and buttons are clicked directly on their nodes.
 */
#include "core/gui/gui_popup_manager.h"
#include "core/platform/store_page.h"
#include "economy/record/statistics_manager.h"
#include "services/remote_config/remote_config_service.h"
#include "tests/support/whole_game.h"
#include "ui/offers/proposal_manager.h"
#include "ui/story/force_update_popup.h"

namespace {
class StoryTest : public WholeGame {
 protected:
  StoryTest() {
    heard_.push_back(GameEvents::OnNarrativeAction.Subscribe(
        [this](const std::string& id, const std::string& action) { told_ += id + " " + action + " "; }));
    heard_.push_back(GameEvents::OnForceUpdatePopup.Subscribe(
        [this](const std::string& action, bool isForced, const std::string&, const std::string&) {
          // A forced popup reports "show forced ", an optional one just "show ".
          told_ += action + (isForced ? " forced " : " ");
        }));
  }
  static bool IsOpen(GUIPopupType type) { return GUIPopupManager::Instance()->IsPopupActive(type); }
  static void Press(const std::string& button) {
    // Takes the last opened popup and dereferences it unchecked, so a popup with that button must
    // be open.
    GUIPopupManager::Instance()->GetLastOpenPopup()->GetNode().Find(button)->Get<Selectable>()->OnClick();
  }
  std::string told_;
  // Declared after told_, so it is destroyed first, while the string its handlers write to still
  // exists.
  std::vector<Subscription> heard_;
};

TEST_F(StoryTest, ComesWithTheFirstStartAndIsToldOnce) {
  CustomPrefs::SetBool("is_history_available", true);
  Open();
  EXPECT_TRUE(IsOpen(GUIPopupType::History));
  StepFor(8);
  EXPECT_TRUE(IsOpen(GUIPopupType::History));
  // Nobody presses anything here: the popup has to leave by itself, which is reported as "watch"
  // instead of "close".
  EXPECT_TRUE(StepUntil([] { return !IsOpen(GUIPopupType::History); }, 6));
  EXPECT_EQ(told_, "BeginHistory start BeginHistory watch ");
  ProposalManager::Instance()->RequestHistoryScreen();
  EXPECT_FALSE(IsOpen(GUIPopupType::History));
}

TEST_F(StoryTest, APlayerMayCloseItAndTurnThePagesBeforeIt) {
  Open();
  StatisticsManager::Instance()->IsHistoryAvailable = true;
  ProposalManager::Instance()->RequestPreviewScreens();
  StepFor(1);
  // The history must wait behind both preview pages, so its absence is checked before each press.
  for (int page = 0; page < 2; ++page) {
    EXPECT_FALSE(IsOpen(GUIPopupType::History));
    Press("panel/next");
  }
  StepFor(1);
  EXPECT_FALSE(IsOpen(GUIPopupType::PreviewScreens));
  ASSERT_TRUE(IsOpen(GUIPopupType::History));
  Press("close");
  StepFor(1);
  EXPECT_FALSE(IsOpen(GUIPopupType::History));
  EXPECT_FALSE(StatisticsManager::Instance()->IsHistoryAvailable);
  EXPECT_EQ(told_, "BeginHistory start BeginHistory close ");
}

TEST_F(StoryTest, AnOldVersionAsksForItsUpdateOnce) {
  auto& remote = services_.Get<RemoteConfigService>();
  remote.Bind(remote.ConfigAppVersionRequirement);
  // Both limits are the same, so this version is below the minimum as well as the recommended one.
  remote.UpdateValues({{"minimum_supported_version", "99.0.0"}, {"recommended_version", "99.0.0"}});
  Open();
  ASSERT_TRUE(IsOpen(GUIPopupType::ForceUpdatePopup));
  const auto close = GUIPopupManager::Instance()->GetLastOpenPopup()->GetNode().Find("panel/close");
  EXPECT_TRUE(close->IsActiveInTree()) << "nobody is locked out where there is nothing to get";
  StorePage::Instance().storePageLink = "https://example.com/game";
  auto& popup = *GUIPopupManager::Instance()->GetPopupInstance<ForceUpdatePopup>(GUIPopupType::ForceUpdatePopup);
  // With a store link set, the same forced state now hides the close button.
  popup.ShowFor(CurrentUpdateType::Invalid);
  EXPECT_FALSE(close->IsActiveInTree());
  popup.ShowFor(CurrentUpdateType::RecommendedToUpdate);
  EXPECT_TRUE(close->IsActiveInTree());
  Press("panel/close");
  StepFor(1);
  // One report from the start, one for each ShowFor, and the last from the press.
  EXPECT_EQ(told_, "show forced show forced show close ");
  LevelEvents::OnLevelStateChanged.Raise(LevelState::MainMenu, {});
  EXPECT_FALSE(IsOpen(GUIPopupType::ForceUpdatePopup));
}
}  // namespace

/*
 * Tests the bitcoin rewards against a local server that keeps the player's balance, from paying
 * and reminding to withdrawing. Rewards answers the calls and changes the balance, and the fixture
 * loads the services into a ThrowRun. Much of the arithmetic rests on the withdrawal limit of
 * 1000: the first reward also pays what the player lacks to reach it. The tests check that this
 * larger sum isn't paid twice, whatever the server answers.
 */
#include "app/loader/steps/service_steps.h"
#include "core/prefs/custom_prefs.h"
#include "economy/record/game_prefs.h"
#include "engine/platform/preferences.h"
#include "meta/missions/missions_manager.h"
#include "meta/rewards/zbd_account_window.h"
#include "meta/rewards/zbd_cash_out_prompt_service.h"
#include "services/remote_config/remote_config_service.h"
#include "tests/support/api_peer.h"
#include "tests/support/throw_run.h"
#include "ui/screens/universal_screen.h"

namespace {
using Json = nlohmann::json;
using Mood = ApiPeer::Mood;

// Keeps the player's balance.
class Rewards {
 public:
  // Must happen before the services are loaded, so the tests create Rewards ahead of Open.
  Rewards() { ZbdSdkConfig::Instance().ServerUrl = peer.Url(); }
  std::atomic<int> balance = 100;
  // Lists the amounts requested, in order, whether or not the server booked them.
  std::vector<int> Paid() {
    std::vector<int> paid;
    for (const auto& request : peer.Requests())
      if (request.call == "POST /v1/reward") paid.push_back(Json::parse(request.body)["amount"]);
    return paid;
  }
  // Declared after the balance that its answers use, so it is created later and destroyed earlier.
  ApiPeer peer{[this](const std::string& call, const Json& body) -> Json {
    EXPECT_EQ(body["appId"], "");
    if (call == "POST /v1/status") return {{"success", true}, {"status", "linked"}};
    if (call == "POST /v1/balance")
      return {
          {"success", true}, {"balance", balance.load()}, {"withdrawalLimit", 1000}, {"canWithdraw", balance >= 1000}};
    if (call == "POST /v1/reward") balance += body["amount"].get<int>();
    if (call == "POST /v1/withdrawal") balance = 0;
    return {{"success", true}};
  }};
};

class Bitcoin : public testing::Test {
 protected:
  // The remote value that enables the rewards is set before any loading step, and the rewards step
  // comes last, after the game services and the opened run.
  static void Open(ThrowRun& run) {
    run.Service<RemoteConfigService>().UpdateValues({{"ZbdEnabled", "true"}});
    Detach(World::Current().Persistent().AddChild("bats").Add<GameServicesLoadingStep>().LoadStep());
    run.Open();
    Detach(World::Current().Persistent().AddChild("rewards").Add<ZbdSdkLoadingStep>().LoadStep());
  }
  static bool IsReminded() { return GUIPopupManager::Instance()->IsPopupActive(GUIPopupType::ZbdInfoPopup); }
};

TEST_F(Bitcoin, IsPaidOnceEachAndThePlayerRemindedOfIt) {
  Rewards rewards;
  {
    ThrowRun run;
    Open(run);
    auto& service = run.Service<IZbdService>();
    ASSERT_TRUE(run.StepUntil([&] { return service.IsInitialized(); }));
    // The first reward pays 1000 - 100 + 5 = 905 and brings the balance to 1005; the second adds
    // just its 7, making 1012. A reward of 0 sends no request.
    Detach(service.SendRewardAsync(5));  // two pickups at once: the way to the limit is paid once
    Detach(service.SendRewardAsync(7));
    Detach(service.SendRewardAsync(0));
    ASSERT_TRUE(run.StepUntil([&] { return rewards.balance == 1012; }));
    // Leaves time for a surplus payment to show up before the list is compared.
    run.StepFor(0.5);
    EXPECT_EQ(rewards.Paid(), (std::vector{905, 7}));
    EXPECT_FALSE(IsReminded());
    Detach(service.SendRewardAsync(1000));
    ASSERT_TRUE(run.StepUntil([] { return IsReminded(); }));
    run.StepFor(0.5);
    GUIPopupManager::Instance()->GetLastOpenPopup()->GetNode().Find("panel/button")->Get<Button>()->OnClick();
    ASSERT_TRUE(run.StepUntil([] { return !IsReminded(); }));
    const auto* window = World::Current().Root().GetInChildren<ZbdAccountWindow>();
    ASSERT_TRUE(window);
    auto* withdraw = window->GetNode().Find("panel/button")->Get<Button>();
    ASSERT_TRUE(run.StepUntil([&] { return withdraw->IsInteractable(); }));
    EXPECT_EQ(window->GetNode().Find("panel/balance")->Get<Label>()->Text(), "2 012");
    // Two clicks in a row must lead to a single withdrawal.
    withdraw->OnClick();
    withdraw->OnClick();
    ASSERT_TRUE(run.StepUntil([&] { return rewards.balance == 0; }));
    run.StepFor(0.5);
    EXPECT_EQ(rewards.peer.Count("withdrawal"), 1);
    EXPECT_FALSE(withdraw->IsInteractable());
    run.Service<IZbdPresenter>().CloseModal();
  }
  // A second run finds the stored cash-out and the thresholds that remain. Rewards lives outside
  // the block above, so both runs talk to the same server.
  ThrowRun later;
  Open(later);
  auto& prompts = dynamic_cast<ZbdCashOutPromptService&>(later.Service<IZbdCashOutPromptService>());
  EXPECT_EQ(prompts.CashOutCount, 1);
  EXPECT_EQ(prompts.EligibleThresholds(), std::vector{5000});
  ASSERT_TRUE(later.StepUntil([&] { return later.Service<IZbdService>().IsInitialized(); }));
  // With the reward of 1 the balance is 5201, past the remaining threshold of 5000. A prompt is
  // therefore pending, but the 72 hours since the last one still hold it back.
  rewards.balance = 5200;
  Detach(later.Service<IZbdService>().SendRewardAsync(1));
  ASSERT_TRUE(later.StepUntil([&] { return prompts.PendingPrompt().IsValid; }));
  std::string reason;
  EXPECT_FALSE(prompts.CanShowNow(reason));
  // Compares only up to the first digits of the date, since the rest depends on the day.
  EXPECT_TRUE(reason.starts_with("cooldown has not elapsed (0.0h of 72h, last shown at 20")) << reason;
  EXPECT_FALSE(IsReminded());
}

TEST_F(Bitcoin, AServiceOutOfSortsPaysNothingAndBlocksNothing) {
  Rewards rewards;
  ThrowRun run;
  Open(run);
  auto& service = run.Service<IZbdService>();
  ASSERT_TRUE(run.StepUntil([&] { return service.IsInitialized(); }));
  run.StepFor(1);
  int sent = 0;
  const auto heard = service.RewardSent.Subscribe([&] { ++sent; });
  // Nine rewards, one for each pair of call and mood. Each must come to an end, and the limit of
  // 25 leaves room for waiting out a silent server.
  for (const char* call : {"status", "balance", "reward"})
    for (const Mood mood : {Mood::Fails, Mood::Babbles, Mood::KeepsSilent}) {
      SCOPED_TRACE(fmt::format("{} {}", call, static_cast<int>(mood)));
      rewards.peer.SetMood(call, mood);
      auto reward = service.SendRewardAsync(5);
      ASSERT_TRUE(run.StepUntil([&] { return reward.Done(); }, 25));
    }
  EXPECT_EQ(sent, 2) << "with the balance of before";
  rewards.peer.SetMood("none", Mood::Fails);
  auto reward = service.SendRewardAsync(5);
  ASSERT_TRUE(run.StepUntil([&] { return reward.Done(); }));
  EXPECT_EQ(sent, 3);
  // Six requests went out, but the balance grew only from 100 to 1015, which is 905 and two fives.
  // That matches the three rewards reported as sent.
  EXPECT_EQ(rewards.Paid(), (std::vector{905, 5, 5, 5, 5, 5}));
  EXPECT_EQ(rewards.balance, 1015);
}

TEST_F(Bitcoin, NoWayToTheLimitIsPaidTwiceAfterAnUnclearAnswer) {
  Rewards rewards;
  ThrowRun run;
  Open(run);
  auto& service = run.Service<IZbdService>();
  ASSERT_TRUE(run.StepUntil([&] { return service.IsInitialized(); }));
  const auto pay = [&](const char* path, Mood mood) {
    rewards.peer.SetMood(path, mood);
    auto reward = service.SendRewardAsync(5);
    ASSERT_TRUE(run.StepUntil([&] { return reward.Done(); }, 25));
  };
  rewards.peer.SetMood("reward", Mood::KeepsSilent);  // but books it
  auto reward = service.SendRewardAsync(5);
  ASSERT_TRUE(run.StepUntil([&] { return rewards.peer.Count("reward") == 1; }));
  // The server still shows 100 here. If that were trusted once the reward has run out of time, the
  // 905 would be paid again.
  auto look = service.GetUserData();  // meanwhile somebody asks for the balance
  ASSERT_TRUE(run.StepUntil([&] { return look.Done(); }));
  ASSERT_FALSE(reward.Done());
  ASSERT_TRUE(run.StepUntil([&] { return reward.Done(); }, 25));
  // Books the unanswered payment by hand: 100 + 905.
  rewards.balance = 1005;
  pay("balance", Mood::Fails);
  EXPECT_EQ(rewards.balance, 1005) << "who knows what he has?";
  // Once the balance can be read again, 1005 is past the limit and the reward is a plain 5.
  pay("none", Mood::Fails);
  EXPECT_EQ(rewards.Paid(), (std::vector{905, 5}));
}

TEST_F(Bitcoin, AWithdrawalCountsAlsoWhenItsWindowIsClosed) {
  Rewards rewards;
  rewards.balance = 3000;
  ThrowRun run;
  Open(run);
  const auto* counter =
      World::Current().Root().GetInChildren<UniversalScreen>()->GetNode().Find("currencies/counters/bitcoins/text");
  const auto isTold = [&](const char* balance) {
    return run.StepUntil([&] { return counter->Get<Label>()->Text() == balance; });
  };
  ASSERT_TRUE(isTold("3 000"));
  run.Service<IZbdPresenter>().ShowModal();
  auto* withdraw =
      World::Current().Root().GetInChildren<ZbdAccountWindow>()->GetNode().Find("panel/button")->Get<Button>();
  ASSERT_TRUE(run.StepUntil([&] { return withdraw->IsInteractable(); }));
  withdraw->OnClick();
  // Closes the window right after the click, without a step in between, so the withdrawal has to
  // finish without it.
  run.Service<IZbdPresenter>().CloseModal();
  EXPECT_TRUE(isTold("0"));
  EXPECT_EQ(dynamic_cast<ZbdCashOutPromptService&>(run.Service<IZbdCashOutPromptService>()).CashOutCount, 1);
}

TEST_F(Bitcoin, AMissionIsStoredAsClaimedBeforeItIsPaid) {
  Rewards rewards;
  ThrowRun run;
  Open(run);
  ASSERT_TRUE(run.StepUntil([&] { return run.Service<IZbdService>().IsInitialized(); }));
  MissionsManager::Instance()->GenerateNewMissions();
  MissionsManager::Instance()->DebugMissionReached();
  auto& mission = *MissionsManager::Instance()->CurrentMissions()[0];
  mission.Claim();
  // Read straight after Claim without stepping the run, so the state must already be written to
  // disk by then.
  const Preferences file(Files::DataFolder() / "preferences.json");
  EXPECT_EQ(file.GetInt("mission_progress_state_" + NameOf(mission.Type())),
            static_cast<int>(MissionProgressType::Claimed));
}

// No Rewards is created here, so this test sets up no server; the service must stay uninitialized
// and no prompt may be pending.
TEST_F(Bitcoin, WithoutAnAddressNobodyIsAsked) {
  ThrowRun run;
  Open(run);
  run.StepFor(1);
  EXPECT_FALSE(run.Service<IZbdService>().IsInitialized());
  EXPECT_FALSE(run.Service<IZbdCashOutPromptService>().PendingPrompt().IsValid);
}
}  // namespace

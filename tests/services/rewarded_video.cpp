/*
 * Checks what the advertising manager tells its callback: a reward once the video has run to its
 * end, nothing after an early close, with a troubled ad service or without a network. Each check
 * asks for a video, lets stepped time pass and then compares the collected answers.
 */
#include "core/platform/network_reachability_handler.h"
#include "core/util/outside_service.h"
#include "economy/ads/custom_advertising_manager.h"
#include "economy/record/statistics_manager.h"
#include "engine/platform/input.h"
#include "engine/scene/services.h"
#include "services/ads/local_video.h"

namespace {
class RewardedVideoTest : public testing::Test {
 protected:
  RewardedVideoTest() {
    // Real time is read from the stepped clock, so waits measured by it follow the steps and not
    // the wall clock.
    Clock::Main().realNow = [] { return Clock::Main().UnscaledNow(); };
    NetworkReachabilityHandler::Instance().isReachable = [] { return true; };
  }
  void Ask() {
    // A callback that came twice for one request would show as two words.
    answers_.clear();
    ads_.ShowVideo([this](bool isWatched) { answers_ += isWatched ? "reward " : "nothing "; }, "revive");
  }
  void Seconds(double count) {
    // Sixty steps make a second: Seconds(4) is 240 steps.
    for (int i = 0; i < count * 60; ++i) world_.Step();
  }
  RemoteConfigService remote_;
  MaxAdvertisingServiceImplementor max_{remote_};
  CustomAdvertisingManager ads_{max_};
  Services services_;
  World world_{services_};
  std::string answers_;
};

TEST_F(RewardedVideoTest, PaysOnlyWhenItWasSeenToTheEnd) {
  Ask();
  Seconds(4);
  EXPECT_TRUE(ads_.IsFullScreenAdShowing());
  EXPECT_EQ(answers_, "");
  Seconds(2);
  EXPECT_EQ(answers_, "reward ");
  EXPECT_FALSE(ads_.IsFullScreenAdShowing());
  EXPECT_EQ(StatisticsManager::Instance()->FullScreenAdsShownInSessionCount, 1);

  Ask();
  Seconds(1);
  Input::key.Raise({.key = Key::Escape});  // closed before its end
  Seconds(6);
  EXPECT_EQ(answers_, "nothing ");
  EXPECT_EQ(world_.Root().GetInChildren<LocalVideo>(), nullptr);
}

TEST_F(RewardedVideoTest, WithoutAVideoTheGameGoesOn) {
  for (const auto mood : {OutsideMood::Refuses, OutsideMood::Fails, OutsideMood::Hangs}) {
    Outside::moods[OutsideService::Ads] = mood;
    Ask();
    Seconds(6);
    EXPECT_EQ(answers_, "nothing ") << NameOf(mood);
  }
  NetworkReachabilityHandler::Instance().isReachable = [] { return false; };
  Ask();
  // No steps in between: without a network the answer must come within the call.
  EXPECT_EQ(answers_, "nothing ");
}
}  // namespace

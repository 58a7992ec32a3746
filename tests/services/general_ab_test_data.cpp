/*
 * Checks the defaults of two A/B test data types: a target version that decides which of two
 * popups applies, and a sampling table by module.
 */
#include "services/analytics/general_ab_test_data.h"

TEST(GeneralAbTestData, ThePlatformsVersionChoosesTheQuestion) {
  AbTestPopupData data;
  EXPECT_EQ(data.AttPopupTargetIosVersion(), "14.5");
  EXPECT_TRUE(!data.IsShowAttPopup() && data.IsShowGdprPopup());
  // Lowering the target from 14.5 to 1.0 swaps the two answers, while a lone 7 is refused as a
  // version.
  data.SetAttPopupTargetIosVersion("1.0");
  EXPECT_TRUE(data.IsShowAttPopup() && !data.IsShowGdprPopup());
  EXPECT_THROW(data.SetAttPopupTargetIosVersion("7"), std::invalid_argument);
}

TEST(GeneralAbTestData, OneModuleIsSampled) {
  const ModulesSamplingAbTestData data;
  std::string sampled;
  for (const auto& [module, sampling] : data.SamplingTestDataPerModule)
    sampled += fmt::format("{} {} {}\n", module, sampling.SamplingDropPercent, sampling.SamplingDropEvents.size());
  EXPECT_EQ(sampled,
            "Modules.AppsFlyer.AppsFlyerAnalyticsServiceImplementor 95 81\n"
            "Modules.Firebase.FirebaseAnalyticsServiceImplementor 0 0\n");
}

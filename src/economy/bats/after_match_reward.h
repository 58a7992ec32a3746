#pragma once

class CustomAdvertisingManager;
struct InGameAbTestData;

bool IsInterstitialDue(const InGameAbTestData& settings);  // enough matches have passed since the last one

// What follows the results of a match: an ad, if the last one was long enough ago, then the coins.
class AfterMatchReward {
 public:
  AfterMatchReward(CustomAdvertisingManager& ads, const InGameAbTestData& settings) : ads_(ads), settings_(settings) {}
  void Show() const;

 private:
  CustomAdvertisingManager& ads_;
  const InGameAbTestData& settings_;
};

/*
 * Holds what both kinds of bat services share: the current bat's info, its bonuses, the texts for
 * them and the step after the results screen. A derived service supplies CurrentBitType, and the
 * questions about the current bat are answered by passing that type to the provider or to the
 * bonuses. Nothing follows the results until FollowResults is called.
 */
#pragma once
#include "core/gui/screen_events.h"
#include "core/prefs/stored.h"
#include "core/util/localization_manager.h"
#include "economy/bats/after_match_reward.h"
#include "economy/bats/bit_bonuses.h"
#include "economy/bats/bit_service.h"

// What the two kinds of bat services have in common.
template <class Contract>
class BitServiceBase : public Contract {
 public:
  BitServiceBase(IBitProvider& provider, CustomAdvertisingManager& ads, const InGameAbTestData& adSettings)
      : provider_(provider), bonuses_(provider), afterMatchReward_(ads, adSettings) {}

  const BitInfo& CurrentBitInfo() const override {
    // Static, so that the returned reference stays valid when the catalogue lacks the current bat;
    // callers then see the type None.
    static const BitInfo kNone;
    // CurrentBitType comes from a base that depends on the template parameter, so it is found only
    // through this.
    const BitInfo* info = provider_.FindBitInfo(this->CurrentBitType());
    return info ? *info : kNone;
  }
  bool IsNewBitReceived() const override { return isNewBitReceived_; }
  void SetNewBitReceived(bool isReceived) override { isNewBitReceived_ = isReceived; }

  bool IsBoosterAvailable(BitBoosterType type) const override {
    return bonuses_.IsAvailable(this->CurrentBitType(), type);
  }
  float GetBoosterMultiplier(BitBoosterType type) const override {
    return bonuses_.Multiplier(this->CurrentBitType(), type);
  }
  const std::vector<BitBoosterInfo>* GetBitBoosters(BitType type) const override { return bonuses_.Of(type); }
  std::string GetBoosterText(BitBoosterType type) const override {
    const auto* info = provider_.FindGuiBoosterInfo(type);
    // A bonus without an entry in the catalogue gives an empty text.
    return info ? LocalizationManager::GetTextByKey(info->boosterName) : "";
  }

 protected:
  void FollowResults() {
    // The call goes through a virtual method, so a derived service can change what follows the
    // results.
    afterResults_ = LeaderBoardScreenEvents::OnTapButtonClicked.Subscribe([this] { GoOnAfterResults(); });
  }
  static BitPrice OwnPrice(const BitInfo& bit) {  // where none is tuned from outside
    if (bit.unlockType == BitUnlockType::Coins) return {BitUnlockType::Coins, bit.priceCoins};
    if (bit.unlockType == BitUnlockType::Gems) return {BitUnlockType::Gems, bit.priceGems};
    // Bats got in another way, by video for example, come out with the presets of BitPrice: 0
    // gems.
    return {};
  }
  virtual void GoOnAfterResults() { afterMatchReward_.Show(); }

  IBitProvider& provider_;
  BitBonuses bonuses_;

 private:
  AfterMatchReward afterMatchReward_;
  Stored<bool> isNewBitReceived_{"is_new_bit_received"};
  Subscription afterResults_;
};

#pragma once
#include "economy/bats/bit_service_base.h"

// The track of bats that are improved one after the other. Nobody has laid it yet: the bear keeps his first bat.
class UpgradableBitService : public BitServiceBase<IUpgradableBitService> {
 public:
  using BitServiceBase::BitServiceBase;
  Task<> Initialize() override {
    FollowResults();
    co_return;
  }
  BitType CurrentBitType() const override { return provider_.DefaultBitType(); }
  void SetCurrentBitType(BitType) override {}
  void ShowWindow(const std::string&) override {}
  bool IsNeedShowBitNotification() const override { return false; }
  BitPrice GetBitPrice(BitType) const override { return {}; }
};

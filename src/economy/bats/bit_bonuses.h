#pragma once
#include <map>

#include "economy/bats/bit_provider.h"

// What each bat is good for: as the catalogue has it, or as tuned from outside. Where anything is tuned, a bat
// that was left out keeps its bonuses in the lists but not in the flight.
class BitBonuses {
 public:
  explicit BitBonuses(const IBitProvider& provider) : provider_(provider) {}
  void Override(const std::string&
                    configs);  // a JSON list; an empty one leaves no bonus, one without a sound entry changes nothing

  bool IsAvailable(BitType bit, BitBoosterType bonus) const;
  float Multiplier(BitType bit, BitBoosterType bonus) const;  // 1 without that bonus
  const std::vector<BitBoosterInfo>* Of(BitType bit) const;   // null for a bat that the catalogue hasn't

 private:
  const IBitProvider& provider_;
  std::map<BitType, std::vector<BitBoosterInfo>> overrides_;
  bool isTuned_ = false;
};

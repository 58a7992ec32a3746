/*
 * Answers which bonuses a bat has and how strong they are. Override reads the tuned lists from
 * JSON, and Of picks a bat's tuned list if there is one, else that of the catalogue. Both the
 * check for a bonus and the multiplier search the list that Of returns.
 */
#include "economy/bats/bit_bonuses.h"

#include <nlohmann/json.hpp>

#include "economy/bats/remote_list.h"

namespace {
struct BoosterInfo {
  BitBoosterType Type = BitBoosterType::None;
  float BoosterPercent = -1, VisualPercent = 0;
  REFLECT(BoosterInfo, Type, (BoosterPercent, .min = 0), (VisualPercent, .min = 0))
};
struct BitInfoConfig {
  BitType Type = BitType::None;
  std::vector<BoosterInfo> Boosters;
  REFLECT(BitInfoConfig, Type, Boosters)
};

const BitBoosterInfo* FindBonus(const std::vector<BitBoosterInfo>* bonuses, BitBoosterType type) {
  if (!bonuses) return nullptr;
  const auto found = std::ranges::find(*bonuses, type, &BitBoosterInfo::type);
  return found == bonuses->end() ? nullptr : &*found;
}
}  // namespace

void BitBonuses::Override(const std::string& configs) {
  JsonSource source;
  const auto list = ParseJson(configs, source);
  // An empty array counts as tuning by itself; any other text must yield an entry with a bat type
  // in the loop below.
  isTuned_ = list.is_array() && list.empty();
  for (const auto& config : ReadRemoteList<BitInfoConfig>("BitInfosConfig", configs)) {
    if (config.Type == BitType::None) continue;
    isTuned_ = true;
    // This creates the list even if no booster passes the checks, so such a bat has no bonuses
    // instead of those of the catalogue.
    auto& bonuses = overrides_[config.Type];
    // Of two boosters with one type the first counts. A booster without a percent keeps the preset
    // -1 and is dropped.
    for (const auto& [type, percent, visual] : config.Boosters)
      if (type != BitBoosterType::None && percent >= 0 && !FindBonus(&bonuses, type))
        bonuses.push_back({type, percent, visual});
  }
}

bool BitBonuses::IsAvailable(BitType bit, BitBoosterType bonus) const {
  return (!isTuned_ || overrides_.contains(bit)) && FindBonus(Of(bit), bonus);
}
float BitBonuses::Multiplier(BitType bit, BitBoosterType bonus) const {
  const auto* found = FindBonus(Of(bit), bonus);
  // A bonus of 25 percent gives 25 / 100 + 1 = 1.25.
  return found ? found->boosterPercent / 100 + 1 : 1;
}
const std::vector<BitBoosterInfo>* BitBonuses::Of(BitType bit) const {
  if (const auto found = overrides_.find(bit); found != overrides_.end()) return &found->second;
  const BitInfo* info = provider_.FindBitInfo(bit);
  return info ? &info->boosterInfos : nullptr;
}

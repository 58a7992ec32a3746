/*
 * Loads the catalogue of bats and searches it by type, front to back, so the first match wins and
 * a missing type gives null.
 */
#include "economy/bats/bit_provider.h"

template struct RegisteredSettings<BitsConfig>;

const BitsConfig BitProvider::kEmpty;

namespace {
template <class List, class Type>
auto Find(const List& list, Type type) {
  const auto found = std::ranges::find(list, type, &List::value_type::type);
  return found == list.end() ? nullptr : &*found;
}
}  // namespace

Task<> BitProvider::Initialize() {
  config_ = Asset<BitsConfig>("settings/BitsConfig.json").Get();
  // Nothing is awaited here; co_return makes the function a coroutine, as its Task result needs.
  co_return;
}
const BitInfo* BitProvider::FindBitInfo(BitType type) const { return Find(config_->BitInfos, type); }
const GUIBitBoosterInfo* BitProvider::FindGuiBoosterInfo(BitBoosterType type) const {
  return Find(config_->GuiBoosterInfos, type);
}

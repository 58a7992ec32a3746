/*
 * Keeps the list of bats that the player owns, sells him more for gems and remembers his pick.
 * Initialize binds the remote values first, then reads the owned bats and the prices, and
 * subscribes to the events last. A purchase checks the balance, takes the gems, saves the list and
 * then tells the listeners. After the results GoOnAfterResults shows a popup if one is needed, and
 * runs again for each bat received.
 */
#include "economy/bats/purchasable_bit_service.h"

#include "core/gui/gui_popup_manager.h"
#include "core/gui/screen_events.h"
#include "economy/bats/remote_list.h"
#include "economy/record/statistics_manager.h"
#include "services/remote_config/remote_config_service.h"

namespace {
// UpgradableBitService reads the first key too, to place the player on its track, so a new name or
// format must be changed in both.
constexpr auto kReceivedBitsKey = "received_bit_types", kDamagedBitsKey = "received_bit_types_damaged";

struct BatPriceConfig {
  BitType type = BitType::None;
  // Marks a price that was missing or malformed; ReadPrices drops such an entry, while 0 stays a
  // valid price.
  int price = -1;
  REFLECT(BatPriceConfig, type, (price, .min = 0))
};

// The whole numbers in a list that is broken off or otherwise no JSON any more.
std::vector<BitType> BitsIn(std::string text) {
  // Turns whatever is no digit into a space: "[100,200,3" gives 100, 200 and 3. A number cut short
  // passes here, and the caller drops it unless it names a type.
  std::ranges::replace_if(
      text, [](unsigned char c) { return !std::isdigit(c); }, ' ');
  std::istringstream numbers(text);
  std::vector<BitType> bits;
  for (int number = 0; numbers >> number;) bits.push_back(static_cast<BitType>(number));
  return bits;
}
}  // namespace

PurchasableBitService::PurchasableBitService(IBitProvider& provider, RemoteConfigService& remoteConfigService,
                                             CustomAdvertisingManager& ads, const InGameAbTestData& adSettings)
    : BitServiceBase(provider, ads, adSettings), remoteConfigService_(remoteConfigService), notifications_(provider) {}
PurchasableBitService::~PurchasableBitService() { remoteConfigService_.Unbind(this); }

Task<> PurchasableBitService::Initialize() {
  remoteConfigService_.Bind(*this);
  ReadReceivedBits();
  ReadPrices();
  bonuses_.Override(BitInfosConfig);
  FollowResults();
  subscriptions_.push_back(BitPopupEvents::OnBitReceived.Subscribe([this] {
    if (!showingBitTypes_.empty()) showingBitTypes_.pop_front();
    GoOnAfterResults();
  }));
  subscriptions_.push_back(StatisticsManager::OnGemsChanged.Subscribe([this](float, bool isAdded) {
    // Spending leaves the value as it is; gems that come in replace it, with -1 if no dearer bat
    // is in reach.
    if (isAdded) notifications_.RefreshScrollGemsValue();
  }));
  co_return;
}

// ---- what the player owns ----
void PurchasableBitService::ReadReceivedBits() {
  const auto add = [&](BitType type) {
    // Unknown types and repeats are dropped, so the repair below can add the same bat from several
    // sources.
    if (type != BitType::None && !NameOf(type).empty() && !IsBitAvailable(type)) receivedBitTypes_.push_back(type);
  };
  const auto text = CustomPrefs::GetString(kReceivedBitsKey);
  JsonSource source{.file = kReceivedBitsKey, .strict = false};
  std::vector<BitType> stored;
  if (!text.empty()) Overwrite(stored, text, source);
  std::ranges::for_each(stored, add);
  // An empty list is not accepted: a first start, with no text at all, goes on to get the default
  // bat and the stored pick.
  if (source.problems.empty() && !receivedBitTypes_.empty()) return;

  // Bats are paid for: whatever still tells of one counts, and the text is kept.
  if (!source.problems.empty()) {
    LogError("the list of bats is damaged and kept as {}: {}", kDamagedBitsKey, source.problems.front());
    CustomPrefs::SetString(kDamagedBitsKey, text);
  }
  if (stored.empty()) std::ranges::for_each(BitsIn(text), add);
  add(provider_.DefaultBitType());
  // The stored pick counts as owned even if the list lost it.
  add(currentBitType_);
  SaveReceivedBits();
}
void PurchasableBitService::SaveReceivedBits() const {
  CustomPrefs::SetString(kReceivedBitsKey, ToJson(receivedBitTypes_));
}
bool PurchasableBitService::IsBitAvailable(BitType type) const {
  return std::ranges::find(receivedBitTypes_, type) != receivedBitTypes_.end();
}

BitType PurchasableBitService::CurrentBitType() const {
  const BitType stored = currentBitType_;
  // The pick may name a bat that the provider lacks; the default then stands in, and the stored
  // value stays untouched.
  return provider_.FindBitInfo(stored) ? stored : provider_.DefaultBitType();
}
void PurchasableBitService::SetCurrentBitType(BitType type) {
  if (type == CurrentBitType()) return;
  currentBitType_ = type;
  OnBitChanged.Raise();
}

// ---- buying ----
void PurchasableBitService::ReadPrices() {
  // The first entry wins: if a type comes twice, with 50 and then 80, its price is 50.
  for (const auto& [type, price] : ReadRemoteList<BatPriceConfig>("BatPriceConfigs", BatPriceConfigs))
    if (type != BitType::None && price >= 0) remotePrices_.emplace(type, price);
}
BitPrice PurchasableBitService::GetBitPrice(BitType type) const {
  const BitInfo* bit = provider_.FindBitInfo(type);
  if (!bit) return {};
  // A remote entry changes the amount, not the currency.
  if (const auto remote = remotePrices_.find(type); remote != remotePrices_.end())
    return {bit->unlockType, remote->second};
  return OwnPrice(*bit);
}

void PurchasableBitService::BoughtBitWithGems(BitType type, const std::function<void()>& successCallback) {
  const BitInfo* bit = provider_.FindBitInfo(type);
  const auto price = static_cast<float>(GetBitPrice(type).Price);
  const auto record = StatisticsManager::Instance();
  // A refusal is silent: nothing is taken and successCallback does not run. A balance equal to the
  // price is enough.
  if (!bit || IsBitAvailable(type) || record->Gems() < price) return;
  record->DecreaseGems(price, bit->beatingCharacterSkinName, "pay_bits");
  ReceiveBit(*bit, "bought_gems");
  SetNewBitReceived(true);
  if (successCallback) successCallback();
}
void PurchasableBitService::ReceiveBit(const BitInfo& bit, const std::string& reason) {
  receivedBitTypes_.push_back(bit.type);
  // Saved before the event, so that its listeners run with the bat already stored.
  SaveReceivedBits();
  OnBitChangeAnalytic.Raise(bit, reason);
}
void PurchasableBitService::SendAnalyticChangeBit(BitType type, const std::string& reason) {
  if (const BitInfo* bit = provider_.FindBitInfo(type)) OnBitChangeAnalytic.Raise(*bit, reason);
}

// ---- popups ----
void PurchasableBitService::ShowWindow(const std::string& reason) {
  GUIPopupManager::Instance()->ShowPopup(GUIPopupType::BitsChoosingPopup, reason, {.isDuplicationAllowed = true});
}
bool PurchasableBitService::IsBoosterPercentVisible(BitBoosterType type) const {
  const auto* info = provider_.FindGuiBoosterInfo(type);
  return info && info->isPercentShowingNeeded;
}
const BitInfo* PurchasableBitService::CurrentShowingBitInfo() const {
  return showingBitTypes_.empty() ? nullptr : provider_.FindBitInfo(showingBitTypes_.front());
}
void PurchasableBitService::GoOnAfterResults() {
  if (!AreBitPopupsNeeded()) return BitServiceBase::GoOnAfterResults();
  GUIPopupManager::Instance()->ShowPopup(GUIPopupType::Bit, "show_interstitial", {.isDuplicationAllowed = true});
}

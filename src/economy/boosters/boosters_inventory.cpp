/*
 * Builds the boosters from the settings, passes the level's events on to them, and is the entrance
 * for arming, using, buying and losing them. RegisterInstance makes the boosters, binds the remote
 * values and only then opens the shop, whose prices come from them. A change goes to the booster
 * first and is reported as an action afterwards. Each booster keeps its own state; the inventory
 * adds a list of those armed in this match.
 */
#include "economy/boosters/boosters_inventory.h"

#include "core/game_events.h"
#include "core/keys/analytics_keys.h"
#include "economy/boosters/booster_kinds.h"
#include "economy/record/statistics_manager.h"
#include "engine/math/random.h"
#include "engine/scene/services.h"
#include "services/remote_config/remote_config_service.h"

template struct Registered<BoostersInventory>;
template struct RegisteredSettings<BoostersInventoryConfig>;

namespace {
template <class Kind>
std::unique_ptr<Booster> MakeKind(const Booster::Settings& settings, RemoteConfigService* remote) {
  auto kind = std::make_unique<Kind>(settings, remote);
  // Bind needs the concrete kind, whose REFLECT lists the remote fields. The object keeps its
  // address when the unique_ptr moves.
  if (remote) remote->Bind(*kind);
  return kind;
}
std::unique_ptr<Booster> Make(const Booster::Settings& settings, RemoteConfigService* remote) {
  switch (settings.BoosterType) {
    case BoosterType::Bomb:
      return MakeKind<Bomb>(settings, remote);
    case BoosterType::Magnet:
      return MakeKind<Magnet>(settings, remote);
    case BoosterType::Shield:
      return MakeKind<Shield>(settings, remote);
    case BoosterType::Spring:
      return MakeKind<Spring>(settings, remote);
  }
  // A record without a type holds 0, which is no kind, and ends here.
  throw std::runtime_error("there is no such kind of booster");
}
}  // namespace

// The service may be null, and the boosters then keep their built-in values. This must run before
// RegisterInstance, which hands the pointer on.
void BoostersInventory::Construct(Services& services) { remoteConfigService_ = services.Find<RemoteConfigService>(); }

void BoostersInventory::RegisterInstance() {
  SingletonComponent::RegisterInstance();
  for (const auto& settings : Asset<BoostersInventoryConfig>("settings/BoostersInventoryConfig.json")->BoosterSettings)
    boosters_.push_back(Make(settings, remoteConfigService_));
  if (remoteConfigService_) remoteConfigService_->Bind(*this);
  // Takes the prices that Bind has just filled in.
  boostersShop_.emplace(BoosterPriceConfigs);
  Listen(LevelEvents::OnLevelStateChanged, [this](LevelState state, Vec2) {
    // Set first, as the boosters call back into the inventory while they react.
    levelState_ = state;
    if (state == LevelState::MainMenu) activatedBoosters_.clear();
    for (const auto& booster : boosters_) booster->ReactOnLevelStateChange(state);
  });
  Listen(LevelEvents::OnDistanceChanged, [this](float distance) {
    for (const auto& booster : boosters_) booster->ReactOnDistanceChange(distance);
  });
}

// ---- looking ----
bool BoostersInventory::IsBoostersAvailable() const {
  // A negative level switches the boosters off; 3 opens them after three finished matches.
  return BoostersLevel >= 0 && StatisticsManager::Instance()->MatchesFinished >= BoostersLevel;
}
Booster& BoostersInventory::Get(BoosterType type) const {
  const auto found = std::ranges::find(boosters_, type, &Booster::Type);
  if (found == boosters_.end()) throw std::runtime_error("the boosters' settings lack " + NameOf(type));
  return **found;
}
std::vector<BoosterType> BoostersInventory::GetBoosterTypes() const {
  std::vector<BoosterType> types;
  for (const auto& booster : boosters_) types.push_back(booster->Type());
  return types;
}
std::vector<BoosterType> BoostersInventory::TypesIn(BoosterState state) const {
  auto types = GetBoosterTypes();
  std::erase_if(types, [&](BoosterType type) { return GetBoosterState(type) != state; });
  return types;
}
std::optional<BoosterType> BoostersInventory::GetRandomUnlockedBooster() const {
  auto types = GetBoosterTypes();
  // Purchasable counts as unlocked, so a kind that the player has none of can be picked. With all
  // locked the result is empty.
  std::erase_if(types, [&](BoosterType type) { return GetBoosterState(type) == BoosterState::Locked; });
  return types.empty() ? std::nullopt : std::optional(Random::Pick(types));
}

// ---- changing ----
void BoostersInventory::ActivateBooster(BoosterType type) {
  Get(type).Activate();
  ReportBoosterAction(type, BoosterAction::Activate,
                      IsLevelFlying() ? AnalyticsKeys::MenuGameplay : AnalyticsKeys::Menu);
  // Remembers what was armed in this match, each type once; being used does not take it off the
  // list.
  if (std::ranges::find(activatedBoosters_, type) == activatedBoosters_.end()) activatedBoosters_.push_back(type);
}
void BoostersInventory::DeactivateBooster(BoosterType type) {
  Get(type).Deactivate();
  std::erase(activatedBoosters_, type);
  ReportBoosterAction(type, BoosterAction::Deactivate, AnalyticsKeys::Menu);
}
bool BoostersInventory::TryUseBooster(BoosterType type, bool isReportNeeded) {
  if (!Get(type).TryUse()) return false;
  // Magnet and Spring raise Use themselves from BeginUse, so a caller can avoid a second report
  // for the same flight.
  if (isReportNeeded) ReportBoosterAction(type, BoosterAction::Use, AnalyticsKeys::Level);
  return true;
}
void BoostersInventory::TakeFreeBooster(BoosterType type) {
  AddBooster(type);
  ReportBoosterAction(type, BoosterAction::Get, AnalyticsKeys::FirstTimeFree);
}
bool BoostersInventory::TryBuyBooster(BoosterType type) {
  // The shop decides first, so a failed purchase adds and reports nothing.
  if (!boostersShop_->TryBuyBooster(type)) return false;
  AddBooster(type);
  ReportBoosterAction(type, BoosterAction::Purchase,
                      IsLevelFlying() ? AnalyticsKeys::ShopGameplay : AnalyticsKeys::Shop, &GetBoosterPrice(type));
  return true;
}
void BoostersInventory::LoseActiveBoosters() {
  for (const BoosterType type : GetActiveBoosterTypes()) {
    // Unlike DeactivateBooster this costs one: a stock of 2 falls to 1, and the booster is
    // Available again.
    Get(type).Lose();
    ReportBoosterAction(type, BoosterAction::Deactivate, AnalyticsKeys::LevelFinish);
  }
}

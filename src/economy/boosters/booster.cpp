/*
 * Runs one booster through its states and keeps state, count and usage in the preferences.
 * Progress turns Locked into Free; from then on the count decides between Available and
 * Purchasable, and Activate arms it. TryUse spends an armed one, while a kind that acts the whole
 * flight has its use counted in BeginUse at the start. Changes in play go through SetState, which
 * saves and raises StateChanged.
 */
#include "economy/boosters/booster.h"

#include "core/audio/audio_manager.h"
#include "core/keys/analytics_keys.h"
#include "core/prefs/custom_prefs.h"
#include "core/util/localization_manager.h"
#include "economy/boosters/boosters_inventory.h"
#include "services/remote_config/remote_config_service.h"

// The keys contain the enum's names, so renaming a type would lose what is stored for it.
Booster::Booster(const Settings& settings, const char* unlockCurrentValueKey, RemoteConfigService* remote)
    : settings_(settings),
      stateKey_("Boosters_" + NameOf(settings.BoosterType) + ".State"),
      countKey_("Boosters_" + NameOf(settings.BoosterType) + ".Count"),
      usageKey_("Boosters_" + NameOf(settings.BoosterType) + ".Usage"),
      unlockCurrentValueKey_(unlockCurrentValueKey),
      unlockCurrentValue_(CustomPrefs::GetInt(unlockCurrentValueKey)),
      remote_(remote) {
  // The game ended while it was armed.
  if (CustomPrefs::GetInt(stateKey_) == static_cast<int>(BoosterState::Active))
    CustomPrefs::SetInt(stateKey_, static_cast<int>(BoosterState::Available), true);
}
Booster::~Booster() {
  if (remote_) remote_->Unbind(this);
}

// ---- what is stored ----
BoosterState Booster::State() {
  const auto state = static_cast<BoosterState>(CustomPrefs::GetInt(stateKey_));
  // Reading can unlock: with a progress of 250 and a requirement lowered from 300 to 200, the next
  // call saves Free and raises StateChanged.
  return state == BoosterState::Locked && TryUnlock() ? BoosterState::Free : state;
}
void Booster::SetState(BoosterState state) {
  CustomPrefs::SetInt(stateKey_, static_cast<int>(state), true);
  StateChanged.Raise(Type(), state);
}
int Booster::Count() const { return std::max(0, CustomPrefs::GetInt(countKey_)); }
void Booster::SetCount(int count) {
  CustomPrefs::SetInt(countKey_, count);  // SetState writes both at once
  // An empty stock does not return to Free, so the gift comes once.
  SetState(count > 0 ? BoosterState::Available : BoosterState::Purchasable);
}
int Booster::Usage() const { return CustomPrefs::GetInt(usageKey_); }

bool Booster::IsLevelFlying() { return BoostersInventory::Instance()->IsLevelFlying(); }

// ---- arming and acting ----
void Booster::Activate() {
  SetState(BoosterState::Active);
  AudioManager::Instance()->PlayAudioWithKey(settings_.AudioKeys.Activation);
  // Armed before the flight, it waits for ReactOnLevelStateChange instead.
  if (ActsWholeFlight() && IsLevelFlying()) BeginUse();
}
void Booster::Deactivate() {
  // Keeps a booster that is not armed, a locked one above all, from becoming Available.
  if (State() != BoosterState::Active) return;
  SetState(BoosterState::Available);
  AudioManager::Instance()->PlayAudioWithKey(settings_.AudioKeys.Deactivation);
}
void Booster::Lose() {
  Deactivate();
  SetCount(Count() - 1);
}

void Booster::BeginUse() {
  // A usage above 0 stops ReactOnLevelStateChange from counting the same flight twice.
  CustomPrefs::SetInt(usageKey_, Usage() + 1);
  BoostersInventory::BoosterActionHappened.Raise(Type(), BoosterAction::Use, AnalyticsKeys::Level, nullptr);
}
bool Booster::TryUse() {
  if (State() != BoosterState::Active) return false;
  // Ends the Active state, so a second call fails until the booster is armed again.
  Spend();
  CustomPrefs::SetInt(usageKey_, Usage() + 1);
  PlayUsageSound();
  return true;
}
void Booster::Spend() {
  // Told before the count falls, while the state is still Active.
  if (IsLevelFlying())
    BoostersInventory::BoosterActionHappened.Raise(Type(), BoosterAction::Deactivate, AnalyticsKeys::Level, nullptr);
  SetCount(Count() - 1);
}
void Booster::PlayUsageSound() const { AudioManager::Instance()->PlayAudioWithKey(settings_.AudioKeys.Usage); }

void Booster::ReactOnLevelStateChange(LevelState levelState) {
  if (levelState == LevelState::MainMenu) CustomPrefs::SetInt(usageKey_, 0);
  // A revived penguin flies on with what he wears.
  if (IsLevelFlying() && ActsWholeFlight() && Usage() == 0 && State() == BoosterState::Active) BeginUse();
}

// ---- unlocking ----
bool Booster::TryUnlock() {
  // Callers make sure of Locked first: a booster already unlocked would be thrown back to Free.
  if (unlockCurrentValue_ < UnlockRequirementValue()) return false;
  SetState(BoosterState::Free);
  return true;
}
void Booster::TrackUnlockProgress(int value) {
  // Adds up over time: 298 and 2 more reach a requirement of 300.
  if (State() == BoosterState::Locked) SetUnlockCurrentValue(unlockCurrentValue_ + value);
}
void Booster::SetUnlockCurrentValue(int value) {
  if (std::exchange(unlockCurrentValue_, value) == value) return;
  CustomPrefs::SetInt(unlockCurrentValueKey_, value);
  if (TryUnlock())
    BoostersInventory::BoosterActionHappened.Raise(Type(), BoosterAction::Unlock, AnalyticsKeys::Level, nullptr);
}

// ---- texts ----
std::string Booster::GetLocalizedName() const {
  return LocalizationManager::GetTextByKey(settings_.LocalizationKeys.Name);
}
std::string Booster::GetLocalizedDescription() const {
  return LocalizationManager::GetTextByKey(settings_.LocalizationKeys.Description);
}
std::string Booster::GetLocalizedRequirement() const {
  // With 300 needed and 120 done, 180 are left; a progress beyond the requirement gives 0.
  return GetRequirementFor(std::max(0, UnlockRequirementValue() - unlockCurrentValue_));
}
std::string Booster::GetRequirementFor(int value) const {
  return LocalizationManager::GetTextWithNumber(settings_.LocalizationKeys.Requirement, value);
}

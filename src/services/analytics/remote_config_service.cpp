/*
 * Keeps the remote values, laid over the defaults from the settings file, and writes them into
 * bound objects. An object is filled when it is bound and again at each UpdateValues().
 */
#include "services/analytics/remote_config_service.h"

#include "core/util/outside_service.h"
#include "engine/assets/asset.h"
#include "engine/log.h"
#include "services/analytics/remote_config_settings.h"

template struct RegisteredSettings<RemoteConfigSettings>;

namespace {
nlohmann::json ReadDefaults() {
  nlohmann::json defaults = nlohmann::json::object();
  const auto add = [&](const auto& table) {
    for (const auto& [key, value] : table)
      if (!defaults.emplace(key, value).second) LogError("[RemoteConfigs]: {} has two defaults", key);
  };
  try {
    const Asset<RemoteConfigSettings> settings("settings/RemoteConfigSettings.json");
    add(settings->stringValues);
    add(settings->intValues);
    add(settings->floatValues);
    add(settings->boolValues);
  } catch (const std::exception& e) {
    // With no defaults UpdateValues() accepts no key at all.
    LogError("[RemoteConfigs]: RemoteConfigSettings was not found. {}", e.what());
  }
  return defaults;
}
}  // namespace

// values_ copies defaults_, which is declared before it and so is ready.
RemoteConfigService::RemoteConfigService() : defaults_(ReadDefaults()), values_(defaults_) {}

void RemoteConfigService::Add(const Bound& bound) {
  // Dead objects go first: a new one may lie at the address of a dead one and would pass for
  // already bound.
  std::erase_if(bound_, [](const Bound& b) { return b.id && !Object::IsAlive(*b.id); });
  if (std::ranges::find(bound_, bound.object, &Bound::object) != bound_.end()) return;
  bound_.push_back(bound);
  Update(bound);
}
void RemoteConfigService::Unbind(const void* remoteObject) {
  std::erase_if(bound_, [&](const Bound& b) { return b.object == remoteObject; });
}

void RemoteConfigService::Update(const Bound& bound) const {
  if (bound.id && !Object::IsAlive(*bound.id)) return;
  JsonSource source{.file = bound.type->name, .strict = false};
  ApplyRemote(values_, bound.object, *bound.type, source);
  for (const auto& problem : source.problems) LogError("[RemoteConfigs]: {}", problem);
}

void RemoteConfigService::UpdateValues(std::map<std::string, std::string> values) {
  // Starts over from the defaults, so a key missing from this update loses its earlier remote
  // value.
  values_ = defaults_;
  for (auto& [key, value] : values)
    if (const auto known = values_.find(key); known != values_.end()) *known = std::move(value);
  // Walks a copy, so that changes to bound_ during an update can't break the loop.
  for (const auto& bound : std::vector(bound_)) Update(bound);
}

Task<bool> RemoteConfigService::InitializeWithFirebaseAsync() {
  const bool isAvailable = co_await Outside::Ask(OutsideService::RemoteConfig);
  if (isAvailable) firebaseRemoteConfigsDataFetched.Raise();  // this computer's source has nothing but the defaults
  co_return isAvailable;
}

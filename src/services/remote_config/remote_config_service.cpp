/*
 * Brings remote values into the marked fields of bound objects and keeps them up to date. Follow
 * fetches in a loop and hands each new answer to Activate, which may validate it and passes it to
 * UpdateValues; that saves the state, raises the events and sets the bound fields again. A field
 * gets its value through Find and Set: the saved one first, then the default. Binding works before
 * any fetch, because the constructor has already loaded settings, defaults and saved state.
 */
#include "services/remote_config/remote_config_service.h"

#include <strings.h>

#include <chrono>

#include "engine/assets/asset.h"
#include "engine/log.h"
#include "engine/time/waits.h"
#include "services/analytics/data_services.h"

template struct RegisteredSettings<RemoteConfigSettings>;

namespace {
RemoteConfigSettings ReadSettings() {
  try {
    return *Asset<RemoteConfigSettings>("settings/RemoteConfigSettings.json");
  } catch (const std::exception& e) {
    LogError("[RemoteConfigs]: RemoteConfigSettings was not found. {}", e.what());
    // Without the file the service runs on the built-in settings: no address, so no server, and no
    // defaults but the two version keys.
    return {};
  }
}

RemoteValues DefaultsOf(const RemoteConfigSettings& settings) {
  RemoteValues defaults;
  // The first default of a key stays: one that is in both stringValues and intValues keeps the
  // string. Numbers and flags become text, so true is kept as "true".
  const auto add = [&](const std::string& key, const auto& value) {
    const bool isNew = [&] {
      if constexpr (std::is_same_v<std::decay_t<decltype(value)>, std::string>)
        return defaults.emplace(key, value).second;
      else
        return defaults.emplace(key, fmt::format("{}", value)).second;
    }();
    if (!isNew) LogError("[RemoteConfigs]: {} has two defaults", key);
  };
  for (const auto& [key, value] : settings.stringValues) add(key, value);
  for (const auto& [key, value] : settings.intValues) add(key, value);
  for (const auto& [key, value] : settings.floatValues) add(key, value);
  for (const auto& [key, value] : settings.boolValues) add(key, value);
  const auto& [recommended, minimum] = settings.updateSettings;
  if (recommended.key.empty() && minimum.key.empty())
    LogError("[RemoteConfigs]: The keys for \"Update Settings\" are empty.");
  else
    for (const auto& [key, value] : {recommended, minimum}) add(key, value);
  return defaults;
}

// Compares only keys that both sides have: from {a: 1, b: 2} to {a: 3, c: 4} the result is {a: 3}.
RemoteValues ChangedSince(const RemoteValues& old, const RemoteValues& now) {
  RemoteValues changed;
  for (const auto& [key, value] : now)
    if (const auto before = old.find(key); before != old.end() && before->second != value) changed.emplace(key, value);
  return changed;
}

// Name and value are taken by copy, because the coroutine can still be waiting when its caller has
// returned.
Task<> SetUserProperty(std::string name, std::string value) {
  co_await Until([] { return !DataServices::appServices || DataServices::appServices->IsReady(); });
  if (!DataServices::appServices) co_return;
  DataServices::appServices->SetUserProperty(name, value);
  LogInfo("[RemoteConfigs]: SetUserProperty - {}:{}", name, Printable(value));
}
}  // namespace

bool MediaSourceAttributionData::IsOrganic() const { return strcasecmp(af_status.c_str(), "organic") == 0; }

// Members are built in the order of their declaration in the class, and several need earlier ones:
// defaults_ needs settings_, data_ needs defaults_, savedValues_ needs data_. The callbacks hold
// this, so the service must stay at one address.
RemoteConfigService::RemoteConfigService()
    : settings_(ReadSettings()),
      defaults_(DefaultsOf(settings_)),
      data_(defaults_),
      savedValues_(data_.Saved().Values()),
      validator_([this](const auto& title, const auto& message) { SendAlert(title, message); }),
      source_(settings_.sourceAddress) {
  ConfigAppVersionRequirement.defaultValue = [this](const auto& key) { return GetDefaultValue(key); };
  ConfigAppVersionRequirement.sendAlert = [this](const auto& title, const auto& message) { SendAlert(title, message); };
  Bind(ConfigAppVersionRequirement);
}

// ---- bound objects ----
void RemoteConfigService::Add(const Bound& bound) {
  // The dead go first: a new object may have got the address of a dead one, and the search by
  // address would then take it for bound and give it no values.
  std::erase_if(bound_, [](const Bound& b) { return b.id && !Object::IsAlive(*b.id); });
  if (std::ranges::find(bound_, bound.object, &Bound::object) != bound_.end()) return;
  bound_.push_back(bound);
  Update(bound);
}
void RemoteConfigService::Unbind(const void* remoteObject) {
  std::erase_if(bound_, [&](const Bound& b) { return b.object == remoteObject; });
}
bool RemoteConfigService::IsBound(const Bound& bound) const {
  return std::ranges::find(bound_, bound.object, &Bound::object) != bound_.end() &&
         (!bound.id || Object::IsAlive(*bound.id));
}
void RemoteConfigService::Update(const Bound& bound) const {
  if (IsBound(bound)) EachRemoteField(bound.object, *bound.type, [this](const RemoteField& field) { Set(field); });
}

std::optional<std::string> RemoteConfigService::GetDefaultValue(const std::string& key) const {
  const auto found = defaults_.find(key);
  return found == defaults_.end() ? std::nullopt : std::optional(found->second);
}
std::optional<std::string> RemoteConfigService::Find(const std::string& key) const {
  if (const auto saved = savedValues_.find(key); saved != savedValues_.end() && !settings_.useDefaultValues)
    return saved->second;
  const auto value = GetDefaultValue(key);
  if (value)
    Log("The key ({}) was not found in the table and will be taken from the default settings.", key);
  else
    Log("This key is missing from the database | {}", key);
  return value;
}

// Tries the value first, and the default when validation refuses the value or it can't be read. A
// value equal to the default skips validation. With a maximum of 10, a value of 50 and a default
// of 5, validation at binding refuses 50 and the field gets 5. Without a default, a refused value
// leaves the field untouched.
void RemoteConfigService::Set(const RemoteField& field) const {
  const std::string key = field.marks.remote;
  const auto value = Find(key), fallback = GetDefaultValue(key);
  if (!value) return LogError("[RemoteConfigs]: Value for {} is null.", key);
  const auto read = [&](const std::string& text) {
    JsonSource source{.file = field.owner, .strict = false};
    ReadRemote(text, field, source);
    for (const auto& problem : source.problems) LogError("[RemoteConfigs]: {}", problem);
    return source.problems.empty();
  };
  const bool isDefault = value == fallback;
  const bool isSound =
      isDefault || !Has(settings_.validationType, ValidationType::Bind) || validator_.Validate(field, *value);
  if ((!isSound || !read(*value)) && !isDefault && fallback) read(*fallback);
}

// ---- values from the server ----
Task<bool> RemoteConfigService::InitializeWithFirebaseAsync() {
  // A second call starts no second loop but waits for the same flag.
  if (!following_) following_.emplace(Follow());
  co_await Until([this] { return isFirstFetchOver_; });
  co_return isFetchedOnce_;
}

// Answers are worked through one after the other, however long each takes.
Task<> RemoteConfigService::Follow() {
  constexpr double kSecondsBetweenFetches = 5 * 60;
  for (;;) {
    try {
      if (auto values = co_await source_.Fetch()) co_await Activate(std::move(*values));
    } catch (const std::exception& e) {
      LogError("[RemoteConfigs]: {}", e.what());
    }
    // Set after a failure too, so that a start without a network gets its false instead of waiting
    // on.
    isFirstFetchOver_ = true;
    if (!source_.HasAddress()) co_return;
    co_await UnscaledDelay(kSecondsBetweenFetches);
  }
}

Task<> RemoteConfigService::Activate(RemoteValues values) {
  const bool isKnown = !remoteValues_.empty() && std::ranges::all_of(remoteValues_, [&](const auto& old) {
    const auto now = values.find(old.first);
    return now != values.end() && now->second == old.second;
  });
  if (isKnown) co_return;
  // Noted before the check, so that the same refused answer isn't validated and told again.
  remoteValues_ = values;
  // One bad value refuses the whole answer, and the saved state stays in force. The event below is
  // still raised, since the server did answer.
  if (Has(settings_.validationType, ValidationType::UpdateConfigs) && !co_await AreValid(values))
    LogError("[RemoteConfigs]: Remote config validation failed. Please check the logs for more details.");
  else
    UpdateValues(values);
  if (!std::exchange(isFetchedOnce_, true)) firebaseRemoteConfigsDataFetched.Raise();
}

// In slices, so that no frame waits for it.
Task<bool> RemoteConfigService::AreValid(RemoteValues values) {
  using Watch = std::chrono::steady_clock;
  constexpr std::chrono::milliseconds kSlice(100);
  bool areValid = true;
  auto start = Watch::now();
  // Goes through a copy, as objects can be bound or unbound while this waits for a frame; IsBound
  // then skips those that have gone. The clock is read between objects, so the fields of one
  // object are checked in one go.
  for (const auto& bound : std::vector(bound_)) {
    if (Watch::now() - start > kSlice) {
      co_await NextFrame();
      start = Watch::now();
    }
    if (!IsBound(bound)) continue;
    EachRemoteField(bound.object, *bound.type, [&](const RemoteField& field) {
      if (const auto found = values.find(field.marks.remote); found != values.end())
        areValid &= validator_.Validate(field, found->second, true);
    });
  }
  co_return areValid;
}

void RemoteConfigService::UpdateValues(const RemoteValues& values) {
  // Copied before Save replaces it, since the comparison needs both states. Saving comes before
  // the events, so that AbText already tells the new tests in them and in their handlers.
  const auto old = data_.Saved();
  data_.Save(AbTestState::From(values, defaults_));
  const auto oldValues = std::exchange(savedValues_, data_.Saved().Values());
  const auto& names = settings_.abGroupEventParams;
  for (const auto& [action, test, group] : data_.Saved().CompareAbTest(old))
    if (action != CompareResultAction::Same)
      abGroupDataChangedCallback.Raise({{names.action, action == CompareResultAction::Add ? "add" : "remove"},
                                        {names.abGroupName, test + ":" + group},
                                        {names.abGroupGlobal, AbText()}});
  Log("Remote data loaded and ready: {} values, tests \"{}\", changed: {}", savedValues_.size(), Printable(AbText()),
      oldValues != savedValues_);
  if (oldValues == savedValues_) return;
  configsChangedCallback.Raise(ChangedSince(oldValues, savedValues_));
  // Again a copy, since the handler of an alert may bind or unbind objects on the way.
  for (const auto& bound : std::vector(bound_)) Update(bound);
}

// ---- what others should know ----
void RemoteConfigService::SendAlert(const std::string& title, const std::string& message) const {
  const auto text = "[RemoteConfigs]: " + title, details = message + "\nAbTestData: " + Printable(AbText());
  LogError("{}\n{}", text, details);
  alerted.Raise(text, details);
}
void RemoteConfigService::SetMediaSource(const MediaSourceAttributionData& data) {
  // An install without a named source counts as organic, and so does an af_status of "Organic", as
  // the comparison ignores case.
  const bool isOrganic = data.media_source.empty() || data.IsOrganic();
  Detach(SetUserProperty("media_source", isOrganic ? "organic" : data.media_source));
}

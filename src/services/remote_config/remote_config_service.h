#pragma once
#include <nlohmann/json.hpp>
#include <vector>

#include "engine/log.h"
#include "engine/reflect/type.h"
#include "engine/scene/event.h"
#include "engine/time/task.h"
#include "services/remote_config/remote_config_app_version_requirement.h"
#include "services/remote_config/remote_config_settings.h"
#include "services/remote_config/remote_config_source.h"
#include "services/remote_config/remote_config_validator_service.h"

// How the install came about, as the attribution service answers.
struct MediaSourceAttributionData {
  std::string af_status, media_source, campaign;
  REFLECT(MediaSourceAttributionData, af_status, media_source, campaign)
  bool IsOrganic() const;
};

// Tunes the game from outside: fields marked .remote get the value of their key when their object is
// bound, and at every change from then on. The server's last values hold without a network too; a value
// that makes no sense gives way to its default.
class RemoteConfigService {
 public:
  RemoteConfigService();

  Event<> firebaseRemoteConfigsDataFetched;                         // once, after the first answer of the server
  Event<const RemoteValues&> configsChangedCallback;                // those with another text than before
  Event<const nlohmann::ordered_json&> abGroupDataChangedCallback;  // a test began or ended: the event's parameters
  // Title and details: somebody should mend the server. Of every instance, for the mistakes found at its making.
  static inline Event<const std::string&, const std::string&> alerted;

  // A plain object must stay alive until Unbind; components and other Objects drop out by themselves.
  template <class... T>
  void Bind(T&... remoteConfigObjects) {
    (Add({&remoteConfigObjects, &TypeOf<T>(), IdOf(remoteConfigObjects)}), ...);
  }
  void Unbind(const void* remoteObject);

  // Begins to follow the server and waits for its first answer. False: none came.
  Task<bool> InitializeWithFirebaseAsync();
  void UpdateValues(const RemoteValues& values);  // what the server says now

  std::string AbText() const { return data_.Saved().AbText(); }
  CurrentUpdateType CheckVersion() const { return ConfigAppVersionRequirement.CheckVersion(); }
  std::optional<std::string> GetDefaultValue(const std::string& key) const;
  void SendAlert(const std::string& title, const std::string& message) const;
  static void SetMediaSource(const MediaSourceAttributionData& data);

  RemoteConfigAppVersionRequirement ConfigAppVersionRequirement;

 private:
  struct Bound {
    void* object;
    const Type* type;
    std::optional<ObjectId> id;
  };
  template <class T>
  static std::optional<ObjectId> IdOf(const T& object) {
    if constexpr (std::is_base_of_v<Object, T>) return object.Id();
    return {};
  }
  void Add(const Bound& bound);
  bool IsBound(const Bound& bound) const;
  void Update(const Bound& bound) const;
  void Set(const RemoteField& field) const;
  std::optional<std::string> Find(const std::string& key) const;

  Task<> Follow();
  Task<> Activate(RemoteValues values);
  Task<bool> AreValid(RemoteValues values);
  template <class... Args>
  void Log(fmt::format_string<Args...> format, Args&&... args) const {
    if (settings_.enableLogs) LogInfo("[RemoteConfigs]: {}", fmt::format(format, std::forward<Args>(args)...));
  }

  const RemoteConfigSettings settings_;
  const RemoteValues defaults_;
  RemoteConfigData data_;
  RemoteValues savedValues_;
  RemoteValues remoteValues_;  // of the last answer, also those that the game doesn't know
  RemoteConfigValidatorService validator_;
  std::vector<Bound> bound_;  // in order of binding
  RemoteConfigSource source_;
  bool isFetchedOnce_ = false, isFirstFetchOver_ = false;
  std::optional<Task<>> following_;
};

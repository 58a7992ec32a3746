#pragma once
#include <map>
#include <nlohmann/json.hpp>
#include <vector>

#include "engine/reflect/type.h"
#include "engine/scene/event.h"
#include "engine/time/task.h"

// Tunes the game from outside: fields marked .remote get the value of their key when their object is
// bound, and at every update from then on.
class RemoteConfigService {
 public:
  RemoteConfigService();  // reads the defaults
  Event<> firebaseRemoteConfigsDataFetched;

  // A plain object must stay alive until Unbind; components and other Objects drop out by themselves.
  template <class... T>
  void Bind(T&... remoteConfigObjects) {
    (Add({&remoteConfigObjects, &TypeOf<T>(), IdOf(remoteConfigObjects)}), ...);
  }
  void Unbind(const void* remoteObject);

  // Starts the source of remote values. False: none will come.
  Task<bool> InitializeWithFirebaseAsync();
  // What the source told last. Keys that have no default are left out.
  void UpdateValues(std::map<std::string, std::string> values);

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
  void Update(const Bound& bound) const;

  const nlohmann::json defaults_;
  nlohmann::json values_;
  std::vector<Bound> bound_;  // in order of binding
};

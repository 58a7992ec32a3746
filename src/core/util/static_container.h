#pragma once
#include <map>
#include <nlohmann/json_fwd.hpp>

#include "engine/log.h"
#include "engine/reflect/enum.h"
#include "engine/scene/event.h"
#include "engine/scene/object.h"

ENUM(StaticType, GameManager = 17, StaticPattern = 23, Analytics = 601, AnalyticsAppMetrica = 603,
     AnalyticsFacebook = 604, AnalyticsFirebase = 607, CheatController = 904)
ENUM(Message, DestroyStatic = 164, StaticInicialized = 50002)

// What may be found in the container below.
class IStatic {
 public:
  virtual ~IStatic() = default;
  Event<Message, StaticType> OnMessage;  // DestroyStatic when it goes
};
class IGameManager : public IStatic {
 public:
  // Sets what every analytics event tells of the player.
  virtual void GetGlobalParameters(nlohmann::ordered_json& data) const = 0;
};
class ICheatController : public IStatic {
 public:
  virtual bool CheatBuid() const = 0;
  virtual bool DisableUI() const = 0;
  virtual bool DisableADS() const = 0;
  virtual bool ForceLikeSubscribe() const = 0;
  virtual bool ForceOpenContent() const = 0;
  Event<> OnChangeOptions;
};

// Long-lived objects of the game scene, for those that know neither the scene nor the services. Keep what
// you found: each further look is a warning in the log.
class StaticContainer {
 public:
  static inline Event<Message, StaticType> OnMessage;  // StaticInicialized after each change

  static void Set(StaticType type, Ref<IStatic> object) {
    entries_[type] = object;
    OnMessage.Raise(Message::StaticInicialized, type);
  }
  static void Leave(StaticType type, const IStatic& object) {  // another one may have taken the place
    object.OnMessage.Raise(Message::DestroyStatic, type);
    if (const IStatic* now = entries_[type].Get(); !now || now == &object) Set(type, {});
  }
  template <class T>
  static Ref<T> Get(StaticType type) {
    IStatic* const entry = entries_[type].Get();
    const Ref<T> found = dynamic_cast<T*>(entry);
    if (entry && !found) {
      LogInfo("Static with type {} not initialized! Fix IT!", NameOf(type));
    } else if (const int count = ++counts_[type]; count > 1) {
      LogWarning("Too more calls: {}=>{}", NameOf(type), count);
    }
    return found;
  }

 private:
  static inline std::map<StaticType, Ref<IStatic>> entries_;
  static inline std::map<StaticType, int> counts_;
};

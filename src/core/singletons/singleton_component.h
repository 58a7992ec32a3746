#pragma once
#include "core/logging/custom_debug.h"
#include "engine/scene/world.h"

// The base of every scene manager of which one exists:
//
//   class MissionsManager : public SingletonComponent<MissionsManager> { … REFLECT(MissionsManager) };
//   MissionsManager::Instance()->Check();
//
// Instance makes the manager when there is none, on a node of its own that outlives scenes; once it
// has been destroyed, or while the world ends, it stays null instead. A second one made by a scene
// is not registered.
Node& AutoSingletonsRoot();

template <class T>
class SingletonComponent : public Component {
 public:
  static Ref<T> Instance() {
    if (instance_ || !World::CurrentIfAny() || World::Current().IsEnding() || gone_) return instance_;
    if (instance_.Id() != ObjectId{}) return {};  // destroyed in this very step
    CustomDebug::LogWarning("Create singleton : {}", Reflection::Name<T>);
    Node& node = AutoSingletonsRoot().AddChild(Reflection::Name<T>);
    T& made = node.template Add<T>();
    return &made;
  }
  static Ref<T> InstanceIfExist() { return instance_ ? instance_ : Ref<T>(); }
  static bool HasFoundInstance() { return static_cast<bool>(instance_); }

  void OnCreate() final { RegisterInstance(); }
  void OnDestroy() final { UnregisterInstance(); }

 protected:
  // Run when the manager is created and destroyed. Managers with work to do there override them and
  // call these first.
  virtual void RegisterInstance() {
    if (++count_ > 1) {
      CustomDebug::LogWarning("More than one awake of SingletonComponent {}", Reflection::Name<T>);
      return;
    }
    instance_ = static_cast<T*>(this);
  }
  virtual void UnregisterInstance() {
    if (count_ < 1) {
      CustomDebug::LogWarning("More than one destroy of SingletonComponent {}", Reflection::Name<T>);
      return;
    }
    if (--count_ > 0) return;
    gone_ = World::CurrentIfAny() && !World::Current().IsEnding();  // else the next world starts anew
    instance_ = {};
  }

 private:
  static inline Ref<T> instance_;
  static inline int count_ = 0;      // made and not yet destroyed
  static inline bool gone_ = false;  // the last one was destroyed in mid-game: no new one is made on demand
};

#pragma once
#include <map>
#include <memory>
#include <typeindex>
#include <vector>

#include "engine/time/task.h"
#include "toolkit/app/app_lifecycle.h"

class AppHost;
class AppHostBuilder;

// A part of an application that comes up with its host: all of a layer are configured, then all of it run,
// then the next lower layer has its turn.
class IAppHostPlugin {
 public:
  virtual ~IAppHostPlugin() = default;
  virtual AppHostLayer Layer() const { return AppHostLayer::Default; }
  virtual void Setup(AppHostBuilder&) {}  // as soon as it is added
  virtual Task<> Configure(AppHost&) { co_return; }
  virtual Task<> Run(AppHost&) { co_return; }
};

// One plug-in of a class.
class AppHostPlugins {
 public:
  using Chunk = std::vector<std::shared_ptr<IAppHostPlugin>>;  // of one layer, in the order added

  void Add(std::shared_ptr<IAppHostPlugin> plugin);  // throws std::logic_error when its class is there already
  template <class T>
  T* Get() const {
    return static_cast<T*>(Find(typeid(T)));
  }
  template <class T>
  bool Remove() {
    return Remove(typeid(T));
  }
  void Clear() { chunks_.clear(); }
  const auto& Chunks() const { return chunks_; }  // the highest layer first

 private:
  IAppHostPlugin* Find(std::type_index type) const;
  bool Remove(std::type_index type);
  std::map<AppHostLayer, Chunk, std::greater<>> chunks_;
};

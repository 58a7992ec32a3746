#pragma once
#include "engine/scene/event.h"

// What fills a billboard.
class IAdvertisingProvider {
 public:
  virtual ~IAdvertisingProvider() = default;
  Event<bool> ReadyChanged;  // also when what it tried to load never came, with false
  virtual bool IsReady() const = 0;
  virtual void Load() = 0;
  virtual bool CheckReady() = 0;  // looks anew
};

// One billboard. Its pool hides it until it is handed out.
class IAdvertisingPlacement {
 public:
  virtual ~IAdvertisingPlacement() = default;
  virtual IAdvertisingProvider& Provider() const = 0;
  virtual bool IsLoading() const = 0;
  virtual bool IsSelected() const = 0;
  virtual void Initialize() = 0;
  virtual void Select() = 0;   // it is handed out and shown
  virtual void Release() = 0;  // it is back in the pool
  virtual void Restart() = 0;
  virtual void Load() = 0;
  virtual void OnLoaded() = 0;
  virtual void OnLoadFailed() = 0;
  virtual bool CheckReady() = 0;  // whether there is something on it
};

class IPlacementFactory {
 public:
  virtual ~IPlacementFactory() = default;
  virtual IAdvertisingPlacement& Create() = 0;
  virtual void Return(IAdvertisingPlacement& placement) = 0;
};

#pragma once
#include "engine/reflect/reflect.h"
#include "engine/scene/event.h"
#include "engine/time/task.h"

// The program of small bitcoin rewards.
struct ZbdSettings {
  bool IsZbdEnabled = false;
  REFLECT(ZbdSettings, (IsZbdEnabled, .remote = "ZbdEnabled"))
};

class IZbdService {
 public:
  virtual ~IZbdService() = default;
  virtual bool IsInitialized() const = 0;
  virtual Task<> Initialize(std::string userId, std::string appId) = 0;
  virtual Task<> SendRewardAsync(int amount) = 0;
  Event<> Initialized;
};

class ZbdService : public IZbdService {
 public:
  bool IsInitialized() const override { return isInitialized_; }
  Task<> Initialize(std::string userId, std::string appId) override;
  Task<> SendRewardAsync(int /*amount*/) override { co_return; }

 private:
  bool isInitialized_ = false;
};

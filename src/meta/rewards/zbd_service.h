#pragma once
#include <optional>

#include "engine/reflect/reflect.h"
#include "engine/scene/event.h"
#include "engine/time/task.h"

// The program of small bitcoin rewards.
struct ZbdSettings {
  bool IsZbdEnabled = false;
  REFLECT(ZbdSettings, (IsZbdEnabled, .remote = "ZbdEnabled"))
};

struct ZbdUserData {
  int Balance = 0;
};

class IZbdService {
 public:
  virtual ~IZbdService() = default;
  virtual bool IsInitialized() const = 0;
  virtual Task<> Initialize(std::string userId, std::string appId) = 0;
  virtual Task<> SendRewardAsync(int amount) = 0;
  virtual Task<std::optional<ZbdUserData>> GetUserData() = 0;  // nothing without a linked account
  Event<> Initialized, RewardSent;
};

class ZbdService : public IZbdService {
 public:
  bool IsInitialized() const override { return isInitialized_; }
  Task<> Initialize(std::string userId, std::string appId) override;
  Task<> SendRewardAsync(int /*amount*/) override { co_return; }
  Task<std::optional<ZbdUserData>> GetUserData() override { co_return std::nullopt; }

 private:
  bool isInitialized_ = false;
};

// The program's own window.
class IZbdPresenter {
 public:
  virtual ~IZbdPresenter() = default;
  virtual void ShowModal() = 0;
};

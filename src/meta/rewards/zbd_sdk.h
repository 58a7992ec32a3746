#pragma once
#include "core/singletons/settings_singleton.h"
#include "engine/time/waits.h"

// How the rewards program answers.
struct ZbdAnswer {
  bool success = false, maintenance = false;
  std::string message;
  REFLECT(ZbdAnswer, success, maintenance, message)
};
struct ZbdStatusAnswer : ZbdAnswer {
  std::string status;
  REFLECT(ZbdStatusAnswer, status)
};
struct ZbdBalanceAnswer : ZbdAnswer {
  int balance = 0, withdrawalLimit = 0;
  bool canWithdraw = false;
  REFLECT(ZbdBalanceAnswer, (balance, .min = 0), (withdrawalLimit, .min = 0), canWithdraw)
};

// All that the game needs of the program of bitcoin rewards.
class IZbdSdk {
 public:
  virtual ~IZbdSdk() = default;
  Event<> WithdrawalCompleted;
  Event<bool> ModalVisibilityChanged;  // of its own window

  virtual bool HasService() const = 0;
  virtual bool IsInitialized() const = 0;
  virtual Task<ZbdAnswer> Initialize(std::string userId, std::string appId) = 0;
  virtual Task<ZbdStatusAnswer> GetUserStatus() = 0;
  virtual Task<ZbdBalanceAnswer> GetBalance() = 0;
  virtual Task<ZbdAnswer> SendReward(int amount) = 0;
  virtual Task<ZbdAnswer> Withdraw() = 0;

  virtual void ShowModal() = 0;
  virtual void CloseModal() = 0;
  virtual bool IsModalVisible() const = 0;
};

// Where the program is. Without an address there is none, and nothing is asked.
struct ZbdSdkConfig : SettingsSingleton<ZbdSdkConfig> {
  std::string ServerUrl;  // scheme and host
  std::string ApiKey;
  REFLECT(ZbdSdkConfig, ServerUrl, ApiKey)
};

class ZbdAccountWindow;

// Asks it over HTTP: a POST for each call, with who asks and what for as JSON.
class HttpZbdSdk : public IZbdSdk {
 public:
  bool HasService() const override { return !ZbdSdkConfig::Instance().ServerUrl.empty(); }
  bool IsInitialized() const override { return isInitialized_; }
  Task<ZbdAnswer> Initialize(std::string userId, std::string appId) override;
  Task<ZbdStatusAnswer> GetUserStatus() override { return Call<ZbdStatusAnswer>("status"); }
  Task<ZbdBalanceAnswer> GetBalance() override { return Call<ZbdBalanceAnswer>("balance"); }
  Task<ZbdAnswer> SendReward(int amount) override { return Call<ZbdAnswer>("reward", amount); }
  Task<ZbdAnswer> Withdraw() override;

  void ShowModal() override;
  void CloseModal() override;
  bool IsModalVisible() const override;

 private:
  template <class Answer>
  Task<Answer> Call(std::string call, std::optional<int> amount = {}) const;
  Task<> Withdraw(Completion<ZbdAnswer> told);
  std::string userId_, appId_;
  bool isInitialized_ = false;
  Ref<ZbdAccountWindow> window_;
};

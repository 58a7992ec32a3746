#pragma once
#include <optional>

#include "meta/rewards/zbd_sdk.h"

// The program of small bitcoin rewards. Its switch, and when the player is reminded of what he has earned.
struct ZbdSettings {
  static constexpr int DefaultFirstCashOutCoins = 2000, DefaultRepeatCashOutCoins = 5000;
  static constexpr float DefaultPromptCooldownHours = 72;
  bool IsZbdEnabled = false;
  int PromptFirstCashOutCoins = 0, PromptRepeatCashOutCoins = 0;
  float PromptCooldownHours = 0;
  REFLECT(ZbdSettings, (IsZbdEnabled, .remote = "ZbdEnabled"),
          (PromptFirstCashOutCoins, .remote = "ZbdPromptFirstCashOutCoins"),
          (PromptRepeatCashOutCoins, .remote = "ZbdPromptRepeatCashOutCoins"),
          (PromptCooldownHours, .remote = "ZbdPromptCooldownHours"))

  int FirstCashOutCoinsOrDefault() const {
    return PromptFirstCashOutCoins < 1 ? DefaultFirstCashOutCoins : PromptFirstCashOutCoins;
  }
  int RepeatCashOutCoinsOrDefault() const {
    return PromptRepeatCashOutCoins < 1 ? DefaultRepeatCashOutCoins : PromptRepeatCashOutCoins;
  }
  float PromptCooldownHoursOrDefault() const {
    return PromptCooldownHours > 0 ? PromptCooldownHours : DefaultPromptCooldownHours;
  }
};

ENUM(ZBDUserStatus, None, Unlinked, Linked, ZbdLinked)

struct ZbdUserData {
  int Balance = 0;
  int WidthdrawalLimit = 0;  // from here on the player can have it
  bool CanWithdraw = false;
};
struct ZbdBalanceSnapshot {
  int Balance = 0, WithdrawalLimit = 0;
  bool IsAuthoritative = false;  // as the service says, not reckoned after a reward
};

class IZbdService {
 public:
  virtual ~IZbdService() = default;
  virtual bool IsInitialized() const = 0;
  virtual Task<> Initialize(std::string userId, std::string appId) = 0;
  virtual void SendReward(int amount) = 0;
  virtual Task<std::optional<ZbdUserData>> GetUserData() = 0;  // nothing without a linked account
  virtual Task<ZBDUserStatus> GetUserStatus() = 0;
  virtual void SendReward() = 0;                   // what is missing up to the limit
  virtual Task<> SendRewardAsync(int amount) = 0;  // and what is missing up to the limit
  Event<> RewardSent, Initialized;
  Event<const ZbdBalanceSnapshot&> BalanceChanged;  // after RewardSent
  Event<> Withdrawn;
};

class ZbdService : public IZbdService {
 public:
  static constexpr double RequestTimeoutSeconds = 20;
  explicit ZbdService(IZbdSdk& sdk) : sdk_(sdk) {}
  bool IsInitialized() const override { return sdk_.IsInitialized(); }
  Task<> Initialize(std::string userId, std::string appId) override;
  void SendReward(int amount) override { Detach(Send(amount)); }
  Task<std::optional<ZbdUserData>> GetUserData() override;
  Task<ZBDUserStatus> GetUserStatus() override;
  void SendReward() override;
  Task<> SendRewardAsync(int amount) override;

 private:
  Task<> Send(int amount);
  void PublishBalance(bool isAuthoritative);

  IZbdSdk& sdk_;
  std::optional<ZbdUserData> userData_;
  int lastKnownBalance_ = 0, lastKnownLimit_ = 0;
  bool isRewarding_ = false;  // each reward needs the balance after the one before
  int rewardMoments_ = 0;     // begun and ended
  Subscription withdrawals_;
};

// The program's own window.
class IZbdPresenter {
 public:
  virtual ~IZbdPresenter() = default;
  Event<bool> ModalStateChanged;
  virtual bool IsModalEnabled() const = 0;
  virtual void Initialize() = 0;
  virtual void ShowModal() = 0;
  virtual void CloseModal() = 0;
};
class ZbdPresenter : public IZbdPresenter {
 public:
  explicit ZbdPresenter(IZbdSdk& sdk) : sdk_(sdk) {}
  bool IsModalEnabled() const override { return sdk_.IsModalVisible(); }
  void Initialize() override {
    changes_ = sdk_.ModalVisibilityChanged.Subscribe([this](bool isVisible) { ModalStateChanged.Raise(isVisible); });
  }
  void ShowModal() override { sdk_.ShowModal(); }
  void CloseModal() override { sdk_.CloseModal(); }

 private:
  IZbdSdk& sdk_;
  Subscription changes_;
};

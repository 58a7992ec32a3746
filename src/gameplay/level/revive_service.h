#pragma once
#include <optional>

#include "engine/math/vec2.h"
#include "engine/scene/event.h"
#include "engine/time/task.h"

class RemoteConfigService;

struct ReviveConfig {
  int CountPerRun = 0;
  float BasePower = 0, PaidPower = 0;  // speed of the new kick, after a video and for gems
  float Angle = 0;                     // degrees above the road
  std::vector<int> RevivePrices;       // in gems; the last one repeats
  REFLECT(ReviveConfig, (CountPerRun, .min = 0), (BasePower, .min = 0, .max = 100000),
          (PaidPower, .min = 0, .max = 100000), (Angle, .min = 0, .max = 90), (RevivePrices, .min = 0))
  std::string Problem() const { return RevivePrices.empty() ? "there is no price" : ""; }
};

// The answer to an offer.
struct ReviveParameters {
  bool Result = false;
  float Power = 0, Angle = 0;
  Vec2 Direction() const { return Vec2{1, 0}.Turned(180 - Angle); }
};

// Offers to go on after a flight, and how it goes on.
class IReviveService {
 public:
  virtual ~IReviveService() = default;
  Event<const ReviveParameters&> OnRevived;  // an offer has ended
  virtual Task<> Initialize() = 0;
  virtual bool IsReviveAvailable() const = 0;
  virtual Task<ReviveParameters> ProcessRevive() = 0;
  virtual int GetPrice() const = 0;
  // The player's answers. Without an offer they do nothing; only the first one counts.
  virtual void ReviveByCurrency() = 0;
  virtual void ReviveByAds() = 0;
  virtual void ReviveCancel() = 0;
  virtual bool IsOfferPending() const = 0;
  virtual void ResetRevivesCount() = 0;  // a new run
};

class ReviveService : public IReviveService {
 public:
  ReviveConfig Config;
  bool IsEnabled = false;
  explicit ReviveService(RemoteConfigService& remoteConfig) : remoteConfig_(remoteConfig) {}
  REFLECT(ReviveService, (Config, .remote = "ReviveConfig"), (IsEnabled, .remote = "IsReviveEnabled"))

  Task<> Initialize() override;
  bool IsReviveAvailable() const override;
  Task<ReviveParameters> ProcessRevive() override;
  int GetPrice() const override;
  void ReviveByCurrency() override { Answer({true, Config.PaidPower, Config.Angle}); }
  void ReviveByAds() override { Answer({true, Config.BasePower, Config.Angle}); }
  void ReviveCancel() override { Answer({}); }
  bool IsOfferPending() const override { return isPending_; }
  void ResetRevivesCount() override { currentReviveCount_ = 0; }

 private:
  void Answer(const ReviveParameters& answer);
  RemoteConfigService& remoteConfig_;
  bool isPending_ = false;
  ReviveParameters answer_;
  int currentReviveCount_ = 0;
};

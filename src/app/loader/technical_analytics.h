#pragma once
#include "app/loader/game_loading_step.h"

class IAnalyticsSenderService;

// Tells how far a start has come.
class ITechnicalAnalytics {
 public:
  virtual ~ITechnicalAnalytics() = default;
  virtual void SendTechnicalEvent(const std::string& eventName, int stepIndex, bool firstLaunch) = 0;
};

class TechnicalAnalyticsSender : public ITechnicalAnalytics {
 public:
  explicit TechnicalAnalyticsSender(IAnalyticsSenderService& analyticsSender) : analyticsSender_(analyticsSender) {}
  void SendTechnicalEvent(const std::string& eventName, int stepIndex, bool firstLaunch) override;

 private:
  IAnalyticsSenderService& analyticsSender_;
};

// A milestone of the start-up. All of them are counted together, in the order they are reached.
class TechnicalAnalyticsStep : public GameLoadingStep {
 public:
  REFLECT(TechnicalAnalyticsStep, eventName)
  void Construct(Services& services) override;

 protected:
  Task<> LoadStepInternal() override;
  bool RunsEachTime() const override { return true; }

 private:
  std::string eventName;
  ITechnicalAnalytics* analytics_ = nullptr;
  static inline int stepIndex_ = 0;
};

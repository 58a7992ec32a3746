#pragma once
#include "app/loader/game_loading_step.h"

class IAnalyticsSenderService;
class IGlobalParametersCollector;
class MaxAdvertisingServiceImplementor;

// Asks whether the player agrees to the collection of data, and hands on this answer and every later one.
class UserConsentLoadingStep : public GameLoadingStep {
 public:
  REFLECT(UserConsentLoadingStep)
  void Construct(Services& services) override;
  void OnDestroy() override;

 protected:
  Task<> LoadStepInternal() override;

 private:
  void OnFlowFinished();
  void ApplyConsent(bool consent);

  MaxAdvertisingServiceImplementor* maxAdvertisingService_ = nullptr;
  IAnalyticsSenderService* analyticsSender_ = nullptr;
  IGlobalParametersCollector* globalParametersCollector_ = nullptr;
  int toggleParameters_ = 0;
};

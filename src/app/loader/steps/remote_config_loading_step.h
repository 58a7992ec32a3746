#pragma once
#include "app/loader/game_loading_step.h"

class ABGroupEventSender;
class IAnalyticsSenderService;
class RemoteConfigService;
struct InGameAbTestData;

// Waits a while for the first remote values, longer on the first launch. Offline it goes on with the
// defaults at once.
class RemoteConfigLoadingStep : public GameLoadingStep {
 public:
  REFLECT(RemoteConfigLoadingStep)
  void Construct(Services& services) override;

 protected:
  Task<> LoadStepInternal() override;

 private:
  InGameAbTestData* inGameAbTestData_ = nullptr;
  RemoteConfigService* remoteConfigService_ = nullptr;
  IAnalyticsSenderService* analyticsSender_ = nullptr;
  ABGroupEventSender* abGroupEventSender_ = nullptr;
};

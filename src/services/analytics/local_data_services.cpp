#include "services/analytics/local_data_services.h"

#include "core/util/outside_service.h"

std::unique_ptr<IAnalyticsSdk> DataServices::analytics = std::make_unique<LocalAnalyticsSdk>();
std::unique_ptr<IAttributionSdk> DataServices::attribution = std::make_unique<LocalAttributionSdk>();
std::unique_ptr<IAppServicesSdk> DataServices::appServices = std::make_unique<LocalAppServicesSdk>();

void LocalAnalyticsSdk::Activate(const Activation& activation) {
  isActivated_ = true;
  isSending_ = activation.dataSending;
  userProfileId_ = activation.userProfileId;
  activated.Raise(activation);
}

void LocalAttributionSdk::Start() { Detach(Answer()); }
Task<> LocalAttributionSdk::Answer() {
  if (co_await Outside::Ask(OutsideService::Attribution))
    conversionDataSuccess.Raise(R"({"af_status": "Organic"})");
  else
    conversionDataFail.Raise("the service refuses to answer");
}

Task<std::string> LocalAppServicesSdk::CheckAndFixDependencies() {
  isChecking_ = true;
  try {
    const bool isAvailable = co_await Outside::Ask(OutsideService::AppServices);
    isChecking_ = false;
    co_return isAvailable ? "Available" : "UnavailableDisabled";
  } catch (...) {
    isChecking_ = false;
    throw;
  }
}

Task<std::optional<std::string>> LocalAppServicesSdk::RequestInstallationId() { co_return std::nullopt; }

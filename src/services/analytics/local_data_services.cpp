/*
 * Turns the calls of the three data services into events and settings of their uplinks, and
 * answers what the game asks of them. The SDK objects stand in the pointers of DataServices from
 * static initialization on and can be replaced there. Results reach the game through events of the
 * SDK objects or through awaited tasks.
 */
#include "services/analytics/local_data_services.h"

#include "core/util/outside_service.h"
#include "engine/platform/web.h"

std::unique_ptr<IAnalyticsSdk> DataServices::analytics = std::make_unique<LocalAnalyticsSdk>();
std::unique_ptr<IAttributionSdk> DataServices::attribution = std::make_unique<LocalAttributionSdk>();
std::unique_ptr<IAppServicesSdk> DataServices::appServices = std::make_unique<LocalAppServicesSdk>();

// ---- analytics ----
void LocalAnalyticsSdk::Activate(const Activation& activation) {
  isActivated_ = true;
  // Only ever switches on: without dataSending the uplink stays as it was, and
  // SetDataSendingEnabled decides later.
  if (activation.dataSending) uplink_.SetSending(true);  // otherwise nobody has said no yet
  uplink_.SetUser(activation.userProfileId);
  activated.Raise(activation);
}
void LocalAnalyticsSdk::ReportEvent(const std::string& eventName, const std::string& json) {
  // An empty text is no valid JSON, so it is turned into an empty object instead of being parsed.
  uplink_.Add(eventName, json.empty() ? AnalyticsParameters::object() : ParseJson<AnalyticsParameters>(json));
}

// ---- attribution ----
void LocalAttributionSdk::Start() {
  uplink_.SetSending(!isStopped_);
  if (!isStopped_) Detach(AskWhereFrom());
}
void LocalAttributionSdk::Stop(bool isStopped) {
  isStopped_ = isStopped;
  // Stop(false) only clears the flag. Sending begins again with the next Start().
  if (isStopped) uplink_.SetSending(false);
}
Task<> LocalAttributionSdk::AskWhereFrom() {
  const auto& address = DataServicesSettings::Instance().attributionAddress;
  // This answer stands when there is no address and Outside::Ask agrees. With an address, the
  // fetched one replaces it.
  WebResponse answer{.status = 200, .body = R"({"af_status": "Organic"})"};
  if (!address.empty())
    answer = co_await Fetch({.url = address, .timeout = 30});
  else if (!co_await Outside::Ask(OutsideService::Attribution))
    answer.error = "the service refuses to answer";
  // Read after the wait, since the pointer may have been changed or emptied meanwhile.
  const auto& sdk = DataServices::attribution;  // tests put their own there
  if (!sdk) co_return;
  if (answer.IsOk())
    sdk->conversionDataSuccess.Raise(answer.body);
  else
    sdk->conversionDataFail.Raise(answer.Problem());
}
void LocalAttributionSdk::SendEvent(const std::string& eventName,
                                    const std::map<std::string, std::string>& parameters) {
  uplink_.Add(eventName, AnalyticsParameters(parameters));
}
void LocalAttributionSdk::LogAdRevenue(const AdRevenue& revenue, const std::map<std::string, std::string>& parameters) {
  AnalyticsParameters all(parameters);
  // Overwrites entries of the same name, so the fields of the revenue win over the caller's
  // parameters.
  all.update({{"monetization_network", revenue.monetizationNetwork},
              {"mediation_network", revenue.mediationNetwork},
              {"currency", revenue.currencyCode},
              {"revenue", revenue.revenue}});
  uplink_.Add("af_ad_revenue", std::move(all));
}

// ---- app services ----
Task<std::string> LocalAppServicesSdk::CheckAndFixDependencies() {
  isChecking_ = true;
  try {
    const bool isAvailable = co_await Outside::Ask(OutsideService::AppServices);
    isChecking_ = false;
    co_return isAvailable ? "Available" : "UnavailableDisabled";
  } catch (...) {
    // Without this a failed check would leave IsReady() false until another check ends.
    isChecking_ = false;
    throw;
  }
}
// FetchInstanceId turns this into an empty id for its callback.
Task<std::optional<std::string>> LocalAppServicesSdk::RequestInstallationId() { co_return std::nullopt; }

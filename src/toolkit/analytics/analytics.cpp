/*
 * Passes events on to the analytics services that the game has set up. OnStart looks the services
 * up by their places, one list for events and one for ads, and the sending methods go through
 * these lists, so it has to run before they can reach a service. Parameters of the whole game come
 * from the game manager, if there is one.
 */
#include "toolkit/analytics/analytics.h"

template struct Registered<Analytics>;
template struct Registered<AppMetricaAPI>;
template struct Registered<FirebaseAPI>;

Analytics::Services Analytics::Find(const std::vector<StaticType>& places) {
  Services services;
  for (const StaticType place : places) {
    if (const auto service = StaticContainer::Get<IAnalytics>(place))
      services.emplace_back(place, service);
    else
      LogError("StaticType: {} is NULL!", NameOf(place));
  }
  return services;
}
void Analytics::OnStart() {
  eventsAnalyticsInstances_ = Find(eventsAnalitycs);
  adAnalyticsInstances_ = Find(adAnalitycs);
  gameManager_ = StaticContainer::Get<IGameManager>(StaticType::GameManager);
}
void Analytics::AddGlobalParameters(AnalyticsData& data) const {
  if (gameManager_) gameManager_->GetGlobalParameters(data);
}

// The data is taken by value, so the global parameters go into a copy and the caller's data stays
// as it was.
void Analytics::SendEvent(const std::string& name, AnalyticsData data) {
  AddGlobalParameters(data);
  for (const auto& [place, service] : eventsAnalyticsInstances_)
    if (service) service->SendEvent(name, data);
  if (debug) LogInfo("Sent Event: {}; Data: {}", name, data.dump());
}
// Only the event services are searched, and the first match ends the loop, which is why the data
// can be moved. Without a match nothing is sent.
void Analytics::SendEventTo(StaticType platform, const std::string& name, bool withGlobal, AnalyticsData data) {
  if (withGlobal) AddGlobalParameters(data);
  for (const auto& [place, service] : eventsAnalyticsInstances_)
    if (service && place == platform) return service->SendEvent(name, std::move(data));
}
void Analytics::SendADS(const std::string& name, const AnalyticsData& data) {
  for (const auto& [place, service] : adAnalyticsInstances_)
    if (service) service->SendADS(name, data);
}
void Analytics::SendBuffer() {
  for (const auto& [place, service] : eventsAnalyticsInstances_)
    if (service) service->SendBuffer();
}

// Leaves only numbers and texts as values. {"level": 3, "win": true, "tags": ["a"], "skin": null}
// keeps level as 3, while win becomes the text true, tags its JSON text and skin an empty text.
AnalyticsData FirebaseAPI::Parameters(const AnalyticsData& data) {
  auto parameters = AnalyticsData::object();
  for (const auto& [name, value] : data.items()) {
    if (value.is_number() || value.is_string())
      parameters[name] = value;
    else
      parameters[name] = value.is_null() ? "" : value.dump();
  }
  return parameters;
}

#pragma once
#include <map>

#include "core/singletons/settings_singleton.h"
#include "engine/scene/event.h"
#include "services/analytics/analytics_types.h"

// Where what is collected goes. An empty address: nowhere, and nobody is asked.
struct DataServicesSettings : SettingsSingleton<DataServicesSettings> {
  std::string eventsAddress;       // takes a POST of {"service", "user", "properties", "events"}
  std::string attributionAddress;  // answers {"af_status", "media_source", "campaign"}
  REFLECT(DataServicesSettings, eventsAddress, attributionAddress)
};

// Carries the events of one data service to the server: in order, several at a time, again when it can't be
// reached, and at the next start when the game ended meanwhile. It is off until it is told otherwise; what comes
// meanwhile is dropped.
class EventUplink {
 public:
  explicit EventUplink(std::string service);
  ~EventUplink();
  EventUplink(const EventUplink&) = delete;

  void SetSending(bool isSending);
  void SetUser(const std::string& id);
  void SetProperty(const std::string& name, const std::string& value);
  void Add(const std::string& eventName, AnalyticsParameters parameters);
  void Send();  // doesn't wait for more

 private:
  struct State;
  void Store() const;
  void TakeStored();  // of the last run
  void Run();
  std::shared_ptr<State> state_;  // shared with the transfer that runs
  Subscription quitting_;
};

#pragma once
#include <map>

#include "core/singletons/settings_singleton.h"
#include "engine/scene/event.h"
#include "services/analytics/analytics_types.h"

// Where what is collected goes. An empty address: nowhere, and nobody is asked.
struct DataServicesSettings : SettingsSingleton<DataServicesSettings> {
  std::string eventsAddress;       // takes a POST of {"service", "user", "properties", "events"}; the last may be empty
  std::string attributionAddress;  // answers {"af_status", "media_source", "campaign"}
  REFLECT(DataServicesSettings, eventsAddress, attributionAddress)
};

// Carries the events of one data service to the server: in order, several at a time, again when it can't be
// reached, and at the next start when the game ended meanwhile. One may arrive twice; its "id" tells. What waits
// stands in the preferences too and reaches the disk with their next write, never with one of its own during a match.
// It is off until it is told otherwise; events that come meanwhile are dropped.
class EventUplink {
 public:
  explicit EventUplink(std::string service);
  ~EventUplink();
  EventUplink(const EventUplink&) = delete;

  void SetSending(bool isSending);
  void SetUser(const std::string& id);
  void SetProperty(const std::string& name, const std::string& value);  // leaves soon, without an event too
  void Add(const std::string& eventName, AnalyticsParameters parameters);
  void Send();  // doesn't wait for more

 private:
  struct State;
  void TakeStored();  // of the last run
  void Keep(AnalyticsParameters event);
  void Run();
  std::shared_ptr<State> state_;  // shared with the transfer that runs
};

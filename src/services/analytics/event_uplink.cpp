#include "services/analytics/event_uplink.h"

#include <deque>

#include "engine/platform/app_events.h"
#include "engine/platform/preferences.h"
#include "engine/platform/web.h"
#include "engine/time/waits.h"

template struct RegisteredSettings<DataServicesSettings>;

namespace {
constexpr std::size_t kMostAtOnce = 100, kMostWaiting = 1000;
}

struct EventUplink::State {
  const std::string service;
  std::string user;
  AnalyticsParameters properties = AnalyticsParameters::object();
  std::deque<AnalyticsParameters> events = {};
  bool isSending = false, isDue = false, isRunning = false, isOver = false;

  std::string StoreKey() const { return "analytics_waiting_" + service; }
  // A batch stays among the events until it is over with it: the game may end meanwhile.
  std::vector<AnalyticsParameters> NextBatch() const {
    return {events.begin(), events.begin() + static_cast<std::ptrdiff_t>(std::min(events.size(), kMostAtOnce))};
  }
  // Whether it is over with them: a server that refuses them would do so again.
  Task<bool> Post(std::string address, std::vector<AnalyticsParameters> batch) const {
    constexpr double kTimeout = 30;
    const AnalyticsParameters body{{"service", service}, {"user", user}, {"properties", properties}, {"events", batch}};
    const WebResponse response =
        co_await Fetch({.url = address,
                        .body = body.dump(-1, ' ', false, AnalyticsParameters::error_handler_t::replace),
                        .timeout = kTimeout});
    if (response.IsOk()) co_return true;
    LogWarning("[Analytics] the server has not taken {} events of {}: {}", batch.size(), service, response.Problem());
    co_return response.status >= 400 && response.status < 500;
  }
  static Task<> Run(std::shared_ptr<State> self, std::string address) {
    constexpr double kPatience = 5, kPause = 30;  // seconds
    while (!self->events.empty() && !self->isOver) {
      const double due = Clock::Main().UnscaledNow() + kPatience;
      co_await Until([=] { return self->isDue || self->isOver || Clock::Main().UnscaledNow() >= due; });
      if (self->isOver) break;
      const auto batch = self->NextBatch();
      self->isDue = false;
      if (co_await self->Post(address, batch) || !self->isSending) {
        self->events.erase(self->events.begin(), self->events.begin() + static_cast<std::ptrdiff_t>(batch.size()));
        self->isDue = !self->events.empty() && (self->isDue || batch.size() == kMostAtOnce);
      } else {
        co_await UnscaledDelay(kPause);
      }
    }
    self->isRunning = false;
  }
};

EventUplink::EventUplink(std::string service) : state_(std::make_shared<State>(std::move(service))) {}
EventUplink::~EventUplink() { state_->isOver = true; }

void EventUplink::SetSending(bool isSending) {
  state_->isSending = isSending;
  if (isSending) {
    TakeStored();
    if (!quitting_) quitting_ = AppEvents::quitting.Subscribe([this] { Store(); });
  } else {
    Preferences::Main().Delete(state_->StoreKey());
    Send();  // the player had agreed to these
  }
}
void EventUplink::SetUser(const std::string& id) { state_->user = id; }
void EventUplink::SetProperty(const std::string& name, const std::string& value) { state_->properties[name] = value; }

void EventUplink::Store() const {
  if (!state_->isSending || state_->events.empty()) return;
  const AnalyticsParameters events(state_->events);
  Preferences::Main().SetString(state_->StoreKey(),
                                events.dump(-1, ' ', false, AnalyticsParameters::error_handler_t::replace));
}
void EventUplink::TakeStored() {
  const auto stored = Preferences::Main().GetString(state_->StoreKey());
  if (stored.empty() || DataServicesSettings::Instance().eventsAddress.empty()) return;
  Preferences::Main().Delete(state_->StoreKey());
  const auto events = TryParseJson<AnalyticsParameters>(stored);
  if (!events.is_array()) return LogWarning("[Analytics] the stored events of {} are damaged", state_->service);
  state_->events.insert(state_->events.end(), events.begin(), events.end());
  Run();
}

void EventUplink::Add(const std::string& eventName, AnalyticsParameters parameters) {
  if (!state_->isSending || state_->events.size() >= kMostWaiting) return;
  if (DataServicesSettings::Instance().eventsAddress.empty()) return;
  state_->events.push_back({{"name", eventName}, {"parameters", std::move(parameters)}});
  Run();
}
void EventUplink::Run() {
  if (!std::exchange(state_->isRunning, true))
    Detach(State::Run(state_, DataServicesSettings::Instance().eventsAddress));
}
void EventUplink::Send() { state_->isDue = !state_->events.empty(); }

#include "services/analytics/event_uplink.h"

#include <deque>

#include "engine/platform/web.h"
#include "engine/time/waits.h"

template struct RegisteredSettings<DataServicesSettings>;

struct EventUplink::State {
  const std::string service;
  std::string user;
  AnalyticsParameters properties = AnalyticsParameters::object();
  std::deque<AnalyticsParameters> events = {};
  bool isSending = false, isDue = false, isRunning = false, isOver = false;

  std::vector<AnalyticsParameters> TakeBatch() {
    constexpr std::size_t kMost = 100;
    const auto end = events.begin() + static_cast<std::ptrdiff_t>(std::min(events.size(), kMost));
    std::vector batch(std::make_move_iterator(events.begin()), std::make_move_iterator(end));
    events.erase(events.begin(), end);
    return batch;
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
    LogWarning("[Analytics] the server has not taken {} events of {}: {}", batch.size(), service,
               response.error.empty() ? fmt::format("status {}", response.status) : response.error);
    co_return response.status >= 400 && response.status < 500;
  }
  static Task<> Run(std::shared_ptr<State> self, std::string address) {
    constexpr double kPatience = 5, kPause = 30;  // seconds
    while (!self->events.empty() && !self->isOver) {
      const double due = Clock::Main().UnscaledNow() + kPatience;
      co_await Until([=] { return self->isDue || self->isOver || Clock::Main().UnscaledNow() >= due; });
      auto batch = self->TakeBatch();
      self->isDue = !self->events.empty();
      if (co_await self->Post(address, batch) || !self->isSending) continue;
      self->events.insert(self->events.begin(), batch.begin(), batch.end());
      co_await UnscaledDelay(kPause);
    }
    self->isRunning = false;
  }
};

EventUplink::EventUplink(std::string service) : state_(std::make_shared<State>(std::move(service))) {}
EventUplink::~EventUplink() { state_->isOver = true; }

void EventUplink::SetSending(bool isSending) {
  state_->isSending = isSending;
  if (!isSending) Send();  // the player had agreed to these
}
void EventUplink::SetUser(const std::string& id) { state_->user = id; }
void EventUplink::SetProperty(const std::string& name, const std::string& value) { state_->properties[name] = value; }

void EventUplink::Add(const std::string& eventName, AnalyticsParameters parameters) {
  constexpr std::size_t kMostWaiting = 1000;
  const auto& address = DataServicesSettings::Instance().eventsAddress;
  if (!state_->isSending || address.empty() || state_->events.size() >= kMostWaiting) return;
  state_->events.push_back({{"name", eventName}, {"parameters", std::move(parameters)}});
  if (!std::exchange(state_->isRunning, true)) Detach(State::Run(state_, address));
}
void EventUplink::Send() { state_->isDue = !state_->events.empty(); }

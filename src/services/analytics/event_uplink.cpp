/*
 * Queues events as JSON and posts them to the server in batches, with a copy in the preferences so
 * that they survive a restart. Add and SetProperty start one background loop, which waits a
 * little, posts, and removes events only when the server is done with them. Switching sending off
 * deletes the stored copy but lets the loop try what is still queued. The queue and flags live in
 * a State shared with that loop.
 */
#include "services/analytics/event_uplink.h"

#include <deque>

#include "core/util/unique_id.h"
#include "engine/platform/preferences.h"
#include "engine/platform/web.h"
#include "engine/time/waits.h"

template struct RegisteredSettings<DataServicesSettings>;

namespace {
constexpr std::size_t kMostAtOnce = 100, kMostWaiting = 1000;

std::string TextOf(const AnalyticsParameters& json) {
  // Bytes that aren't valid UTF-8 are replaced; the default handler would throw on them.
  return json.dump(-1, ' ', false, AnalyticsParameters::error_handler_t::replace);
}
}  // namespace

// Held by the uplink and by the running loop, so a request still under way when the uplink goes
// has its data. isOver then tells the loop to stop.
struct EventUplink::State {
  const std::string service;
  std::string user;
  AnalyticsParameters properties = AnalyticsParameters::object();
  std::deque<std::string> events = {};  // each as JSON; they stay until the server has answered
  bool isSending = false, isDue = false, isRunning = false, isOver = false;
  bool arePropertiesNew = false;

  // Queued events count even after sending was switched off, but changed properties alone are
  // worth a request only while it is on.
  bool HasWork() const { return !events.empty() || (isSending && arePropertiesNew); }
  std::string StoreKey() const { return "analytics_waiting_" + service; }
  std::string FirstEvents(std::size_t count) const {
    return fmt::format("[{}]", fmt::join(events | std::views::take(count), ","));
  }
  // The next write of the preferences takes them along, together with what the game itself changed there.
  void Store() const {
    if (!isSending || events.empty())
      Preferences::Main().Delete(StoreKey());
    else
      Preferences::Main().SetString(StoreKey(), FirstEvents(events.size()));
  }

  // Whether it is over with them: a server that refuses them would do so again.
  Task<bool> Post(std::string address, std::size_t count) const {
    constexpr double kTimeout = 30;
    constexpr int kRequestTimeout = 408, kTooManyRequests = 429;
    std::string body = TextOf({{"service", service}, {"user", user}, {"properties", properties}});
    // The events are JSON already, so they are spliced in as text: the closing brace becomes a
    // comma, and {"user":"a"} grows into {"user":"a","events":[...]}.
    body.back() = ',';
    const WebResponse response =
        co_await Fetch({.url = address, .body = body + "\"events\":" + FirstEvents(count) + "}", .timeout = kTimeout});
    if (response.IsOk()) co_return true;
    LogWarning("[Analytics] the server has not taken {} events of {}: {}", count, service, response.Problem());
    const bool isBusy = response.status == kRequestTimeout || response.status == kTooManyRequests;
    // A 400 is final and gives true; 408, 429 and 500 give false, so the events may be tried
    // again.
    co_return response.status / 100 == 4 && !isBusy;
  }
  static Task<> Run(std::shared_ptr<State> self, std::string address) {
    constexpr double kPatience = 5, kPause = 30;  // seconds
    while (self->HasWork() && !self->isOver) {
      const double due = Clock::Main().UnscaledNow() + kPatience;
      co_await Until([=] { return self->isDue || self->isOver || Clock::Main().UnscaledNow() >= due; });
      if (self->isOver || !self->HasWork()) break;
      const std::size_t count = std::min(self->events.size(), kMostAtOnce);
      self->isDue = false;
      // Cleared before the request, so a property set while it runs raises the flag anew and isn't
      // lost. A failed request puts the old mark back.
      const bool hadNewProperties = std::exchange(self->arePropertiesNew, false);
      const bool isTaken = co_await self->Post(address, count);
      if (self->isOver) break;
      if (!isTaken) self->arePropertiesNew |= hadNewProperties;
      // Once sending is off there is one try only: the events go even if the server didn't take
      // them.
      if (isTaken || !self->isSending) {
        // New events join at the back during the request, so the first count are still the ones
        // that were posted.
        self->events.erase(self->events.begin(), self->events.begin() + static_cast<std::ptrdiff_t>(count));
        self->Store();
        // A full batch means more may be waiting: 250 events go as 100, 100 and 50 without the
        // patience in between.
        self->isDue = !self->events.empty() && (self->isDue || count == kMostAtOnce);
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
  const bool wasSending = std::exchange(state_->isSending, isSending);
  if (!isSending) {
    state_->Store();
    // The flag is already off here, so Store has deleted the saved copy; the queue in memory is
    // sent without delay.
    Send();  // the player had agreed to these
  } else if (!wasSending) {
    TakeStored();
    Run();
  }
}
void EventUplink::SetUser(const std::string& id) { state_->user = id; }
void EventUplink::SetProperty(const std::string& name, const std::string& value) {
  // An unknown name is created as null, which differs from any text, so even an empty first value
  // counts as new.
  auto& property = state_->properties[name];
  if (property == value) return;
  property = value;
  state_->arePropertiesNew = true;
  Run();
}

void EventUplink::TakeStored() {
  const auto stored = Preferences::Main().GetString(state_->StoreKey());
  if (stored.empty() || DataServicesSettings::Instance().eventsAddress.empty()) return;
  const auto events = TryParseJson<AnalyticsParameters>(stored);
  if (!events.is_array()) {
    Preferences::Main().Delete(state_->StoreKey());
    return LogWarning("[Analytics] the stored events of {} are damaged", state_->service);
  }
  // Elements that aren't objects are dropped, and the limit on waiting events isn't applied here.
  for (auto event : events)
    if (event.is_object()) Keep(std::move(event));
  state_->Store();
  Preferences::Main().Flush();  // events of an older version have an id only now
}
void EventUplink::Keep(AnalyticsParameters event) {
  // The id is given once and stored with the event, so repeated attempts carry the same one.
  if (!event.contains("id")) event["id"] = GetUniqueID();
  state_->events.push_back(TextOf(event));
}

void EventUplink::Add(const std::string& eventName, AnalyticsParameters parameters) {
  // When the queue is full the new event is dropped and the older ones stay.
  if (!state_->isSending || state_->events.size() >= kMostWaiting) return;
  if (DataServicesSettings::Instance().eventsAddress.empty()) return;
  Keep({{"name", eventName}, {"parameters", std::move(parameters)}});
  state_->Store();
  Run();
}
void EventUplink::Run() {
  const auto& address = DataServicesSettings::Instance().eventsAddress;
  // The exchange stands last so that isRunning is set only when a loop really starts; if one is
  // running already, it picks up the new work.
  if (address.empty() || !state_->HasWork() || std::exchange(state_->isRunning, true)) return;
  Detach(State::Run(state_, address));
}
// Only sets a mark that cuts the loop's wait short; it starts no loop itself.
void EventUplink::Send() { state_->isDue = !state_->events.empty(); }

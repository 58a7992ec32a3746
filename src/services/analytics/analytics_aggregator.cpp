/*
 * Routes each event to the back ends it is meant for, or keeps it in a queue per kind until it may
 * leave. SendEvent() patches and checks the event, then delivers or keeps it. A yes from the
 * player, or a new back end after that yes, calls RequestFlush(), which starts FlushEvents() or
 * adds to the one running. The consent, the queues and the flags of what to flush are shared by
 * these paths and can change during each wait.
 */
#include "services/analytics/analytics_aggregator.h"

#include "core/logging/build_info.h"
#include "engine/log.h"

namespace {
// What fails at one back end is no reason for the others, or for later events, to miss anything.
template <class F>
bool Attempt(AnalyticsServiceType type, const char* what, F call) {
  try {
    call();
    return true;
  } catch (const std::exception& e) {
    LogError("[AnalyticsAggregator] {} {} failed: {}", NameOf(type), what, e.what());
    return false;
  }
}
}  // namespace

void AnalyticsAggregator::SendEvent(const std::string& eventName, AnalyticsParameters parameters, bool sendBuffer,
                                    AnalyticsServiceType services) {
  // Default is 0 and meets no kind, so it has to be replaced before the loop below.
  if (services == AnalyticsServiceType::Default) services = Defaults;
  // Patched before it is kept, so a delayed event carries the values of the moment it was
  // reported.
  const AnalyticsEvent event{eventName, PatchParameters(eventName, std::move(parameters))};
  if (BuildInfo::IsDebugBuild) ValidationSettings.ValidateEventParameters(event);
  // True only for an explicit no; an open answer goes on and the event is kept.
  if (hasUserConsent_ == false) return;
  for (auto& kept : kept_) {
    if (!Meet(services, kept.kind)) continue;
    // While older events of this kind wait, a new one must queue behind them or it would overtake
    // them.
    if (HasUserConsent() && kept.events.empty() && IsServed(kept.kind))
      Deliver(kept.kind, event, sendBuffer);
    else
      Keep(kept, event);
  }
}
AnalyticsParameters AnalyticsAggregator::PatchParameters(const std::string& eventName,
                                                         AnalyticsParameters parameters) const {
  AnalyticsEvent event{eventName, std::move(parameters)};
  for (const auto& patch : patchers_) patch(event);
  // Without parameters or patches the JSON may be null; receivers get an empty object instead.
  return event.Parameters.is_null() ? AnalyticsParameters::object() : std::move(event.Parameters);
}
bool AnalyticsAggregator::IsServed(AnalyticsServiceType kind) const {
  return std::ranges::any_of(targets_, [=](const Target& target) { return Meet(target.type, kind); });
}
void AnalyticsAggregator::Keep(Kept& kept, const AnalyticsEvent& event) const {
  // With consent and a back end the queue is on its way out, so the limit doesn't apply.
  // Otherwise, with the default of 1000, the 1001st event is dropped and the older ones stay.
  const bool isLeaving = HasUserConsent() && IsServed(kept.kind);
  if (isLeaving || kept.events.size() < MaxBufferedEvents) return kept.events.push_back(event);
  // Warns once per kind; a refusal resets the flag together with the queue.
  if (!std::exchange(kept.isOverflowLogged, true))
    LogWarning("[AnalyticsAggregator] {} already keeps {} events: its next ones are dropped.", NameOf(kept.kind),
               MaxBufferedEvents);
}
int AnalyticsAggregator::Deliver(AnalyticsServiceType kinds, const AnalyticsEvent& event, bool sendBuffer) {
  int count = 0;
  // Iterates over a copy, since a sender or an EventSent listener may call AddService() and change
  // targets_.
  for (const auto& [type, sender] : std::vector(targets_)) {
    if (!Meet(type, kinds)) continue;
    const auto send = [&, to = sender] { to->SendEvent(event.EventName, event.Parameters, sendBuffer); };
    if (!Attempt(type, "SendEvent()", send)) continue;
    EventSent.Raise(type, event.EventName);
    ++count;
  }
  return count;
}
// Skips patchers, validation and queues: without consent the event is lost and 0 comes back.
int AnalyticsAggregator::SendToServicesExcept(AnalyticsServiceType excluded, const std::string& eventName,
                                              const AnalyticsParameters& parameters) {
  if (!HasUserConsent()) return 0;
  // Inverting keeps each other bit: excluding AppMetrica (2) gives -3, which still meets 1, 4 and
  // 8.
  const auto others = static_cast<AnalyticsServiceType>(~static_cast<int>(excluded));
  return Deliver(others, {eventName, parameters}, true);
}

void AnalyticsAggregator::AddService(AnalyticsServiceType type, IAnalyticsSender& target) {
  const auto found = std::ranges::find(targets_, type, &Target::type);
  if (found != targets_.end())
    found->sender = &target;
  else
    targets_.push_back({type, &target});
  // Tests whether there is an answer, not what it is: a no is passed on to the newcomer too.
  if (!hasUserConsent_) return;
  Attempt(type, "SetHasUserConsent()", [&] { target.SetHasUserConsent(HasUserConsent()); });
  if (HasUserConsent()) RequestFlush(type);
}

void AnalyticsAggregator::SetHasUserConsent(bool hasConsent) {
  const bool isWithdrawn = HasUserConsent() && !hasConsent;
  hasUserConsent_ = hasConsent;
  if (!hasConsent)
    for (auto& kept : kept_) kept = {kept.kind};
  auto served = AnalyticsServiceType::Default;
  std::set<IAnalyticsSender*> emptied;
  for (const auto& [type, sender] : std::vector(targets_)) {
    const auto push = [to = sender] { to->SendBuffer(); };
    // Events collected under the earlier yes are pushed before the back end hears the no. The set
    // keeps a sender registered under several types from being pushed twice.
    if (isWithdrawn && emptied.insert(sender).second) Attempt(type, "SendBuffer() before the refusal", push);
    Attempt(type, "SetHasUserConsent()", [=, to = sender] { to->SetHasUserConsent(hasConsent); });
    served = served | type;
  }
  if (hasConsent && served != AnalyticsServiceType::Default) RequestFlush(served);
}
void AnalyticsAggregator::SendBuffer() {
  if (!HasUserConsent()) return;
  for (const auto& [type, sender] : std::vector(targets_))
    Attempt(type, "SendBuffer()", [to = sender] { to->SendBuffer(); });
}

void AnalyticsAggregator::RequestFlush(AnalyticsServiceType services) {
  servicesToFlush_ = servicesToFlush_ | services;
  // A running flush must not be replaced; it picks up the added flags in its outer loop.
  if (!isFlushing_) flush_.emplace(FlushEvents());
}
Task<> AnalyticsAggregator::FlushEvents() {
  isFlushing_ = true;
  auto flushed = AnalyticsServiceType::Default;
  while (HasUserConsent() && servicesToFlush_ != AnalyticsServiceType::Default) {
    const auto services = std::exchange(servicesToFlush_, AnalyticsServiceType::Default);
    for (auto& kept : kept_)
      while (HasUserConsent() && Meet(services, kept.kind) && !kept.events.empty()) {
        // Taken out before delivery, because a listener may withdraw consent and clear this queue
        // meanwhile.
        const auto event = std::move(kept.events.front());
        kept.events.pop_front();
        Deliver(kept.kind, event, false);
        flushed = flushed | kept.kind;
        // Spreads a long queue over frames. Consent is tested again after each wait.
        co_await frameTimeCap_.WaitIfNecessary();
      }
  }
  // One push at the end, for the back ends whose kinds had events, replaces a push per event.
  if (HasUserConsent())
    for (const auto& [type, sender] : std::vector(targets_))
      if (Meet(type, flushed)) Attempt(type, "SendBuffer()", [to = sender] { to->SendBuffer(); });
  servicesToFlush_ = AnalyticsServiceType::Default;
  isFlushing_ = false;
}

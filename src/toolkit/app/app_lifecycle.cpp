/*
 * Calls handlers one by one from a sorted list that may be changed from within those calls. While
 * a Walk exists the list neither grows nor shrinks: Add puts newcomers aside, Remove only blanks a
 * place, and the end of the outermost Walk catches up on both.
 */
#include "toolkit/app/app_lifecycle.h"

// The places stay where they are until the outermost one ends, however it ends.
class AppLifecycleDispatcher::Walk {
 public:
  explicit Walk(AppLifecycleDispatcher& dispatcher) : dispatcher_(dispatcher) { ++dispatcher_.walks_; }
  ~Walk() {
    if (--dispatcher_.walks_ > 0) return;
    std::erase_if(dispatcher_.places_, [](const Place& place) { return !place.handler; });
    // Through AddNow again, so a handler that was added twice during a call gets one place.
    for (const Place& place : std::exchange(dispatcher_.toAdd_, {})) dispatcher_.AddNow(place);
  }
  Walk(const Walk&) = delete;
  Walk& operator=(const Walk&) = delete;

 private:
  AppLifecycleDispatcher& dispatcher_;
};

void AppLifecycleDispatcher::Add(IAppLifecycleHandler& handler, AppHostLayer layer, int order) {
  const Place place{&handler, layer, order};
  if (walks_ > 0)
    toAdd_.push_back(place);
  else
    AddNow(place);
}
void AppLifecycleDispatcher::AddNow(const Place& place) {
  if (Contains(*place.handler)) return;
  // The layer is negated to put high ones first: layer 100 with order 5 ranks (-100, 5), before
  // layer 0 with order 0 at (0, 0). upper_bound sets equals behind those already there.
  const auto rank = [](const Place& one) { return std::pair(-static_cast<int>(one.layer), one.order); };
  places_.insert(std::ranges::upper_bound(places_, rank(place), {}, rank), place);
}
void AppLifecycleDispatcher::Remove(const IAppLifecycleHandler& handler) {
  const auto isHis = [&](const Place& place) { return place.handler == &handler; };
  std::erase_if(toAdd_, isHis);
  if (walks_ == 0)
    std::erase_if(places_, isHis);
  else if (const auto found = std::ranges::find_if(places_, isHis); found != places_.end())
    found->handler = nullptr;
}
bool AppLifecycleDispatcher::Contains(const IAppLifecycleHandler& handler) const {
  return std::ranges::find(places_, &handler, &Place::handler) != places_.end();
}

void AppLifecycleDispatcher::Forward(Call call) {
  const Walk walk(*this);
  for (const Place& place : places_)
    if (place.handler) (place.handler->*call)();
}
void AppLifecycleDispatcher::Backward(Call call, ErrorList& errors) {
  const Walk walk(*this);
  for (const Place& place : places_ | std::views::reverse)
    if (place.handler) errors.Try([&] { (place.handler->*call)(); });
}

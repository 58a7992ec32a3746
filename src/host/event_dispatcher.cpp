/*
 * Keeps the list of subscribers under a recursive mutex and finds those of a type in the order
 * they were added.
 */
#include "host/event_dispatcher.h"

void EventAggregator::Add(std::type_index type, Token subscriber) {
  const std::lock_guard lock(mutex_);
  subscribers_.emplace_back(type, std::move(subscriber));
}
bool EventAggregator::Unsubscribe(const Token& token) {
  const std::lock_guard lock(mutex_);
  // False for an empty token and for one no longer in the list.
  return token && std::erase_if(subscribers_, [&](const auto& entry) { return entry.second == token; }) > 0;
}
std::size_t EventAggregator::SubscribersCount() const {
  const std::lock_guard lock(mutex_);
  return subscribers_.size();
}
// Takes no lock, as Publish already holds it. The copied tokens keep handlers alive if one
// unsubscribes during delivery.
std::vector<EventAggregator::Token> EventAggregator::SubscribersOf(std::type_index type) const {
  std::vector<Token> found;
  for (const auto& [handled, subscriber] : subscribers_)
    if (handled == type) found.push_back(subscriber);
  return found;
}

/*
 * Keeps the list of subscribers under a lock and sees the tasks of a published event through to
 * their end.
 */
#include "core/util/event_dispatcher.h"

#include "core/util/errors.h"
#include "engine/log.h"

EventAggregator::Token EventAggregator::Subscribe(Token subscriber) {
  const std::lock_guard lock(mutex_);
  if (subscriber && std::ranges::find(subscribers_, subscriber) == subscribers_.end())
    subscribers_.push_back(subscriber);
  return subscriber;
}
bool EventAggregator::Unsubscribe(const Token& subscriber) {
  const std::lock_guard lock(mutex_);
  return std::erase(subscribers_, subscriber) > 0;
}
std::size_t EventAggregator::SubscribersCount() const {
  const std::lock_guard lock(mutex_);
  return subscribers_.size();
}

// Takes the deliveries by value, so that the coroutine itself keeps subscribers and tasks alive.
// They are awaited in order, and failures are held back until the last has ended.
Task<> EventAggregator::Finish(std::vector<Delivery> deliveries) {
  ErrorList errors;
  for (Delivery& delivery : deliveries) {
    try {
      co_await delivery.task;
    } catch (...) {
      errors.Add(std::current_exception());
    }
  }
  errors.ThrowIfAny("One or more subscribers failed.");
}

void EventDispatcher::LetFinish(Task<> handled) {
  if (!handled.Done()) return Detach(std::move(handled));
  try {
    // Reached only by a finished task, whose error is thrown here.
    handled.Result();
  } catch (const std::exception& e) {
    LogException("{}", e.what());
  }
}

/*
 * Checks that events reach the subscribers of their own type, also when a handler changes the
 * subscriptions or throws during a delivery.
 */
#include "host/event_dispatcher.h"

namespace {
struct Fallen {
  int height = 0;
};
struct Risen {};
}  // namespace

TEST(EventDispatcher, DeliversByTypeUntilUnsubscribed) {
  std::string told;
  const auto say = [&](const Fallen& e) { told += std::to_string(e.height); };
  // Declared before the handler is made, because the handler refers to it to unsubscribe itself.
  EventAggregator::Token first;
  first = EventDispatcher::Subscribe<Fallen>([&](const Fallen& e) {
    say(e);
    EventDispatcher::Unsubscribe(first);  // finishes this delivery, gets no later one
    EventDispatcher::Subscribe<Fallen>([&](const Fallen&) { told += "new"; });
  });
  const auto second = EventDispatcher::Subscribe<Fallen>(say);
  EXPECT_EQ(EventDispatcher::Subscribe<Fallen>(nullptr), nullptr);
  EventDispatcher::Dispatch(Risen{});
  EventDispatcher::Dispatch(Fallen{3});
  // One 3 from each of the two; the handler added meanwhile has to wait for the next event.
  EXPECT_EQ(std::exchange(told, {}), "33");
  EventDispatcher::Unsubscribe(second);
  EventDispatcher::Dispatch(Fallen{4});
  EXPECT_EQ(told, "new");
}

TEST(EventAggregator, AFailingSubscriberReachesThePublisherAndNobodyStaysLocked) {
  EventAggregator events;
  const auto token = events.Subscribe<Risen>([](const Risen&) { throw std::runtime_error("oops"); });
  EXPECT_THROW(events.Publish(Risen{}), std::runtime_error);
  // Done from another thread, since a lock left behind might not stop the thread that holds it.
  std::thread([&] { EXPECT_TRUE(events.Unsubscribe(token)); }).join();
  EXPECT_FALSE(events.Unsubscribe(token));
}

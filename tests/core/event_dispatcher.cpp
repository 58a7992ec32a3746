/*
 * Checks who hears an event and where errors end up. EventDispatcher is used through static calls,
 * while an EventAggregator is an object whose Publish returns a task that is done when the
 * subscribers are. Subscribers are either callbacks or objects that implement IEventSubscriber and
 * may take several frames. An EventScope ties subscriptions to a block.
 */
#include "core/util/event_dispatcher.h"

#include "engine/log.h"
#include "engine/scene/services.h"
#include "engine/scene/world.h"
#include "engine/time/waits.h"

namespace {
struct Fallen {
  int height = 0;
};
struct Risen {};
// BaseEvent lets a published Crashed reach the IEventSubscriber objects for Fallen as well.
// Callbacks for Fallen don't hear it.
struct Crashed : Fallen {
  using BaseEvent = Fallen;
};
}  // namespace

TEST(EventDispatcher, DeliversByTypeUntilUnsubscribed) {
  std::string told;
  const auto say = [&](const Fallen& e) { told += std::to_string(e.height); };
  // Declared ahead of its value, because the callback captures it by reference to unsubscribe
  // itself.
  EventAggregator::Token first;
  first = EventDispatcher::Subscribe<Fallen>([&](const Fallen& e) {
    say(e);
    EventDispatcher::Unsubscribe(first);  // finishes this delivery, gets no later one
    EventDispatcher::Subscribe<Fallen>([&](const Fallen&) { told += "new"; });
  });
  const auto second = EventDispatcher::Subscribe<Fallen>(say);
  // An empty callback makes no subscription and gives a null token.
  EXPECT_EQ(EventDispatcher::Subscribe<Fallen>(nullptr), nullptr);
  EventDispatcher::Dispatch(Risen{});
  EventDispatcher::Dispatch(Fallen{3});
  // Two subscribers said 3 each; the one added during the delivery had to wait for the next event.
  EXPECT_EQ(std::exchange(told, {}), "33");
  EventDispatcher::Unsubscribe(second);
  EventDispatcher::Dispatch(Fallen{4});
  EXPECT_EQ(told, "new");
}

TEST(EventAggregator, AFailingSubscriberReachesThePublisherAndNobodyStaysLocked) {
  EventAggregator events;
  const auto token = events.Subscribe<Risen>([](const Risen&) { throw std::runtime_error("oops"); });
  EXPECT_THROW(events.Publish(Risen{}).Result(), std::runtime_error);
  // Runs on another thread because a lock left behind by the failed Publish would block it there,
  // while the thread that holds a recursive lock wouldn't notice.
  std::thread([&] { EXPECT_TRUE(events.Unsubscribe(token)); }).join();
  EXPECT_FALSE(events.Unsubscribe(token));
}

TEST(EventDispatcher, OnlyWhatACallbackThrowsReachesTheCaller) {
  struct Clumsy : IEventSubscriber<Risen> {
    Task<> OnHandleEvent(Risen) override {
      throw std::runtime_error("stumbled");
      // Never reached, but it makes the function a coroutine, so the error goes into its task
      // instead of straight out of the call.
      co_return;
    }
  };
  std::string logged;
  const LogListener listener([&](LogLevel, std::string_view text) { logged += text; });
  // The token may be dropped: the subscription goes on without it.
  EventDispatcher::Subscribe(std::make_shared<Clumsy>());
  EventDispatcher::Dispatch(Risen{});
  // What a subscriber object throws is logged, and Dispatch returns as usual.
  EXPECT_NE(logged.find("stumbled"), std::string::npos);
  EventDispatcher::Subscribe<Risen>([](const Risen&) { throw std::runtime_error("oops"); });
  EXPECT_THROW(EventDispatcher::Dispatch(Risen{}), std::runtime_error);
}

TEST(EventAggregator, WaitsForThoseWhoTakeTheirTime) {
  // Answers Fallen a frame late, so that a publisher has something to wait for, and Risen at once.
  // Heights above 9 make it fail after the wait.
  struct Nurse : IEventSubscriber<Fallen>, IEventSubscriber<Risen> {
    Task<> OnHandleEvent(Fallen event) override {
      co_await NextFrame();
      if (event.height > 9) throw std::runtime_error("too late");
      ++helped;
    }
    Task<> OnHandleEvent(Risen) override {
      helped = 0;
      co_return;
    }
    int helped = 0;
  };
  Services services;
  World world(services);
  EventAggregator events;
  const auto nurse = std::make_shared<Nurse>();
  {
    // Must end before events does. Its end takes back what was subscribed through it, which leaves
    // a count of 0 below.
    EventScope scope(events);
    scope.Subscribe(nurse);
    scope.Subscribe(nurse);
    // The same object counts once, however often it subscribes and however many event types it
    // hears.
    EXPECT_EQ(events.SubscribersCount(), 1u);
    auto fallen = events.Publish(Fallen{3}), far = events.Publish(Fallen{10});
    EXPECT_FALSE(fallen.Done());
    world.Step();
    world.Step();
    // Result would throw what a subscriber threw, so the plain call checks that the delivery of 3
    // isn't touched by the failing one of 10.
    fallen.Result();
    EXPECT_EQ(nurse->helped, 1);
    EXPECT_THROW(far.Result(), std::runtime_error);
    events.Publish(Risen{}).Result();
    EXPECT_EQ(nurse->helped, 0);

    const auto clumsy = scope.Subscribe<Fallen>([](const Fallen&) { throw std::runtime_error("oops"); });
    EXPECT_THROW(events.Publish(Fallen{1}).Result(), std::runtime_error);
    world.Step();
    world.Step();
    EXPECT_EQ(nurse->helped, 1);  // who had begun isn't stopped by another's error
    events.Unsubscribe(clumsy);

    scope.Subscribe<Fallen>([&](const Fallen&) { ADD_FAILURE() << "a callback hears its very type only"; });
    auto crashed = events.Publish(Crashed{{.height = 1}});
    world.Step();
    world.Step();
    crashed.Result();
    EXPECT_EQ(nurse->helped, 2);
  }
  EXPECT_EQ(events.SubscribersCount(), 0u);
}

#pragma once
#include <functional>
#include <memory>
#include <mutex>
#include <vector>

#include "engine/time/task.h"

class EventSubscriber {
 public:
  virtual ~EventSubscriber() = default;
};
// Handles events of one type, and may take its time. One object may handle several types. It hears events derived
// from its own too, as that part of them which it knows. Each derived event names its own base for that:
// using BaseEvent = Fallen;
template <class T>
class IEventSubscriber : public virtual EventSubscriber {
 public:
  virtual Task<> OnHandleEvent(T event) = 0;
};

// Hands typed events to whoever subscribed to that type, so that neither side knows the other. An
// event is delivered as the type named at the call. Any thread may use it; subscribers run on the
// publishing one, up to their first wait before Publish returns.
class EventAggregator {
 public:
  using Token = std::shared_ptr<EventSubscriber>;  // kept to unsubscribe; dropping it changes nothing

  Token Subscribe(Token subscriber);  // counts once, however often it is given
  template <class T>
  Token Subscribe(std::function<void(const T&)> callback) {
    return callback ? Subscribe(std::make_shared<Callback<T>>(std::move(callback))) : nullptr;
  }
  bool Unsubscribe(const Token& subscriber);
  std::size_t SubscribersCount() const;

  // The task ends with the last subscriber, and throws what failed meanwhile. What a callback throws comes at
  // once: nobody after it is told, and whoever was told before finishes by himself.
  template <class T>
  Task<> Publish(const T& event) {
    // Held while they begin: another thread's change waits, this thread's applies to the next event.
    const std::lock_guard lock(mutex_);
    std::vector<Delivery> deliveries;
    try {
      for (const Token& subscriber : std::vector(subscribers_)) {
        if (auto* callback = dynamic_cast<Callback<T>*>(subscriber.get())) callback->call(event);
        if (auto task = Deliver(*subscriber, event)) deliveries.push_back({subscriber, std::move(*task)});
      }
    } catch (...) {
      if (!deliveries.empty()) Detach(Finish(std::move(deliveries)));
      throw;
    }
    return Finish(std::move(deliveries));
  }

 private:
  template <class T>
  struct Callback : EventSubscriber {
    explicit Callback(std::function<void(const T&)> c) : call(std::move(c)) {}
    std::function<void(const T&)> call;
  };
  template <class T>
  static std::optional<Task<>> Deliver(EventSubscriber& subscriber, const T& event) {
    if (auto* handler = dynamic_cast<IEventSubscriber<T>*>(&subscriber)) return handler->OnHandleEvent(event);
    if constexpr (requires { typename T::BaseEvent; }) {
      static_assert(std::is_base_of_v<typename T::BaseEvent, T>);
      return Deliver<typename T::BaseEvent>(subscriber, event);
    }
    return std::nullopt;
  }
  struct Delivery {
    Token subscriber;  // lives until it is done
    Task<> task;
  };
  static Task<> Finish(std::vector<Delivery> deliveries);

  mutable std::recursive_mutex mutex_;
  std::vector<Token> subscribers_;
};

// Subscriptions that end together, with it.
class EventScope {
 public:
  explicit EventScope(EventAggregator& events) : events_(events) {}
  ~EventScope() { Clear(); }
  EventScope(const EventScope&) = delete;
  EventScope& operator=(const EventScope&) = delete;

  EventAggregator::Token Subscribe(EventAggregator::Token subscriber) {
    return tokens_.emplace_back(events_.Subscribe(std::move(subscriber)));
  }
  template <class T>
  EventAggregator::Token Subscribe(std::function<void(const T&)> callback) {
    return tokens_.emplace_back(events_.Subscribe<T>(std::move(callback)));
  }
  void Clear() {
    for (const auto& token : std::exchange(tokens_, {})) events_.Unsubscribe(token);
  }

 private:
  EventAggregator& events_;
  std::vector<EventAggregator::Token> tokens_;
};

// The one aggregator of the process.
struct EventDispatcher {
  template <class T>
  static EventAggregator::Token Subscribe(std::function<void(const T&)> callback) {
    return aggregator.Subscribe<T>(std::move(callback));
  }
  static EventAggregator::Token Subscribe(EventAggregator::Token subscriber) {
    return aggregator.Subscribe(std::move(subscriber));
  }
  static void Unsubscribe(const EventAggregator::Token& token) { aggregator.Unsubscribe(token); }
  template <class T>
  static void Dispatch(const T& event) {  // throws what a callback throws; the error of a task is logged
    LetFinish(aggregator.Publish(event));
  }

 private:
  static void LetFinish(Task<> handled);
  static inline EventAggregator aggregator;
};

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
// Handles events of one type, and may take its time. One object may handle several types.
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
  // once: nobody after it is told, and whoever still waits is dropped.
  template <class T>
  Task<> Publish(const T& event) {
    // Held while they begin: another thread's change waits, this thread's applies to the next event.
    const std::lock_guard lock(mutex_);
    std::vector<Delivery> deliveries;
    for (const Token& subscriber : std::vector(subscribers_))
      if (auto* handler = dynamic_cast<IEventSubscriber<T>*>(subscriber.get()))
        deliveries.push_back({subscriber, handler->OnHandleEvent(event)});
    return Finish(std::move(deliveries));
  }

 private:
  template <class T>
  class Callback : public IEventSubscriber<T> {
   public:
    explicit Callback(std::function<void(const T&)> callback) : callback_(std::move(callback)) {}
    Task<> OnHandleEvent(T event) override {
      callback_(event);
      return Finish({});
    }

   private:
    std::function<void(const T&)> callback_;
  };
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
  static void Dispatch(const T& event) {  // whoever takes his time does so alone
    auto handled = aggregator.Publish(event);
    handled.Done() ? handled.Result() : Detach(std::move(handled));
  }

 private:
  static inline EventAggregator aggregator;
};

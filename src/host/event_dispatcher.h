#pragma once
#include <functional>
#include <memory>
#include <mutex>
#include <typeindex>
#include <vector>

// Hands typed events to whoever subscribed to that type, so that neither side knows the other. An
// event is delivered as the type named at the call. Any thread may use it; subscribers run on the
// publishing one, before Publish returns.
class EventAggregator {
 public:
  class Subscriber {
   public:
    virtual ~Subscriber() = default;
  };
  using Token = std::shared_ptr<const Subscriber>;  // kept to unsubscribe; dropping it changes nothing

  template <class T>
  Token Subscribe(std::function<void(const T&)> callback) {
    if (!callback) return nullptr;
    const auto subscriber = std::make_shared<Handler<T>>();
    subscriber->call = std::move(callback);
    Add(typeid(T), subscriber);
    return subscriber;
  }
  bool Unsubscribe(const Token& token);
  std::size_t SubscribersCount() const;

  template <class T>
  void Publish(const T& event) {
    // Held while they run: another thread's change waits, this thread's applies to the next event.
    const std::lock_guard lock(mutex_);
    for (const auto& subscriber : SubscribersOf(typeid(T))) static_cast<const Handler<T>&>(*subscriber).call(event);
  }

 private:
  template <class T>
  struct Handler : Subscriber {
    std::function<void(const T&)> call;
  };
  void Add(std::type_index type, Token subscriber);
  std::vector<Token> SubscribersOf(std::type_index type) const;

  mutable std::recursive_mutex mutex_;
  std::vector<std::pair<std::type_index, Token>> subscribers_;
};

// The one aggregator of the process.
struct EventDispatcher {
  template <class T>
  static EventAggregator::Token Subscribe(std::function<void(const T&)> callback) {
    return aggregator.Subscribe<T>(std::move(callback));
  }
  static void Unsubscribe(const EventAggregator::Token& token) { aggregator.Unsubscribe(token); }
  template <class T>
  static void Dispatch(const T& event) {
    aggregator.Publish(event);
  }

 private:
  static inline EventAggregator aggregator;
};

#pragma once
#include <algorithm>
#include <cstdint>
#include <exception>
#include <functional>
#include <list>
#include <memory>
#include <type_traits>
#include <utility>

struct EventCore {
  virtual ~EventCore() = default;
  virtual void Drop(std::uint64_t id) = 0;
};

// Ends its subscription when it goes. Safe to outlive the event.
class [[nodiscard]] Subscription {
 public:
  Subscription() = default;
  Subscription(std::weak_ptr<EventCore> event, std::uint64_t id) : event_(std::move(event)), id_(id) {}
  Subscription(Subscription&& other) noexcept : event_(std::exchange(other.event_, {})), id_(other.id_) {}
  Subscription& operator=(Subscription&& other) noexcept {
    Subscription old(std::move(*this));
    event_ = std::exchange(other.event_, {});
    id_ = other.id_;
    return *this;
  }
  ~Subscription() {
    if (const auto event = event_.lock()) event->Drop(id_);
  }
  explicit operator bool() const { return !event_.expired(); }

 private:
  std::weak_ptr<EventCore> event_;
  std::uint64_t id_ = 0;
};

// A list of handlers, called in order of subscription. One added while the event is raised waits
// for the next raise; one removed is not called any more. Raising allocates nothing.
template <class... Args>
class Event {
  template <class A>
  using Pass = std::conditional_t<std::is_reference_v<A> || std::is_scalar_v<A>, A, const A&>;
  struct Handler {
    std::uint64_t id;  // 0: dropped
    std::function<void(Pass<Args>...)> call;
  };
  struct Core : EventCore {
    std::list<Handler> handlers;
    std::uint64_t lastId = 0;
    int raising = 0;
    void Drop(std::uint64_t id) override {
      const auto found = std::ranges::find(handlers, id, &Handler::id);
      if (found == handlers.end()) return;
      if (raising) {
        found->id = 0;  // it may be the one that runs now: its captures must live on
        return;
      }
      std::list<Handler> gone;  // what it captured may come back here when it dies
      gone.splice(gone.begin(), handlers, found);
    }
  };

 public:
  Event() = default;
  Event(const Event&) = delete;
  Event& operator=(const Event&) = delete;

  // A handler may leave out the arguments altogether.
  template <class F>
  Subscription Subscribe(F handler) {
    if (!core_) core_ = std::make_shared<Core>();
    if constexpr (std::is_invocable_v<F&, Pass<Args>...>) {
      core_->handlers.push_back({++core_->lastId, std::move(handler)});
    } else {
      core_->handlers.push_back({++core_->lastId, [h = std::move(handler)](Pass<Args>...) mutable { h(); }});
    }
    return {core_, core_->lastId};
  }

  void Raise(Pass<Args>... args) const {
    ForEach([&](const Handler& handler) { handler.call(args...); });
  }
  // The others still hear of it when one throws; `failed` gets the exception.
  template <class F>
  void RaiseToEach(F failed, Pass<Args>... args) const {
    ForEach([&](const Handler& handler) {
      try {
        handler.call(args...);
      } catch (const std::exception& e) {
        failed(e);
      }
    });
  }

  bool HasHandlers() const {
    return core_ && std::ranges::any_of(core_->handlers, [](const Handler& h) { return h.id != 0; });
  }

 private:
  template <class F>
  void ForEach(F call) const {
    if (!core_) return;
    const Raising now(core_);
    const auto last = core_->lastId;
    for (auto& handler : now.core->handlers) {
      if (handler.id > last) break;
      if (handler.id) call(handler);
    }
  }
  struct Raising {  // also keeps the list alive when a handler destroys the event
    std::shared_ptr<Core> core;
    explicit Raising(std::shared_ptr<Core> c) : core(std::move(c)) { ++core->raising; }
    Raising(const Raising&) = delete;
    Raising& operator=(const Raising&) = delete;
    ~Raising() {
      if (--core->raising > 0) return;
      std::list<Handler> gone;
      for (auto it = core->handlers.begin(); it != core->handlers.end();) {
        const auto handler = it++;
        if (handler->id == 0) gone.splice(gone.end(), core->handlers, handler);
      }
    }
  };
  std::shared_ptr<Core> core_;
};

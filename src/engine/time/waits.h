#pragma once
#include "engine/scene/event.h"
#include "engine/time/clock.h"
#include "engine/time/task.h"

// What a task can wait for:
//
//   co_await NextFrame();                 co_await Delay(0.5);        // scaled seconds
//   co_await Until([&] { return … });     co_await UnscaledDelay(1);
//   co_await Next(popup->closed);         auto answer = co_await Within(10, Ask());
//
// None ends in the step in which it began, unless it was over before. After a wait, look again at
// everything you held.

struct NextFrame : Wait {
  bool await_ready() const { return false; }
  void await_suspend(std::coroutine_handle<> handle) { Poll(handle); }
  void await_resume() const {}
};

template <class F>
struct Until : NextFrame {
  explicit Until(F f) : condition(std::move(f)) {}
  bool await_ready() { return condition(); }
  bool IsOver() override {
    try {
      return condition();
    } catch (...) {
      error = std::current_exception();
      return true;
    }
  }
  void await_resume() const {
    if (error) std::rethrow_exception(error);
  }
  F condition;
  std::exception_ptr error;
};

inline constexpr double kTimeTolerance = 1e-6;  // so that 1 s is 60 steps

inline auto Delay(double seconds) {
  return Until([due = Clock::Main().Now() + seconds] { return Clock::Main().Now() + kTimeTolerance >= due; });
}
inline auto UnscaledDelay(double seconds) {
  return Until(
      [due = Clock::Main().UnscaledNow() + seconds] { return Clock::Main().UnscaledNow() + kTimeTolerance >= due; });
}

template <class... Args>
Task<> Next(Event<Args...>& event) {
  bool raised = false;
  const auto subscription = event.Subscribe([&] { raised = true; });
  co_await Until([&] { return raised; });
}

// The answer, or nothing after that many seconds of real time; then the task is cancelled.
template <class T>
Task<std::optional<T>> Within(double realSeconds, Task<T> given) {
  auto task = std::move(given);  // a parameter would live as long as the caller keeps our result
  const double due = Clock::Main().RealNow() + realSeconds;
  co_await Until([&] { return task.Done() || Clock::Main().RealNow() >= due; });
  if (!task.Done()) co_return std::nullopt;
  co_return task.Result();
}
// Whether the task ended within that many seconds of real time; otherwise it is cancelled.
inline Task<bool> Within(double realSeconds, Task<> given) {
  auto task = std::move(given);
  const double due = Clock::Main().RealNow() + realSeconds;
  co_await Until([&] { return task.Done() || Clock::Main().RealNow() >= due; });
  if (!task.Done()) co_return false;
  task.Result();
  co_return true;
}

inline Task<> All(std::vector<Task<>> tasks) {
  for (auto& task : tasks) co_await task;
}
// The index of the first that ends; the others are cancelled.
inline Task<std::size_t> Any(std::vector<Task<>> given) {
  auto tasks = std::move(given);
  const auto done = [&] { return std::ranges::find_if(tasks, &Task<>::Done); };
  co_await Until([&] { return done() != tasks.end(); });
  const auto first = done();
  first->Result();
  co_return static_cast<std::size_t>(first - tasks.begin());
}

// An answer that comes from a callback, on whatever thread, perhaps twice: the first one counts.
// Copies share the answer; one task may await it.
template <class T>
class Completion {
 public:
  void Set(T value) const {
    Tasks::Main().Post([state = state_, value = std::move(value)]() mutable {
      if (state->value) return;
      state->value = std::move(value);
      if (state->waiter) state->waiter->Ready();
    });
  }

 private:
  struct State {
    std::optional<T> value;
    Wait* waiter = nullptr;
  };
  struct Awaiter : Wait {
    std::shared_ptr<State> state;
    explicit Awaiter(std::shared_ptr<State> s) : state(std::move(s)) {}
    ~Awaiter() override {
      if (state->waiter == this) state->waiter = nullptr;
    }
    bool await_ready() const { return state->value.has_value(); }
    void await_suspend(std::coroutine_handle<> handle) {
      Hold(handle);
      state->waiter = this;
    }
    T await_resume() { return *state->value; }
  };
  std::shared_ptr<State> state_ = std::make_shared<State>();

 public:
  Awaiter operator co_await() const { return Awaiter(state_); }
};

#pragma once
#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <source_location>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/scene/object.h"

// Coroutines of the game. A Task runs at once up to its first wait and resumes on the main thread,
// in the task phase of a step. Dropping it cancels it: it never resumes. See waits.h for what to
// wait for; Component::Start and Detach for who keeps a running one.

struct PromiseBase;
class Wait;

// Owns one coroutine. Dropping it is cancelling it.
class CoroutineFrame {
 public:
  CoroutineFrame() = default;
  CoroutineFrame(std::coroutine_handle<> handle, PromiseBase* promise) : handle_(handle), promise_(promise) {}
  CoroutineFrame(CoroutineFrame&& other) noexcept
      : handle_(std::exchange(other.handle_, nullptr)), promise_(other.promise_) {}
  CoroutineFrame& operator=(CoroutineFrame&& other) noexcept {
    std::swap(handle_, other.handle_);
    std::swap(promise_, other.promise_);
    return *this;
  }
  ~CoroutineFrame();
  PromiseBase* operator->() const { return promise_; }
  explicit operator bool() const { return bool(handle_); }

 private:
  std::coroutine_handle<> handle_;
  PromiseBase* promise_ = nullptr;
};

// Everything that resumes a coroutine. All of it happens in Run, one at a time, never nested:
// whoever completes something only queues the one who waits for it.
class Tasks {
 public:
  static Tasks& Main();

  void Post(std::function<void()> work);  // from any thread, to the start of the next step
  void RunPosted();                       // phase 1 of a step
  void Run();                             // phase 4 of a step

  void Own(CoroutineFrame frame, ObjectId owner, bool whileEnabled, std::source_location where);
  void Cancel(ObjectId owner, bool onlyWhileEnabled);
  std::size_t Owned() const { return owned_.size(); }

 private:
  friend class Wait;
  friend class CoroutineFrame;
  struct OwnedTask {
    CoroutineFrame frame;
    ObjectId owner;
    bool whileEnabled;
    std::source_location where;
  };
  void ResumeReady();
  void ReapFinished();
  void Bury(std::coroutine_handle<> handle);

  std::vector<Wait*> polled_, ready_;
  std::vector<std::coroutine_handle<>> buried_;  // ended by the coroutine that runs now
  std::vector<OwnedTask> owned_;
  bool resuming_ = false;
  std::mutex mutex_;
  std::vector<std::function<void()>> posted_;
};

// What a coroutine is suspended on. It lives in the coroutine's frame and leaves every queue with
// it, so a cancelled task cannot be resumed.
class Wait {
 public:
  Wait() = default;
  Wait(const Wait&) = delete;
  Wait& operator=(const Wait&) = delete;
  virtual ~Wait();
  void Ready();  // resumed in the task phase, never from here

 protected:
  friend class Tasks;
  void Poll(std::coroutine_handle<> handle);  // ask IsOver in each later step
  void Hold(std::coroutine_handle<> handle) { handle_ = handle; }
  virtual bool IsOver() { return true; }

 private:
  void Queue(std::vector<Wait*>& queue);
  std::coroutine_handle<> handle_;
  std::uint64_t since_ = 0;
  bool queued_ = false;
};

struct PromiseBase {
  std::exception_ptr error;
  bool done = false;
  Wait* waiter = nullptr;  // the one who awaits this task
  void unhandled_exception() noexcept { error = std::current_exception(); }
  std::suspend_never initial_suspend() noexcept { return {}; }
  auto final_suspend() noexcept {
    struct Final : std::suspend_always {
      PromiseBase* promise;
      void await_suspend(std::coroutine_handle<>) const noexcept {
        promise->done = true;
        if (promise->waiter) promise->waiter->Ready();
      }
    };
    return Final{{}, this};
  }
};
template <class T>
struct PromiseOf : PromiseBase {
  std::optional<T> value;
  void return_value(T v) { value.emplace(std::move(v)); }
  T Take() { return std::move(*value); }
};
template <>
struct PromiseOf<void> : PromiseBase {
  void return_void() {}
  void Take() {}
};

template <class T = void>
class [[nodiscard]] Task {
 public:
  struct promise_type : PromiseOf<T> {
    promise_type() = default;
    template <class First, class... Rest>
    explicit promise_type(First&, Rest&...) {  // sees the coroutine's parameters; a lambda is one
      static_assert(
          !requires { &First::operator(); } || std::is_empty_v<First> || requires { typename First::result_type; },
          "a capturing lambda cannot be a coroutine: its captures die first. Write a member function");
    }
    Task get_return_object() { return Task(std::coroutine_handle<promise_type>::from_promise(*this)); }
  };

  bool Done() const { return frame_->done; }
  T Result() {  // rethrows what ended the task
    if (frame_->error) std::rethrow_exception(frame_->error);
    return static_cast<promise_type*>(frame_.operator->())->Take();
  }
  CoroutineFrame Release() && { return std::move(frame_); }

  struct Awaiter : Wait {
    Task& task;
    explicit Awaiter(Task& t) : task(t) {}
    ~Awaiter() override {
      if (task.frame_) task.frame_->waiter = nullptr;
    }
    bool await_ready() const { return task.Done(); }
    void await_suspend(std::coroutine_handle<> handle) {
      Hold(handle);
      task.frame_->waiter = this;
    }
    T await_resume() { return task.Result(); }
  };
  Awaiter operator co_await() { return Awaiter(*this); }

 private:
  explicit Task(std::coroutine_handle<promise_type> handle) : frame_(handle, &handle.promise()) {}
  CoroutineFrame frame_;
};

// Lets a task live on without an owner; what it throws is logged.
void Detach(Task<> task, std::source_location where = std::source_location::current());

// A coroutine outlives the expression that calls it, so its parameters must be its own.
template <class P>
concept Borrowed =
    std::is_rvalue_reference_v<P> || std::is_pointer_v<P> || std::is_same_v<std::remove_cvref_t<P>, std::string_view> ||
    (std::is_reference_v<P> && std::is_const_v<std::remove_reference_t<P>>);
template <class P>
concept BorrowedContainer = std::is_reference_v<P> && requires { typename std::remove_cvref_t<P>::value_type; };
template <class T, class First, class... Rest>
struct std::coroutine_traits<Task<T>, First, Rest...> {
  static_assert(!(Borrowed<Rest> || ...) && !BorrowedContainer<First> && !std::is_rvalue_reference_v<First>,
                "a coroutine takes its parameters by value or as Ref<T>");
  using promise_type = typename Task<T>::promise_type;
};

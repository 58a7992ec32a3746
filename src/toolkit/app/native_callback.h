#pragma once
#include <functional>
#include <memory>

#include "engine/reflect/json.h"

ENUM_FLAGS(CallbackWrapperOptions, None = 0, Transient = 1, Default = Transient)

// What native code is given: it calls `callback` with `ptr` and the value, from any thread.
template <class... Values>
struct NativeCallback {
  void* ptr = nullptr;
  void (*callback)(void* ptr, Values... values) = nullptr;
};

// Something that native code can reach by a token, which keeps it alive until it is released.
class CallbackWrapper : public std::enable_shared_from_this<CallbackWrapper> {
 public:
  explicit CallbackWrapper(CallbackWrapperOptions options) : options_(options) {}
  virtual ~CallbackWrapper() = default;

  void* ToIntPtr();  // the same until it is released
  void Release();
  // Null for a token that stands for nothing, or for something else, which is released then. A transient
  // wrapper is found once.
  template <class T>
  static std::shared_ptr<T> FromIntPtr(void* token) {
    return std::static_pointer_cast<T>(
        Find(token, [](const CallbackWrapper& found) { return dynamic_cast<const T*>(&found) != nullptr; }));
  }

 private:
  static std::shared_ptr<CallbackWrapper> Find(void* token, bool (*isWanted)(const CallbackWrapper&));
  const CallbackWrapperOptions options_;
  void* token_ = nullptr;
};

void LogCallbackError(const std::exception_ptr& error);

// Hands what native code says to the application: nothing, a bool, a number, or a text.
template <class... Values>
class CallbackOf : public CallbackWrapper {
 public:
  explicit CallbackOf(std::function<void(Values...)> callback,
                      CallbackWrapperOptions options = CallbackWrapperOptions::Default)
      : CallbackWrapper(options), callback_(std::move(callback)) {}
  NativeCallback<Values...> GetCallback() { return {ToIntPtr(), &Invoke}; }

 private:
  static void Invoke(void* token, Values... values) noexcept {
    try {
      const auto self = FromIntPtr<CallbackOf>(token);
      if (self && self->callback_) self->callback_(values...);
    } catch (...) {
      LogCallbackError(std::current_exception());  // it must not fly through code that knows no exceptions
    }
  }
  const std::function<void(Values...)> callback_;
};
using VoidCallback = CallbackOf<>;
using BooleanCallback = CallbackOf<bool>;
using Int32Callback = CallbackOf<std::int32_t>;
using StringCallback = CallbackOf<const char*>;

// A text that is the JSON of a T.
template <class T>
std::shared_ptr<StringCallback> JsonCallback(std::function<void(const T&)> callback,
                                             CallbackWrapperOptions options = CallbackWrapperOptions::Default) {
  return std::make_shared<StringCallback>(
      [callback = std::move(callback)](const char* text) {
        if (!callback) return;
        JsonSource source{.file = "a native answer", .strict = false};
        const T value = FromJson<T>(text ? text : "", source);
        source.ThrowProblems();
        callback(value);
      },
      options);
}

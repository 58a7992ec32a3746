#pragma once
#include <atomic>
#include <cstring>
#include <functional>
#include <string>
#include <type_traits>
#include <typeinfo>

// A callback that can be found again: two are equal when they call the same function, or the same member of the same
// object. One with captures equals only its own copies.
template <class... Args>
class Method {
 public:
  Method() = default;
  template <class F>
    requires(std::is_invocable_v<F&, Args...> && !std::is_same_v<std::remove_cvref_t<F>, Method>)
  Method(F call) : call_(call) {
    if (!call_) return;
    if constexpr (std::is_pointer_v<F>)
      identity_ = IdentityOf(call);
    else
      identity_ = std::is_empty_v<F> ? typeid(F).name() : IdentityOf(std::uint64_t{++lastId_});
  }
  template <class C, class R>
  Method(C* receiver, R (C::*method)(Args...))
      : call_(std::bind_front(method, receiver)), identity_(IdentityOf(receiver) + IdentityOf(method)) {}

  explicit operator bool() const { return static_cast<bool>(call_); }
  void operator()(Args... args) const { call_(args...); }
  bool operator==(const Method& other) const { return identity_ == other.identity_; }

 private:
  template <class T>
  static std::string IdentityOf(const T& value) {
    std::string bytes(sizeof value, '\0');
    std::memcpy(bytes.data(), &value, sizeof value);
    return typeid(T).name() + bytes;
  }
  static inline std::atomic<std::uint64_t> lastId_ = 0;
  std::function<void(Args...)> call_;
  std::string identity_;
};

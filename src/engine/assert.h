/*
 * Calls the function it is given, compares the result and, when the check fails, throws an
 * AssertionException with the caller's place and stack. The place comes from a default argument,
 * which is worked out where the check is called, so each check has to pass it on to Fail.
 */
#pragma once
#include <optional>
#include <source_location>
#include <stdexcept>
#include <string>
#include <type_traits>

#include "engine/reflect/type_name.h"

// Checks of developers' builds. What is checked is a function, so that a release doesn't even work it out:
//
//   Assert::IsTrue([&] { return IsSorted(items); });
//   Assert::AreEquals([&] { return items.size(); }, 3, "three lanes");

class AssertionException : public std::runtime_error {
 public:
  AssertionException(const std::string& message, std::source_location where)
      : std::runtime_error(message), where_(where) {}
  std::string StackTrace() const;  // begins with whoever asserted; a line for each frame

 private:
  static constexpr int kMostFrames = 64;
  // Filled while the exception is being built, when the failed check is still on the stack. The
  // outermost frames beyond kMostFrames are cut off.
  struct Frames {
    Frames();
    void* addresses[kMostFrames];
    int count;
  };
  std::source_location where_;
  Frames frames_;
};

namespace Assert {
#ifdef NDEBUG
// The function given to a check is not called then, so it must not do anything the program relies
// on.
inline constexpr bool kIsEnabled = false;
#else
inline constexpr bool kIsEnabled = true;
#endif
using Message = std::optional<std::string>;
using Where = std::source_location;

[[noreturn]] void Fail(const Message& message, const std::string& otherwise, Where where);
// A message from the caller replaces the text with both values.
[[noreturn]] void Fail(const Message& message, const std::string& expected, const std::string& found, Where where);

template <class Condition>
void IsTrue(Condition condition, const Message& message = {}, Where where = Where::current()) {
  if constexpr (kIsEnabled)
    if (!condition()) Fail(message, "true", "false", where);
}
template <class Find>
void IsNull(Find find, const Message& message = {}, Where where = Where::current()) {
  // Taken of the object, not the pointer, so a class with virtual methods is named by its actual
  // type.
  if constexpr (kIsEnabled)
    if (const auto* object = find()) Fail(message, "null", TypeName(typeid(*object)), where);
}
template <class Find>
void IsNotNull(Find find, const Message& message = {}, Where where = Where::current()) {
  if constexpr (kIsEnabled)
    if (!find()) Fail(message, "not null", "null", where);
}
template <class Actual>
void AreEquals(Actual actual, std::int64_t expected, const Message& message = {}, Where where = Where::current()) {
  // Both sides are compared as 64-bit integers, so a size can be checked against a plain 3.
  if constexpr (kIsEnabled)
    if (const auto found = static_cast<std::int64_t>(actual()); found != expected)
      Fail(message, std::to_string(expected), std::to_string(found), where);
}
inline void Throw(const Message& message = {}, Where where = Where::current()) {
  if constexpr (kIsEnabled) Fail(message, "Assertion exception was thrown explicitly.", where);
}
}  // namespace Assert

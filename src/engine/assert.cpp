/*
 * Builds and throws the exception of a failed check. The stack is kept as bare addresses, and only
 * StackTrace looks up their symbols, so an assertion that nobody prints doesn't pay for it.
 */
#include "engine/assert.h"

#include <execinfo.h>

AssertionException::Frames::Frames() : addresses(), count(backtrace(addresses, kMostFrames)) {}

std::string AssertionException::StackTrace() const {
  std::string trace = fmt::format("{} ({}:{})\n", where_.function_name(), where_.file_name(), where_.line());
  // One allocated block holds all the lines, so a single free releases it. It is null on failure,
  // and the trace then ends after its first line.
  const std::unique_ptr<char*, decltype(&std::free)> lines(backtrace_symbols(frames_.addresses, frames_.count),
                                                           &std::free);
  constexpr int kOwn = 5;  // the exception, the assertion and its caller, who is named already
  for (int i = kOwn; lines && i < frames_.count; ++i) trace += lines.get()[i] + std::string("\n");
  return trace;
}

void Assert::Fail(const Message& message, const std::string& otherwise, Where where) {
  throw AssertionException(message.value_or(otherwise), where);
}
void Assert::Fail(const Message& message, const std::string& expected, const std::string& found, Where where) {
  Fail(message, fmt::format("Assertion exception.\nExpected: '{}'\nBut was: '{}'", expected, found), where);
}

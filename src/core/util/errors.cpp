/*
 * Turns caught exceptions into text and throws a list of them as one error whose message names
 * each on a new line.
 */
#include "core/util/errors.h"

std::string MessageOf(const std::exception_ptr& error) {
  try {
    std::rethrow_exception(error);
  } catch (const std::exception& e) {
    return e.what();
  } catch (...) {
    return "an unknown error";
  }
}

AggregateError::AggregateError(const std::string& message, std::vector<std::exception_ptr> errors)
    : std::runtime_error([&] {
        std::string text = message;
        for (const auto& error : errors) text += "\n" + MessageOf(error);
        return text;
      }()),
      errors_(std::move(errors)) {}

void ErrorList::ThrowIfAny(const std::string& message) {
  // The list is emptied before the throw, so it can be used again.
  if (!errors_.empty()) throw AggregateError(message, std::exchange(errors_, {}));
}

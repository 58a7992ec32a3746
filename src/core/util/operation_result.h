#pragma once
#include <fmt/format.h>

#include <functional>
#include <string>

// What an operation answers in place of throwing: whether it succeeded, and if not, why. One with a value is an
// OperationResult<T>; a failure carries an empty one.
template <class T = void>
struct OperationResult {
  T Result{};
  bool IsSuccess = true;
  std::string Message;

  bool IsFailure() const { return !IsSuccess; }
  bool operator==(const OperationResult&) const = default;
  std::string ToString() const {
    return fmt::format("OperationResult {{ IsSuccess = {}, Message = {}, Result = {} }}", IsSuccess ? "True" : "False",
                       Message, Result);
  }
};

template <>
struct OperationResult<void> {
  bool IsSuccess = true;
  std::string Message;

  static OperationResult Success() { return {}; }
  static OperationResult Failure(std::string message) { return {false, std::move(message)}; }
  bool IsFailure() const { return !IsSuccess; }
  bool operator==(const OperationResult&) const = default;
  std::string ToString() const {
    return fmt::format("IsSuccess: {}, Message: {}", IsSuccess ? "True" : "False", Message);
  }
};

template <class T>
struct std::hash<OperationResult<T>> {
  std::size_t operator()(const OperationResult<T>& result) const { return std::hash<std::string>()(result.ToString()); }
};

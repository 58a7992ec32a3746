/*
 * Lets a run of steps go on past failures: Try keeps what a step throws, and ThrowIfAny, called at
 * the end, throws them together as an AggregateError.
 */
#pragma once
#include <exception>
#include <functional>
#include <stdexcept>
#include <string>
#include <vector>

// Several errors that were met while everybody got his turn.
class AggregateError : public std::runtime_error {
 public:
  AggregateError(const std::string& message, std::vector<std::exception_ptr> errors);
  const std::vector<std::exception_ptr>& Errors() const { return errors_; }

 private:
  std::vector<std::exception_ptr> errors_;
};

class ErrorList {
 public:
  template <class F>
  void Try(F work) {
    try {
      work();
    } catch (...) {
      Add(std::current_exception());
    }
  }
  // For callers that catch by themselves, such as a coroutine that awaits within its own try
  // block.
  void Add(std::exception_ptr error) { errors_.push_back(std::move(error)); }
  void ThrowIfAny(const std::string& message);  // and forgets them

 private:
  std::vector<std::exception_ptr> errors_;
};

std::string MessageOf(const std::exception_ptr& error);

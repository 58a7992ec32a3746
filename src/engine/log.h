#pragma once
#include <fmt/format.h>

#include <functional>
#include <string>
#include <string_view>

enum class LogLevel { Info, Warning, Error, Exception };  // the last: one that nobody handled

// The engine's log, written in every build. Any thread may call it.
void Log(LogLevel level, std::string_view text);

template <class... Args>
void LogInfo(fmt::format_string<Args...> format, Args&&... args) {
  Log(LogLevel::Info, fmt::format(format, std::forward<Args>(args)...));
}
template <class... Args>
void LogWarning(fmt::format_string<Args...> format, Args&&... args) {
  Log(LogLevel::Warning, fmt::format(format, std::forward<Args>(args)...));
}
template <class... Args>
void LogError(fmt::format_string<Args...> format, Args&&... args) {
  Log(LogLevel::Error, fmt::format(format, std::forward<Args>(args)...));
}

template <class... Args>
void LogException(fmt::format_string<Args...> format, Args&&... args) {
  Log(LogLevel::Exception, fmt::format(format, std::forward<Args>(args)...));
}

// A text from outside as the log can hold it: in one line, without control characters, not endless.
std::string Printable(std::string_view text);

// Sees every line while it lives, beside the console: for tests and for the log view of testers.
class LogListener {
 public:
  explicit LogListener(std::function<void(LogLevel, std::string_view)> listener);
  ~LogListener();
  LogListener(const LogListener&) = delete;
  LogListener& operator=(const LogListener&) = delete;

 private:
  std::function<void(LogLevel, std::string_view)> listener_;
};

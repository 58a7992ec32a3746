/*
 * Wraps the engine's log in one template for each severity: callers pass a format with its
 * arguments, and the tag is put in front here.
 */
#pragma once
#include <string>

#include "engine/log.h"

// Everything that the consent writes to the log carries its name.
namespace ConsentLog {
constexpr auto kTag = "[Velko User Consent Manager]";

template <class... Args>
void Info(fmt::format_string<Args...> format, Args&&... args) {
  // The message is formatted on its own first, so braces in its text are not read as a format
  // again.
  LogInfo("{} {}", kTag, fmt::format(format, std::forward<Args>(args)...));
}
template <class... Args>
void Warning(fmt::format_string<Args...> format, Args&&... args) {
  LogWarning("{} {}", kTag, fmt::format(format, std::forward<Args>(args)...));
}
template <class... Args>
void Error(fmt::format_string<Args...> format, Args&&... args) {
  LogError("{} {}", kTag, fmt::format(format, std::forward<Args>(args)...));
}
inline std::string Shown(bool value) { return value ? "True" : "False"; }
}  // namespace ConsentLog

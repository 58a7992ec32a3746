#pragma once
#include "core/logging/build_info.h"
#include "engine/log.h"

// The log of game and core code, silent unless this is a debug build. What must be told in every
// build (the wrappers of outside services) goes to the engine's log directly.
namespace CustomDebug {
template <class... Args>
void Log(fmt::format_string<Args...> format, Args&&... args) {
  if (BuildInfo::IsDebugBuild) LogInfo(format, std::forward<Args>(args)...);
}
template <class... Args>
void LogWarning(fmt::format_string<Args...> format, Args&&... args) {
  if (BuildInfo::IsDebugBuild) ::LogWarning(format, std::forward<Args>(args)...);
}
template <class... Args>
void LogError(fmt::format_string<Args...> format, Args&&... args) {
  if (BuildInfo::IsDebugBuild) ::LogError(format, std::forward<Args>(args)...);
}
}  // namespace CustomDebug

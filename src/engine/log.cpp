#include "engine/log.h"

#include <spdlog/spdlog.h>

#include <algorithm>
#include <mutex>
#include <vector>

namespace {
using Listener = std::function<void(LogLevel, std::string_view)>;

std::recursive_mutex& Lock() {
  static std::recursive_mutex mutex;
  return mutex;
}
std::vector<const Listener*>& Listeners() {
  static std::vector<const Listener*> all;
  return all;
}
}  // namespace

void Log(LogLevel level, std::string_view text) {
  switch (level) {
    case LogLevel::Info:
      spdlog::info(text);
      break;
    case LogLevel::Warning:
      spdlog::warn(text);
      break;
    case LogLevel::Error:
      spdlog::error(text);
      break;
  }
  const std::lock_guard lock(Lock());
  for (const auto* listener : std::vector(Listeners())) (*listener)(level, text);
}

LogListener::LogListener(Listener listener) : listener_(std::move(listener)) {
  const std::lock_guard lock(Lock());
  Listeners().push_back(&listener_);
}
LogListener::~LogListener() {
  const std::lock_guard lock(Lock());
  std::erase(Listeners(), &listener_);
}

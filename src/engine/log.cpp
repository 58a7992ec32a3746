/*
 * Sends each line to the console and then to the living listeners, under one lock, and makes
 * outside text fit for a line.
 */
#include "engine/log.h"

#include <spdlog/sinks/stdout_color_sinks.h>
#include <spdlog/spdlog.h>

#include <algorithm>
#include <mutex>
#include <vector>

namespace {
using Listener = std::function<void(LogLevel, std::string_view)>;

// Recursive, because listeners run with the lock held and may log themselves.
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
  static const auto console = spdlog::stderr_color_mt("game");  // stdout belongs to what programs answer
  switch (level) {
    case LogLevel::Info:
      console->info(text);
      break;
    case LogLevel::Warning:
      console->warn(text);
      break;
    case LogLevel::Error:
    case LogLevel::Exception:
      console->error(text);
      break;
  }
  const std::lock_guard lock(Lock());
  // Goes through a copy, so a listener may register another meanwhile.
  for (const auto* listener : std::vector(Listeners())) (*listener)(level, text);
}

std::string Printable(std::string_view text) {
  constexpr std::size_t kMost = 300;
  std::string escaped = fmt::format("{:?}", text.substr(0, kMost));
  // Drops the quotes that {:?} puts around the text; the loop then takes the backslash from each
  // inner quote, so \"hi\" reads "hi" again.
  escaped = escaped.substr(1, escaped.size() - 2);
  for (auto at = escaped.find("\\\""); at != escaped.npos; at = escaped.find("\\\"", at + 1)) escaped.erase(at, 1);
  return text.size() > kMost ? escaped + "..." : escaped;
}

LogListener::LogListener(Listener listener) : listener_(std::move(listener)) {
  const std::lock_guard lock(Lock());
  Listeners().push_back(&listener_);
}
LogListener::~LogListener() {
  // Waits for a Log on another thread that may be calling this listener.
  const std::lock_guard lock(Lock());
  std::erase(Listeners(), &listener_);
}

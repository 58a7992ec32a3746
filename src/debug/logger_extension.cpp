/*
 * Prefixes each log line with its writer's name and remembers the names, raising the event only
 * when a name is first seen.
 */
#include "debug/logger_extension.h"

namespace {
std::set<std::string>& Names() {
  static std::set<std::string> names;
  return names;
}
}  // namespace

const std::set<std::string>& LoggerExtension::LoggerNames() { return Names(); }
void LoggerExtension::Write(LogLevel level, const std::string& name, const std::string& message) {
  ::Log(level, fmt::format("[{}]: {}", name, message));
  if (Names().insert(name).second) UniqueLoggerNameAdded.Raise(name);
}

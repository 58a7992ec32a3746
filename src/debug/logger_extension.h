#pragma once
#include <set>

#include "engine/log.h"
#include "engine/reflect/type_name.h"
#include "engine/scene/event.h"

// Lines that carry the name of who writes them: "[Shop]: no price". The console has a filter for each name.
namespace LoggerExtension {
inline Event<const std::string&> UniqueLoggerNameAdded;
const std::set<std::string>& LoggerNames();
void Write(LogLevel level, const std::string& name, const std::string& message);

template <class Source>
void Log(const Source& source, const std::string& message) {
  Write(LogLevel::Info, TypeName(typeid(source), NameStyle::Short), message);
}
template <class Source>
void LogWarn(const Source& source, const std::string& message) {
  Write(LogLevel::Warning, TypeName(typeid(source), NameStyle::Short), message);
}
template <class Source>
void LogError(const Source& source, const std::string& message) {
  Write(LogLevel::Error, TypeName(typeid(source), NameStyle::Short), message);
}
}  // namespace LoggerExtension

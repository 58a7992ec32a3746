#pragma once
#include "engine/log.h"
#include "engine/reflect/json.h"

// Reads JSON that came from a server or an earlier version. What is missing or wrong keeps the value it has and
// is told; true when there was a text and all of it was right.
template <class T>
bool ReadOutsideText(const std::string& name, const std::string& text, T& value) {
  if (text.empty()) return false;
  JsonSource source{.file = name, .strict = false};
  Overwrite(value, text, source);
  for (const auto& problem : source.problems) LogWarning("{}", problem);
  return source.problems.empty();
}

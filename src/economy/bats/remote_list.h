#pragma once
#include "engine/log.h"
#include "engine/reflect/json.h"

// A list of records that came from outside as JSON. What is malformed is told and keeps the record's defaults,
// by which the caller knows it; a text that is no list at all counts as empty.
template <class Record>
std::vector<Record> ReadRemoteList(const char* name, const std::string& text) {
  if (text.empty()) return {};
  JsonSource source{.file = name, .strict = false};
  auto records = FromJson<std::vector<Record>>(text, source);
  for (const auto& problem : source.problems) LogWarning("{}", problem);
  return records;
}

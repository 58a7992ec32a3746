#pragma once
#include "engine/reflect/outside_text.h"

// A list of records that came from outside as JSON. What is malformed is told and keeps the record's defaults,
// by which the caller knows it; a text that is no list at all counts as empty.
template <class Record>
std::vector<Record> ReadRemoteList(const char* name, const std::string& text) {
  std::vector<Record> records;
  ReadOutsideText(name, text, records);
  return records;
}

#pragma once
#include "engine/reflect/outside_text.h"

// Replaces the distances of a list's first entries by those of a JSON list that came from outside.
template <class Entry>
void ReplaceDistances(const char* key, const std::string& text, std::vector<Entry>& entries, float Entry::*distance) {
  std::vector<float> distances;
  if (!ReadOutsideText(key, text, distances)) return;
  for (std::size_t i = 0; i < std::min(distances.size(), entries.size()); ++i) entries[i].*distance = distances[i];
}

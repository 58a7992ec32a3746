#pragma once
#include <nlohmann/json.hpp>

#include "core/util/strings.h"
#include "engine/log.h"
#include "engine/reflect/enum.h"
#include "engine/reflect/type.h"

// Values of a JSON object that others filled. What is missing or of another kind gives the default and is logged.

template <class T>
T Extract(const nlohmann::ordered_json& dictionary, const std::string& key, T defaultValue) {
  const auto found = dictionary.find(key);
  if (found == dictionary.end()) {
    LogWarning("Key was not found '{}'", key);
    return defaultValue;
  }
  if constexpr (std::is_enum_v<T>) {  // by its name, in any case
    if (found->is_string())
      for (const T value : ValuesOf<T>())
        if (Lowered(NameOf(value)) == Lowered(found->template get<std::string>())) return value;
  } else {
    try {
      return found->template get<T>();
    } catch (const nlohmann::json::exception&) {
    }
  }
  LogWarning("Can't convert '{}', it '{}'", key, found->type_name());
  return defaultValue;
}

// A text counts by the number in it.
inline double ExtractNumber(const nlohmann::ordered_json& dictionary, const std::string& key) {
  const auto found = dictionary.find(key);
  if (found != dictionary.end() && found->is_string()) return NumberFrom<double>(found->get<std::string>()).value_or(0);
  return Extract(dictionary, key, 0.0);
}

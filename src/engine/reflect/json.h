#pragma once
#include <functional>
#include <nlohmann/json_fwd.hpp>
#include <string>
#include <vector>

#include "engine/reflect/type.h"

// Where a text came from, how strict to be, and everything that was wrong with it.
struct JsonSource {
  std::string file;
  bool strict = true;    // authored data: an unknown field is an error. Stored and remote data: it is skipped
  Node* root = nullptr;  // where paths of references start
  std::vector<std::string> problems = {};
  std::string path = {};

  void Problem(const std::string& text);
  void ThrowProblems() const;  // a std::runtime_error with all of them, if there are any
};

// Overwrites the fields that are present, nested structs too; lists, maps and optionals are replaced.
// A field with a bad value keeps the one it had. A struct may also be written as the list of its
// values: [x, y]; one that holds nothing but a list, as that list. A list of assets may be written as the
// folder that holds them: "templates/popups".
void ReadJson(const nlohmann::json& json, void* value, const Type& type, JsonSource& source, const Marks& marks = {});
nlohmann::ordered_json WriteJson(const void* value, const Type& type);

// Everything that is JSON is parsed here. What is nested too deeply is refused: whoever walks through it needs the
// stack for each level. For nlohmann::json and ordered_json.
template <class Json = nlohmann::json>
Json ParseJson(const std::string& text);  // throws a std::runtime_error
template <class Json = nlohmann::json>
Json TryParseJson(const std::string& text);  // a discarded value, which is of no type, when it can't be read
nlohmann::json ParseJson(const std::string& text, JsonSource& source);  // null after a problem
std::string JsonText(const void* value, const Type& type);
void ReadText(const std::string& text, void* value, const Type& type, JsonSource& source);

// A field marked .remote, for the length of one call.
struct RemoteField {
  const char* name;
  const char* owner;  // the struct that declares it
  void* value;
  const Type& type;
  const Marks& marks;
};
void EachRemoteField(void* object, const Type& type, const std::function<void(const RemoteField&)>& each);
// Sets the field from the text of what it is, as people write it: "+7", "1,5", "True", "[1, 2]". A bad value
// changes nothing.
void ReadRemote(const std::string& text, const RemoteField& field, JsonSource& source);
std::optional<double> RemoteNumber(std::string text);

template <class T>
void Overwrite(T& value, const std::string& text, JsonSource& source) {
  ReadText(text, &value, TypeOf<T>(), source);
}
template <class T>
T FromJson(const std::string& text, JsonSource& source) {
  T value{};
  Overwrite(value, text, source);
  return value;
}
template <class T>
std::string ToJson(const T& value) {
  return JsonText(&value, TypeOf<T>());
}

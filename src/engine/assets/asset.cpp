/*
 * Fills a reflected object from a settings file; problems gather in the source and are thrown
 * together at the end.
 */
#include "engine/assets/asset.h"

#include "engine/platform/files.h"

void LoadSettings(const std::string& path, void* object, const Type& type) {
  JsonSource source{.file = path};
  auto json = ParseJson(Files::ReadAsset(path), source);
  if (json.is_object()) {
    if (json.value("type", "") != type.name) source.Problem(fmt::format("its \"type\" must be \"{}\"", type.name));
    json.erase("type");
  }
  if (source.problems.empty()) ReadJson(json, object, type, source);
  source.ThrowProblems();
}

// Static inside the function, so it exists however early another source file's static initialiser
// registers a type.
std::map<std::string_view, void (*)(const std::string&)>& SettingsTypes() {
  static std::map<std::string_view, void (*)(const std::string&)> types;
  return types;
}

#include "core/logging/build_info.h"

#include "engine/platform/files.h"
#include "engine/reflect/outside_text.h"

std::string BuildInfo::GetInfoByKey(const std::string& key) {
  static const auto facts = [] {
    std::map<std::string, std::string> read;
    const auto file = Files::AssetFolder() / "jenkins_build_info.json";
    if (std::filesystem::exists(file)) ReadOutsideText(file.filename().string(), Files::Read(file), read);
    return read;
  }();
  const auto found = facts.find(key);
  return found == facts.end() ? "" : found->second;
}

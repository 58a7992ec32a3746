#pragma once
#include <optional>
#include <string>
#include <string_view>

// Paths as texts, in one form: with forward slashes and no white space at the ends.
namespace Paths {
std::string Normalize(std::string_view path);
std::string ProjectSettings();  // the folder of the authored settings

template <class... More>
std::string Combine(std::string_view first, const More&... more);

std::optional<std::string> GetDirectoryName(std::string_view path);  // nothing when the path names no folder
std::string GetFileName(std::string_view path);
std::string GetFileNameWithoutExtension(std::string_view path);

std::string Join(std::initializer_list<std::string_view> parts);
template <class... More>
std::string Combine(std::string_view first, const More&... more) {
  return Join({first, std::string_view(more)...});
}
}  // namespace Paths

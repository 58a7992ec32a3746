/*
 * Brings path texts into one form and lets std::filesystem take them apart. Each function here
 * passes its text through Normalize, directly or by way of another.
 */
#include "toolkit/files/paths.h"

#include "core/util/strings.h"
#include "engine/platform/files.h"

using std::filesystem::path;

std::string Paths::Normalize(std::string_view given) {
  std::string text(given);
  // Where a backslash is an ordinary letter of a name, std::filesystem would not split at it.
  std::ranges::replace(text, '\\', '/');
  return Trimmed(text);
}
std::string Paths::ProjectSettings() { return Combine(Files::AssetFolder().string(), "settings"); }
std::string Paths::Join(std::initializer_list<std::string_view> parts) {
  path whole;
  // A part that begins with a slash discards those before it.
  for (const auto part : parts) whole /= part;
  return Normalize(whole.string());
}
std::optional<std::string> Paths::GetDirectoryName(std::string_view given) {
  const path normal = Normalize(given);
  // Both checks are needed: coin.svg has no parent, and the root is its own parent but has nothing
  // below it.
  return normal.has_parent_path() && normal.has_relative_path() ? std::optional(normal.parent_path().string())
                                                                : std::nullopt;
}
std::string Paths::GetFileName(std::string_view given) { return Trimmed(path(Normalize(given)).filename().string()); }
std::string Paths::GetFileNameWithoutExtension(std::string_view given) {
  return Trimmed(path(GetFileName(given)).stem().string());
}

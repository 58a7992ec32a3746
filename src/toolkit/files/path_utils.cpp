/*
 * Cuts and joins paths as plain texts, and looks up assets by a pattern. For the lookup, PartsOf
 * breaks both the pattern and each asset's path into names, and EndsLike compares them from the
 * last name backwards.
 */
#include "toolkit/files/path_utils.h"

#include <fmt/ranges.h>
#include <fnmatch.h>

#include "core/logging/custom_debug.h"
#include "engine/platform/files.h"
#include "toolkit/files/paths.h"

namespace fs = std::filesystem;

namespace {
// Up to the last such letter. One at either end of the text doesn't count.
std::string UpToLast(std::string_view text, char letter) {
  // The search starts one before the last letter, so a/b/ cut at the slash gives a. The check of
  // the size keeps the subtraction from wrapping round.
  const auto end = text.size() > 1 ? text.rfind(letter, text.size() - 2) : text.npos;
  return end == text.npos ? "" : std::string(text.substr(0, end));
}
std::vector<std::string> PartsOf(std::string_view path) {
  std::vector<std::string> parts;
  // Empty parts are dropped, so /art//ui/ and art/ui give the same two names.
  for (const auto part : std::views::split(Paths::Normalize(path), '/'))
    if (!part.empty()) parts.emplace_back(part.begin(), part.end());
  return parts;
}
bool EndsLike(const std::vector<std::string>& path, const std::vector<std::string>& patterns) {
  // std::equal gets no end for the path, so without the check of the sizes it would read past a
  // path shorter than the pattern.
  return path.size() >= patterns.size() &&
         std::equal(patterns.rbegin(), patterns.rend(), path.rbegin(), [](const auto& pattern, const auto& name) {
           return fnmatch(pattern.c_str(), name.c_str(), 0) == 0;
         });
}
}  // namespace

std::string PathUtils::RemovePathExtension(std::string_view path) { return UpToLast(path, '.'); }
std::string PathUtils::RemoveLastPathComponent(std::string_view path) { return UpToLast(path, '/'); }
std::string PathUtils::AppendPathComponent(std::string_view path, std::string_view component) {
  // A component that begins with a slash replaces the path instead of being added to it.
  return (fs::path(path) / component).string();
}
std::string PathUtils::AppendPathExtension(std::string_view path, std::string_view extension) {
  return fmt::format("{}.{}", path, extension);
}
std::string PathUtils::AppendWwwFilePrefix(std::string_view path) {
  return (path.find("file://") == path.npos ? "file://" : "") + std::string(path);
}
std::string PathUtils::AppendWwwJarPrefix(std::string_view path) {
  return (path.find("jar:") == path.npos ? "jar:" : "") + std::string(path);
}
std::string PathUtils::ValidatePathSeparators(std::string_view path) {
  return fmt::format("{}", fmt::join(PartsOf(path), "/"));
}
std::string PathUtils::ShellString(std::string_view text) {
  std::string word = "\"";
  for (const char c : text) {
    // These four keep a meaning for the shell between double quotes, so each gets a backslash: a$b
    // becomes "a\$b".
    if (std::string_view("\"\\$`").find(c) != std::string_view::npos) word += '\\';
    word += c;
  }
  return word + '"';
}

std::string PathUtils::GetDataRoot() { return Files::AssetFolder().string(); }
std::string PathUtils::GetStreamingAssetsFile(std::string_view fileName, std::string_view extension) {
  const auto file = AppendPathComponent(GetDataRoot(), fileName);
  return extension.empty() ? file : AppendPathExtension(file, extension);
}

std::string PathUtils::FindPathByPattern(std::string_view pattern, PathPatternType type) {
  const auto patterns = PartsOf(pattern);
  std::string found;
  // No names to compare would match every entry.
  if (patterns.empty()) return found;
  for (const auto& entry : fs::recursive_directory_iterator(Files::AssetFolder())) {
    if (entry.is_directory() != (type == PathPatternType::Directory)) continue;
    if (!EndsLike(PartsOf(fs::relative(entry.path(), Files::AssetFolder()).string()), patterns)) continue;
    // The walk goes on after the first match just to warn about a second. The first is kept, and
    // the order of the walk is up to the file system library.
    if (!found.empty()) {
      CustomDebug::LogWarning("Found multiple paths with pattern: {}. It may leads to inconsistent results!", pattern);
      break;
    }
    found = entry.path().string();
  }
  return found;
}

/*
 * Works on folders given as texts, which pass through Paths::Normalize before they reach the disk.
 * Both forms of Find leave the walking to Search and answer with a result that tells success from
 * failure, while bad arguments throw. The calls that take a list repeat the call for one path, so
 * an exception leaves the later paths undone.
 */
#include "toolkit/files/directories.h"

#include "core/util/strings.h"
#include "toolkit/files/paths.h"
#include "toolkit/files/search.h"

namespace fs = std::filesystem;

namespace {
using Result = OperationResult<std::string>;

bool EndsWith(std::string_view name, std::string_view ending) {
  return Lowered(std::string(name)).ends_with(Lowered(std::string(ending)));
}
// Compares whole parts of the paths, not letters: /a/b holds /a/b/c and itself, but not /a/bc.
bool Holds(const fs::path& outer, const fs::path& inner) {
  return std::ranges::mismatch(outer, inner).in1 == outer.end();
}
}  // namespace

Result Directories::Find(const std::string& location, const std::string& pattern) {
  Search::CheckArguments(location, pattern);
  try {
    const auto found = Search::First(location, pattern, [](const Search::Entry& e) { return e.is_directory(); });
    // The answer is the parent of the match: for a match at /x/y/art1 it is /x/y.
    if (found) return {found->parent_path().string()};
  } catch (const fs::filesystem_error& e) {
    // Since these come back as failures and not as exceptions, a search upwards goes on with the
    // next folder.
    if (e.code() == std::errc::permission_denied) return {"", false, "UnauthorizedAccessException"};
    if (e.code() == std::errc::filename_too_long) return {"", false, "PathTooLongException"};
    throw;
  }
  return {"", false, fmt::format("Directory not found at [{}]", location)};
}
Result Directories::Find(const std::string& location, const std::string& pattern, unsigned searchUpwardsLevel) {
  Search::CheckArguments(location, pattern);
  const auto found =
      Search::Upwards(location, searchUpwardsLevel, [&](const std::string& current) { return Find(current, pattern); });
  if (found) return *found;
  return {"", false,
          fmt::format("Directory not found at [{}] and within [{}] steps upwards", location, searchUpwardsLevel)};
}

void Directories::Copy(const std::string& source, const std::string& target) {
  // The source has to exist, or canonical throws; the target needn't. Both have their links
  // resolved, so that Holds compares real places.
  const auto from = fs::canonical(Paths::Normalize(source));
  const auto to = fs::weakly_canonical(Paths::Normalize(target));
  if (!fs::is_directory(from)) throw std::invalid_argument(fmt::format("[{}] is no directory", source));
  // Has to stand before remove_all, which would delete the source along with a target that holds
  // it.
  if (Holds(from, to) || Holds(to, from))
    throw std::invalid_argument(fmt::format("Can't copy [{}] to [{}]: one holds the other", source, target));
  fs::remove_all(to);
  fs::create_directories(to);
  fs::copy(from, to, fs::copy_options::recursive);
}

bool Directories::IsEmpty(const std::string& path) {
  const auto folder = Paths::Normalize(path);
  // Asks for a directory first because is_empty throws for a path that doesn't exist.
  return fs::is_directory(folder) && fs::is_empty(folder);
}
bool Directories::IsEmpty(const std::string& path, const std::vector<std::string>& excludeFileExtensions) {
  const auto counts = [&](const fs::directory_entry& file) {
    const auto name = file.path().filename().string();
    return std::ranges::any_of(excludeFileExtensions, [&](const auto& ending) { return !EndsWith(name, ending); });
  };
  const fs::recursive_directory_iterator all(Paths::Normalize(path));
  // Folders don't count, so a tree of nothing but empty folders is empty here. Unlike the other
  // form, this one throws when the folder is missing.
  return std::none_of(begin(all), end(all), [&](const auto& e) { return !e.is_directory() && counts(e); });
}

void Directories::Create(const std::string& path) { fs::create_directories(Paths::Normalize(path)); }
void Directories::Create(const std::vector<std::string>& paths) {
  for (const auto& path : paths) Create(path);
}
void Directories::Delete(const std::string& path) {
  const auto folder = Paths::Normalize(path);
  // A path that names a file, or nothing, is left alone.
  if (fs::is_directory(folder)) fs::remove_all(folder);
}
void Directories::DeleteIfEmpty(const std::string& path) {
  // Even an empty folder inside keeps this one from being deleted.
  if (IsEmpty(path)) Delete(path);
}
void Directories::DeleteIfEmpty(const std::vector<std::string>& paths) {
  for (const auto& path : paths) DeleteIfEmpty(path);
}

std::vector<std::string> Directories::GetFiles(const std::string& path) {
  std::vector<std::string> files;
  for (const auto& entry : fs::directory_iterator(Paths::Normalize(path)))
    if (!entry.is_directory()) files.push_back(entry.path().string());
  return files;
}

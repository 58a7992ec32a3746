/*
 * Walks the disk for Directories and FileSearch. First looks at everything below one folder, and
 * Upwards repeats a search given by the caller for a folder and those above it, without knowing
 * what is sought.
 */
#include "toolkit/files/search.h"

#include <fnmatch.h>

#include "core/util/strings.h"
#include "toolkit/files/paths.h"

namespace fs = std::filesystem;

void Search::CheckArguments(const std::string& location, const std::string& pattern) {
  if (Trimmed(location).empty() || Trimmed(pattern).empty())
    throw std::invalid_argument(fmt::format("Invalid arguments: location -> [{}], pattern -> [{}]", location, pattern));
  if (!fs::is_directory(Paths::Normalize(location)))
    throw std::runtime_error(fmt::format("Directory [{}] doesn't exist", location));
}

std::optional<fs::path> Search::First(const std::string& location, const std::string& pattern,
                                      bool (*isWanted)(const Entry&)) {
  // The pattern is held against the bare name, so one with a slash in it finds nothing.
  for (const Entry& entry : fs::recursive_directory_iterator(Paths::Normalize(location)))
    if (isWanted(entry) && fnmatch(pattern.c_str(), entry.path().filename().c_str(), 0) == 0) return entry.path();
  return std::nullopt;
}

std::optional<OperationResult<std::string>> Search::Upwards(
    const std::string& location, unsigned levels,
    const std::function<OperationResult<std::string>(const std::string&)>& find) {
  if (levels == 0) throw std::out_of_range("searchUpwardsLevel: Search upwards level must be greater than zero");
  fs::path current = fs::absolute(Paths::Normalize(location)).lexically_normal();
  // Otherwise the first step up would lead to the same folder again.
  if (!current.has_filename()) current = current.parent_path();  // written with a slash at its end
  // The start is level 0, so 2 levels from /a/b/c try /a/b/c, /a/b and /a.
  for (unsigned level = 0; level <= levels; ++level, current = current.parent_path()) {
    if (auto found = find(current.string()); found.IsSuccess) return found;
    // The root is its own parent and would be searched again and again.
    if (current == current.root_path()) break;
  }
  return std::nullopt;
}

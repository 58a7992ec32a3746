/*
 * Looks for files with the help of Search and writes texts through Files::WriteAtomically. The
 * forms of ReplaceAllText end in WriteAllText, after the folder has been made. A search without a
 * match comes back as a failure, but errors of the disk during the walk reach the caller as
 * exceptions, other than in Directories::Find, which turns two kinds of them into failures.
 */
#include "toolkit/files/file_search.h"

#include "engine/platform/files.h"
#include "toolkit/files/directories.h"
#include "toolkit/files/paths.h"
#include "toolkit/files/search.h"

using Result = OperationResult<std::string>;

Result FileSearch::Find(const std::string& location, const std::string& pattern) {
  Search::CheckArguments(location, pattern);
  const auto found = Search::First(location, pattern, [](const Search::Entry& e) { return !e.is_directory(); });
  if (found) return {found->string()};
  return {"", false, fmt::format("File [{}] not found within at path [{}]", pattern, location)};
}
Result FileSearch::Find(const std::string& location, const std::string& pattern, unsigned searchUpwardsLevel) {
  Search::CheckArguments(location, pattern);
  const auto found =
      Search::Upwards(location, searchUpwardsLevel, [&](const std::string& current) { return Find(current, pattern); });
  if (found) return *found;
  return {"", false,
          fmt::format("File [{}] not found within at path [{}] with upwards depth of [{}]", pattern, location,
                      searchUpwardsLevel)};
}
Result FileSearch::FindInAssets(const std::string& fileName) { return Find(Files::AssetFolder().string(), fileName); }
Result FileSearch::FindInPlugins(const std::string& fileName) {
  return Find(Paths::Combine(Files::AssetFolder().string(), "Plugins"), fileName);
}

void FileSearch::WriteAllText(const std::string& path, std::string_view text) {
  // A relative path is taken from the working directory, not from the assets.
  Files::WriteAtomically(std::filesystem::absolute(Paths::Normalize(path)), text);
}
void FileSearch::ReplaceAllText(const std::string& path, std::string_view text) {
  const auto folder = Paths::GetDirectoryName(path);
  // A bare name such as notes.txt ends here, as it has no folder part.
  if (!folder) throw std::logic_error("the path names no directory");
  Directories::Create(*folder);
  // The folder exists by now: out/ makes the folder out and then throws, for it names no file.
  if (Paths::GetFileName(path).empty()) throw std::invalid_argument("File name is null or empty. Path: " + path);
  WriteAllText(path, text);
}
void FileSearch::ReplaceAllText(const std::string& directoryPath, const std::string& filename, std::string_view text) {
  ReplaceAllText(Paths::Combine(directoryPath, filename), text);
}

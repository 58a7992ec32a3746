/*
 * Prints a text of versions to the log line by line, and looks up and stores the overrides for
 * categories and finders. Both lists go through the same two helpers, which compare names in
 * lowered form and store only what differs from the defaults. The setters of a single field read
 * the present entry, change that field and store the whole, so the other fields survive.
 */
#include "debug/versions_viewer.h"

#include <sstream>

#include "core/util/strings.h"
#include "engine/platform/clipboard.h"

template struct RegisteredSettings<VersionsViewerSettings>;

namespace {
constexpr auto kTag = "[Versions Viewer]", kRule = "=============================";

template <class List>
auto FindByName(List& list, const std::string& name) {
  return std::ranges::find_if(list, [&](const auto& entry) { return Lowered(entry.name) == Lowered(name); });
}
// Storing an entry with nothing but defaults removes the one of that name, or does nothing if
// there is none.
template <class T>
void Set(std::vector<T>& list, const T& overrides) {
  const auto found = FindByName(list, overrides.name);
  if (found == list.end()) {
    if (!overrides.IsDefault()) list.push_back(overrides);
  } else if (overrides.IsDefault()) {
    list.erase(found);
  } else {
    *found = overrides;
  }
}
}  // namespace

void PackagesVersionsDataPrinter::PrintFromFile(const std::string& path, bool copyToClipboard) {
  if (!std::filesystem::exists(path)) return LogWarning("{} File not found: {}", kTag, path);
  ProcessVersionsText(Files::Read(path), copyToClipboard);
}
void PackagesVersionsDataPrinter::ProcessVersionsText(const std::string& text, bool copyToClipboard) {
  if (text.empty()) return LogWarning("{} Empty versions text", kTag);
  LogInfo("{} {}", kTag, kRule);
  LogInfo("{} === Packages and Versions === ", kTag);
  LogInfo("{} {}", kTag, kRule);
  std::istringstream lines(text);
  for (std::string line; std::getline(lines, line);) LogInfo("{}    {}", kTag, line);
  if (copyToClipboard) {
    Clipboard::SetText(text);
    LogInfo("{} {}", kTag, kRule);
    LogInfo("{} Copied versions to clipboard!", kTag);
  }
  LogInfo("{} {}", kTag, kRule);
}

CategoryOverrides VersionsViewerSettings::GetCategoryOverrides(const std::string& name) const {
  const auto found = FindByName(overridesForCategories, name);
  return found == overridesForCategories.end() ? CategoryOverrides{name} : *found;
}
void VersionsViewerSettings::SetCategoryOverrides(const CategoryOverrides& overrides) {
  Set(overridesForCategories, overrides);
}
// With the list as preset, setting false for "other upm packages" finds "Other UPM Packages",
// leaves both flags false and so erases the entry.
void VersionsViewerSettings::SetDontPrintInBuildForCategory(const std::string& name, bool value) {
  auto overrides = GetCategoryOverrides(name);
  overrides.dontPrintInBuild = value;
  SetCategoryOverrides(overrides);
}
// The order of the names is their priority: the search stops at the first name with an entry, even
// if a later name has one too.
FinderOverrides VersionsViewerSettings::GetFinderOverrides(const std::vector<std::string>& names) const {
  for (const std::string& name : names)
    if (const auto found = FindByName(overridesForFinders, name); found != overridesForFinders.end()) return *found;
  return {};
}
void VersionsViewerSettings::SetFinderOverrides(const FinderOverrides& overrides) {
  Set(overridesForFinders, overrides);
}
void VersionsViewerSettings::SetVersionOverride(const std::string& finderName, const std::string& version) {
  auto overrides = GetFinderOverrides({finderName});
  // The lookup answers with a nameless entry when none is stored, so the name has to be set before
  // storing.
  overrides.name = finderName;
  overrides.versionOverride = version;
  SetFinderOverrides(overrides);
}

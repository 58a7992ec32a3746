#pragma once
#include "core/singletons/settings_singleton.h"

// Prints which versions of what the program was built with.
namespace PackagesVersionsDataPrinter {
void PrintFromFile(const std::string& path, bool copyToClipboard);
void ProcessVersionsText(const std::string& text, bool copyToClipboard);
}  // namespace PackagesVersionsDataPrinter

struct CategoryOverrides {
  std::string name;
  bool dontPrintInBuild = false, disabled = false;
  REFLECT(CategoryOverrides, name, dontPrintInBuild, disabled)
  bool IsDefault() const { return !dontPrintInBuild && !disabled; }
};
struct FinderOverrides {
  std::string name, rootPath;
  bool disabled = false;
  std::string versionOverride;
  REFLECT(FinderOverrides, name, rootPath, disabled, versionOverride)
  bool IsDefault() const { return rootPath.empty() && !disabled && versionOverride.empty(); }
};

// What the list of versions leaves out or says differently. Names are the same whatever their case.
struct VersionsViewerSettings : SettingsSingleton<VersionsViewerSettings> {
  std::string projectKey, catalogUrlOverride;
  bool autoPrintOnStartup = true, copyVersionsToClipboard = false;
  std::vector<FinderOverrides> overridesForFinders;
  std::vector<CategoryOverrides> overridesForCategories{{"Other UPM Packages", true, false}};
  REFLECT(VersionsViewerSettings, projectKey, catalogUrlOverride, autoPrintOnStartup, copyVersionsToClipboard,
          overridesForFinders, overridesForCategories)

  void Reset() { *this = {}; }
  CategoryOverrides GetCategoryOverrides(const std::string& name) const;
  void SetCategoryOverrides(const CategoryOverrides& overrides);
  void SetDontPrintInBuildForCategory(const std::string& name, bool value);
  FinderOverrides GetFinderOverrides(const std::vector<std::string>& names) const;  // of the first that has any
  void SetFinderOverrides(const FinderOverrides& overrides);
  void SetVersionOverride(const std::string& finderName, const std::string& version);
};

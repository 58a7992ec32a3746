#pragma once
#include <string>

#include "core/util/operation_result.h"

// Finds files by a pattern such as "*.json", and writes texts. What can't be found is a failure that says so; a call
// that makes no sense throws.
namespace FileSearch {
OperationResult<std::string> Find(const std::string& location, const std::string& pattern);  // at any depth
// If there is none, below its parent, and so on, so many levels up.
OperationResult<std::string> Find(const std::string& location, const std::string& pattern, unsigned searchUpwardsLevel);
OperationResult<std::string> FindInAssets(const std::string& fileName);
OperationResult<std::string> FindInPlugins(const std::string& fileName);  // assets/Plugins

void WriteAllText(const std::string& path, std::string_view text);
void ReplaceAllText(const std::string& path, std::string_view text);  // makes the folder if need be
void ReplaceAllText(const std::string& directoryPath, const std::string& filename, std::string_view text);
}  // namespace FileSearch

#pragma once
#include <filesystem>
#include <functional>

#include "core/util/operation_result.h"

// What the searches for folders and for files share.
namespace Search {
using Entry = std::filesystem::directory_entry;
void CheckArguments(const std::string& location, const std::string& pattern);  // throws

// The first entry below the folder that is wanted and whose name matches. Throws what the disk throws.
std::optional<std::filesystem::path> First(const std::string& location, const std::string& pattern,
                                           bool (*isWanted)(const Entry&));

// Calls `find` with the folder and so many of those above it, until it succeeds.
std::optional<OperationResult<std::string>> Upwards(
    const std::string& location, unsigned levels,
    const std::function<OperationResult<std::string>(const std::string&)>& find);
}  // namespace Search

#pragma once
#include <string>
#include <vector>

#include "core/util/operation_result.h"

// Operations on folders. What can't be found is a failure that says so; a call that makes no sense throws.
namespace Directories {
// The folder that holds the first folder below `location` whose name matches the pattern, such as "art*".
OperationResult<std::string> Find(const std::string& location, const std::string& pattern);
// If there is none, below its parent, and so on, so many levels up.
OperationResult<std::string> Find(const std::string& location, const std::string& pattern, unsigned searchUpwardsLevel);

// Replaces the target. Throws, and touches nothing, when one of the two holds the other.
void Copy(const std::string& source, const std::string& target);

bool IsEmpty(const std::string& path);  // false when there is no such folder
// Whether no file counts, at any depth. One counts unless its name ends in every one of the endings.
bool IsEmpty(const std::string& path, const std::vector<std::string>& excludeFileExtensions);

void Create(const std::string& path);
void Create(const std::vector<std::string>& paths);
void Delete(const std::string& path);  // with all that is in it
void DeleteIfEmpty(const std::string& path);
void DeleteIfEmpty(const std::vector<std::string>& paths);
std::vector<std::string> GetFiles(const std::string& path);  // those directly in it
}  // namespace Directories

#pragma once
#include <optional>
#include <string>

#include "engine/time/task.h"

// Small secrets, kept in the desktop's keyring. Where none runs, they lie in a file of the data folder
// that only the player can read, and move to the keyring when there is one. Each data folder has its
// own.
namespace Secrets {
// Empty when there is none by that name. Nothing when there is one that can't be read, because the
// player doesn't unlock the keyring: don't take that for a first start.
Task<std::optional<std::string>> Read(std::string name);
void Store(const std::string& name, const std::string& value);  // in the background
void Delete(const std::string& name);
}  // namespace Secrets

#pragma once
#include <filesystem>
#include <string>
#include <vector>

// Where things lie on the disk.
namespace Files {
using Path = std::filesystem::path;

// The authored data. Found beside the program or in a folder above it.
const Path& AssetFolder();
std::string ReadAsset(const std::string& path);                  // throws when missing
std::vector<std::string> ListAssets(const std::string& folder);  // paths for Asset, sorted, folders below too

// The player's own data: $XDG_DATA_HOME or ~/.local/share. Tests and --data choose another.
const Path& DataFolder();
void SetDataFolder(Path folder);
// What can be fetched again: $XDG_CACHE_HOME or ~/.cache; inside a data folder that was chosen.
Path CacheFolder();
// Keeps other running games away from it while this process lives; false when one is there already.
// Where nothing can be written there is nothing to keep apart.
bool LockDataFolder();
bool CanWriteData();
Path MakeTemporaryFolder();  // empty, in memory where possible; the caller removes it

std::string Read(const Path& file);  // throws when it can't be read
// Whole or not at all, whatever happens meanwhile; on the disk when it returns. Throws on failure.
void WriteAtomically(const Path& file, std::string_view content);
// A damaged file stays for someone who can mend it, where no later write reaches it. Returns where it is now: where it
// was, when it can't be moved.
Path SetAside(const Path& file);
}  // namespace Files

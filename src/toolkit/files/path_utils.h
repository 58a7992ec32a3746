#pragma once
#include <string>
#include <string_view>

// Pieces of paths and addresses as texts, and where the game's own files lie.
namespace PathUtils {
std::string RemovePathExtension(std::string_view path);      // empty when there is no extension
std::string RemoveLastPathComponent(std::string_view path);  // empty when there is only one
std::string AppendPathComponent(std::string_view path, std::string_view component);
std::string AppendPathExtension(std::string_view path, std::string_view extension);
std::string AppendWwwFilePrefix(std::string_view path);  // "file://", unless it is there
std::string AppendWwwJarPrefix(std::string_view path);   // "jar:", unless it is there
std::string ValidatePathSeparators(std::string_view path);
std::string ShellString(std::string_view text);  // as one word for a shell

std::string GetDataRoot();
std::string GetStreamingAssetsFile(std::string_view fileName, std::string_view extension = "");

// The first file or folder of the assets that a pattern such as "art/*/coin.svg" means; empty when there is none.
enum class PathPatternType { File = 1, Directory = 2 };
std::string FindPathByPattern(std::string_view pattern, PathPatternType type);
}  // namespace PathUtils

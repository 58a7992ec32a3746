/*
 * Hands out a document parsed from the file if there is one, else an empty one. Nothing is written
 * but the folder, so that a later save finds it there.
 */
#include "toolkit/files/xml.h"

#include "toolkit/files/directories.h"
#include "toolkit/files/paths.h"

pugi::xml_document Xml::Create(const std::string& filePath) {
  const auto folder = Paths::GetDirectoryName(filePath);
  if (!folder) throw std::runtime_error(filePath);
  Directories::Create(*folder);
  return {};
}
pugi::xml_document Xml::GetOrCreate(const std::string& filePath) {
  const auto path = Paths::Normalize(filePath);
  if (!std::filesystem::is_regular_file(path)) return Create(filePath);
  pugi::xml_document document;
  if (const auto result = document.load_file(path.c_str()); !result)
    throw std::runtime_error(path + ": " + result.description());
  return document;
}

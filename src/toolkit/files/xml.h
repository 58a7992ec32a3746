#pragma once
#include <pugixml.hpp>
#include <string>

// XML documents on the disk. The caller saves them.
namespace Xml {
pugi::xml_document Create(const std::string& filePath);       // an empty one, and the folder it will lie in
pugi::xml_document GetOrCreate(const std::string& filePath);  // throws when the file there is no XML
}  // namespace Xml

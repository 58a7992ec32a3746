#pragma once
#include <string>
#include <string_view>

// Names by which the application tells its own things from those of others.
namespace ApplicationNames {
std::string CompanyName();
std::string ProductName();
std::string Value();  // both, with an underscore between
// From the application and a type's full name, with an underscore for every blank, hyphen, comma and full stop.
std::string GetUniqueId(std::string_view type, std::string_view prefix = "", std::string_view suffix = "");
}  // namespace ApplicationNames

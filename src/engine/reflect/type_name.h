#pragma once
#include <string>
#include <typeindex>

// The name of a type as people write it: "std::vector<int>", "Shop::Offer". Short: without namespaces
// and enclosing classes.
enum class NameStyle { Full, Short };
std::string TypeName(std::type_index type, NameStyle style = NameStyle::Full);

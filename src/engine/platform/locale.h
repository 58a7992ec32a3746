#pragma once
#include <string>

// What the system is set to. Empty when it doesn't say.
namespace Locale {
std::string Country();   // "AT"
std::string Language();  // "de"
}  // namespace Locale

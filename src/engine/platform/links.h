#pragma once
#include <string>

namespace Links {
// Shows a web page in the player's browser. False when there is none, or when it is no web address.
bool Open(const std::string& url);
// The same with a page of the game's own assets, such as "pages/terms.html".
bool OpenPage(const std::string& asset);
}  // namespace Links

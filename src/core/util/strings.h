#pragma once
#include <string>
#include <string_view>

// Small operations on texts. Letters beyond ASCII pass through unchanged.

std::string Replaced(std::string text, std::string_view what, std::string_view by);  // wherever it stands

std::string Trimmed(std::string_view text);  // without white space at both ends
std::string Lowered(std::string text);

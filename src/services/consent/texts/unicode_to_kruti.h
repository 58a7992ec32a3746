#pragma once
#include <string>

// Hindi for labels that neither form conjuncts nor move vowel signs: each letter of the result is one finished piece
// of the writing, in the encoding of the font SnowHindi-Bold.ttf, in the order in which it is seen.
struct UnicodeToKruti {
  static std::string Convert(const std::string& text);
  static std::u32string ReplaceFirstOccurrence(std::u32string source, const std::u32string& find,
                                               const std::u32string& replace);
};

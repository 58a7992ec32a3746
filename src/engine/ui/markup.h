#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/color.h"

// One letter or one picture of a marked-up text, with all that applies to it.
struct MarkupItem {
  char32_t letter = 0;  // 0: a picture
  std::string sprite;   // its name
  std::optional<Color> color;
  std::optional<float> size;
  bool isUnderlined = false;
  int link = -1;  // index of Markup::links
};

struct Markup {
  std::vector<MarkupItem> items;
  std::vector<std::string> links;

  // <sprite name="coin">, <color=#RRGGBB>, <u>, <size=36>, <link="id">, <b> (all our letters are
  // bold), each with its end tag, in capitals or not. Anything else in brackets stands as written.
  static Markup Parse(std::string_view text);
};

// Shows a stranger's text as written, in one line: its brackets are letters.
std::string PlainText(std::string_view text);

std::u32string LettersOf(std::string_view utf8);
std::string Utf8(std::u32string_view letters);

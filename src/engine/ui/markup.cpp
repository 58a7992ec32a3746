/*
 * Turns marked-up UTF-8 into a flat list of letters and pictures, each carrying the colour, size,
 * underline and link in force where it stands. Parse tries a tag at an opening bracket: one that
 * it knows changes the parser's state or adds a picture, one that it refuses is read on as
 * letters. NextLetter eats the text from the front, for LettersOf too, and Utf8 goes the other
 * way.
 */
#include "engine/ui/markup.h"

namespace {
constexpr char32_t kUnreadable = 0xFFFD;
constexpr float kLargest = 1000;  // letters, in units

// Takes one letter off the front; of bytes that are none, one byte.
char32_t NextLetter(std::string_view& text) {
  const auto byte = [&](std::size_t i) { return static_cast<unsigned char>(text[i]); };
  const unsigned char first = byte(0);
  const std::size_t length = first < 0x80 ? 1 : first >> 5 == 6 ? 2 : first >> 4 == 14 ? 3 : first >> 3 == 30 ? 4 : 0;
  // The mask keeps the first byte's share of the letter, and each further byte adds six bits: 0xC3
  // 0xA9 gives 3, then 3 << 6 | 0x29 = 0xE9.
  char32_t letter = length == 1 ? first : first & (0x7F >> length);
  bool isLetter = length > 0 && length <= text.size();
  for (std::size_t i = 1; isLetter && i < length; ++i) {
    isLetter = byte(i) >> 6 == 2;
    letter = letter << 6 | (byte(i) & 0x3F);
  }
  constexpr char32_t kSmallest[] = {0, 0, 0x80, 0x800, 0x10000};  // by length
  // Also refuses letters written longer than needed, such as 0xC0 0xAF for 0x2F, and surrogates.
  // Dropping a single byte lets reading pick up again at the next good letter.
  if (!isLetter || letter < kSmallest[length] || letter > 0x10FFFF || (letter >= 0xD800 && letter < 0xE000)) {
    text.remove_prefix(1);
    return kUnreadable;
  }
  text.remove_prefix(length);
  return letter;
}

std::string Lower(std::string_view text) {
  std::string lower(text);
  std::ranges::transform(lower, lower.begin(),
                         [](char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 'a' - 'A') : c; });
  return lower;
}
std::string_view Unquoted(std::string_view value) {
  if (value.size() >= 2 && (value.front() == '"' || value.front() == '\'') && value.back() == value.front())
    return value.substr(1, value.size() - 2);
  return value;
}

// Nothing for a colour that can't be read, so that Valued refuses the tag and it shows as written.
std::optional<Color> ColorOf(std::string_view value) {
  static const std::map<std::string, const char*> names = {
      {"red", "#F4475C"},  {"orange", "#FFA52B"}, {"yellow", "#FFD873"}, {"green", "#2FA38B"},
      {"blue", "#3E9BE0"}, {"white", "#FFFFFF"},  {"black", "#232A5C"}};
  const auto named = names.find(Lower(value));
  try {
    return Color::FromText(named == names.end() ? value : named->second);
  } catch (const std::invalid_argument&) {
    return std::nullopt;
  }
}

class Parser {
 public:
  Markup Parse(std::string_view text) {
    while (!text.empty()) {
      const auto close = text.front() == '<' ? text.find('>') : std::string_view::npos;
      if (close != std::string_view::npos && Tag(text.substr(1, close - 1))) {
        text.remove_prefix(close + 1);
        continue;
      }
      // The state is copied into the item, so a later tag can't change letters already read.
      MarkupItem item = Current();
      item.letter = NextLetter(text);
      result_.items.push_back(std::move(item));
    }
    return std::move(result_);
  }

 private:
  MarkupItem Current() const {
    return {.color = colors_.empty() ? std::nullopt : std::optional(colors_.back()),
            .size = sizes_.empty() ? std::nullopt : std::optional(sizes_.back()),
            .isUnderlined = isUnderlined_,
            .link = link_};
  }
  // True even when nothing is open: a surplus end tag vanishes instead of showing as letters.
  template <class T>
  static bool Pop(std::vector<T>& stack) {
    if (!stack.empty()) stack.pop_back();
    return true;
  }
  bool Tag(std::string_view tag) {  // false: not one of ours
    const auto equals = std::min(tag.find('='), tag.size());
    const std::string name = Lower(tag.substr(0, equals));
    const std::string_view value = equals < tag.size() ? Unquoted(tag.substr(equals + 1)) : std::string_view();
    // An empty value, quoted or not, counts as none, so a colour tag without one ends in Plain and
    // is refused.
    return value.empty() ? Plain(name) : Valued(name, value);
  }
  bool Plain(const std::string& name) {
    if (name == "b" || name == "/b") return true;
    if (name == "/color") return Pop(colors_);
    if (name == "/size") return Pop(sizes_);
    if (name == "u" || name == "/u") {
      isUnderlined_ = name == "u";
      return true;
    }
    if (name == "/link") {
      link_ = -1;
      return true;
    }
    return false;
  }
  bool Valued(const std::string& name, std::string_view value) {
    if (name == "sprite name") {
      MarkupItem item = Current();
      item.sprite = value;
      result_.items.push_back(std::move(item));
      return true;
    }
    if (name == "link") {
      // The index of the entry added next. Links don't nest: a second one replaces the first, and
      // an end tag leaves none.
      link_ = static_cast<int>(result_.links.size());
      result_.links.emplace_back(value);
      return true;
    }
    if (name == "color") {
      const auto color = ColorOf(value);
      if (color) colors_.push_back(*color);
      return color.has_value();
    }
    if (name == "size") {
      float size = 0;
      // Without a number in front, size stays 0 and the range refuses it. What follows the number
      // is ignored: 36px is 36.
      std::from_chars(value.data(), value.data() + value.size(), size);
      const bool isSize = size > 0 && size <= kLargest;
      if (isSize) sizes_.push_back(size);
      return isSize;
    }
    return false;
  }

  Markup result_;
  std::vector<Color> colors_;
  std::vector<float> sizes_;
  bool isUnderlined_ = false;
  int link_ = -1;
};
}  // namespace

Markup Markup::Parse(std::string_view text) { return Parser().Parse(text); }

// A word joiner, which is not seen, keeps the bracket from being a tag's.
std::string PlainText(std::string_view text) {
  std::string plain;
  for (const char32_t c : LettersOf(text)) plain += c == '<' ? "<\u2060" : c < ' ' ? " " : Utf8({&c, 1});
  return plain;
}

std::u32string LettersOf(std::string_view utf8) {
  std::u32string letters;
  while (!utf8.empty()) letters += NextLetter(utf8);
  return letters;
}
std::string Utf8(std::u32string_view letters) {
  std::string text;
  for (const char32_t c : letters) {
    if (c < 0x80) {
      text += static_cast<char>(c);
      continue;
    }
    const int more = c < 0x800 ? 1 : c < 0x10000 ? 2 : 3;
    // The low byte of the shifted 0xFF00 marks the length: 0xC0 for one more byte, 0xE0 for two.
    // So 0xE9 becomes 0xC3 0xA9.
    text += static_cast<char>((0xFF00 >> (more + 1) & 0xFF) | c >> (6 * more));
    for (int i = more - 1; i >= 0; --i) text += static_cast<char>(0x80 | (c >> (6 * i) & 0x3F));
  }
  return text;
}

#include "engine/ui/markup.h"

namespace {
constexpr char32_t kUnreadable = 0xFFFD;

// Takes one letter off the front.
char32_t NextLetter(std::string_view& text) {
  const auto first = static_cast<unsigned char>(text.front());
  const int length = first < 0x80 ? 1 : first >> 5 == 6 ? 2 : first >> 4 == 14 ? 3 : first >> 3 == 30 ? 4 : 0;
  if (length == 0 || text.size() < static_cast<std::size_t>(length)) {
    text.remove_prefix(1);
    return kUnreadable;
  }
  char32_t letter = length == 1 ? first : first & (0x7F >> length);
  for (int i = 1; i < length; ++i)
    letter = letter << 6 | (static_cast<unsigned char>(text[static_cast<std::size_t>(i)]) & 0x3F);
  text.remove_prefix(static_cast<std::size_t>(length));
  return letter;
}

std::string_view Unquoted(std::string_view value) {
  if (value.starts_with('\\')) value.remove_prefix(1);
  if (value.size() >= 2 && (value.front() == '"' || value.front() == '\''))
    value = value.substr(1, value.find_last_of("\"'") - 1);
  return value;
}

std::optional<Color> ColorOf(std::string_view value) {
  static const std::map<std::string_view, const char*> names = {
      {"red", "#F4475C"},  {"orange", "#FFA52B"}, {"yellow", "#FFD873"}, {"green", "#2FA38B"},
      {"blue", "#3E9BE0"}, {"white", "#FFFFFF"},  {"black", "#232A5C"}};
  const auto named = names.find(value);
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
  static std::string_view ValueAfter(std::string_view tag, std::string_view key) {
    return tag.starts_with(key) ? Unquoted(tag.substr(key.size())) : std::string_view();
  }
  template <class T>
  static bool Pop(std::vector<T>& stack) {
    if (!stack.empty()) stack.pop_back();
    return true;
  }
  bool Tag(std::string_view tag) {  // false: not one of ours
    if (tag == "b" || tag == "/b") return true;
    if (tag == "u" || tag == "/u") {
      isUnderlined_ = tag == "u";
      return true;
    }
    if (tag == "/color") return Pop(colors_);
    if (tag == "/size") return Pop(sizes_);
    if (tag == "/link") {
      link_ = -1;
      return true;
    }
    if (const auto value = ValueAfter(tag, "sprite name="); !value.empty()) {
      MarkupItem item = Current();
      item.sprite = value;
      result_.items.push_back(std::move(item));
      return true;
    }
    if (const auto color = ColorOf(ValueAfter(tag, "color="))) {
      colors_.push_back(*color);
      return true;
    }
    if (const auto value = ValueAfter(tag, "link="); !value.empty()) {
      link_ = static_cast<int>(result_.links.size());
      result_.links.emplace_back(value);
      return true;
    }
    if (const auto value = ValueAfter(tag, "size="); !value.empty()) {
      float size = 0;
      if (std::from_chars(value.data(), value.data() + value.size(), size).ec != std::errc{} || size <= 0) return false;
      sizes_.push_back(size);
      return true;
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

std::u32string LettersOf(std::string_view utf8) {
  std::u32string letters;
  while (!utf8.empty()) letters += NextLetter(utf8);
  return letters;
}

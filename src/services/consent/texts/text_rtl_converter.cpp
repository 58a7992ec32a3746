/*
 * Turns texts kept in reading order into the order in which they are seen. Arabic takes the longer
 * path: marks are dropped, Joined picks the form of each letter by its neighbours, then AsSeen
 * turns each line and sets Latin words and figures right again. The forms have to be chosen before
 * the turn, since afterwards the neighbours stand on the wrong sides. Hebrew needs no forms and is
 * just reversed.
 */
#include "services/consent/texts/text_rtl_converter.h"

#include "engine/ui/markup.h"

namespace {
enum class Joins { No, Before, Both };  // with the letter before it, also with the next
struct Shape {
  char32_t isolated;  // the forms follow each other: isolated, at the end, at the start, in the middle
  Joins joins;
};

// Null means that a letter has no forms here, as with blanks, Latin letters and tatweel. A letter
// with Before has two forms, not four, so 2 must not be added to it; JoinsNext sees to that in
// Joined.
const Shape* ShapeOf(char32_t letter) {
  using enum Joins;
  static const std::map<char32_t, Shape> shapes = {
      {0x621, {0xFE80, No}},     {0x622, {0xFE81, Before}}, {0x623, {0xFE83, Before}}, {0x624, {0xFE85, Before}},
      {0x625, {0xFE87, Before}}, {0x626, {0xFE89, Both}},   {0x627, {0xFE8D, Before}}, {0x628, {0xFE8F, Both}},
      {0x629, {0xFE93, Before}}, {0x62A, {0xFE95, Both}},   {0x62B, {0xFE99, Both}},   {0x62C, {0xFE9D, Both}},
      {0x62D, {0xFEA1, Both}},   {0x62E, {0xFEA5, Both}},   {0x62F, {0xFEA9, Before}}, {0x630, {0xFEAB, Before}},
      {0x631, {0xFEAD, Before}}, {0x632, {0xFEAF, Before}}, {0x633, {0xFEB1, Both}},   {0x634, {0xFEB5, Both}},
      {0x635, {0xFEB9, Both}},   {0x636, {0xFEBD, Both}},   {0x637, {0xFEC1, Both}},   {0x638, {0xFEC5, Both}},
      {0x639, {0xFEC9, Both}},   {0x63A, {0xFECD, Both}},   {0x641, {0xFED1, Both}},   {0x642, {0xFED5, Both}},
      {0x643, {0xFED9, Both}},   {0x644, {0xFEDD, Both}},   {0x645, {0xFEE1, Both}},   {0x646, {0xFEE5, Both}},
      {0x647, {0xFEE9, Both}},   {0x648, {0xFEED, Before}}, {0x649, {0xFEEF, Before}}, {0x64A, {0xFEF1, Both}},
      {0x67E, {0xFB56, Both}},   {0x686, {0xFB7A, Both}},   {0x698, {0xFB8A, Before}}, {0x6AF, {0xFB92, Both}},
      {0x6CC, {0xFBFC, Both}}};
  const auto found = shapes.find(letter);
  return found == shapes.end() ? nullptr : &found->second;
}
constexpr char32_t kLam = 0x644, kTatweel = 0x640;

bool IsDiacritic(char32_t c) { return (c >= 0x64B && c <= 0x65F) || c == 0x670; }
bool JoinsNext(char32_t c) {
  const Shape* shape = ShapeOf(c);
  return c == kTatweel || (shape && shape->joins == Joins::Both);
}
bool JoinsBefore(char32_t c) {
  const Shape* shape = ShapeOf(c);
  return c == kTatweel || (shape && shape->joins != Joins::No);
}
char32_t LamAlef(char32_t alef) {  // 0 when the two don't flow into one
  return alef == 0x622 ? 0xFEF5 : alef == 0x623 ? 0xFEF7 : alef == 0x625 ? 0xFEF9 : alef == 0x627 ? 0xFEFB : 0;
}

std::u32string Joined(const std::u32string& text) {
  std::u32string shaped;
  for (std::size_t i = 0; i < text.size(); ++i) {
    const char32_t letter = text[i], next = i + 1 < text.size() ? text[i + 1] : 0;
    const bool isJoined = i > 0 && JoinsNext(text[i - 1]) && JoinsBefore(letter);
    if (const char32_t both = letter == kLam ? LamAlef(next) : 0) {
      shaped += both + (isJoined ? 1 : 0);
      // The alef is used up. The next letter then looks back at it, finds that it doesn't join
      // onwards, and starts afresh.
      ++i;
    } else if (const Shape* shape = ShapeOf(letter)) {
      const bool goesOn = JoinsNext(letter) && JoinsBefore(next);
      // The offsets add up to the form: 0x628 between two letters that join gives 0xFE8F + 2 + 1 =
      // 0xFE92, at the start of a word 0xFE91, at its end 0xFE90.
      shaped += shape->isolated + (goesOn ? 2 : 0) + (isJoined ? 1 : 0);
    } else {
      shaped += letter >= '0' && letter <= '9' ? letter - '0' + 0x660 : letter;
    }
  }
  return shaped;
}

bool GoesRight(char32_t c) {  // Latin letters and figures
  return (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') || (c >= 0xC0 && c < 0x590) ||
         (c >= 0x660 && c <= 0x669);
}
char32_t Mirrored(char32_t c) {
  constexpr std::u32string_view kPairs = U"()[]{}<>«»";
  const auto at = kPairs.find(c);
  // Partners sit at an even index and the odd one after it, so flipping the lowest bit finds the
  // other: ] at 3 gives [ at 2. New pairs must keep to this.
  return at == kPairs.npos ? c : kPairs[at ^ 1];
}
std::u32string AsSeen(std::u32string line) {
  std::ranges::reverse(line);
  for (auto at = line.begin(); at != line.end();) {
    if (!GoesRight(*at)) {
      *at = Mirrored(*at);
      ++at;
      continue;
    }
    // A run goes on over blanks and marks, up to the next letter that is read the other way.
    auto end = at + 1;
    // end moves only at a letter that goes right, so blanks at the edge stay outside. With X for
    // an Arabic letter, "X Go on" is first turned to "no oG X"; the run is "no oG", and the line
    // ends as "Go on X".
    for (auto ahead = end; ahead != line.end() && (GoesRight(*ahead) || *ahead < 0x80); ++ahead)
      if (GoesRight(*ahead)) end = ahead + 1;
    std::reverse(at, end);
    at = end;
  }
  return line;
}
}  // namespace

std::string TextRtlConverter::SwitchRTL(const std::string& input) {
  auto letters = LettersOf(input);
  std::ranges::reverse(letters);
  return Utf8(letters);
}

std::string TextRtlConverter::ShapeArabic(const std::string& text) {
  auto letters = LettersOf(text);
  // Must come before Joined, which looks at direct neighbours: a mark between two letters would
  // part them.
  std::erase_if(letters, &IsDiacritic);
  const std::u32string joined = Joined(letters);
  std::u32string seen;
  for (const auto line : std::views::split(joined, U'\n')) {
    if (line.begin() != joined.begin()) seen += U'\n';
    seen += AsSeen({line.begin(), line.end()});
  }
  return Utf8(seen);
}

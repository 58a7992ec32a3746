/*
 * Rewrites Hindi by a chain of steps on one decoded text: quotes are paired, letters with a nukta
 * become one, the short i and the r move to where they are drawn, and last the table swaps the
 * pieces. The steps that move things look for Unicode signs that the table replaces, so they must
 * run before it. What no row names, such as Latin letters, comes out unchanged.
 */
#include "services/consent/texts/unicode_to_kruti.h"

#include "engine/ui/markup.h"

namespace {
using Row = std::pair<std::u32string, std::u32string>;

// What stands for what. The order counts: longer pieces come before their parts, and a mark that a later row writes
// has been read before.
const std::vector<Row>& Rows() {
  // Built at the first call and then shared. Each row runs over the whole text before the next one
  // starts, so moving a row can change the result. A full stop may become - only after - has
  // become &, or it would end as & too. In क्षमा the row for क्ष comes first and the result is
  // {kek; if the row for क् came before it, the conjunct would fall apart into D and "k. A new row
  // must not write what a later row reads.
  static const std::vector<Row> rows = {{U"‘", U"^"},
                                        {U"’", U"*"},
                                        {U"“", U"Þ"},
                                        {U"”", U"ß"},
                                        {U"(", U"¼"},
                                        {U")", U"½"},
                                        {U"{", U"¿"},
                                        {U"}", U"À"},
                                        {U"=", U"¾"},
                                        {U"।", U"A"},
                                        {U"?", U"\\"},
                                        {U"-", U"&"},
                                        {U"–", U"&"},
                                        {U"॰", U"Œ"},
                                        {U",", U"]"},
                                        {U".", U"-"},
                                        {U"—", U"&"},
                                        {U"०", U"å"},
                                        {U"१", U"ƒ"},
                                        {U"२", U"„"},
                                        {U"३", U"…"},
                                        {U"४", U"†"},
                                        {U"५", U"‡"},
                                        {U"६", U"ˆ"},
                                        {U"७", U"‰"},
                                        {U"८", U"Š"},
                                        {U"९", U"‹"},
                                        {U"×", U"Û"},
                                        {U"+", U"$"},
                                        {U";", U"("},
                                        {U":", U"%"},
                                        {U"/", U"@"},
                                        {U"\u0958\u094d", U"D+"},
                                        {U"\u0958", U"d+"},
                                        {U"\u0959\u094d", U"[+"},
                                        {U"\u0959", U"[k+"},
                                        {U"\u095a\u094d", U"X+"},
                                        {U"\u095a", U"x+"},
                                        {U"\u095b\u094d", U"T+"},
                                        {U"\u095b", U"t+"},
                                        {U"त्त्", U"Ù"},
                                        {U"त्त", U"Ùk"},
                                        {U"\u095c", U"M+"},
                                        {U"\u095d", U"<+"},
                                        {U"\u095e\u094d", U"¶+"},
                                        {U"\u095e", U"Q+"},
                                        {U"\u095f", U";+"},
                                        {U"\u0931", U"j+"},
                                        {U"\u0929", U"u+"},
                                        {U"कृ", U"—"},
                                        {U"दृ", U"–"},
                                        {U"हृ", U"â"},
                                        {U"ह्म", U"ã"},
                                        {U"ह्य", U"á"},
                                        {U"ह्न", U"à"},
                                        {U"न्न", U"é"},
                                        {U"ज्ञ", U"K"},
                                        {U"क्ष्", U"{"},
                                        {U"क्ष", U"{k"},
                                        {U"त्र्", U"«"},
                                        {U"त्र", U"="},
                                        {U"श्र", U"J"},
                                        {U"द्ध", U")"},
                                        {U"द्य", U"|"},
                                        {U"द्व", U"}"},
                                        {U"द्द", U"í"},
                                        {U"ट्ट", U"ê"},
                                        {U"ट्ठ", U"ë"},
                                        {U"ड्ड", U"ì"},
                                        {U"ड्ढ", U"ï"},
                                        {U"क्र", U"Ø"},
                                        {U"फ्र", U"Ý"},
                                        {U"रु", U"#"},
                                        {U"रू", U":"},
                                        {U"ट्र", U"Vª"},
                                        {U"ड्र", U"Mª"},
                                        {U"्र", U"z"},
                                        {U"ओ", U"vks"},
                                        {U"औ", U"vkS"},
                                        {U"आ", U"vk"},
                                        {U"अ", U"v"},
                                        {U"ई", U"bZ"},
                                        {U"इ", U"b"},
                                        {U"ऊ", U"Å"},
                                        {U"उ", U"m"},
                                        {U"ऐ", U",s"},
                                        {U"ए", U","},
                                        {U"ऋ", U"_"},
                                        {U"क्", U"D"},
                                        {U"क", U"d"},
                                        {U"ख्", U"["},
                                        {U"ख", U"[k"},
                                        {U"ग्", U"X"},
                                        {U"ग", U"x"},
                                        {U"घ्", U"?"},
                                        {U"घ", U"?k"},
                                        {U"ङ", U"³"},
                                        {U"च्", U"P"},
                                        {U"च", U"p"},
                                        {U"छ", U"N"},
                                        {U"ज्", U"T"},
                                        {U"ज", U"t"},
                                        {U"झ्", U"÷"},
                                        {U"झ", U">"},
                                        {U"ञ्", U"¥"},
                                        {U"ञ", U"¥k"},
                                        {U"ट", U"V"},
                                        {U"ठ", U"B"},
                                        {U"ड", U"M"},
                                        {U"ढ", U"<"},
                                        {U"ण्", U"."},
                                        {U"ण", U".k"},
                                        {U"त्", U"R"},
                                        {U"त", U"r"},
                                        {U"थ्", U"F"},
                                        {U"थ", U"Fk"},
                                        {U"द्", U"n~"},
                                        {U"द", U"n"},
                                        {U"ध्", U"/"},
                                        {U"ध", U"/k"},
                                        {U"न्", U"U"},
                                        {U"न", U"u"},
                                        {U"प्", U"I"},
                                        {U"प", U"i"},
                                        {U"फ्", U"¶"},
                                        {U"फ", U"Q"},
                                        {U"ब्", U"C"},
                                        {U"ब", U"c"},
                                        {U"भ्", U"H"},
                                        {U"भ", U"Hk"},
                                        {U"म्", U"E"},
                                        {U"म", U"e"},
                                        {U"य्", U"¸"},
                                        {U"य", U";"},
                                        {U"ल्", U"Y"},
                                        {U"ल", U"y"},
                                        {U"ळ", U"G"},
                                        {U"व्", U"O"},
                                        {U"व", U"o"},
                                        {U"र", U"j"},
                                        {U"श्", U"'"},
                                        {U"श", U"'k"},
                                        {U"ष्", U"\""},
                                        {U"ष", U"\"k"},
                                        {U"स्", U"L"},
                                        {U"स", U"l"},
                                        {U"ह्", U"g~"},
                                        {U"ह", U"g"},
                                        {U"\u0949", U"kW"},
                                        {U"\u094b", U"ks"},
                                        {U"\u094c", U"kS"},
                                        {U"ॐ", U"¬"},
                                        {U"\u093d", U"·"},
                                        {U"॥", U"AA"},
                                        {U"ऑ", U"vkW"},
                                        {U"ऍ", U",W"},
                                        {U"\u093e", U"k"},
                                        {U"\u0940", U"h"},
                                        {U"\u0941", U"q"},
                                        {U"\u0942", U"w"},
                                        {U"\u0943", U"`"},
                                        {U"\u0947", U"s"},
                                        {U"\u0948", U"S"},
                                        {U"\u0902", U"a"},
                                        {U"\u0901", U"¡"},
                                        {U"\u0903", U"%"},
                                        {U"\u0945", U"W"},
                                        {U"\u093c", U"+"},
                                        {U"\u094d ", U"~ "},
                                        {U"\u094d", U"~"}};
  return rows;
}

// A halant takes the vowel from the consonant before it and ties it to the next one. MoveShortI
// follows it back through a conjunct, and an r with a halant is what MoveRepha looks for.
constexpr char32_t kHalant = 0x94D, kRa = 0x930, kShortI = 0x93F, kNukta = 0x93C;

// The search goes on behind what has just been written, so a call doesn't read its own
// replacements again. find must not be empty: it would be found at every place and the loop would
// not end.
void ReplaceAll(std::u32string& text, const std::u32string& find, const std::u32string& replace) {
  for (auto at = text.find(find); at != text.npos; at = text.find(find, at + replace.size()))
    text.replace(at, find.size(), replace);
}

// Straight quotes open and close in turn.
void PairQuotes(std::u32string& text, const std::u32string& quote, const std::u32string& open,
                const std::u32string& close) {
  // Each turn takes two quotes, so 'a' 'b' becomes ^a* ^b*. With an odd number the last one only
  // opens, as the second call then finds nothing. Neither open nor close may contain the quote
  // itself, or the loop might not end.
  while (text.find(quote) != text.npos) {
    text = UnicodeToKruti::ReplaceFirstOccurrence(text, quote, open);
    text = UnicodeToKruti::ReplaceFirstOccurrence(text, quote, close);
  }
}

// Makes one code point of a letter and the nukta after it: 0x915 with 0x93C becomes 0x958, which
// has a row of its own. This must come before MoveShortI, which would otherwise put its f between
// the letter and its nukta. A nukta after a letter that isn't listed stays and is written as + by
// the table.
void JoinNuktas(std::u32string& text) {
  constexpr std::pair<char32_t, char32_t> kLetters[] = {{0x915, 0x958}, {0x916, 0x959}, {0x917, 0x95A}, {0x91C, 0x95B},
                                                        {0x921, 0x95C}, {0x922, 0x95D}, {0x928, 0x929}, {0x92B, 0x95E},
                                                        {0x92F, 0x95F}, {0x930, 0x931}};
  for (const auto& [letter, joined] : kLetters) ReplaceAll(text, {letter, kNukta}, {joined});
}

// The short i is spoken after its letter and written before it, and before all that is joined to it.
void MoveShortI(std::u32string& text) {
  // The search starts at 1, since a sign at 0 has no letter to go before and at - 1 would be out
  // of range. The move keeps the length of the text, so at + 1 goes on behind the letter that has
  // slid into the place of the sign.
  for (auto at = text.find(kShortI, 1); at != text.npos; at = text.find(kShortI, at + 1)) {
    // start walks back over a halant and its consonant together for as long as letters are tied.
    // In स्थि the sign is at 3 and start at 2; the halant at 1 takes start to 0, and the rows make
    // fLFk of it.
    auto start = at - 1;
    while (start >= 2 && text[start - 1] == kHalant) start -= 2;
    // The sign goes first, because inserting at start would push it on to at + 1.
    text.erase(at, 1);
    text.insert(start, 1, U'f');
  }
}

// An r before a consonant becomes a hook on the end of its syllable.
void MoveRepha(std::u32string& text) {
  constexpr std::u32string_view kSigns =
      U"\u093e\u093f\u0940\u0941\u0942\u0943\u0947\u0948\u094b\u094c\u0902:\u0901\u0945";
  const std::u32string repha{kRa, kHalant};
  // Each turn adds one letter and takes two away, so the text shrinks and the search may begin at
  // the front again without running forever.
  for (auto at = text.find(repha); at != text.npos && at > 0; at = text.find(repha)) {
    // Passes the two letters of repha and the consonant after them, then the signs on that
    // consonant. min covers a text that ends in repha, where the hook goes to the very end. In
    // शर्मा at is 1, end goes from 4 to 5 over the long a, and the result is 'kekZ.
    auto end = std::min(at + repha.size() + 1, text.size());
    while (end < text.size() && kSigns.find(text[end]) != kSigns.npos) ++end;
    // Inserted before the erasing, which would shift end by two. No row reads a Latin letter, so
    // this Z, like the f of MoveShortI, reaches the result as it is.
    text.insert(end, 1, U'Z');
    text.erase(at, repha.size());
  }
}
}  // namespace

// Works on its own copy and gives it back unchanged when find isn't in it; PairQuotes relies on
// this for a quote without a partner.
std::u32string UnicodeToKruti::ReplaceFirstOccurrence(std::u32string source, const std::u32string& find,
                                                      const std::u32string& replace) {
  const auto at = source.find(find);
  return at == source.npos ? source : source.replace(at, find.size(), replace);
}

std::string UnicodeToKruti::Convert(const std::string& input) {
  std::u32string text = LettersOf(input);
  // Quotes go first: the rows for श and ष write ' and " as parts of letters, and after the table
  // these couldn't be told from real quotes.
  PairQuotes(text, U"'", U"^", U"*");
  PairQuotes(text, U"\"", U"ß", U"Þ");
  JoinNuktas(text);
  MoveShortI(text);
  // The i already stands before the r and its halant: आर्थिक has become आ, f, र्, थ, क. The hook
  // then goes behind थ, and the rows make vkfFkZd.
  MoveRepha(text);
  for (const auto& [unicode, kruti] : Rows()) ReplaceAll(text, unicode, kruti);
  return Utf8(text);
}

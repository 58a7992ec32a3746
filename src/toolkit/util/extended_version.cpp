/*
 * Keeps a version as two lists of equal length, the number and the text of each part. Both
 * constructors fill them side by side and throw on the first part they can't accept, so a finished
 * object has at least one part and no negative number. Comparing needs both lists, while printing
 * joins the texts alone.
 */
#include "toolkit/util/extended_version.h"

namespace {
std::string_view Trimmed(std::string_view text) {
  constexpr std::string_view kBlank = " \t\n\v\f\r";
  const auto first = text.find_first_not_of(kBlank);
  return first == std::string_view::npos ? "" : text.substr(first, text.find_last_not_of(kBlank) - first + 1);
}
int ParsePart(std::string_view part) {
  auto digits = Trimmed(part);
  // std::from_chars takes a minus but no plus, so one plus is dropped by hand; a lone "+" leaves
  // nothing to read and throws below.
  if (digits.starts_with('+')) digits.remove_prefix(1);
  int number = 0;
  const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number);
  // Digits must fill the whole part: "1a" stops early, and a number too large for int reports an
  // error.
  if (error != std::errc{} || end != digits.data() + digits.size())
    throw std::invalid_argument("Can't parse version " + std::string(part) + "!");
  if (number < 0)
    throw std::invalid_argument("Negative version numbers like " + std::string(part) + " are not allowed!");
  return number;
}
}  // namespace

ExtendedVersion::ExtendedVersion(std::vector<int> numbers) : numbers_(std::move(numbers)) {
  if (numbers_.empty()) throw std::invalid_argument("At least one version number must be specified!");
  for (const int number : numbers_) {
    if (number < 0)
      throw std::invalid_argument(fmt::format("Negative version numbers like {} are not allowed!", number));
    texts_.push_back(std::to_string(number));
  }
}
ExtendedVersion::ExtendedVersion(std::string_view text) {
  if (Trimmed(text).empty()) throw std::invalid_argument("Empty version string is not allowed!");
  for (const auto part : std::views::split(text, '.')) {
    // The text stays untrimmed, so "1. 2" prints as it came although its second number is 2. An
    // empty part, as in "1..2", makes ParsePart throw.
    texts_.emplace_back(part.begin(), part.end());
    numbers_.push_back(ParsePart(texts_.back()));
  }
}

std::string ExtendedVersion::ToString() const { return fmt::format("{}", fmt::join(texts_, ".")); }

std::strong_ordering ExtendedVersion::operator<=>(const ExtendedVersion& other) const {
  for (std::size_t i = 0; i < std::min(numbers_.size(), other.numbers_.size()); ++i) {
    if (const auto order = numbers_[i] <=> other.numbers_[i]; order != 0) return order;
    // The text decides within its own part, before later numbers are looked at: 1.01.9 lies before
    // 1.1.0.
    if (const auto order = texts_[i] <=> other.texts_[i]; order != 0) return order;
  }
  return numbers_.size() <=> other.numbers_.size();
}

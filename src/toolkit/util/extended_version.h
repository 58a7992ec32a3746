#pragma once
#include <compare>
#include <string>
#include <string_view>
#include <vector>

// A version of any number of parts. Numbers decide first, then the text as written: 1.01 lies
// before 1.1, and 1 before 1.0.
class ExtendedVersion {
 public:
  explicit ExtendedVersion(std::vector<int> numbers);
  explicit ExtendedVersion(std::string_view text);  // both throw std::invalid_argument

  std::string ToString() const;
  std::strong_ordering operator<=>(const ExtendedVersion& other) const;
  bool operator==(const ExtendedVersion& other) const { return texts_ == other.texts_; }

 private:
  std::vector<int> numbers_;
  std::vector<std::string> texts_;
};

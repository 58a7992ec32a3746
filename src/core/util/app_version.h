#pragma once
#include <compare>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// An application's version: two to four numbers. One number more is later: 1.2 comes before 1.2.0.
class AppVersion {
 public:
  static std::optional<AppVersion> FromText(std::string_view text);  // nothing for what is no version
  std::string Text() const;
  auto operator<=>(const AppVersion&) const = default;

 private:
  std::vector<int> numbers_;
};

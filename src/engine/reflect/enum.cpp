/*
 * Translates between the names and the numbers of an enumeration by searching its table.
 */
#include "engine/reflect/enum.h"

std::optional<std::int64_t> EnumTable::Value(std::string_view text) const {
  // "A|B|C" splits at the first bar and the rest recurses; one unknown part spoils the whole.
  if (const auto bar = text.find('|'); flags && bar != std::string_view::npos) {
    const auto left = Value(text.substr(0, bar)), right = Value(text.substr(bar + 1));
    return left && right ? std::optional(*left | *right) : std::nullopt;
  }
  const auto found = std::ranges::find(entries, text, &Entry::name);
  return found == entries.end() ? std::nullopt : std::optional(found->value);
}

std::string EnumTable::Name(std::int64_t value) const {
  const auto found = std::ranges::find(entries, value, &Entry::value);
  if (found != entries.end()) return std::string(found->name);
  std::string all;
  for (const auto& entry : entries) {
    // Flags 3 become "RewardedVideo|Interstitial"; bits left over at the end give an empty name.
    if (!flags || entry.value == 0 || (value & entry.value) != entry.value) continue;
    value &= ~entry.value;
    all += (all.empty() ? "" : "|") + std::string(entry.name);
  }
  return value ? "" : all;
}

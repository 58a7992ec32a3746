#pragma once
#include <algorithm>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/reflect/reflect.h"

// An enumeration whose names are known at run time:
//
//   ENUM(BoosterType, Bomb = 100, Magnet = 200)
//   ENUM_FLAGS(AdModule, None = 0, RewardedVideo = 1, Interstitial = 2)
//
// Values are stored and sent; two names may share one. NameOf gives the first name of a value,
// empty when it has none; ValueOf gives nothing for a name that is no member.
struct EnumTable {
  struct Entry {
    std::string_view name;
    std::int64_t value;
    Entry(std::string_view text, std::int64_t v) : name(text.substr(0, text.find_first_of(" ="))), value(v) {}
  };
  std::string_view name;
  std::vector<Entry> entries;
  bool flags = false;
  std::optional<std::int64_t> Value(std::string_view text) const;  // "Magnet"; for flags also "A|B"
  std::string Name(std::int64_t value) const;
};

template <class E>
std::string NameOf(E value) {
  return TableOf(value).Name(static_cast<std::int64_t>(value));
}
template <class E>
std::optional<E> ValueOf(std::string_view name) {
  const auto value = TableOf(E{}).Value(name);
  return value ? std::optional(static_cast<E>(*value)) : std::nullopt;
}
// Every value once, in order of declaration.
template <class E>
std::vector<E> ValuesOf() {
  std::vector<E> all;
  for (const auto& entry : TableOf(E{}).entries) {
    const auto value = static_cast<E>(entry.value);
    if (std::find(all.begin(), all.end(), value) == all.end()) all.push_back(value);
  }
  return all;
}

#define ENUM(Name, ...) RFL_ENUM(Name, false, __VA_ARGS__)
#define ENUM_FLAGS(Name, ...)                                                            \
  enum class Name : int;                                                                 \
  constexpr Name operator|(Name a, Name b) { return Name(int(a) | int(b)); }             \
  constexpr Name operator&(Name a, Name b) { return Name(int(a) & int(b)); }             \
  [[maybe_unused]] constexpr bool Has(Name set, Name all) { return (set & all) == all; } \
  RFL_ENUM(Name, true, __VA_ARGS__)

template <class E>
struct KeepValue {  // turns "Bomb = 100" into an expression with the value of Bomb
  E value;
  explicit constexpr KeepValue(E v) : value(v) {}
  template <class A>
  constexpr KeepValue operator=(A) const {
    return *this;
  }
  constexpr operator std::int64_t() const { return static_cast<std::int64_t>(value); }
};
#define RFL_ENTRY(x) EnumTable::Entry{#x, (KeepValue<Self_>)Self_::x},
#define RFL_ENUM(Name, isFlags, ...)                                                  \
  enum class Name : int { __VA_ARGS__ };                                              \
  inline const EnumTable& TableOf(Name) {                                             \
    using Self_ = Name;                                                               \
    using enum Name;                                                                  \
    static const EnumTable table{#Name, {RFL_EACH(RFL_ENTRY, __VA_ARGS__)}, isFlags}; \
    return table;                                                                     \
  }

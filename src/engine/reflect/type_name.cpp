/*
 * Turns a type's mangled name into readable text by demangling it and then editing the text in
 * steps, each of which relies on the ones before.
 */
#include "engine/reflect/type_name.h"

#include <cxxabi.h>

#include <memory>
#include <string_view>

namespace {
void Replace(std::string& text, std::string_view old, std::string_view by) {
  // The search goes on behind the inserted text, so a replacement is never replaced again.
  for (auto at = text.find(old); at != text.npos; at = text.find(old, at + by.size())) text.replace(at, old.size(), by);
}
// Arguments that the library adds by itself.
void DropDefaults(std::string& name) {
  for (const std::string_view start : {", std::allocator<", ", std::less<", ", std::default_delete<"})
    for (auto at = name.find(start); at != name.npos; at = name.find(start)) {
      auto end = at + start.size();
      // Starts inside the bracket that `start` opened and stops behind its partner, so nested
      // arguments go too.
      for (int open = 1; open > 0; ++end) open += name[end] == '<' ? 1 : name[end] == '>' ? -1 : 0;
      name.erase(at, end - at);
    }
}
std::string WithoutScopes(std::string_view name) {
  std::string brief;
  for (std::size_t i = 0; i < name.size(); ++i) {
    if (!name.substr(i).starts_with("::")) {
      brief += name[i];
      continue;
    }
    int open = 0;  // of the scope's own arguments
    // Takes back the scope just copied, with its arguments: for "Box<int>::Item", "<int>" goes
    // first, then "Box", leaving "Item".
    while (!brief.empty() && (open > 0 || std::isalnum(brief.back()) || brief.back() == '_' || brief.back() == '>')) {
      open += brief.back() == '>' ? 1 : brief.back() == '<' ? -1 : 0;
      brief.pop_back();
    }
    ++i;
  }
  return brief;
}
}  // namespace

std::string TypeName(std::type_index type, NameStyle style) {
  int status = 0;
  // The demangler allocates its result with malloc, hence free.
  const std::unique_ptr<char, decltype(&std::free)> plain(abi::__cxa_demangle(type.name(), nullptr, nullptr, &status),
                                                          &std::free);
  std::string name = status == 0 ? plain.get() : type.name();
  Replace(name, "(anonymous namespace)::", "");
  Replace(name, "std::__cxx11::", "std::");
  // Must precede the last replacement, whose pattern has ">>" without a blank and no allocator.
  Replace(name, " >", ">");
  DropDefaults(name);
  Replace(name, "std::basic_string<char, std::char_traits<char>>", "std::string");
  return style == NameStyle::Short ? WithoutScopes(name) : name;
}

#pragma once
#include <map>
#include <string>

#include "engine/reflect/type.h"
#include "engine/reflect/type_name.h"

// Finds a reflected type by a name that was stored. Whoever stores a name makes the type known with it.
namespace KnownTypes {
inline std::map<std::string, const Type*, std::less<>>& All() {
  static std::map<std::string, const Type*, std::less<>> types;
  return types;
}
inline const Type* Find(std::string_view name) {
  const auto found = All().find(name);
  return found == All().end() ? nullptr : found->second;
}

template <class T>
struct Known {
  static inline const bool done = All().emplace(TypeName(typeid(T)), &TypeOf<T>()).second;
};
template <class T>
std::string Name() {
  [[maybe_unused]] const bool& isKnown = Known<T>::done;  // before the program starts
  return TypeName(typeid(T));
}
}  // namespace KnownTypes

#pragma once
#include <algorithm>
#include <vector>

#include "engine/math/random.h"

// Operations on lists that the standard library doesn't have. Where a draw is needed, any function that gives an
// integer of [min, max) may take the place of the game's own chance.

using RandomFactory = int (*)(int min, int max);
template <class List>
using ElementOf = typename List::value_type;

// An element of the list by chance, or the type's default value when the list is empty.
template <class List, class Factory = RandomFactory>
ElementOf<List> RandomObject(const List& list, Factory randomFactory = Random::Range) {
  if (list.empty()) return {};
  return list[static_cast<std::size_t>(randomFactory(0, static_cast<int>(list.size())))];
}
template <class List>
bool Contains(const List& list, const ElementOf<List>& element) {
  return std::ranges::find(list, element) != list.end();
}
template <class T>
bool AddExclusive(std::vector<T>& list, const T& element) {  // whether it was missing
  if (Contains(list, element)) return false;
  list.push_back(element);
  return true;
}

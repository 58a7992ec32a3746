#pragma once
#include "engine/math/random.h"

// An element of the list by chance, or the type's default value when the list is empty.
template <class List>
auto RandomObject(const List& list) -> typename List::value_type {
  return list.empty() ? typename List::value_type{} : Random::Pick(list);
}

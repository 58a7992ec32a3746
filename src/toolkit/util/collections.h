#pragma once
#include <utility>

#include "core/logging/custom_debug.h"
#include "core/util/collections.h"
#include "core/util/numbers.h"
#include "engine/scene/object.h"

// More operations on lists that the standard library doesn't have.

template <class List>
ElementOf<List> FirstObject(const List& list) {  // or the default value
  return list.empty() ? ElementOf<List>{} : *list.begin();
}
template <class List>
ElementOf<List> LastObject(const List& list) {  // or the default value
  return list.empty() ? ElementOf<List>{} : *std::prev(list.end());
}

template <class List, class Factory = RandomFactory>
void Shuffle(List& list, Factory randomFactory = Random::Range) {
  for (auto n = list.size(); n >= 2; --n)
    std::swap(list[static_cast<std::size_t>(randomFactory(0, static_cast<int>(n)))], list[n - 1]);
}
// That many different places of the sequence in random order: at least one, at most all.
template <class Sequence>
std::vector<ElementOf<Sequence>> RandomObjects(const Sequence& sequence, int elementsCount) {
  std::vector objects(sequence.begin(), sequence.end());
  Shuffle(objects);
  objects.resize(std::min(objects.size(), static_cast<std::size_t>(std::max(elementsCount, 1))));
  return objects;
}

template <class T>
bool InsertExclusive(std::vector<T>& list, int index, const T& element) {  // whether it was missing
  if (Contains(list, element)) return false;
  list.insert(list.begin() + Clamp(index, 0, static_cast<int>(list.size())), element);
  return true;
}
template <class T, class List>
void AddRangeExclusive(std::vector<T>& list, const List& elements) {
  for (const auto& element : elements) AddExclusive(list, element);
}

// Among references to objects a missing or destroyed one is never found, and where the first list has one, any
// element of the second will do.
template <class T>
bool ArrayContains(const std::vector<Ref<T>>& array, const Ref<T>& value) {
  return value && Contains(array, value);
}
template <class T>
bool ArrayEqual(const std::vector<Ref<T>>& list1, const std::vector<Ref<T>>& list2) {
  return std::ranges::equal(list1, list2, [](const auto& a, const auto& b) { return !a || a == b; });
}

// What only the first list holds, then what only the second does; duplicates stay.
template <class List>
std::vector<ElementOf<List>> Diff(const List& list1, const List& list2) {
  std::vector<ElementOf<List>> difference;
  std::ranges::copy_if(list1, std::back_inserter(difference), [&](const auto& e) { return !Contains(list2, e); });
  std::ranges::copy_if(list2, std::back_inserter(difference), [&](const auto& e) { return !Contains(list1, e); });
  return difference;
}

// The array as it is when it is long enough, or that long; otherwise a new one, without the old elements.
template <class T>
void EnsureLength(std::vector<T>& array, std::size_t desiredLength, bool ensureAtLeast) {
  if (ensureAtLeast ? array.size() < desiredLength : array.size() != desiredLength)
    array = std::vector<T>(desiredLength);
}
template <class T>
bool RemoveAt(std::vector<T>& array, int index) {  // whether there was such an element
  if (index < 0 || index >= static_cast<int>(array.size())) return false;
  array.erase(array.begin() + index);
  return true;
}
template <class T>
void DeleteArrayElement(std::vector<T>& array, int index) {
  if (!RemoveAt(array, index)) CustomDebug::LogWarning("invalid index in DeleteArrayElement: {}", index);
}

// `with` is the value itself, a function that makes each, or one that makes each from its place.
template <class With, class... Place>
decltype(auto) FilledWith(With& with, Place... place) {
  if constexpr (std::is_invocable_v<With&, Place...>)
    return with(place...);
  else if constexpr (std::is_invocable_v<With&>)
    return with();
  else
    return static_cast<const With&>(with);
}
template <class T, class With>
std::vector<T>& FillWith(std::vector<T>& array, With&& with) {
  for (int i = 0; auto& element : array) element = FilledWith(with, i++);
  return array;
}
template <class T, class With>
std::vector<std::vector<T>>& FillWith(std::vector<std::vector<T>>& grid, With&& with) {  // grid[x][y], row by row
  for (std::size_t y = 0; y < FirstObject(grid).size(); ++y)
    for (std::size_t x = 0; x < grid.size(); ++x)
      grid[x][y] = FilledWith(with, static_cast<int>(x), static_cast<int>(y));
  return grid;
}
template <class T, class With>
std::vector<T>& InitWith(std::vector<T>& list, With&& with, int count) {
  list.clear();
  for (int i = 0; i < count; ++i) list.push_back(FilledWith(with, i));
  return list;
}

// Until the function says true.
template <class Sequence, class Break>
void ForEach(const Sequence& sequence, const Break& breakFunc) {
  if constexpr (std::is_constructible_v<bool, const Break&>)
    if (!breakFunc) return;
  static_cast<void>(std::ranges::any_of(sequence, breakFunc));
}
// By its place in the set's own order, or the default value.
template <class Set>
ElementOf<Set> ItemAtIndexLinear(const Set& set, int index) {
  if (index < 0 || index >= static_cast<int>(set.size())) return {};
  return *std::next(set.begin(), index);
}

// The first of a list, which leaves it; throws when there is none.
template <class T>
T Dequeue(std::vector<T>& list) {
  T first = std::move(list.at(0));
  list.erase(list.begin());
  return first;
}

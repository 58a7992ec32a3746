#pragma once
#include <cstddef>
#include <cstdint>

// The game's one source of chance: a seed fixes every draw, on every machine. Main thread only.
namespace Random {
void Seed(std::uint64_t seed);
double Unit();                      // [0, 1)
float Range(float from, float to);  // [from, to)
int Range(int from, int to);        // [from, to): the end is left out, as for an index. from when empty
bool Chance(double probability);
template <class List>
decltype(auto) Pick(List& list) {
  return list[static_cast<std::size_t>(Range(0, static_cast<int>(list.size())))];
}
}  // namespace Random

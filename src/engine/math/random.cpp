#include "engine/math/random.h"

#include <random>

namespace {
// The standard fixes this generator's output, but not that of the distributions.
std::mt19937_64& Generator() {
  static std::mt19937_64 generator{std::random_device{}()};
  return generator;
}
}  // namespace

void Random::Seed(std::uint64_t seed) { Generator().seed(seed); }
double Random::Unit() { return static_cast<double>(Generator()() >> 11) * 0x1p-53; }
float Random::Range(float from, float to) { return from + (to - from) * static_cast<float>(Unit()); }
int Random::Range(int from, int to) {
  return to > from ? from + static_cast<int>(Unit() * (static_cast<double>(to) - from)) : from;
}
bool Random::Chance(double probability) { return Unit() < probability; }

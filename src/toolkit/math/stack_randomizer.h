#pragma once
#include <algorithm>
#include <numeric>
#include <vector>

#include "engine/math/random.h"

// Picks numbers by chance, none of them again while it is among the last few.
class StackRandomizer {
 public:
  StackRandomizer(int count, int stackSize) : StackRandomizer(0, count, stackSize) {}
  StackRandomizer(int startValue, int count, int stackSize)
      : stackSize_(static_cast<std::size_t>(std::max(0, std::min(stackSize, count - 1)))),
        objects_(static_cast<std::size_t>(std::max(0, count))) {
    std::iota(objects_.begin(), objects_.end(), startValue);
  }
  int GetRandomIndex() {  // throws when there is nothing to pick from
    std::vector<int> allowed;
    std::ranges::copy_if(objects_, std::back_inserter(allowed),
                         [&](int object) { return std::ranges::find(stack_, object) == stack_.end(); });
    const int pick = allowed.at(static_cast<std::size_t>(Random::Range(0, static_cast<int>(allowed.size()))));
    stack_.push_back(pick);
    if (stack_.size() > stackSize_) stack_.erase(stack_.begin());
    return pick;
  }
  std::size_t StackSize() const { return stackSize_; }

 private:
  std::size_t stackSize_;
  std::vector<int> objects_, stack_;  // the stack: the last picks, the oldest first
};

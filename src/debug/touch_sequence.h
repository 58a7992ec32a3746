#pragma once
#include "core/singletons/settings_singleton.h"
#include "engine/scene/event.h"

ENUM(Corner, TopLeft = 0, TopRight = 1, TopMiddle = 2, BottomLeft = 3, BottomRight = 4, BottomMiddle = 5)

struct SequenceStep {
  Corner corner = Corner::TopLeft;
  int clickCount = 1;  // only checked: each step is one press
  REFLECT(SequenceStep, corner, clickCount)
};
// The corners to press, one after the other, to be let into the console.
struct TouchSequenceConfig : SettingsSingleton<TouchSequenceConfig> {
  std::vector<SequenceStep> Sequence;
  REFLECT(TouchSequenceConfig, Sequence)
};

// Follows the presses. A wrong one starts it over, and so does the last right one.
class TouchSequence {
 public:
  explicit TouchSequence(std::vector<SequenceStep> sequence) : sequence_(std::move(sequence)) {}
  Event<> SequenceCompleted;
  void TryIncreaseSequenceTouchCount(Corner corner) {
    if (sequence_.empty()) return;
    if (sequence_[next_].corner != corner) {
      next_ = 0;
    } else if (++next_ == sequence_.size()) {
      next_ = 0;
      SequenceCompleted.Raise();
    }
  }

 private:
  std::vector<SequenceStep> sequence_;
  std::size_t next_ = 0;
};

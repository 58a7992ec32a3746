#pragma once
#include "engine/animation/sequence.h"
#include "engine/ui/label.h"

// A number that rolls to its new value.
class UITextCounter : public Component {
 public:
  REFLECT(UITextCounter, coinText)
  void UpdateCoins(int newAmount);

 private:
  Ref<Label> coinText;
  int currentCoins_ = 0;  // the latest target, shown or not
  Sequence coinTween_;
};

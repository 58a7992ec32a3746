/*
 * Rolls a shown number to a new amount in half a second, replacing a roll still under way.
 */
#include "ui/widgets/ui_text_counter.h"

#include "core/util/localization_manager.h"

template struct Registered<UITextCounter>;

void UITextCounter::UpdateCoins(int newAmount) {
  constexpr double kSeconds = 0.5;
  coinTween_.Kill();
  coinTween_ = Sequence(*this);
  const int from = std::exchange(currentCoins_, newAmount);
  coinTween_
      .Append({kSeconds,
               [this, from, newAmount](float t) {
                 // From 100 to 200, a t of 0.25 shows 125. In double the difference of two ints
                 // can't overflow.
                 const double shown = from + (static_cast<double>(newAmount) - from) * static_cast<double>(t);
                 coinText->SetText(LocalizationManager::FormatNumber(shown));
               },
               Ease::quadOut})
      .Play();
}

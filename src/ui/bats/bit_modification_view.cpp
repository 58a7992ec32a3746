/*
 * Shows a percentage with the gain still to come, and can animate the gain running into the value.
 * Show() must come before AddTo(), whose steps read the value and gain it stored.
 */
#include "ui/bats/bit_modification_view.h"

template struct Registered<BitModificationView>;

void BitModificationView::Show(const std::string& title, int value, int gain) {
  value_ = value;
  gain_ = gain;
  titleText->SetText(title);
  ShowNumbers(value, gain);
  background->texture = gain > 0 ? upgradePicture : commonPicture;
  upgradeGroup->alpha = gain > 0 ? 1 : 0;
}
void BitModificationView::ShowNumbers(int value, int gain) {
  valueText->SetText(fmt::format("{}%", value));
  upgradeValueText->SetText(fmt::format("+{}", gain));
}
void BitModificationView::AddTo(Sequence& sequence, double time, double duration) {
  if (gain_ <= 0) return;
  // With a duration of 1.2 the count takes 0.96 and the fade the other 0.24.
  const double counting = 0.8 * duration;
  sequence.Insert(time, {counting, [this](float t) {
                           // The two numbers keep adding up to value plus gain: 10 with gain 4
                           // reads 12% and +2 at t = 0.5.
                           const int left = gain_ - static_cast<int>(std::lround(t * static_cast<float>(gain_)));
                           ShowNumbers(value_ + gain_ - left, left);
                         }});
  sequence.Insert(time + counting, {duration - counting, [this](float t) {
                                      upgradeGroup->alpha = 1 - t;
                                      if (t == 1) background->texture = commonPicture;
                                    }});
}

#pragma once
#include "economy/bats/bit_info.h"
#include "engine/animation/sequence.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"

// What the bat is worth in one way, and what the next one adds.
class BitModificationView : public Component {
 public:
  REFLECT(BitModificationView, bonus, background, commonPicture, upgradePicture, titleText, valueText, upgradeValueText,
          upgradeGroup)
  BitBoosterType Type() const { return bonus; }
  void Show(const std::string& title, int value, int gain);
  // Counts the gain into the value; joins the sequence at that time.
  void AddTo(Sequence& sequence, double time, double duration);

 private:
  void ShowNumbers(int value, int gain);
  BitBoosterType bonus = BitBoosterType::None;
  Ref<Image> background;
  Asset<Texture> commonPicture, upgradePicture;
  Ref<Label> titleText, valueText, upgradeValueText;
  Ref<CanvasGroup> upgradeGroup;
  int value_ = 0, gain_ = 0;
};

#pragma once
#include "core/gui/tweener.h"
#include "economy/roulette/roulette_manager.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "ui/widgets/looping_effect.h"

// Nearby: beside the winner, where a fake prize may lie.
ENUM(RouletteSlotType, Common = 0, Nearby = 1, Winner = 2, FakeItem = 3)

// One prize on the wheel.
class GUIRouletteSlot : public Component {
 public:
  REFLECT(GUIRouletteSlot, rewardImage, rewardLabel, _hideDoTweenAnimation, effectParentTransform, penguinAnimation,
          emojiAnimation)

  void InitSlot(RouletteSlotType slotType, const RouletteRewardInfo& sourceInfo);
  void PrepareSlot();  // before the payment: the losers fade

  const RoulettePrize& Prize() const { return prize_; }
  Node& RewardSpriteParentTransform() const { return *rewardImage->GetNode().Parent(); }

 private:
  void ShowPrize(const std::string& text, const Asset<Texture>& picture);
  void ShowJoke(Node& animation, const std::string& textKey, const std::string& effect);
  void ShowUpgrade();
  void ShowBooster();

  Ref<Image> rewardImage;
  Ref<Label> rewardLabel;
  Ref<Tweener> _hideDoTweenAnimation;
  Ref<Node> effectParentTransform, penguinAnimation, emojiAnimation;  // the jokes are off until they are won

  bool isWinnerSlot_ = false;
  RoulettePrize prize_;
  LoopingEffect effect_;
};

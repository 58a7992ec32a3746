#pragma once
#include "economy/boosters/booster.h"
#include "economy/roulette/roulette_reward_info.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "ui/tweens/tweener.h"
#include "ui/widgets/looping_effect.h"

class UpgradeInfo;

// Nearby: beside the winner, where a fake prize may lie.
ENUM(RouletteSlotType, Common = 0, Nearby = 1, Winner = 2, FakeItem = 3)

// One prize on the wheel.
class GUIRouletteSlot : public Component {
 public:
  REFLECT(GUIRouletteSlot, rewardImage, rewardLabel, _hideDoTweenAnimation, effectParentTransform, penguinAnimation,
          emojiAnimation)

  void InitSlot(RouletteSlotType slotType, const RouletteRewardInfo& sourceInfo);
  void PrepareSlot();  // before the payment: the losers fade

  RouletteRewardType RewardType() const { return rewardType_; }
  const UpgradeInfo* CurrentUpgradeInfo() const { return currentUpgradeInfo_.Get(); }
  std::optional<BoosterType> RewardBoosterType() const { return rewardBoosterType_; }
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

  RouletteRewardType rewardType_ = RouletteRewardType::None;
  bool isWinnerSlot_ = false;
  Ref<UpgradeInfo> currentUpgradeInfo_;
  std::optional<BoosterType> rewardBoosterType_;
  LoopingEffect effect_;
};

#pragma once
#include "engine/animation/curve.h"
#include "engine/render/texture.h"

// What can be won. Upgrade: a free level; the emoji and the penguin are jokes.
ENUM(RouletteRewardType, None = 0, CoinsSmall = 1, CoinsMedium = 2, CoinsLarge = 3, Upgrade = 4, CoinsJackpot = 5,
     Emoji = 6, Penguin = 7, GemsMedium = 8, GemsJackpot = 9, Booster = 10)

// One prize. How often it comes and how many coins it is worth goes from a start to a finish as the player's
// upgrades fill up.
struct RouletteRewardInfo {
  RouletteRewardType type = RouletteRewardType::None;
  float startWeight = 0, finishWeight = 0;
  Curve weightCurve = Curve::Linear();
  float startRewardMultiplier = 0, finishRewardMultiplier = 0;
  Curve rewardCurve = Curve::Linear();
  int fixedReward = 0;  // gems
  Asset<Texture> sprite;
  REFLECT(RouletteRewardInfo, type, (startWeight, .min = 0), (finishWeight, .min = 0), weightCurve,
          startRewardMultiplier, finishRewardMultiplier, rewardCurve, fixedReward, (sprite, .optional = true))

  float CalculateWeight() const;
  float RewardMultiplier() const;
};

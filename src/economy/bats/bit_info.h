#pragma once
#include <string>
#include <vector>

#include "engine/reflect/enum.h"
#include "engine/render/texture.h"

// The bats. Values are stored and sent, names are told to analytics.
ENUM(BitType, None = 0, Bit = 1, ThorHammer = 2, BatThorns = 3, Pan = 4, Flamingo = 5, MailBox = 6, Shovel = 7,
     Fish = 8, Leg = 9, WoodenHammer = 10, Meat = 11, Unicorn = 12, Candy = 13, ThorHammerEpic = 14, IceCream = 15,
     Guitar = 16, Cucumber = 17, HelloKitty = 18, Hook = 19, MinecraftSword = 20, Oscar = 21, PuppyButthole = 22,
     EiffelTower = 23, SuperArm = 24, ThorHammerBase = 25)

// How a bat is got. Coins and gems are also what its price is in.
ENUM(BitUnlockType, None = 0, Default = 1, Coins = 2, Video = 3, LeagueReward = 4, InstagramSubscribe = 5, Invite = 7,
     Gems = 8)

// What a bat is good for.
ENUM(BitBoosterType, None = 0, BitForce = 1, BitAmazingForce = 2, Velocity = 3, Rebound = 4, UnEaten = 5,
     AbilityRestore = 6, AbilityForce = 7, MoneyMagnet = 8, AmazingKick = 9)

struct BitBoosterInfo {
  BitBoosterType type = BitBoosterType::None;
  float boosterPercent = 0;
  float visualBoosterPercent = 0;  // as told on the track of bats; 0: as it is
  REFLECT(BitBoosterInfo, type, (boosterPercent, .min = 0, .max = 500))
};

// One bat of the catalogue.
struct BitInfo {
  Asset<Texture> CommonSprite;
  BitType type = BitType::None;
  BitUnlockType unlockType = BitUnlockType::None;
  std::string bitName;                   // a text key
  std::string beatingCharacterSkinName;  // of the bear's skeleton
  int priceCoins = 0, priceGems = 0;
  std::string audioName;  // key of the swing's sound; empty: the common one
  std::vector<BitBoosterInfo> boosterInfos;
  REFLECT(BitInfo, (CommonSprite, .optional = true), type, unlockType, bitName, beatingCharacterSkinName, priceCoins,
          priceGems, audioName, boosterInfos)
};

// How a bonus is told to the player.
struct GUIBitBoosterInfo {
  BitBoosterType type = BitBoosterType::None;
  std::string boosterName;  // a text key
  bool isPercentShowingNeeded = true;
  REFLECT(GUIBitBoosterInfo, type, boosterName, isPercentShowingNeeded)
};

// The catalogue of bats. Of two entries with one type the first counts.
struct BitsConfig {
  BitType DefaultBitType = BitType::Bit;
  std::vector<BitInfo> BitInfos;
  std::vector<GUIBitBoosterInfo> GuiBoosterInfos;
  REFLECT(BitsConfig, DefaultBitType, BitInfos, GuiBoosterInfos)
};

struct BitPrice {
  BitUnlockType UnlockType = BitUnlockType::Gems;
  int Price = 0;
};

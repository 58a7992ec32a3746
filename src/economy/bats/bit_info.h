#pragma once
#include <string>
#include <vector>

#include "engine/reflect/enum.h"

// The bats. Values are stored and sent, names are told to analytics.
ENUM(BitType, None = 0, Bit = 1, ThorHammer = 2, BatThorns = 3, Pan = 4, Flamingo = 5, MailBox = 6, Shovel = 7,
     Fish = 8, Leg = 9, WoodenHammer = 10, Meat = 11, Unicorn = 12, Candy = 13, ThorHammerEpic = 14, IceCream = 15,
     Guitar = 16, Cucumber = 17, HelloKitty = 18, Hook = 19, MinecraftSword = 20, Oscar = 21, PuppyButthole = 22,
     EiffelTower = 23, SuperArm = 24, ThorHammerBase = 25)

// What a bat is good for.
ENUM(BitBoosterType, None = 0, BitForce = 1, BitAmazingForce = 2, Velocity = 3, Rebound = 4, UnEaten = 5,
     AbilityRestore = 6, AbilityForce = 7, MoneyMagnet = 8, AmazingKick = 9)

// One bat of the catalogue.
struct BitInfo {
  BitType type = BitType::None;
  std::string beatingCharacterSkinName;  // of the bear's skeleton
  std::string audioName;                 // key of the swing's sound; empty: the common one
  REFLECT(BitInfo, type, beatingCharacterSkinName, audioName)
};

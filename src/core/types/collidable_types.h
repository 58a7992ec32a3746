#pragma once
#include "engine/reflect/enum.h"
#include "engine/scene/layer.h"

// What the penguin can hit. Values are stored in templates, names are sent in hit analytics.
ENUM(CollidableType, None = 0, Ground = 1, Coin = 2, IceHole = 3, IceHill = 4, Seal = 5, SealMoron = 6, WalrusFrida = 7,
     WalrusCarl = 8, WalrusCrazy = 9, Chest = 10, FirTree = 11, Stone = 12, DeathCharacter = 13, KillerWhale = 14,
     Moose = 14, Gem = 15, Mushrooms = 16, FlagMario = 17, IceArcher = 18)

// What a hit does to the combo: Reset ends it, Add counts on, Nothing leaves it alone.
ENUM(CollisionReactionType, None = 0, Reset = 1, Add = 2, Nothing = 3)

// The flyer's squash and stretch.
ENUM(ScalingType, None = 0, Stretch = 1, XSquash = 2, YSquash = 3)

// The kinds that the road generator, the catalogue of templates and the flyer's kill rules know. The
// Fake ones stand for gaps and for a positive obstacle in the generator's lists.
ENUM(ObstacleType, None = 0, Chest = 1, WalrusFrida = 2, WalrusCarl = 3, WalrusCrazy = 4, Seal = 5, SealMoron = 6,
     IceHill = 7, IceHole = 8, Coin = 9, FirTree = 10, Stone = 11, MooseLegs = 12, MooseAss = 13, MooseBack = 14,
     Gem = 15, Mushrooms = 16, FlagMario = 17, IceArcher = 18, JumpingKillerWhale = 19, EatingKillerWhale = 20,
     SwimmingKillerWhale = 21, FakeEmpty1 = 101, FakeEmpty2 = 102, FakeEmpty3 = 103, FakePositive = 104, Bitcoin = 105)

// The flyer's sweep passes through both.
inline const Layer kFlyingCharacterLayer = Layer::Named("FlyingCharacter");
inline const Layer kFirstSingleCollisionLayer = Layer::Named("FirstSingleCollision");
// All that a rolling snowball meets. Only templates use it, and they can name no layer that the code has not named.
inline const Layer kRollingEndLayer = Layer::Named("RollingEnd");

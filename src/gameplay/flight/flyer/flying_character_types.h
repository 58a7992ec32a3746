/*
 * Names the states, endings, skins, abilities, clips and clip events that the flyer's code passes
 * around. The state picks how the flyer moves, the death type records how it stopped, and the
 * animation type is what is asked of the skeleton. Each enumeration has a None at 0 and writes its
 * numbers out. The clips are also grouped by number, and IsSynchronized relies on that order.
 */
#pragma once
#include "engine/reflect/enum.h"

// Numbers are given one by one and 7 is free, so adding a state doesn't shift the others.
ENUM(FlyingCharacterState, None = 0, BeforeJumpDown = 1, JumpDown = 2, Flying = 3, AbilityFlying = 4, Swimming = 5,
     Rolling = 6, DeathSliding = 8, DeathSwimming = 9, DeathSwimmingSliding = 10, DeathFalling = 11, Finish = 12,
     DeathFlagFalling = 13, AbilityRizadoZivev = 14, SpaceLaunch = 15)

// How a flight ended.
ENUM(FlyingCharacterDeathType, None = 0, Slide = 1, Stick = 2, Eaten = 3, StoneStick = 4, IceHillStoneStick = 5,
     FirTree = 6, FlagMario = 7, AssStick = 8, MooseLegs = 9, KillerWhale = 10, IceArcherStick = 11)

ENUM(FlyingCharacterSkinType, None = 0, Default = 1, Naked = 2)

ENUM(FlyingCharacterAbilityType, None = 0, Flying = 1, RizadoZivevAbility = 2)

// What the penguin may be doing; the skeleton's file says which clip shows it.
ENUM(FlyingCharacterAnimationType, None = 0, Fly = 1, FlyAss = 2, FlyCentrifuge = 3, FlyStar = 4, FlySuperman = 5,
     FlySexy = 6, FlyAssSway = 7, Idle = 21, IdleClap = 22, IdleFish = 23, IdleJump = 24, IdleSlip = 25, IdleTwerk = 26,
     IdleCrap = 27, IdleRainbow = 28, IdleBigFish = 29, Jump = 41, Diving = 42, Slide = 51, SlideSit = 52, Wipe = 53,
     Turning = 54, SlideAss = 55, Dead = 61, DeadSit = 62, WipeIdle = 63, Hit = 81, HitBack = 82, Stick = 101,
     StickIdle = 102, StickFront = 103, StickFrontIdle = 104, StickAngle = 105, StickAngleIdle = 106,
     StickButtAngle = 107, StickButtAngleIdle = 108, StickFrontAngle = 109, StickFrontAngleIdle = 110, Icicle = 120,
     SnowballAppear = 201, SnowballIdle = 202, SnowballDefault = 203, Swimming = 204, SwimmingFish = 205,
     AbilityFirst = 211, AbilitySecond = 212, AbilityAss = 213, StickStone = 221, StickStoneIdle = 222,
     StickStoneEgg = 223, Skeleton = 231, FatalityShark = 241, Fart = 281, ResultIdle = 291, ResultSit = 292,
     ResultBelly = 293, ResultAss = 294, BitKillImmediately = 301, BitFirstWhack = 302, BitFirstWhackIdle = 303,
     BitSecondWhack = 304, BitSecondWhackIdle = 305, BitThirdWhack = 306, BitThirdWhackIdle = 307, BounceSit = 321,
     BounceBelly = 322, BounceWipe = 323, BounceAss = 324, Return = 341, UpgradeJoy = 351, CollisionFlagEnter = 352,
     CollisionFlagIdle = 353, CollisionFlagJump = 354, CollisionFlagResult = 355, ResultArcher = 366, DanceHype = 367,
     DanceBestMates = 368, DanceTesmiro = 369, DanceOrangeJuice = 370, DanceFresh = 371, DanceQuarlen = 372,
     IdlePoop = 373, IdleCry = 374, IdleTube = 375, IdleHappy = 376)

// The dances and the dropping idle, which the batter joins.
constexpr bool IsSynchronized(FlyingCharacterAnimationType type) {
  // A test by number, from 367 to 373 with both ends: ResultArcher at 366 and IdleCry at 374 are
  // out. A clip added inside that range counts as synchronized without any change here.
  return type >= FlyingCharacterAnimationType::DanceHype && type <= FlyingCharacterAnimationType::IdlePoop;
}

// Moments inside a clip, as opposed to the clips themselves.
ENUM(FlyingCharacterAnimationEventType, None = 0, SkeletonReached = 1, Fart = 2, Crap = 3, FatalitySharkJump = 4,
     EggReady = 5, FlyingStarStarted = 6, RainbowStart = 7, RainbowEnd = 8, DescentFromFlagEnd = 9, Hearts = 10,
     Tears = 11)

#pragma once
#include "core/singletons/singleton_component.h"
#include "engine/reflect/enum.h"

// Explained once each, when the flyer comes to the first of its kind.
ENUM(TutorialType, None = 0, Elk = 1, Mushroom = 2, KillerWhale = 3, Snowman = 4, Archer = 5, WalrusSeal = 6)

// Which first-time tutorial is active, and its frozen moments.
class TutorialManager : public SingletonComponent<TutorialManager> {
 public:
  REFLECT(TutorialManager)
  bool IsHitTutorialActive() const { return false; }
  bool IsAmazingHitTutorialActive() const { return false; }
  bool IsRizadoZivevAbilityTutorialActive() const { return false; }
  bool IsAbilityTutorialFreezeActive() const { return false; }
  bool IsAbilityAvailable() const { return true; }
  bool IsAmazingHitTutorialFinished() const { return true; }
  bool IsUpgradeTutorialFinished() const { return true; }
  bool IsRizadoZivevAbilityTutorialFinished() const { return true; }
  bool IsTutorialAniamtionAvailable(TutorialType) const { return false; }
  void ShowAnimationPopupByType(TutorialType) {}
  void StartRizadoZivevAbilityMiniHelp() {}
  void StopRizadoZivevAbilityMiniHelp(bool /*canDisableAbility*/) {}
};

#pragma once
#include "core/singletons/singleton_component.h"
#include "engine/scene/template.h"
#include "gameplay/level/fatality/fatality_base.h"

class FlyingCharacter;

// Decides whether a finishing scene plays and which one: never the same kind twice in a row.
class FatalityManager : public SingletonComponent<FatalityManager> {
 public:
  REFLECT(FatalityManager, (fatalityChance, .min = 0, .max = 1), recordFatalities, nonRecordFatalities,
          necessaryFatalitiesTypes, flyingCharacterFatalitySharkAnimationNames,
          flyingCharacterNonFatalityTwerkAnimationNames)

  bool StartFatality(const FlyingCharacter& flyingCharacter, bool isRecordFatality);
  void StopFatality();
  // Whether the penguin's pose allows that kind.
  bool IsFatalityAvailable(FatalityType type, const FlyingCharacter& flyingCharacter) const;
  void OnEnable() override;

 private:
  void FitToBoard();
  float fatalityChance = 0.5f;
  std::vector<Asset<Template>> recordFatalities, nonRecordFatalities;
  std::vector<FatalityType> necessaryFatalitiesTypes;  // preferred whenever possible
  std::vector<std::string> flyingCharacterFatalitySharkAnimationNames, flyingCharacterNonFatalityTwerkAnimationNames;

  FatalityType lastActiveFatalityType_ = FatalityType::None;
  Ref<FatalityBase> activeFatality_;
};

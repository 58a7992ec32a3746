#pragma once
#include "core/singletons/singleton_component.h"
#include "engine/scene/template.h"
#include "gameplay/level/level.h"

ENUM(GameType, None = 0, PenguinThrow = 1)

// Makes the level and ticks it.
class LevelsManager : public SingletonComponent<LevelsManager> {
 public:
  REFLECT(LevelsManager, (levelTemplate, .optional = true))
  void CreateLevel(GameType currentGameType);  // does nothing while one of that type exists
  void UpdateLevelsManager(float deltaTime);
  Ref<Level> CurrentLevel() const { return currentLevel_; }
  LevelState CurrentLevelState() const {  // None while there is no level
    return currentLevel_ ? currentLevel_->CurrentLevelState() : LevelState::None;
  }

 private:
  Asset<Template> levelTemplate;  // of PenguinThrow, the only kind there is
  Ref<Level> currentLevel_;
};

/*
 * Instantiates the level from its template, has it set up its first run before any tick, and
 * passes later ticks on to it.
 */
#include "gameplay/level/levels_manager.h"

template struct Registered<LevelsManager>;

void LevelsManager::CreateLevel(GameType currentGameType) {
  if (currentLevel_ || currentGameType != GameType::PenguinThrow || !levelTemplate) return;
  currentLevel_ = GetWorld().Instantiate(*levelTemplate, GetNode()).Get<Level>();
  currentLevel_->InitLevel();
}
void LevelsManager::UpdateLevelsManager(float deltaTime) {
  if (currentLevel_) currentLevel_->UpdateLevel(deltaTime);
}

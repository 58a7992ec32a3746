/*
 * Declares the steps for the splash and the game scene, which take no services: what they work on
 * comes from their reflected fields.
 */
#pragma once
#include "app/loader/game_loading_step.h"

class LoaderScreen;

class ShowLoaderScreenLoadingStep : public GameLoadingStep {
 public:
  REFLECT(ShowLoaderScreenLoadingStep, loaderScreen)

 protected:
  Task<> LoadStepInternal() override;

 private:
  // Must be set before the step runs.
  Ref<LoaderScreen> loaderScreen;
};

class HideLoaderScreenLoadingStep : public GameLoadingStep {
 public:
  REFLECT(HideLoaderScreenLoadingStep, loaderScreen)

 protected:
  Task<> LoadStepInternal() override;

 private:
  Ref<LoaderScreen> loaderScreen;
};

// Loads the game's scene beside the one that is there.
class GameSceneLoadingStep : public GameLoadingStep {
 public:
  REFLECT(GameSceneLoadingStep, _sceneName)

 protected:
  Task<> LoadStepInternal() override;

 private:
  // The bare name, without folder or extension, as LoadStepInternal adds both.
  std::string _sceneName;
};

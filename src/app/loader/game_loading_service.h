#pragma once
#include "app/loader/loading_step_group.h"

// Runs the groups of loading steps in order and tells how far it has come.
class GameLoadingService {
 public:
  static inline bool FirstLaunch = false;  // nothing has ever been loaded to the end before

  explicit GameLoadingService(std::vector<LoadingStepGroup*> groups, int maxMillisecondsPerFrame = 1000);

  // Throws when a required step fails; a second try takes up what is missing.
  Task<> LoadGame(std::function<void(float)> loadingProgress, std::function<void(const std::string&)> loadingStep);

  static void Log(const std::string& message);

 private:
  void OnStepLoaded(const GameLoadingStep& step);

  const std::vector<LoadingStepGroup*> groups_;
  const int maxMillisecondsPerFrame_;
  float loadingWeight_ = 0, currentLoading_ = 0;
  std::function<void(float)> loadingProgressChanged_;
  std::function<void(const std::string&)> stepLoaded_;
};

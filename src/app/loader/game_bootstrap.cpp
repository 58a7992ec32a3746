/*
 * Drives the start from the bootstrap scene: tries to load, shows the failure view, waits for the
 * retry and tries again until it succeeds. Progress and step names go to the subscriber found in
 * Construct.
 */
#include "app/loader/game_bootstrap.h"

#include "app/loader/game_loading_service.h"
#include "app/loader/loadings_manager.h"
#include "engine/log.h"
#include "engine/platform/application.h"
#include "engine/scene/node.h"
#include "engine/scene/services.h"
#include "engine/time/waits.h"

template struct Registered<GameBootstrap>;

void GameBootstrap::Construct(Services& services) {
  progressSubscriber_ = &services.Get<IOnLoadProgressSubscriber>();
  // Find may leave this null, so each use checks it first.
  application_ = services.Find<Application>();
}

Task<> GameBootstrap::Load() {
  co_await NextFrame();
  while (!co_await TryLoading()) {
    // Set before the wait, so that quitting on the failure view ends the program with 1.
    if (application_) application_->exitCode = 1;  // unless the player tries again with success
    loaderScreen->ShowFailure();
    co_await Next(loaderScreen->retried);
    loaderScreen->Show();
  }
  if (application_) application_->exitCode = 0;
  ApplicationLoaded.Raise();
}

// Each try builds a new GameLoadingService, but the steps keep their state, so those already
// loaded need not run again. Exceptions become false here and never reach Load.
Task<bool> GameBootstrap::TryLoading() {
  GameLoadingService loading(GetNode().GetAllInChildren<LoadingStepGroup>());
  try {
    co_await loading.LoadGame([this](float progress) { progressSubscriber_->OnLoadProgress(progress, this); },
                              [this](const std::string& step) { progressSubscriber_->OnLoadStep(step); });
    co_return true;
  } catch (const std::exception& e) {
    LogError("The start has failed: {}", e.what());
    co_return false;
  }
}

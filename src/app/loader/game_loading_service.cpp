/*
 * Runs the step groups in order, awaiting the ordinary ones and leaving the forgotten ones to the
 * background. Progress is the weight of finished steps divided by the total that the constructor
 * adds up, and one frame-time cap is shared by all groups.
 */
#include "app/loader/game_loading_service.h"

#include "engine/log.h"
#include "engine/platform/preferences.h"
#include "engine/scene/node.h"
#include "engine/time/waits.h"

namespace {
constexpr auto kPrefsFirstLaunch = "flaunch";
}

GameLoadingService::GameLoadingService(std::vector<LoadingStepGroup*> groups, int maxMillisecondsPerFrame)
    : groups_(std::move(groups)), maxMillisecondsPerFrame_(maxMillisecondsPerFrame) {
  // Forgotten groups are left out of the total because they report only names. With weights 10 and
  // 30, the first finished step gives 10 / 40 = 0.25.
  int weight = 0;
  for (const auto* group : groups_)
    if (!group->isGroupForgotten)
      for (const auto* step : group->LoadingSteps()) weight += step->StepWeight;
  loadingWeight_ = static_cast<float>(weight);
}

Task<> GameLoadingService::LoadGame(std::function<void(float)> loadingProgress,
                                    std::function<void(const std::string&)> loadingStep) {
  loadingProgressChanged_ = std::move(loadingProgress);
  stepLoaded_ = std::move(loadingStep);
  currentLoading_ = 0;
  const auto cap = std::make_shared<FrameTimeCap>(maxMillisecondsPerFrame_);
  FirstLaunch = !Preferences::Main().Has(kPrefsFirstLaunch);
  for (auto* group : groups_) {
    // The callback takes a copy of stepLoaded_ and not this, since background steps may finish
    // after the service is gone.
    if (group->isGroupForgotten)
      group->LoadInBackground([loaded = stepLoaded_](GameLoadingStep& step) { loaded(step.GetNode().name); }, cap);
    else
      co_await group->Load([this](GameLoadingStep& step) { OnStepLoaded(step); }, cap);
    co_await cap->WaitIfNecessary();
  }
  co_await Delay(0.001);
  // Reached only when no awaited group has thrown, so a failed first start still counts as the
  // first next time.
  if (FirstLaunch) {
    Preferences::Main().SetInt(kPrefsFirstLaunch, 1);
    Preferences::Main().Flush();
  }
  co_await NextFrame();
}

void GameLoadingService::OnStepLoaded(const GameLoadingStep& step) {
  currentLoading_ += static_cast<float>(step.StepWeight);
  // A total of zero would divide by zero, so progress is then reported as complete.
  const float progress = loadingWeight_ > 0 ? currentLoading_ / loadingWeight_ : 1;
  loadingProgressChanged_(progress);
  stepLoaded_(step.GetNode().name);
  Log(fmt::format("Game loading progress : {}", progress));
}

void GameLoadingService::Log(const std::string& message) { LogInfo("<b><color=green>{}</color></b>", message); }

/*
 * Runs the steps found on the node's direct children, in child order, and reports each one through
 * the callback once it has finished.
 */
#include "app/loader/loading_step_group.h"

#include "engine/scene/node.h"
#include "engine/time/waits.h"

template struct Registered<LoadingStepGroup>;

std::vector<GameLoadingStep*> LoadingStepGroup::LoadingSteps() const {
  std::vector<GameLoadingStep*> steps;
  for (const Node& child : GetNode().Children())
    if (auto* step = child.Get<GameLoadingStep>()) steps.push_back(step);
  return steps;
}

Task<> LoadingStepGroup::LoadStep(Ref<GameLoadingStep> step, StepCallback onStepLoaded) {
  co_await step->LoadStep();
  onStepLoaded(*step);
}

Task<> LoadingStepGroup::Load(StepCallback onStepLoaded, std::shared_ptr<FrameTimeCap> frameTimeCap) {
  std::vector<Task<>> running;
  for (GameLoadingStep* step : LoadingSteps()) {
    running.push_back(LoadStep(step, onStepLoaded));
    // Sync holds the loop until this step is done; Async goes on to create the next, so callbacks
    // may come out of child order.
    if (stepsLoadingPolicy == LoadingPolicy::Sync) co_await running.back();
    co_await frameTimeCap->WaitIfNecessary();
  }
  co_await All(std::move(running));
}

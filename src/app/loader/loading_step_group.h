#pragma once
#include "app/loader/game_loading_step.h"
#include "core/scheduling/frame_time_cap.h"

ENUM(LoadingPolicy, Async = 0, Sync = 2)

// Steps that belong together: those on the children of its node, in order, one after another or all at once.
class LoadingStepGroup : public Component {
 public:
  REFLECT(LoadingStepGroup, isGroupForgotten, stepsLoadingPolicy)
  using StepCallback = std::function<void(GameLoadingStep&)>;

  bool isGroupForgotten = false;  // the start doesn't wait for it
  LoadingPolicy stepsLoadingPolicy = LoadingPolicy::Sync;

  std::vector<GameLoadingStep*> LoadingSteps() const;
  Task<> Load(StepCallback onStepLoaded, std::shared_ptr<FrameTimeCap> frameTimeCap);
  void LoadInBackground(StepCallback onStepLoaded, std::shared_ptr<FrameTimeCap> frameTimeCap) {
    Start(Load(std::move(onStepLoaded), std::move(frameTimeCap)));
  }

 private:
  static Task<> LoadStep(Ref<GameLoadingStep> step, StepCallback onStepLoaded);
};

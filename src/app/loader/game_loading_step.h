#pragma once
#include "engine/scene/node.h"

// One piece of the start-up, authored in the bootstrap scene. A step that fails or dawdles leaves a line
// in the log and the start goes on without it; only a required one stops it.
class GameLoadingStep : public Component {
 public:
  REFLECT(GameLoadingStep, StepWeight, timeLimit, isRequired, (_onCompleteStep, .optional = true))
  int StepWeight = 0;  // its share of the progress

  // Does the work, unless that has been done before and is not for each time. Throws when a required step has failed.
  Task<> LoadStep();

 protected:
  virtual Task<> LoadStepInternal() = 0;
  virtual bool RunsEachTime() const { return false; }

 private:
  enum class State { Waiting, Running, Loaded, Failed };
  Task<> Run();

  float timeLimit = 0;  // real seconds that the start waits for it; 0: as long as it takes
  bool isRequired = false;
  Ref<GameLoadingStep> _onCompleteStep;  // follows its work, without being waited for
  State state_ = State::Waiting;
};

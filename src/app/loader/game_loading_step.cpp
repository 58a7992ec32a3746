/*
 * Runs one loading step apart from whoever waits for it. LoadStep starts the work and waits for
 * its end or the time limit, while Run records the outcome in state_, which links the two.
 */
#include "app/loader/game_loading_step.h"

#include "app/loader/game_loading_service.h"
#include "engine/log.h"
#include "engine/time/waits.h"

Task<> GameLoadingStep::LoadStep() {
  const char* name = GetType().name;
  // A step that is still running is not started twice; a second caller just waits for it, with a
  // time limit of its own.
  if (state_ == State::Waiting || state_ == State::Failed || (state_ == State::Loaded && RunsEachTime())) {
    state_ = State::Running;
    Start(Run());  // lives on when nobody waits for it any more
  }
  const double due = Clock::Main().RealNow() + timeLimit;
  co_await Until([&] { return state_ != State::Running || (timeLimit > 0 && Clock::Main().RealNow() >= due); });
  if (state_ == State::Running) LogWarning("{} takes longer than {} s: the start goes on without it", name, timeLimit);
  // A step that ran out of time is still Running, so even a required one does not throw here.
  if (state_ == State::Failed && isRequired) throw std::runtime_error(fmt::format("{} has failed", name));
}

Task<> GameLoadingStep::Run() {
  const double start = Clock::Main().RealNow();
  try {
    co_await LoadStepInternal();
  } catch (const std::exception& e) {
    LogError("{} failed: {}", GetType().name, e.what());
    state_ = State::Failed;
    co_return;
  }
  GameLoadingService::Log(fmt::format("{} successfully loaded", GetType().name));
  GameLoadingService::Log(fmt::format("{} Step loading time : {:.0f}", GetType().name,
                                      std::floor((Clock::Main().RealNow() - start) * 1000)));
  state_ = State::Loaded;
  // The follower starts only after success, and its own failure cannot change this step's state.
  if (_onCompleteStep) Start(_onCompleteStep->LoadStep());
}

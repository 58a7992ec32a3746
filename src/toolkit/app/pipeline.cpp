/*
 * Runs a pipeline's steps in order, and whole pipelines one behind the other. Execute prepares the
 * steps before the first one runs, then takes them off the queue; an error in a step is logged,
 * kept and turned into a failed status, so later steps still get their turn if their run case
 * allows it. The executor's single Run loop awaits pipelines until none waits.
 */
#include "toolkit/app/pipeline.h"

#include "engine/log.h"

void PipelineBase::Fail(const std::exception_ptr& error) {
  LogError("{}", MessageOf(error));
  RegisterError(error);
}

Task<PipelineStatus> PipelineBase::Execute() {
  if (status_ >= PipelineStatus::Running) throw std::logic_error("The pipeline is already awaiting execution.");
  status_ = PipelineStatus::Running;
  if (!Prepare()) co_return status_ = PipelineStatus::Failed;
  while (!steps_.empty()) {
    Step step = std::move(steps_.front());
    steps_.pop_front();
    if (!IsSkipped(step) && co_await ExecuteStep(std::move(step)) == PipelineTaskStatus::Failed) hasFailedTasks_ = true;
  }
  const auto ended = hasFailedTasks_ ? PipelineStatus::Failed : PipelineStatus::Succeeded;
  // Cancellation outweighs failure: a cancelled pipeline with a failed task ends as Canceled.
  co_return status_ = isCancellationRequested_ ? PipelineStatus::Canceled : ended;
}

bool PipelineBase::Prepare() {
  try {
    // By index, since a step added here would invalidate the deque's iterators.
    for (std::size_t i = 0; i < steps_.size(); ++i) steps_[i].prepare();  // which may add more
    return true;
  } catch (...) {
    Fail(std::current_exception());
    return false;
  }
}
// After both a failure and a cancellation a step needs both flags: OnFailure alone (2) is skipped,
// Always (7) runs.
bool PipelineBase::IsSkipped(const Step& step) const {
  return (hasFailedTasks_ && !Has(step.runCase, PipelineTaskRunCase::OnFailure)) ||
         (isCancellationRequested_ && !Has(step.runCase, PipelineTaskRunCase::OnCancel));
}
Task<PipelineTaskStatus> PipelineBase::ExecuteStep(Step step) {
  try {
    co_return co_await step.execute();
  } catch (...) {
    Fail(std::current_exception());
    co_return PipelineTaskStatus::Failed;
  }
}

PipelineExecutor& PipelineExecutor::Main() {
  Tasks::Main();  // it must end later
  static PipelineExecutor executor;
  return executor;
}
void PipelineExecutor::Add(std::shared_ptr<PipelineBase> pipeline) {
  if (pipeline->status_ != PipelineStatus::None)
    throw std::logic_error("The pipeline is already added to another pipeline executor");
  pipeline->status_ = PipelineStatus::WaitingToRun;
  waiting_.push_back(std::move(pipeline));
  // The loop that already runs will reach the new pipeline by itself.
  if (std::exchange(isRunning_, true)) return;
  LogInfo("Executor: Started.");
  run_ = Run();
}
Task<> PipelineExecutor::Run() {
  while (!waiting_.empty()) {
    const auto pipeline = std::move(waiting_.front());
    waiting_.pop_front();
    try {
      co_await pipeline->Execute();
    } catch (const std::exception& e) {  // somebody started it while it waited here
      LogError("{}", e.what());
    }
  }
  LogInfo("Executor: Finished.");
  isRunning_ = false;
}

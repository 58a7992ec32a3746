#pragma once
#include <deque>

#include "core/util/errors.h"
#include "engine/reflect/enum.h"
#include "engine/time/task.h"

ENUM(PipelineStatus, None = 0, WaitingToRun = 1, Running = 2, Succeeded = 3, Failed = 4, Canceled = 5)
ENUM(PipelineTaskStatus, None = 0, Succeeded = 1, Failed = 2, Canceled = 3)
// When a task still runs after another has failed or the pipeline was cancelled. While all is well, all run.
ENUM_FLAGS(PipelineTaskRunCase, None = 0, OnSuccess = 1, OnFailure = 2, OnCancel = 4, Always = 7)

// Tasks that run one after another, once. They know their pipeline, so it has no copies.
class PipelineBase {
 public:
  PipelineBase() = default;
  virtual ~PipelineBase() = default;
  PipelineBase(const PipelineBase&) = delete;
  PipelineBase& operator=(const PipelineBase&) = delete;

  PipelineStatus Status() const { return status_; }
  bool IsCompleted() const { return status_ >= PipelineStatus::Succeeded; }
  bool HasFailedTasks() const { return hasFailedTasks_; }
  const std::vector<std::exception_ptr>& Errors() const { return errors_; }
  void RegisterError(std::exception_ptr error) { errors_.push_back(std::move(error)); }

  void Cancel() { isCancellationRequested_ = true; }  // the task that runs ends by itself
  bool IsCancellationRequested() const { return isCancellationRequested_; }

  Task<PipelineStatus> Execute();

 protected:
  struct Step {
    PipelineTaskRunCase runCase;
    std::function<void()> prepare;
    std::function<Task<PipelineTaskStatus>()> execute;
  };
  std::deque<Step> steps_;

 private:
  friend class PipelineExecutor;
  bool Prepare();
  bool IsSkipped(const Step& step) const;
  Task<PipelineTaskStatus> ExecuteStep(Step step);
  void Fail(const std::exception_ptr& error);

  PipelineStatus status_ = PipelineStatus::None;
  bool hasFailedTasks_ = false, isCancellationRequested_ = false;
  std::vector<std::exception_ptr> errors_;
};

template <class Context>
class IPipelineTask {
 public:
  virtual ~IPipelineTask() = default;
  virtual PipelineTaskRunCase RunCase() const { return PipelineTaskRunCase::None; }
  virtual void Prepare(PipelineBase&) {}  // before the first task runs
  virtual Task<PipelineTaskStatus> Execute(PipelineBase& pipeline, Context& context) = 0;
};

//   Pipeline<News> pipeline;
//   pipeline.Add(std::make_shared<ReadNews>()).Add(std::make_shared<ShowNews>());
//   co_await pipeline.Execute();
template <class Context>
class Pipeline : public PipelineBase {
 public:
  explicit Pipeline(Context context = {}) : context_(std::move(context)) {}
  Context& GetContext() { return context_; }

  Pipeline& Add(std::shared_ptr<IPipelineTask<Context>> task) {
    steps_.push_back({task->RunCase(), [this, task] { task->Prepare(*this); },
                      [this, task] { return task->Execute(*this, context_); }});
    return *this;
  }

 private:
  Context context_;
};

// Runs pipelines one at a time, in the order in which they came.
class PipelineExecutor {
 public:
  static PipelineExecutor& Main();
  void Add(std::shared_ptr<PipelineBase> pipeline);  // throws std::logic_error when it was added or run before
  bool IsRunning() const { return isRunning_; }

 private:
  Task<> Run();
  std::deque<std::shared_ptr<PipelineBase>> waiting_;
  std::optional<Task<>> run_;
  bool isRunning_ = false;
};

/*
 * Resumes waiting coroutines one at a time and decides when their frames die. A Wait stands by
 * pointer in polled_ or ready_; Run moves the polled ones that are over into ready_, and
 * ResumeReady resumes them. Owned frames stay until they finish or Cancel drops them. Only the
 * posted work is guarded by the mutex.
 */
#include "engine/time/task.h"

#include "engine/log.h"
#include "engine/time/clock.h"

Tasks& Tasks::Main() {
  static Tasks tasks;
  return tasks;
}

CoroutineFrame::~CoroutineFrame() {
  if (handle_) Tasks::Main().Bury(handle_);
}
void Tasks::Bury(std::coroutine_handle<> handle) {
  if (resuming_) {
    buried_.push_back(handle);  // it may be the caller of whoever drops it
  } else {
    handle.destroy();
  }
}

Wait::~Wait() {
  if (!queued_) return;
  // Nulled, not erased: Run and ResumeReady may be walking these queues by index.
  std::ranges::replace(Tasks::Main().polled_, this, nullptr);
  std::ranges::replace(Tasks::Main().ready_, this, nullptr);
}
void Wait::Queue(std::vector<Wait*>& queue) {
  queued_ = true;
  queue.push_back(this);
}
void Wait::Poll(std::coroutine_handle<> handle) {
  handle_ = handle;
  since_ = Clock::Main().Frame();
  Queue(Tasks::Main().polled_);
}
void Wait::Ready() { Queue(Tasks::Main().ready_); }

void Tasks::Post(std::function<void()> work) {
  const std::lock_guard lock(mutex_);
  posted_.push_back(std::move(work));
}
void Tasks::RunPosted() {
  std::vector<std::function<void()>> work;
  {
    const std::lock_guard lock(mutex_);
    // Taken out under the lock but run without it, so a call may Post again; that work waits for
    // the next RunPosted.
    work.swap(posted_);
  }
  for (auto& call : work) {
    try {
      call();
    } catch (const std::exception& e) {
      LogException("posted work failed: {}", e.what());
    }
  }
}

// Index loops: a resumed task may start others and end any.
void Tasks::Run() {
  ResumeReady();
  for (std::size_t i = 0, end = polled_.size(); i < end; ++i) {
    Wait* wait = polled_[i];
    // A wait begun in frame 10 is first asked in frame 11.
    if (!wait || wait->since_ == Clock::Main().Frame() || !wait->IsOver()) continue;
    // queued_ stays true, as the wait only changes queues and its destructor must still find it.
    polled_[i] = nullptr;
    ready_.push_back(wait);
    ResumeReady();
  }
  std::erase(polled_, nullptr);
  ReapFinished();
}
void Tasks::ResumeReady() {
  for (std::size_t i = 0; i < ready_.size(); ++i) {
    Wait* wait = std::exchange(ready_[i], nullptr);
    if (!wait) continue;
    // Done before the resume, after which the wait may no longer exist.
    wait->queued_ = false;
    resuming_ = true;
    wait->handle_.resume();
    resuming_ = false;
    // resuming_ is already false, so frames held by a dying frame are destroyed at once instead of
    // joining buried_.
    while (!buried_.empty()) {
      const auto handle = buried_.back();
      buried_.pop_back();
      handle.destroy();
    }
  }
  ready_.clear();
}

void Tasks::Own(CoroutineFrame frame, ObjectId owner, bool whileEnabled, std::source_location where) {
  owned_.push_back({std::move(frame), owner, whileEnabled, where});
}
void Tasks::Cancel(ObjectId owner, bool onlyWhileEnabled) {
  const auto gone = std::stable_partition(owned_.begin(), owned_.end(), [&](const OwnedTask& task) {
    return task.owner != owner || (onlyWhileEnabled && !task.whileEnabled);
  });
  // The frames go last: their destructors may come back here.
  std::vector<OwnedTask> dropped(std::make_move_iterator(gone), std::make_move_iterator(owned_.end()));
  owned_.erase(gone, owned_.end());
}
void Tasks::ReapFinished() {
  std::vector<OwnedTask> finished;
  for (auto& task : owned_)
    if (task.frame->done) finished.push_back(std::move(task));
  // A task moved to finished has an empty frame, which is how it is recognised here.
  std::erase_if(owned_, [](const OwnedTask& task) { return !task.frame; });
  for (const auto& task : finished) {
    try {
      if (task.frame->error) std::rethrow_exception(task.frame->error);
    } catch (const std::exception& e) {
      LogException("the task started at {}:{} failed: {}", task.where.file_name(), task.where.line(), e.what());
    } catch (...) {
      LogException("the task started at {}:{} failed", task.where.file_name(), task.where.line());
    }
  }
}

void Detach(Task<> task, std::source_location where) { Tasks::Main().Own(std::move(task).Release(), {}, false, where); }

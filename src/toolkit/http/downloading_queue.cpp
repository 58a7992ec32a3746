/*
 * Runs downloads one by one: Download queues an entry and waits for its completion, while a single
 * Run task fetches the front one until the queue is empty.
 */
#include "toolkit/http/downloading_queue.h"

#include "toolkit/http/http_policies.h"

Task<DownloadFileResponse> DownloadingQueue::Download(DownloadFileRequest request) {
  if (request.path.empty()) throw std::invalid_argument("a download needs a file to write");
  const auto done = waiting_.emplace_back(Entry{std::move(request), {}}).done;
  // With more than one, Run is at work already and will get to this one.
  if (waiting_.size() == 1) run_ = Run();
  co_return co_await done;
}
void DownloadingQueue::Stop() {
  run_.reset();
  // The queue is emptied before anyone is told, so a Download made in answer starts a new run.
  for (const Entry& entry : std::exchange(waiting_, {})) entry.done.Set({.isCancelled = true});
}

Task<> DownloadingQueue::Run() {
  while (!waiting_.empty()) {
    auto response = co_await Fetch(waiting_.front().request);
    // Told before it is popped: while the entry is there, a new Download won't replace run_.
    waiting_.front().done.Set(std::move(response));
    waiting_.pop_front();
  }
}
Task<DownloadFileResponse> DownloadingQueue::Fetch(DownloadFileRequest request) const {
  HttpRequest sent{.url = request.url, .outputPath = request.path};
  sent.IfNoneMatch(request.etag);
  const auto response = co_await Repeated([client = client_, sent] { return client->Send(sent); })();
  const bool isKnown = response.status == HttpResponseCode::Ok || response.status == HttpResponseCode::NotModified;
  co_return DownloadFileResponse{
      .status = response.status, .etag = isKnown ? ETagOf(response) : "", .error = response.error};
}

#pragma once
#include <deque>

#include "engine/time/waits.h"
#include "toolkit/http/http_client.h"

struct DownloadFileRequest {
  std::string url;
  Files::Path path;  // only a new file touches it; never empty
  std::string etag;  // of the copy that is there already
};
struct DownloadFileResponse {
  int status = 0;  // 200: a new file; 304: the copy is still good
  std::string etag;
  bool isCancelled = false;
  std::string error;  // why there is no whole answer
};

// Fetches files one after another, each a second time when the server was busy.
class DownloadingQueue {
 public:
  explicit DownloadingQueue(std::shared_ptr<const HttpClient> client) : client_(std::move(client)) {}
  ~DownloadingQueue() { Stop(); }
  DownloadingQueue(const DownloadingQueue&) = delete;
  DownloadingQueue& operator=(const DownloadingQueue&) = delete;

  Task<DownloadFileResponse> Download(DownloadFileRequest request);  // it is fetched even if nobody waits any more
  void Stop();                                                       // whoever waits is told "cancelled"
  bool InProgress() const { return !waiting_.empty(); }

 private:
  struct Entry {
    DownloadFileRequest request;
    Completion<DownloadFileResponse> done;
  };
  Task<> Run();
  Task<DownloadFileResponse> Fetch(DownloadFileRequest request) const;

  std::shared_ptr<const HttpClient> client_;
  std::deque<Entry> waiting_;  // the first one is on its way
  std::optional<Task<>> run_;
};

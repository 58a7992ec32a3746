/*
 * Carries web requests on one background thread with curl's multi interface. Fetch queues a
 * Transfer with Web and suspends; the thread starts it, feeds its headers and body into a
 * WebResponse or a file, and sets its Completion at the end, which resumes Fetch. The queue under
 * the mutex, the flag for cancelling and curl's wake-up are how other threads reach the web
 * thread. Leaving Fetch in any way cancels its transfer.
 */
#include "engine/platform/web.h"

#include <curl/curl.h>
#include <glib.h>
#include <strings.h>
#include <unistd.h>

#include "engine/time/waits.h"

// A map ordered by this takes "Content-Type" and "content-type" for the same key.
bool IgnoreCase::operator()(const std::string& a, const std::string& b) const {
  return strcasecmp(a.c_str(), b.c_str()) < 0;
}

namespace {
constexpr const char* kProtocols = "http,https";
constexpr long kMostRedirects = 10, kConnectSeconds = 30;

// All transfers at once. Cancelling one needs it even after the web thread's end.
using Multi = std::shared_ptr<CURLM>;

// The body of an answer on its way to the disk. It lies beside the file until it is whole.
class FileBody {
 public:
  // Failing to make the folder isn't reported here: the file then doesn't open, and Write and Keep
  // return false.
  explicit FileBody(Files::Path file) : file_(std::move(file)), part_(file_.string() + ".part") {
    std::error_code error;
    std::filesystem::create_directories(file_.parent_path(), error);
    out_ = {std::fopen(part_.c_str(), "wb"), &std::fclose};
  }
  // After Keep the part has been renamed and there is nothing to remove; in other cases this
  // clears away the unfinished one.
  ~FileBody() {
    std::error_code error;
    std::filesystem::remove(part_, error);
  }
  FileBody(const FileBody&) = delete;
  FileBody& operator=(const FileBody&) = delete;
  bool Write(std::string_view data) const {
    return out_ && std::fwrite(data.data(), 1, data.size(), out_.get()) == data.size();
  }
  // The order matters: stdio's buffer goes to the system, then to the disk, and only then does the
  // name change, replacing an older file in one step. Renaming earlier could leave a torn file
  // under the final name after a crash.
  bool Keep() {
    std::error_code error;
    if (!out_ || std::fflush(out_.get()) != 0 || fsync(fileno(out_.get())) != 0) return false;
    std::filesystem::rename(part_, file_, error);
    return !error;
  }

 private:
  Files::Path file_, part_;
  std::unique_ptr<std::FILE, int (*)(std::FILE*)> out_{nullptr, &std::fclose};
};

// One request on its way. The web thread alone touches it, but for Cancel.
class Transfer {
 public:
  Transfer(WebRequest request, Multi multi) : request_(std::move(request)), multi_(std::move(multi)) {}
  // The handle must have left the multi handle by now, which Run and End see to. One that was
  // never begun is null here, which curl accepts. The headers go last, as the handle refers to
  // them.
  ~Transfer() {
    curl_easy_cleanup(curl_);
    curl_slist_free_all(headers_);
  }
  Transfer(const Transfer&) = delete;
  Transfer& operator=(const Transfer&) = delete;

  // Runs on the web thread. Curl keeps pointers to the body, the header list, the error buffer and
  // this object, so a Transfer may not move while it is under way.
  CURL* Begin() {
    curl_ = curl_easy_init();
    Set(CURLOPT_URL, request_.url.c_str());
    Set(CURLOPT_PROTOCOLS_STR, kProtocols);
    Set(CURLOPT_REDIR_PROTOCOLS_STR, kProtocols);
    Set(CURLOPT_FOLLOWLOCATION, 1L);
    Set(CURLOPT_MAXREDIRS, kMostRedirects);
    Set(CURLOPT_CONNECTTIMEOUT, kConnectSeconds);
    // Seconds become milliseconds: 2.5 gives 2500. Curl takes 0 for no limit.
    Set(CURLOPT_TIMEOUT_MS, std::lround(request_.timeout * 1000));
    Set(CURLOPT_ACCEPT_ENCODING, "");
    // Keeps curl from using signals for its timeouts, which doesn't go with several threads.
    Set(CURLOPT_NOSIGNAL, 1L);
    Set(CURLOPT_QUICK_EXIT, 1L);  // a slow name look-up must not hold up the end of the program
    Set(CURLOPT_ERRORBUFFER, problem_.data());
    if (request_.body) {
      // With the size given, the body may contain zero bytes.
      Set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request_.body->size()));
      Set(CURLOPT_POSTFIELDS, request_.body->data());
      // A Content-Type among the caller's headers stays.
      request_.headers.try_emplace("Content-Type", request_.contentType);
      headers_ = curl_slist_append(headers_, "Expect:");  // none: it would only cost time
      Set(CURLOPT_FRESH_CONNECT, 1L);  // when one that was kept closes without an answer, it would be sent again
    }
    // Curl reads "Name:" without a value as an order to leave that header out; "Name;" sends it
    // empty.
    for (const auto& [name, value] : request_.headers)
      headers_ = curl_slist_append(headers_, (name + (value.empty() ? ";" : ": ") + value).c_str());
    Set(CURLOPT_HTTPHEADER, headers_);
    Set(CURLOPT_HEADERDATA, this);
    // The plus turns the lambda into a plain function pointer, which a variadic call like
    // curl_easy_setopt needs.
    Set(
        CURLOPT_HEADERFUNCTION, +[](const char* data, std::size_t size, std::size_t count, Transfer* self) {
          self->TakeHeader({data, size * count});
          return size * count;
        });
    Set(CURLOPT_WRITEDATA, this);
    // Returning less than was offered makes curl break off the transfer. TakeBody has set the
    // error by then, and Finish keeps it rather than curl's own.
    Set(
        CURLOPT_WRITEFUNCTION, +[](const char* data, std::size_t size, std::size_t count, Transfer* self) {
          return self->TakeBody({data, size * count}) ? size * count : 0;
        });
    return curl_;
  }

  void Finish(CURLcode result) {
    response_.status = Status();
    if (result != CURLE_OK && response_.error.empty())
      response_.error = problem_[0] ? problem_.data() : curl_easy_strerror(result);
    // An answer without a body never reached TakeBody; FileToFill then creates the file here, and
    // an empty one is kept.
    if (response_.IsOk() && !request_.file.empty() && !FileToFill().Keep()) response_.error = kCantWrite;
    // Removes a leftover part before the waiting side is told.
    file_.reset();
    done.Set(std::move(response_));
  }

  CURL* Handle() const { return curl_; }
  // Called from other threads, so it just sets the flag and wakes the web thread, which takes the
  // handle out itself.
  void Cancel() {
    isCancelled_ = true;
    curl_multi_wakeup(multi_.get());
  }
  bool IsCancelled() const { return isCancelled_; }
  const Completion<WebResponse> done;

 private:
  template <class T>
  void Set(CURLoption option, T value) {
    curl_easy_setopt(curl_, option, value);
  }
  int Status() const {
    long status = 0;
    curl_easy_getinfo(curl_, CURLINFO_RESPONSE_CODE, &status);
    return static_cast<int>(status);
  }
  // Opened at the first need, so a failed request leaves nothing beside the file.
  FileBody& FileToFill() { return file_ ? *file_ : file_.emplace(request_.file); }
  void TakeHeader(std::string_view line) {
    if (line.starts_with("HTTP/")) response_.headers.clear();  // the answer after a redirect
    const auto colon = line.find(':');
    if (colon == line.npos) return;
    const auto trimmed = [](std::string_view text) {
      const auto first = text.find_first_not_of(" \t\r\n");
      if (first == text.npos) return std::string();
      return std::string(text.substr(first, text.find_last_not_of(" \t\r\n") - first + 1));
    };
    // Split at the first colon, so a value may have more of them. Of a repeated header the last
    // one stays.
    response_.headers.insert_or_assign(trimmed(line.substr(0, colon)), trimmed(line.substr(colon + 1)));
  }
  bool TakeBody(std::string_view data) {
    // An error page goes to memory even when a file was asked for, and so can't replace the file.
    if (!request_.file.empty() && Status() / 100 == 2) {
      if (FileToFill().Write(data)) return true;
      response_.error = kCantWrite;
      return false;
    }
    // Checked before appending: with a limit of 10 and 8 bytes held, 2 more fit and 3 are refused.
    // Bodies written to a file don't pass here.
    if (response_.body.size() + data.size() > request_.sizeLimit) {
      response_.error = "the answer is too large";
      response_.body.clear();
      return false;
    }
    response_.body += data;
    return true;
  }

  static constexpr const char* kCantWrite = "the file can't be written";
  WebRequest request_;
  Multi multi_;
  WebResponse response_;
  std::optional<FileBody> file_;
  std::atomic<bool> isCancelled_ = false;
  CURL* curl_ = nullptr;
  curl_slist* headers_ = nullptr;
  // Zeroed, so that Finish can tell by the first character whether curl wrote a message.
  std::array<char, CURL_ERROR_SIZE> problem_{};
};
using TransferPtr = std::shared_ptr<Transfer>;

// The thread behind all requests; it keeps connections open for the next.
class Web {
 public:
  static Web& Main() {
    static Web web;
    return web;
  }
  TransferPtr Begin(WebRequest request) {
    auto transfer = std::make_shared<Transfer>(std::move(request), multi_);
    const std::lock_guard lock(mutex_);
    added_.push_back(transfer);
    curl_multi_wakeup(multi_.get());
    return transfer;
  }

 private:
  Web() {
    curl_global_init(CURL_GLOBAL_DEFAULT);
    multi_ = {curl_multi_init(), &curl_multi_cleanup};
    Tasks::Main();  // answers go there: it must end later
    // Started last, since Run uses multi_ at once.
    thread_ = std::jthread([this](const std::stop_token& stop) { Run(stop); });
  }
  ~Web() {
    thread_.request_stop();
    // Without the wake-up, the join could wait for the rest of the poll, up to a second.
    curl_multi_wakeup(multi_.get());
    thread_.join();
  }

  // Each round starts what was queued, moves data without blocking, finishes what is done, drops
  // what was cancelled and sleeps until a socket or a wake-up calls.
  void Run(const std::stop_token& stop) {
    while (!stop.stop_requested()) {
      BeginAdded();
      int running = 0, left = 0;
      curl_multi_perform(multi_.get(), &running);
      while (const CURLMsg* message = curl_multi_info_read(multi_.get(), &left))
        if (message->msg == CURLMSG_DONE) End(message->easy_handle, message->data.result);
      // A cancelled transfer goes without Finish, so its Completion is never set. One that was
      // done in the same round has been finished above.
      std::erase_if(transfers_, [&](const TransferPtr& t) {
        if (!t->IsCancelled()) return false;
        curl_multi_remove_handle(multi_.get(), t->Handle());
        return true;
      });
      constexpr int kLongest = 1000;  // milliseconds
      curl_multi_poll(multi_.get(), nullptr, 0, kLongest, nullptr);
    }
    // Handles must leave the multi handle before their Transfers clean them up. These too end
    // without an answer.
    for (const auto& transfer : transfers_) curl_multi_remove_handle(multi_.get(), transfer->Handle());
    transfers_.clear();
  }
  void BeginAdded() {
    std::vector<TransferPtr> added;
    {
      const std::lock_guard lock(mutex_);
      // The swap keeps the lock short: curl's set-up runs without it, and Begin on other threads
      // needn't wait.
      added.swap(added_);
    }
    for (auto& transfer : added) {
      curl_multi_add_handle(multi_.get(), transfer->Begin());
      transfers_.push_back(std::move(transfer));
    }
  }
  void End(CURL* handle, CURLcode result) {
    curl_multi_remove_handle(multi_.get(), handle);
    // Always found, as BeginAdded lists each handle it adds. The entry is erased after Finish
    // because it may be the last owner.
    const auto found = std::ranges::find(transfers_, handle, &Transfer::Handle);
    (*found)->Finish(result);
    transfers_.erase(found);
  }

  Multi multi_;
  std::mutex mutex_;
  // The list that both sides touch, under mutex_.
  std::vector<TransferPtr> added_;
  std::vector<TransferPtr> transfers_;  // the thread's own
  std::jthread thread_;
};

// Lives in Fetch's coroutine frame, so destroying a waiting Fetch stops its transfer. After a
// normal end the flag has no transfer left to drop.
struct CancelAtExit {
  TransferPtr transfer;
  ~CancelAtExit() { transfer->Cancel(); }
};
}  // namespace

std::string WebResponse::Problem() const { return error.empty() ? fmt::format("status {}", status) : error; }

Task<WebResponse> Fetch(WebRequest request) {
  // A line break in a name or value would end the header and begin another, so such a request is
  // refused before it is queued.
  const auto isBroken = [](const std::string& text) { return text.find_first_of("\r\n") != text.npos; };
  for (const auto& [name, value] : request.headers)
    if (isBroken(name) || isBroken(value)) co_return WebResponse{.error = "a header has a line break"};
  const CancelAtExit guard{Web::Main().Begin(std::move(request))};
  co_return co_await guard.transfer->done;
}

// Escapes byte by byte all but letters, digits and - . _ ~, so "a b&c" becomes "a%20b%26c". It
// suits a single part of an address, not a whole one, whose slashes would be escaped too.
std::string EscapedForAddress(const std::string& text) {
  const std::unique_ptr<char, decltype(&g_free)> escaped(
      g_uri_escape_bytes(reinterpret_cast<const guchar*>(text.data()), text.size(), nullptr), &g_free);
  return escaped.get();
}

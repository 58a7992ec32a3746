/*
 * Plays a JSON web service for a test: it records each HTTP request, then replies with what the
 * test's function returns, or misbehaves if a mood is set for that call. HttpServer runs Serve on
 * a thread per connection, so one mutex guards the records and moods shared with the test's
 * thread.
 */
#pragma once
#include <mutex>
#include <nlohmann/json.hpp>

#include "tests/support/http_server.h"

// A service with JSON calls on loopback. It remembers what it was asked, and may be out of sorts.
class ApiPeer {
 public:
  enum class Mood { Answers, Fails, Babbles, KeepsSilent };
  using Json = nlohmann::json;
  using Answer = std::function<Json(const std::string& call, const Json& body)>;  // "GET /path?query"; null: 400
  struct Request {
    std::string call, head, body;
  };

  explicit ApiPeer(Answer answer) : answer_(std::move(answer)) {}
  void SetMood(const std::string& path, Mood mood) {  // of the calls in which that stands
    const std::lock_guard lock(mutex_);
    // Replaces the whole map, so a mood set earlier for another path ends here.
    moods_ = {{path, mood}};
  }
  std::vector<Request> Requests() {
    const std::lock_guard lock(mutex_);
    return requests_;
  }
  std::size_t Count(const std::string& path) {
    const auto all = Requests();
    return static_cast<std::size_t>(
        std::ranges::count_if(all, [&](const Request& r) { return r.call.find(path) != std::string::npos; }));
  }
  std::string Url() const { return server_.url; }

 private:
  void Serve(const HttpServer::Connection& connection) {
    const auto& text = connection.request;
    const auto headEnd = text.find("\r\n\r\n");
    // "POST /a?b=1 HTTP/1.1" gives the call "POST /a?b=1"; the body starts 4 characters after the
    // start of the blank line's "\r\n\r\n".
    const Request request{text.substr(0, text.find(" HTTP/")), text.substr(0, headEnd), text.substr(headEnd + 4)};
    auto mood = Mood::Answers;
    std::string answer;
    {
      const std::lock_guard lock(mutex_);
      requests_.push_back(request);
      for (const auto& [path, of] : moods_)
        if (request.call.find(path) != std::string::npos) mood = of;
      // answer_ runs under the lock, so it must not call Requests, Count or SetMood. A body that
      // isn't JSON reaches it as a discarded value, without an exception.
      if (mood == Mood::Answers) answer = Reply(answer_(request.call, Json::parse(request.body, nullptr, false)));
    }
    // Waits outside the lock, or one silent call would block all others.
    if (mood == Mood::KeepsSilent) return connection.WaitUntilClosed();
    if (mood == Mood::Fails) answer = "HTTP/1.1 500 Oops\r\nContent-Length: 2\r\nConnection: close\r\n\r\n{}";
    if (mood == Mood::Babbles) answer = HttpServer::Ok("<html>Welcome to the hotel's network!");
    connection.Send(answer);
  }
  static std::string Reply(const Json& json) {
    if (!json.is_null()) return HttpServer::Ok(json.dump());
    return "HTTP/1.1 400 No\r\nContent-Length: 2\r\nConnection: close\r\n\r\n{}";
  }

  std::mutex mutex_;
  Answer answer_;
  std::map<std::string, Mood> moods_;
  std::vector<Request> requests_;
  // Declared last, so it is destroyed first and joins its threads while the members they use still
  // exist.
  HttpServer server_{[this](const auto& connection) { Serve(connection); }};
};

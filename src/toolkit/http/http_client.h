#pragma once
#include <functional>

#include "engine/platform/web.h"

// What a client sends. Headers of its own come before the client's.
struct HttpRequest {
  std::string url;  // "/news" at the client's endpoint, or a whole one
  std::vector<std::pair<std::string, std::string>> parameters;
  std::optional<std::string> postData;
  Files::Path outputPath;  // for a download; touched only by a whole answer of 200 to 299
  WebHeaders headers;
  bool useAuthorization = false;  // tell it to another host than the endpoint's too

  HttpRequest& IfNoneMatch(const std::string& etag);  // nothing without a tag
};

namespace HttpResponseCode {
inline constexpr int Ok = 200, NotModified = 304, BadRequest = 400;
}
// Without quotes, but for a weak one, which is kept as it came. Empty when the answer has none.
std::string ETagOf(const WebResponse& response);

//   HttpClient client("https://api.example.com");
//   client.headers["Authorization"] = "Bearer …";
//   const auto news = co_await client.Send({.url = "/news", .parameters = {{"language", "en"}}});
//
// An answer of 400 or more is an answer. None, or half of one, has status 0 and says why in `error`.
class HttpClient {
 public:
  explicit HttpClient(std::string endpoint);
  Task<WebResponse> Send(HttpRequest request) const;
  std::string UrlOf(const HttpRequest& request) const;
  WebHeaders headers;  // of every request

 private:
  std::string endpoint_;
};

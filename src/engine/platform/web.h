#pragma once
#include <map>
#include <optional>
#include <string>

#include "engine/platform/files.h"
#include "engine/time/task.h"

// HTTP and HTTPS without blocking a step:
//
//   const WebResponse response = co_await Fetch({.url = "https://…", .timeout = 7});
//   if (!response.IsOk()) …
//
// Dropping the task ends the transfer. A failure is a value, never an exception.

struct IgnoreCase {
  bool operator()(const std::string& a, const std::string& b) const;
};
using WebHeaders = std::map<std::string, std::string, IgnoreCase>;

struct WebRequest {
  std::string url;
  std::optional<std::string> body;  // with one it is a POST, without a GET
  std::string contentType = "application/json";
  WebHeaders headers;
  double timeout = 0;                // real seconds for everything; 0: as long as it takes
  std::size_t sizeLimit = 32 << 20;  // of what comes into memory
  Files::Path file;  // takes the body of an answer of 200 to 299, once it is whole; else it stays as it is
};

struct WebResponse {
  int status = 0;  // 0: no answer
  WebHeaders headers;
  std::string body;
  std::string error;  // why the answer is missing or not whole
  bool IsOk() const { return error.empty() && status >= 200 && status < 300; }
  std::string Problem() const;  // why it isn't
};

Task<WebResponse> Fetch(WebRequest request);
std::string EscapedForAddress(const std::string& text);  // one value of a query

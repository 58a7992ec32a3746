/*
 * Turns a request into a platform web request and cleans up the answer. UrlOf joins endpoint, path
 * and escaped parameters; Send adds the client's headers and keeps the authorization from other
 * hosts unless the request wants it there. IfNoneMatch puts on the quotes that ETagOf takes off,
 * so a tag can be stored bare and sent back.
 */
#include "toolkit/http/http_client.h"

#include "engine/log.h"

namespace {
constexpr const char* kAuthorization = "Authorization";

// As it is written, but for what would end it early or break the request. %XX stays.
std::string Escaped(std::string_view text) {
  std::string escaped;
  // "50% a&b" becomes "50%25%20a%26b", while "%20" stays. UTF-8 goes byte by byte: "é" gives
  // "%C3%A9".
  for (std::size_t i = 0; i < text.size(); ++i) {
    const auto byte = static_cast<unsigned char>(text[i]);
    const bool isEscape = text[i] == '%' && i + 2 < text.size() &&
                          std::isxdigit(static_cast<unsigned char>(text[i + 1])) &&
                          std::isxdigit(static_cast<unsigned char>(text[i + 2]));
    if (isEscape || (byte > ' ' && byte < 127 && std::string_view("%&#+=\"<>").find(text[i]) == std::string_view::npos))
      escaped += text[i];
    else
      escaped += fmt::format("%{:02X}", byte);
  }
  return escaped;
}
// "https://host:port"
std::string_view HostOf(std::string_view url) {
  const auto scheme = url.find("://");
  // Scheme and port stay in, so they count when two hosts are compared.
  return scheme == url.npos ? url : url.substr(0, url.find_first_of("/?#\\", scheme + 3));
}
}  // namespace

HttpRequest& HttpRequest::IfNoneMatch(const std::string& etag) {
  if (!etag.empty()) headers["If-None-Match"] = etag.find('"') == etag.npos ? '"' + etag + '"' : etag;
  return *this;
}
std::string ETagOf(const WebResponse& response) {
  const auto found = response.headers.find("ETag");
  if (found == response.headers.end()) return "";
  const auto& tag = found->second;
  // The length is checked because a lone quote is both the first and the last character.
  return tag.size() >= 2 && tag.front() == '"' && tag.back() == '"' ? tag.substr(1, tag.size() - 2) : tag;
}

HttpClient::HttpClient(std::string endpoint) : endpoint_(std::move(endpoint)) {
  while (endpoint_.ends_with('/')) endpoint_.pop_back();
}
std::string HttpClient::UrlOf(const HttpRequest& request) const {
  const auto whole = request.url.starts_with('/') ? endpoint_ + request.url : request.url;
  // Parameters go before the fragment: "/news#top" with language=en ends in
  // "/news?language=en#top".
  const auto fragment = std::min(whole.find('#'), whole.size());
  auto url = whole.substr(0, fragment);
  for (const auto& [key, value] : request.parameters)
    url += (url.find('?') == url.npos ? "?" : "&") + Escaped(key) + "=" + Escaped(value);
  return url + whole.substr(fragment);
}

Task<WebResponse> HttpClient::Send(HttpRequest request) const {
  WebRequest sent{.url = UrlOf(request), .body = std::move(request.postData), .headers = std::move(request.headers)};
  for (const auto& [name, value] : headers) {
    // Neither name sorts before the other, so they are equal but for case.
    const bool isSecret = !IgnoreCase()(name, kAuthorization) && !IgnoreCase()(kAuthorization, name);
    if (!isSecret || request.useAuthorization || HostOf(sent.url) == HostOf(endpoint_))
      sent.headers.try_emplace(name, value);
  }
  sent.file = std::move(request.outputPath);
  auto response = co_await Fetch(std::move(sent));
  if (!response.error.empty()) {
    LogError("Network exception: {}", response.error);
    // A status that came before the break must not pass for a success. Being below 400, 0 also
    // keeps Repeated from sending again.
    response.status = 0;
  }
  co_return response;
}

/*
 * Asks the server for its values and turns a sound answer into texts by key, sending the ETag of
 * the last sound answer along so that an unchanged one needn't be sent again.
 */
#include "services/remote_config/remote_config_source.h"

#include <nlohmann/json.hpp>

#include "engine/log.h"
#include "engine/platform/web.h"
#include "engine/reflect/json.h"

Task<std::optional<RemoteValues>> RemoteConfigSource::Fetch() {
  constexpr double kTimeout = 60;
  constexpr std::size_t kSizeLimit = 1 << 20;
  constexpr int kNotModified = 304;
  if (!HasAddress()) co_return RemoteValues();
  WebRequest request{.url = address_, .timeout = kTimeout, .sizeLimit = kSizeLimit};
  if (!etag_.empty()) request.headers["If-None-Match"] = etag_;
  const WebResponse response = co_await ::Fetch(std::move(request));
  // Comes before the parsing, because a 304 has no body and would be logged as a bad answer.
  if (response.error.empty() && response.status == kNotModified) co_return std::nullopt;
  const auto json = TryParseJson(response.body);
  if (!response.IsOk() || !json.is_object()) {
    LogWarning("[RemoteConfigs]: no values from the server: {}",
               response.IsOk() ? "the answer is no JSON object" : response.Problem());
    co_return std::nullopt;
  }
  const auto etag = response.headers.find("ETag");
  // Taken only from a sound answer. Without the header it is cleared, and the next request asks
  // without a condition.
  etag_ = etag == response.headers.end() ? "" : etag->second;
  RemoteValues values;
  for (const auto& [key, value] : json.items())
    if (!value.is_null()) values[key] = value.is_string() ? value.get<std::string>() : value.dump();  // 5 for "5"
  co_return values;
}

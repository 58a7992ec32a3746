/*
 * Sends the player's score to the ranking's server and reads back his entry, his place and pages
 * of rows. A request builds its address with GenerateUrl, goes out through Send and comes back
 * through ReadAnswer; the Take functions then copy what is there and has the right type. The
 * player's own entry is loaded from the preferences on first use. Reporting a score renews it, and
 * its id goes into later reports.
 */
#include "meta/leaderboard/leaderboard_api_client.h"

#include <strings.h>

#include <nlohmann/json.hpp>

#include "core/prefs/custom_prefs.h"
#include "engine/platform/locale.h"
#include "engine/platform/web.h"

template struct RegisteredSettings<LeaderboardSettings>;

namespace {
constexpr auto kUserKey = "leaderboard_user";
constexpr auto kScorePath = "value.Score";

struct NewScoreInfo {
  std::string userId, nickname;
  ScoreRequestInfo value;
  std::string countryCode;
  std::vector<std::string> paths;
  REFLECT(NewScoreInfo, userId, nickname, value, countryCode, paths)
};

// ---- reading what others wrote: names in any case, null counts as absent ----
using Json = nlohmann::json;

const Json* Member(const Json& object, const char* name) {
  for (const auto& [key, value] : object.items())
    if (strcasecmp(key.c_str(), name) == 0 && !value.is_null()) return &value;
  return nullptr;
}
// Leaves text alone when the field is absent or isn't a string, so the caller's earlier value
// stands.
void Take(const Json& object, const char* name, std::string& text) {
  const Json* found = Member(object, name);
  if (found && found->is_string()) text = *found;
}
template <class Number>
  requires std::is_arithmetic_v<Number>
void Take(const Json& object, const char* name, Number& number) {
  constexpr double kMost = 1e9;  // the window around a place is reckoned in whole numbers
  const Json* found = Member(object, name);
  // Clamped before the cast, since a value beyond int's range can't be converted to it: 3e9
  // becomes 1e9, and -5 becomes 0.
  if (found && found->is_number()) number = static_cast<Number>(std::clamp(found->get<double>(), 0.0, kMost));
}

// Overwrites only what the answer holds, which suits a new row as well as merging an answer into
// the player's stored entry.
void TakeEntry(const Json& json, LeaderboardInfo& entry) {
  Take(json, "userId", entry.userId);
  Take(json, "nickname", entry.nickname);
  Take(json, "countryCode", entry.countryCode);
  Take(json, "playerPlace", entry.playerPlace);
  const Json* value = Member(json, "value");
  if (!value || !value->is_object()) return;
  Take(*value, "Score", entry.value.Score);
  Take(*value, "CountryCode", entry.value.CountryCode);
}

std::optional<Json> ReadAnswer(const std::string& text, Json::value_t wanted) {
  // Send gives an empty text for a failed request; that isn't an unreadable answer, so it passes
  // without the warning.
  if (text.empty()) return std::nullopt;
  Json json = TryParseJson(text);
  if (json.type() == wanted) return json;
  LogWarning("The ranking's answer can't be read: \"{}\"", Printable(text));
  return std::nullopt;
}

// ---- sending ----
std::string GenerateUrl(const char* path, const std::vector<std::pair<std::string, std::string>>& parameters = {}) {
  std::string url = LeaderboardSettings::Instance().ServerUrl() + path;
  // The exchange hands out ? once and & from then on, so path and limit give ?path=...&limit=...
  // and no parameters add nothing.
  char separator = '?';
  for (const auto& [key, value] : parameters)
    url += std::exchange(separator, '&') + key + "=" + EscapedForAddress(value);
  return url;
}
Task<std::string> Send(std::string url, std::optional<std::string> body) {
  WebRequest request{.url = std::move(url), .body = std::move(body)};
  request.headers["Authorization"] = LeaderboardSettings::Instance().ApplicationToken;
  const WebResponse response = co_await Fetch(std::move(request));
  co_return response.IsOk() ? response.body : "";
}
}  // namespace

// HasServer goes by this choice too: a debug build without DevelopmentServerURL has no ranking,
// even if ProductionServerURL is set.
const std::string& LeaderboardSettings::ServerUrl() const {
  return BuildInfo::IsDebugBuild ? DevelopmentServerURL : ProductionServerURL;
}

Task<std::optional<LeaderboardInfo>> LeaderboardApiClient::ReportWinsLeaderboardScoreRequest(std::string name,
                                                                                             float score) {
  const NewScoreInfo info{.userId = UserLeaderboardInfo().userId,
                          .nickname = name,
                          .value = {score, Locale::Country()},
                          .countryCode = "",
                          .paths = {kScorePath}};
  const auto answer = ReadAnswer(co_await Send(GenerateUrl("/v2/api/rating"), ToJson(info)), Json::value_t::object);
  if (!answer) co_return std::nullopt;
  // Starts from the stored entry, read after the wait, so that fields missing from the answer keep
  // what was known.
  LeaderboardInfo merged = UserLeaderboardInfo();
  TakeEntry(*answer, merged);
  // An answer without an id still passes when the stored entry has one. With neither, nothing is
  // saved and the caller gets nothing.
  if (!CheckUser(merged)) co_return std::nullopt;
  SetUserLeaderboardInfo(merged);
  co_return merged;
}

Task<std::optional<GetLeaderboardPosition>> LeaderboardApiClient::PositionInWorldLeaderboardRequest(
    std::string userId) {
  const LeaderboardInfo& user = UserLeaderboardInfo();
  const NewScoreInfo info{user.userId, user.nickname, user.value, user.countryCode, {}};
  const std::string url = GenerateUrl("/v2/api/rating/position", {{"path", kScorePath}, {"userId", userId}});
  const auto answer = ReadAnswer(co_await Send(url, ToJson(info)), Json::value_t::object);
  if (!answer) co_return std::nullopt;
  GetLeaderboardPosition place;
  // Fields that the answer lacks keep their defaults, so a position of 0 can mean that no place
  // was sent.
  Take(*answer, "position", place.position);
  Take(*answer, "date", place.date);
  co_return place;
}

Task<std::optional<std::vector<LeaderboardInfo>>> LeaderboardApiClient::GetLeaderboardRequest(int limit, int from) {
  const std::string url = GenerateUrl(
      "/api/rating", {{"path", kScorePath}, {"limit", std::to_string(limit)}, {"from", std::to_string(from)}});
  const auto answer = ReadAnswer(co_await Send(url, std::nullopt), Json::value_t::array);
  if (!answer) co_return std::nullopt;
  std::vector<LeaderboardInfo> page;
  // Takes no more than limit rows, even if the server sends more, and passes over entries that
  // aren't objects.
  for (const Json& entry : *answer)
    if (entry.is_object() && std::ssize(page) < limit) TakeEntry(entry, page.emplace_back());
  co_return page;
}

// The reference leads to the one entry kept here, so a later SetUserLeaderboardInfo changes what
// it shows; copy it to keep a state.
const LeaderboardInfo& LeaderboardApiClient::UserLeaderboardInfo() {
  if (!user_) user_ = CustomPrefs::GetObjectValue<LeaderboardInfo>(kUserKey);
  return *user_;
}
void LeaderboardApiClient::SetUserLeaderboardInfo(const LeaderboardInfo& user) {
  if (!CheckUser(user)) return;
  CustomPrefs::SetObjectValue(kUserKey, user, true);
  user_ = user;
}

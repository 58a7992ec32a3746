/*
 * Sends each promotion call as one HTTP request and turns the JSON answer into a result.
 * ClientRegister has to succeed first: it stores the token that Call puts into the later requests,
 * and without one Call and ApplyCode give up before sending. Requests pass through Send, which
 * resets the shared ErrorCode and ErrorMessage; TakeError then fills them from an answer that
 * isn't 200. Call also copies them into its result, so a later request can't change what its
 * caller holds.
 */
#include "meta/rewards/zivazad_service.h"

#include <strings.h>

#include <nlohmann/json.hpp>

#include "engine/busy.h"
#include "engine/reflect/json.h"
#include "engine/time/waits.h"

namespace {
using Json = nlohmann::ordered_json;

Json ReadObject(const std::string& text) {
  Json json = TryParseJson<Json>(text);
  if (!json.is_object()) throw std::runtime_error("the answer is no JSON object");
  return json;
}
std::string TextOf(const Json& object, const char* name) {
  const auto found = object.find(name);
  return found != object.end() && found->is_string() ? found->get<std::string>() : "";
}
// Accepts the JSON value true and the string "true" in any case, such as "True". The number 1
// counts as false.
bool IsTrue(const Json& object, const char* name) {
  const auto found = object.find(name);
  return found != object.end() && (*found == true || strcasecmp(TextOf(object, name).c_str(), "true") == 0);
}
std::uint32_t CountOf(const Json& object, const char* name) {
  const auto found = object.find(name);
  if (found == object.end() || !found->is_number()) return 0;
  // The clamp comes before the cast, because casting a double that is out of range is undefined.
  // So -3 gives 0, 2.7 gives 2 and 5000000000 gives 4294967295.
  return static_cast<std::uint32_t>(std::clamp(found->get<double>(), 0.0, 4294967295.0));
}

std::string PlatformToString(ZivazadPlatform platform) {
  return platform == ZivazadPlatform::android || platform == ZivazadPlatform::ios ? NameOf(platform) : "deviceid";
}
ZivazadErrorCode ParseErrorCode(const std::string& text) {
  using enum ZivazadErrorCode;
  // Only the codes listed here are taken from an answer. Others, such as NoAuth, are set on this
  // side, so their names arriving as text give Unknown.
  for (const auto code :
       {InvalidParams, InvalidApp, TooManyClientRequest, TooManyIpRequest, InvalidPromo, TooManyRegister})
    if (text == NameOf(code)) return code;
  return Unknown;
}

void TakeStatus(const Json& json, RegisterEventResult& result) { result.HasCode = IsTrue(json, "hasCode"); }
void TakeCode(const Json& json, CreateCodeResult& result) { result.Code = TextOf(json, "promoCode"); }
}  // namespace

ZivazadService::ZivazadService(Settings settings) : settings_(std::move(settings)) {
  for (const auto& [name, value] : {std::pair("appToken", &settings_.AppToken),
                                    {"clientID", &settings_.ClientId},
                                    {"promoID", &settings_.PromoId},
                                    {"eventType", &settings_.EventType},
                                    {"clientVersion", &settings_.ClientVersion}})
    if (value->empty()) throw std::invalid_argument(fmt::format("Value cannot be null or empty. ({})", name));
}
void ZivazadService::ClearErrors() {
  ErrorCode = ZivazadErrorCode::NoError;
  ErrorMessage.clear();
}

// ---- addresses ----
std::string ZivazadService::Url(const std::string& path, bool isProductionBuild) const {
  const char* version = settings_.ApiVersion == ZivazadApiVersion::V_0 ? "" : "1";
  return (isProductionBuild ? settings_.ProductionRoot : settings_.StageRoot) + version + path;
}
std::string ZivazadService::AddToQuery(const std::string& url, const std::string& name, const std::string& value) {
  // Without a '?' find gives npos, which min turns into the length, so the whole url is kept and
  // the old query is empty. Setting x to 3 in "a?x=1&y=2" drops x=1, keeps y=2 and gives
  // "a?y=2&x=3".
  const auto question = std::min(url.find('?'), url.size());
  std::string query;
  std::stringstream pairs(url.substr(std::min(question + 1, url.size())));
  for (std::string pair; std::getline(pairs, pair, '&');)
    if (!pair.empty() && pair.substr(0, pair.find('=')) != name) query += pair + "&";
  return url.substr(0, question) + "?" + query + name + "=" + EscapedForAddress(value);
}

// ---- calls ----
Task<WebResponse> ZivazadService::Send(std::string url, std::optional<std::string> body, std::string userToken) {
  // ClientRegister alone looks at this flag, so that a login doesn't start while another request
  // runs.
  const Busy busy(isRequestInFlight_);
  ClearErrors();
  WebRequest request{.url = std::move(url),
                     .body = std::move(body),
                     .contentType = "application/json; charset=utf-8",
                     .headers = {{"Accept", "application/json"}}};
  if (!userToken.empty()) request.headers["Authorization"] = "Bearer " + userToken;
  if (settings_.Http.RequestTimeout <= 0) co_return co_await Fetch(std::move(request));
  // Past the time limit there is no value, and the caller gets a default WebResponse in place of
  // an exception.
  const auto response = co_await Within(settings_.Http.RequestTimeout, Fetch(std::move(request)));
  co_return response.value_or(WebResponse{});
}

// Only a 400 is read for a JSON body with details; for other statuses the number decides and
// ErrorMessage stays as Send cleared it. A 401 means what the caller says: NoAuth for calls after
// the login, Unknown for the login itself.
void ZivazadService::TakeError(const WebResponse& response, ZivazadErrorCode unauthorized) {
  if (response.status == 400) {
    const Json json = ReadObject(response.body);
    if (json.contains("error_code")) ErrorCode = ParseErrorCode(TextOf(json, "error_code"));
    ErrorMessage = TextOf(json, "error_message");
  } else {
    ErrorCode = response.status == 401   ? unauthorized
                : response.status == 422 ? ZivazadErrorCode::RequestInvalidParams
                                         : ZivazadErrorCode::Unknown;
  }
}

Task<bool> ZivazadService::ClientRegister() {
  if (isRequestInFlight_) co_return false;
  const Json body{{"appToken", settings_.AppToken},
                  {"clientOrigin", PlatformToString(settings_.Platform)},
                  {"clientId", settings_.ClientId},
                  {"clientVersion", settings_.ClientVersion}};
  const auto response = co_await Send(Url("/login-client", settings_.IsProductionBuild), body.dump(), "");
  if (response.status != 200)
    TakeError(response, ZivazadErrorCode::Unknown);
  else if (const std::string token = TextOf(ReadObject(response.body), "clientToken"); !token.empty())
    userToken_ = token;
  // An earlier token survives a failed login, so this can be true while ErrorCode tells of an
  // error.
  co_return !userToken_.empty();
}

// Path, body and take are held by value because the coroutine goes on after the caller's own
// strings are gone. Fields that the results share are filled here, and take adds the one that
// differs.
template <class Result>
Task<Result> ZivazadService::Call(std::string path, std::string body, std::function<void(const Json&, Result&)> take) {
  Result result;
  if (userToken_.empty()) {
    result.ErrorCode = ZivazadErrorCode::NoClientLogin;
    co_return result;
  }
  const auto response = co_await Send(Url(path, settings_.IsProductionBuild), std::move(body), userToken_);
  if (response.status == 200 || response.status == 400) result.RawResponse = response.body;
  if (response.status != 200) {
    TakeError(response, ZivazadErrorCode::NoAuth);
    result.ErrorCode = ErrorCode;
    result.ErrorMessage = ErrorMessage;
    co_return result;
  }
  const Json json = ReadObject(response.body);
  result.IsSuccess = true;
  result.EventCount = CountOf(json, "eventsCount");
  result.EventMax = CountOf(json, "eventsTotal");
  result.PromoCodesCount = CountOf(json, "promoCodesCount");
  result.PromoCodesMax = CountOf(json, "promoCodesTotal");
  take(json, result);
  co_return result;
}

Task<RegisterEventResult> ZivazadService::RegisterEvent(std::string eventId) {
  // RegisterEvent is no coroutine itself, so this throws at the call and not when the task is
  // awaited.
  if (eventId.empty()) throw std::invalid_argument("Value cannot be null or empty. (eventId)");
  const Json body{{"promoId", settings_.PromoId},
                  {"eventId", eventId},
                  {"eventOrigin", "undefined"},
                  {"eventType", settings_.EventType}};
  return Call<RegisterEventResult>("/register-event", body.dump(), TakeStatus);
}
Task<GetUserStatusResult> ZivazadService::GetUserStatus() {
  return Call<GetUserStatusResult>("/get-client", Json{{"promoId", settings_.PromoId}}.dump(), TakeStatus);
}
Task<CreateCodeResult> ZivazadService::CreateCode() {
  return Call<CreateCodeResult>("/create-code", Json{{"promoId", settings_.PromoId}}.dump(), TakeCode);
}

Task<bool> ZivazadService::ApplyCode(std::string code) {
  // Codes are used up on the stage root only. A login is required although its token isn't sent,
  // and giving up here leaves ErrorCode as it was.
  if (settings_.IsProductionBuild || userToken_.empty() || code.empty()) co_return false;
  const auto response = co_await Send(AddToQuery(Url("/apply-promo", false), "promoCode", code), std::nullopt, "");
  if (response.status == 200) co_return IsTrue(ReadObject(response.body), "ok");
  TakeError(response, ZivazadErrorCode::NoAuth);
  co_return false;
}

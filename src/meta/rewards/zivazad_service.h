#pragma once
#include <functional>
#include <nlohmann/json_fwd.hpp>
#include <optional>
#include <string>

#include "engine/platform/web.h"
#include "engine/reflect/enum.h"

ENUM(ZivazadErrorCode, NoError, NoClientLogin, InvalidParams, RequestInvalidParams, InvalidApp, TooManyClientRequest,
     TooManyIpRequest, InvalidPromo, TooManyRegister, NoAuth, Unknown)
ENUM(ZivazadPlatform, android, ios)
ENUM(ZivazadApiVersion, V_0, V_1, Latest)

struct HttpSettings {
  static constexpr double DefaultTimeout = 60;
  double RequestTimeout = 0;  // seconds; 0: as long as it takes
};

// What a call brought. A failed one has only an error.
struct ZivazadResult {
  bool IsSuccess = false;
  std::uint32_t EventCount = 0, EventMax = 0, PromoCodesCount = 0, PromoCodesMax = 0;
  ZivazadErrorCode ErrorCode = ZivazadErrorCode::NoError;
  std::string ErrorMessage;
  std::optional<std::string> RawResponse;
};
struct RegisterEventResult : ZivazadResult {
  bool HasCode = false;  // one is due
  bool CodesLimitReached() const { return EventMax == 0 && !HasCode; }
};
using GetUserStatusResult = RegisterEventResult;
struct CreateCodeResult : ZivazadResult {
  std::string Code;  // a call may well succeed without one
};

// Talks to the partner's promotion. Its login gives a token for the other calls, which is kept in memory only.
// An answer that is no JSON object throws.
class ZivazadService {
 public:
  struct Settings {
    std::string StageRoot, ProductionRoot;  // ".../promo/"
    std::string AppToken, ClientId, PromoId, EventType, ClientVersion;
    ZivazadPlatform Platform = ZivazadPlatform::android;
    bool IsProductionBuild = false;
    ZivazadApiVersion ApiVersion = ZivazadApiVersion::Latest;
    HttpSettings Http = {};
  };
  explicit ZivazadService(Settings settings);  // throws for what is missing

  ZivazadErrorCode ErrorCode = ZivazadErrorCode::NoError;  // of the last call
  std::string ErrorMessage;
  void ClearErrors();

  Task<bool> ClientRegister();  // whether there is a token now
  Task<RegisterEventResult> RegisterEvent(std::string eventId);
  Task<GetUserStatusResult> GetUserStatus();
  Task<CreateCodeResult> CreateCode();
  Task<bool> ApplyCode(std::string code);  // a test's way to use one up

  // Sets the value of that name, in place of an earlier one.
  static std::string AddToQuery(const std::string& url, const std::string& name, const std::string& value);

 private:
  using Json = nlohmann::ordered_json;
  std::string Url(const std::string& path, bool isProductionBuild) const;
  Task<WebResponse> Send(std::string url, std::optional<std::string> body, std::string userToken);
  void TakeError(const WebResponse& response, ZivazadErrorCode unauthorized);
  template <class Result>
  Task<Result> Call(std::string path, std::string body, std::function<void(const Json&, Result&)> take);

  const Settings settings_;
  std::string userToken_;
  bool isRequestInFlight_ = false;
};

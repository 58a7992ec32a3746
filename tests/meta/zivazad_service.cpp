/*
 * Runs the partner service against a local HTTP server that gives one prepared answer and keeps
 * the request it got. A test sets the answer with Say, starts a call and lets ResultOf step the
 * world until the task is done, then looks at the result or the raw request. ClientRegister comes
 * before the calls that need a login: without it, CreateCode fails before anything is sent.
 */
#include "meta/rewards/zivazad_service.h"

#include "engine/scene/services.h"
#include "engine/scene/world.h"
#include "tests/support/api_peer.h"

namespace {
class PartnerClient : public testing::Test {
 protected:
  ZivazadService::Settings Settings() {
    return {.StageRoot = server_.url + "/promo/",
            .AppToken = "app",
            .ClientId = "client",
            .PromoId = "promo",
            .EventType = "test",
            .ClientVersion = "1"};
  }
  template <class T>
  T ResultOf(Task<T> task) {
    while (!task.Done()) world_.Step();
    return task.Result();
  }
  void Say(int status, const std::string& body) {
    const std::lock_guard lock(mutex_);  // the answer before may still be on its way out
    answer_ =
        fmt::format("HTTP/1.1 {} x\r\nContent-Length: {}\r\nConnection: close\r\n\r\n{}", status, body.size(), body);
  }
  Services services_;
  World world_{services_};
  std::mutex mutex_;
  std::string answer_, request_;
  // Declared last: its handler uses the mutex and both strings, so it has to start after them and
  // stop before them.
  HttpServer server_{[this](const auto& connection) {
    const std::lock_guard lock(mutex_);
    request_ = connection.request;
    connection.Send(answer_);
  }};
};

TEST_F(PartnerClient, TellsWhatWentWrong) {
  using enum ZivazadErrorCode;
  ZivazadService service(Settings());
  EXPECT_EQ(ResultOf(service.CreateCode()).ErrorCode, NoClientLogin);
  EXPECT_EQ(request_, "") << "nobody was asked";
  Say(401, "");
  EXPECT_FALSE(ResultOf(service.ClientRegister()));
  EXPECT_EQ(service.ErrorCode, Unknown);
  Say(200, R"({"clientToken": "token"})");
  EXPECT_TRUE(ResultOf(service.ClientRegister()));
  // The code is matched in its exact case, and a 400 without one reports NoError although the call
  // has failed.
  for (const auto& [status, body, code] :
       {std::tuple(400, R"({"error_code": "TooManyRegister", "error_message": "slowly"})", TooManyRegister),
        {400, R"({"error_code": "toomanyregister"})", Unknown},
        {400, "{}", NoError},
        {401, "", NoAuth},
        {422, "", RequestInvalidParams},
        {503, "", Unknown}}) {
    Say(status, body);
    const auto result = ResultOf(service.RegisterEvent("event"));
    EXPECT_FALSE(result.IsSuccess);
    EXPECT_EQ(result.ErrorCode, code) << status << body;
    EXPECT_EQ(result.ErrorMessage, code == TooManyRegister ? "slowly" : "");
  }
  // The prepared answer is still the 503, so true can only come from the token kept.
  EXPECT_TRUE(ResultOf(service.ClientRegister())) << "it keeps the token";
  Say(200, "<html>");
  EXPECT_THROW(ResultOf(service.GetUserStatus()), std::runtime_error);
  auto incomplete = Settings();
  incomplete.PromoId.clear();
  EXPECT_THROW(ZivazadService{incomplete}, std::invalid_argument);
}

TEST_F(PartnerClient, ReadsAnswersAndUsesUpCodes) {
  ZivazadService service(Settings());
  Say(200, R"({"clientToken": "token"})");
  ResultOf(service.ClientRegister());
  Say(200, R"({"hasCode": 1, "eventsCount": 2, "eventsTotal": 5, "promoCodesCount": -1})");
  const auto status = ResultOf(service.GetUserStatus());
  // A number isn't taken for a bool, so hasCode 1 is read as false, and the count of -1 is raised
  // to 0.
  EXPECT_EQ(std::tuple(status.IsSuccess, status.HasCode, status.EventCount, status.EventMax, status.PromoCodesCount),
            std::tuple(true, false, 2, 5, 0));
  EXPECT_FALSE(status.CodesLimitReached());
  Say(200, R"({"promoCode": ""})");
  EXPECT_TRUE(ResultOf(service.CreateCode()).IsSuccess);
  Say(200, R"({"ok": "True"})");
  EXPECT_TRUE(ResultOf(service.ApplyCode("A&B")));
  // An unescaped & would end the parameter after A.
  EXPECT_TRUE(request_.starts_with("GET /promo/1/apply-promo?promoCode=A%26B HTTP/")) << request_;
  EXPECT_EQ(request_.find("Bearer"), std::string::npos);
  // The old promoCode is taken out and the new one goes to the end, while b keeps its empty value.
  EXPECT_EQ(ZivazadService::AddToQuery("u?a=1&promoCode=x&b=", "promoCode", "y"), "u?a=1&b=&promoCode=y");
  auto old = Settings();
  old.ApiVersion = ZivazadApiVersion::V_0;
  ZivazadService first(old);
  ResultOf(first.ClientRegister());
  // This version leaves its part of the path empty, hence the two slashes.
  EXPECT_TRUE(request_.starts_with("POST /promo//login-client ")) << request_;
}
}  // namespace

/*
 * Talks to the rewards program over HTTP and keeps its account window. The requests go through one
 * template, which turns failures into an answer with success false, so callers check the answer.
 * Initialize has to come first, because it stores the ids that go into each body and unlocks the
 * window.
 */
#include "meta/rewards/zbd_sdk.h"

#include <nlohmann/json.hpp>

#include "engine/platform/web.h"
#include "engine/reflect/outside_text.h"
#include "meta/rewards/zbd_account_window.h"

template struct RegisteredSettings<ZbdSdkConfig>;

template <class Answer>
Task<Answer> HttpZbdSdk::Call(std::string call, std::optional<int> amount) const {
  nlohmann::ordered_json body{{"userId", userId_}, {"appId", appId_}};
  if (amount) body["amount"] = *amount;
  const auto& config = ZbdSdkConfig::Instance();
  WebRequest request{.url = config.ServerUrl + "/v1/" + call, .body = body.dump()};
  if (!config.ApiKey.empty()) request.headers["Authorization"] = "Bearer " + config.ApiKey;
  const WebResponse response = co_await Fetch(std::move(request));

  Answer answer;
  if (response.IsOk() && ReadOutsideText("the rewards program's answer", response.body, answer)) co_return answer;
  // A failed read may have filled some fields, so the answer starts again from its defaults.
  answer = {};
  // Status 503 is told apart, so that callers can treat maintenance as a pause and not as an
  // error.
  answer.maintenance = response.status == 503;
  answer.message = response.IsOk() ? "the answer can't be read" : response.Problem();
  co_return answer;
}

Task<ZbdAnswer> HttpZbdSdk::Initialize(std::string userId, std::string appId) {
  userId_ = std::move(userId);
  appId_ = std::move(appId);
  const ZbdAnswer answer = co_await Call<ZbdAnswer>("initialize");
  isInitialized_ = answer.success;
  co_return answer;
}
// The program pays also who closes the window meanwhile.
Task<ZbdAnswer> HttpZbdSdk::Withdraw() {
  // The request runs detached and hands its answer over through the completion, so it does not
  // depend on the caller still waiting.
  const Completion<ZbdAnswer> answer;
  Detach(Withdraw(answer));
  co_return co_await answer;
}
Task<> HttpZbdSdk::Withdraw(Completion<ZbdAnswer> told) {
  const ZbdAnswer answer = co_await Call<ZbdAnswer>("withdrawal");
  // Raised before the waiting caller gets his answer, and also when nobody waits any more.
  if (answer.success) WithdrawalCompleted.Raise();
  told.Set(answer);
}

void HttpZbdSdk::ShowModal() {
  if (window_ || !isInitialized_) return;
  // The window is set before the event, so that IsModalVisible already agrees with what listeners
  // hear; CloseModal keeps the same order.
  window_ = ZbdAccountWindow::Open(*this);
  ModalVisibilityChanged.Raise(true);
}
void HttpZbdSdk::CloseModal() {
  if (!window_) return;
  window_->GetNode().Destroy();
  window_ = {};
  ModalVisibilityChanged.Raise(false);
}
bool HttpZbdSdk::IsModalVisible() const { return static_cast<bool>(window_); }

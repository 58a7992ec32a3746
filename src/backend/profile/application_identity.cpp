/*
 * Finds the player's id by asking the platform a limited number of times and then falling back on
 * the device's own id. AskOnce turns a timeout, a cancellation, an invalid id or a std::exception
 * into a failed result, which RetrieveAsync logs before it tries again. RequestAsync does the same
 * and then raises Completed with the result.
 */
#include "backend/profile/application_identity.h"

#include "core/platform/device_info.h"
#include "core/util/outside_service.h"
#include "engine/log.h"

namespace {
void WriteLine(const std::string& message) { LogInfo("[ApplicationIdentity]: {}", message); }

Task<OperationResult<std::string>> AskOnce(ApplicationIdentity::Options options) {
  const double due = Clock::Main().RealNow() + SecondsOf(options.Timeout);
  // A negative timeout puts the due time in the past, so its sign is checked first; otherwise
  // "never ends" would mean "late at once".
  const auto isLate = [&] { return options.Timeout >= TimeSpan(0) && Clock::Main().RealNow() >= due; };
  try {
    auto answer = ApplicationIdentity::platform();
    co_await Until([&] { return answer.Done() || options.Token.stop_requested() || isLate(); });
    // An answer that is there wins over a cancellation or a timeout noticed at the same moment,
    // which is why both checks ask for Done first.
    if (!answer.Done() && options.Token.stop_requested()) co_return {"", false, "Operation cancelled"};
    if (!answer.Done()) co_return {"", false, fmt::format("Timeout ({})", TextOf(options.Timeout))};
    const std::string id = answer.Result();
    if (!ApplicationIdentity::IsValid(id)) co_return {"", false, fmt::format("Invalid identity [{}] received", id)};
    co_return {id};
  } catch (const std::exception& e) {
    const std::string_view text = e.what();
    // A message of nothing but whitespace would leave the log line without a reason.
    const bool isBlank = text.find_first_not_of(" \t\r\n") == std::string_view::npos;
    co_return {"", false, std::string(isBlank ? "Unknown error" : text)};
  }
}
}  // namespace

Task<std::string> ApplicationIdentity::AskPlatform() {
  if (!co_await Outside::Ask(OutsideService::Identity)) throw std::runtime_error("");
  co_return co_await DeviceInfo::RequestDeviceIdAsync();
}

// Works on its own copy, from which the ignored characters are cut: "0000-0000" leaves nothing and
// is invalid, "00A0-01" leaves "A1" and is valid.
bool ApplicationIdentity::IsValid(std::string id) {
  for (const std::string_view ignored :
       {"0", "-", "\u2010", "\u2011", "\u2012", "\u2013", "\u2014", "\u2015", " ", "\t", "\r", "\n"})
    for (std::size_t at = 0; (at = id.find(ignored, at)) != std::string::npos;) id.erase(at, ignored.size());
  return !id.empty();
}

void ApplicationIdentity::PrintVersion() { WriteLine("v.3.1.0"); }

Task<OperationResult<std::string>> ApplicationIdentity::RetrieveAsync(Options options) {
  // Zero or a negative number still gives one attempt.
  const int attempts = std::max(options.RetryAttempts, 1);
  const double start = Clock::Main().RealNow();
  for (int i = 0; i < attempts; ++i) {
    // Waits between attempts only. With the default options that is at most about 3 × 0.5 + 2 ×
    // 0.1 = 1.7 s before the fallback.
    if (i > 0) co_await UnscaledDelay(SecondsOf(options.RetryInterval));
    const auto answer = co_await AskOnce(options);
    if (answer.IsSuccess) {
      WriteLine(answer.Result);
      // Counted from before the first attempt, so failed attempts and pauses are included.
      const auto elapsed = std::chrono::milliseconds(std::llround((Clock::Main().RealNow() - start) * 1000));
      WriteLine("Time to retrieve identity: " + TextOf(elapsed));
      co_return answer;
    }
    WriteLine(fmt::format("({}) {}", i + 1, answer.Message));
  }
  WriteLine(fmt::format(
      "Failed to request application identity after {} attempts. [RegularIdentity] was requested as fallback",
      attempts));
  // This request has neither the timeout nor the token, and its id isn't put through IsValid.
  const std::string own = co_await DeviceInfo::RequestDeviceIdAsync();
  co_return {own};
}
Task<OperationResult<std::string>> ApplicationIdentity::RequestAsync(Options options) {
  const auto result = co_await RetrieveAsync(options);
  Completed.Raise(result);
  co_return result;
}

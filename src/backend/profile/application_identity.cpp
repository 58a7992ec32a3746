#include "backend/profile/application_identity.h"

#include "core/platform/device_info.h"
#include "core/util/outside_service.h"
#include "engine/log.h"

namespace {
Task<std::optional<bool>> AskPlatform(double timeout) {
  try {
    co_return co_await Within(timeout, Outside::Ask(OutsideService::Identity));
  } catch (const std::exception&) {
    co_return false;
  }
}
}  // namespace

Task<OperationResult<std::string>> ApplicationIdentity::RequestAsync() {
  constexpr int kRetryAttempts = 3;
  constexpr double kTimeout = 0.5, kRetryInterval = 0.1;
  bool isKnown = false;
  for (int i = 0; i < kRetryAttempts && !isKnown; ++i) {
    if (i > 0) co_await UnscaledDelay(kRetryInterval);
    const auto answer = co_await AskPlatform(kTimeout);
    isKnown = answer.value_or(false);
    if (!isKnown) LogInfo("[ApplicationIdentity]: ({}) {}", i + 1, answer ? "no identity" : "time-out");
  }
  OperationResult<std::string> result;
  DeviceInfo::RequestDeviceId([&](const std::string& id) { result.Result = id; });
  co_return result;
}

#include "meta/rewards/zbd_service.h"

#include "core/util/outside_service.h"
#include "engine/log.h"

Task<> ZbdService::Initialize(std::string, std::string) {
  isInitialized_ = co_await Outside::Ask(OutsideService::Rewards);
  if (!isInitialized_) {
    LogError("[ZBD] The service refuses to start.");
    co_return;
  }
  LogInfo("[ZBD] success");
  Initialized.Raise();
}

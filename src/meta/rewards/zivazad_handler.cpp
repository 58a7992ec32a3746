/*
 * Runs the partner's promotion: registers the client, reports reached goals, fetches codes and
 * keeps the record of them on the device. Initialize loads the record and starts a task that waits
 * for the switch and the loaded game, registers, and then asks for a code. Later requests pass
 * IsReady and hold one busy flag, so one that arrives meanwhile is dropped, not queued. The
 * distance provider turns the total of codes into the next goal.
 */
#include "meta/rewards/zivazad_handler.h"

#include "core/platform/build_version.h"
#include "core/platform/network_reachability_handler.h"
#include "core/prefs/custom_prefs.h"
#include "core/util/unique_id.h"
#include "engine/busy.h"
#include "engine/reflect/outside_text.h"
#include "engine/time/waits.h"
#include "meta/rewards/zivazad_analytics_sender.h"

template struct RegisteredSettings<ZivazadConfig>;

namespace {
constexpr auto kTag = "[Zoridud]";
constexpr auto kSaveKey = "ZivazadHandlerPrefsKey";
constexpr auto kEventType = "test";
constexpr auto kRegisterEvent = "RegisterEvent", kCreateCode = "CreateCode", kClientRegister = "ClientRegister",
               kApplyCode = "ApplyCode";

DateTime Today() { return DateTime::UtcNow().Date(); }

// Waits without a time limit until the device is online; a request that holds the busy flag keeps
// others out for that long.
auto WayOut() { return Until(&NetworkReachabilityHandler::IsOnline); }
}  // namespace

ZivazadHandler::ZivazadHandler(ZivazadRemoteConfig& remoteConfig, ZivazadAnalyticsSender& analyticsSender)
    : remoteConfig_(remoteConfig), analyticsSender_(analyticsSender) {}

// A request lives no longer than this object.
void ZivazadHandler::Run(Task<> task) {
  std::erase_if(running_, [](const Task<>& t) { return t.Done(); });
  // The list is the last member of the class and so is destroyed first, while the service its
  // tasks use still exists.
  running_.push_back(std::move(task));
}

void ZivazadHandler::Initialize(std::function<bool()> isEventRegistrationAvailable) {
  IsEventRegistrationAvailable = std::move(isEventRegistrationAvailable);
  saveData_ = CustomPrefs::GetObjectValue(kSaveKey, ZivazadSaveData{.ClientID = GetUniqueID(), .LastDate = Today()});
  // Covers a record that was stored without an id; the default above helps only where there is no
  // record.
  if (saveData_.ClientID.empty()) saveData_.ClientID = GetUniqueID();
  Run(InitializeAsync());
}
Task<> ZivazadHandler::InitializeAsync() {
  co_await Until([this] { return IsZivazadEnabled() && IsReadyToInitialization; });
  const auto& config = ZivazadConfig::Instance();
  // Ends with isInitialized_ still false, so IsReady turns every later request away and the empty
  // service_ is not touched.
  if (!config.IsComplete()) co_return;
  LogInfo("{} production: {}", kTag, config.IsProd);
  service_.emplace(ZivazadService::Settings{.StageRoot = config.StageRoot,
                                            .ProductionRoot = config.ProductionRoot,
                                            .AppToken = config.AppToken,
                                            .ClientId = saveData_.ClientID,
                                            .PromoId = config.PromoId,
                                            .EventType = kEventType,
                                            .ClientVersion = kBuildVersion,
                                            .IsProductionBuild = config.IsProd,
                                            .Http = {HttpSettings::DefaultTimeout}});
  co_await WayOut();
  clientIsRegistered_ = co_await Answer(service_->ClientRegister());
  analyticsSender_.AnalyticsZivazadAPI(clientIsRegistered_ ? "register_client" : service_->ErrorMessage,
                                       kClientRegister);
  LogLastResponse(kClientRegister, clientIsRegistered_);
  // Must be set before CreateCode, which IsReady would otherwise refuse. It is set after a failed
  // registration too: codes can then still be checked, while RegisterEvent asks for a registered
  // client.
  isInitialized_ = true;
  SaveData();
  co_await CreateCode();
}

// The answer, or an empty one when the request throws.
template <class Result>
Task<Result> ZivazadHandler::Answer(Task<Result> request) {
  auto task = std::move(request);
  try {
    co_return co_await task;
  } catch (const std::exception& e) {
    // After a throw the service may still hold the outcome of an earlier request, and the callers
    // report these fields next.
    service_->ErrorCode = ZivazadErrorCode::Unknown;
    service_->ErrorMessage = e.what();
  }
  co_return Result{};
}
bool ZivazadHandler::IsReady(const char* request) const {
  if (isInitialized_ && !requestInProgress_) return true;
  LogWarning("{} '{}' is not ready", kTag, request);
  return false;
}

// ---- events and codes ----
void ZivazadHandler::RegisterEvent() {
  if (IsZivazadEnabled() && clientIsRegistered_) Run(RegisterEventAsync());
}
Task<> ZivazadHandler::RegisterEventAsync() {
  if (!IsReady("RegisterEventAsync")) co_return;
  RegisterEventResult result;
  {
    // The flag is released at the end of this block, because CreateCode below asks IsReady and
    // would drop itself while it is held.
    const Busy busy(requestInProgress_);
    co_await WayOut();
    result = co_await Answer(service_->RegisterEvent(GetUniqueID()));
  }
  analyticsSender_.AnalyticsZivazadAPI(result.HasCode ? "register_event" : service_->ErrorMessage, kRegisterEvent);
  LogLastResponse(kRegisterEvent, result.HasCode);
  if (result.HasCode) {
    co_await CreateCode();
  } else if (result.IsSuccess) {
    // The partner answered well but has no code, so none waits any longer. A failed request leaves
    // the record as it was.
    saveData_.IsCodeAvailable = false;
    SaveData();
  }
}

Task<> ZivazadHandler::CreateCode() {
  if (!IsReady(kCreateCode)) co_return;
  const Busy busy(requestInProgress_);
  co_await WayOut();
  const CreateCodeResult result = co_await Answer(service_->CreateCode());
  analyticsSender_.AnalyticsZivazadAPI(result.Code.empty() ? service_->ErrorMessage : "get_code", kCreateCode);
  LogLastResponse(kCreateCode, !result.Code.empty());
  // After a failure the record is left alone, so a code that already waits for the player stays
  // available.
  if (result.IsSuccess) TakeCode(result);
}
// Counts a code only when it differs from the last one, so asking again for the same code changes
// no count. An empty code ends the availability but keeps LastCode for that comparison.
void ZivazadHandler::TakeCode(const CreateCodeResult& result) {
  saveData_.IsCodeAvailable = !result.Code.empty();
  if (saveData_.IsCodeAvailable && result.Code != saveData_.LastCode) {
    saveData_.LastCode = result.Code;
    // Reckoned before LastDate moves: with 3 codes from yesterday DailyCodesCount() gives 0 and 1
    // is stored. The other way round it would be 4.
    saveData_.DailyCodesCount = DailyCodesCount() + 1;
    // The date never goes back, so setting the clock back a day and forward again does not start a
    // new daily count.
    saveData_.LastDate = std::max(saveData_.LastDate, Today());
    saveData_.TotalCodesCount += 1;
    IsNeedShowZivazadWindow = true;
  }
  SaveData();
}

void ZivazadHandler::CheckCode(std::function<void()> callback) { Run(CheckCodeAsync(std::move(callback))); }
Task<> ZivazadHandler::CheckCodeAsync(std::function<void()> callback) {
  co_await CreateCode();
  // Called also when the request failed or was dropped, so it means that the check is over, not
  // that a code came.
  if (callback) callback();
}

void ZivazadHandler::ApplyCode() {
  // Works only with a waiting code and outside production.
  if (IsCodeAvailable() && !ZivazadConfig::Instance().IsProd) Run(ApplyCodeAsync());
}
Task<> ZivazadHandler::ApplyCodeAsync() {
  if (!IsReady(kApplyCode)) co_return;
  {
    const Busy busy(requestInProgress_);
    LogLastResponse(kApplyCode, co_await Answer(service_->ApplyCode(LastCode())));
  }
  // Asks again whatever the outcome was, so that the record follows what the partner now offers.
  // The flag has been released by the block above.
  co_await CreateCode();
}

// ---- the record ----
int ZivazadHandler::DailyCodesCount() const { return saveData_.LastDate < Today() ? 0 : saveData_.DailyCodesCount; }
void ZivazadHandler::SaveData() const { CustomPrefs::SetObjectValue(kSaveKey, saveData_, true); }

// Codes and ids are for the player and the partner alone.
void ZivazadHandler::LogLastResponse(const char* request, bool result) const {
  LogInfo("{} {} response status: result: {}; code: {}; message: {}", kTag, request, result ? "True" : "False",
          NameOf(service_->ErrorCode), Printable(service_->ErrorMessage));
  // Each message goes out as an error event, so this must run before another request changes the
  // service's fields.
  if (!service_->ErrorMessage.empty()) analyticsSender_.AnalyticsZivazadError(service_->ErrorMessage, "zivazad_api");
}

// ---- goals ----
void ZivazadDistanceProvider::Initialize() {
  // Starts from nothing, and an unreadable list or a goal of 0 or less empties it again, so either
  // all goals count or none.
  distances_.clear();
  if (!ReadOutsideText("ZivazadDistances", remoteConfig_.Distances, distances_) ||
      std::ranges::any_of(distances_, [](int distance) { return distance <= 0; }))
    distances_.clear();
}
// With goals 2500 and 9000 and an increment of 5000, a count of 0 gives 2500, 1 gives 9000 and 3
// gives 9000 + 5000 * 2 = 19000. PreviousDistance passes -1 before the first code, which is raised
// to 0 and gives the first goal.
int ZivazadDistanceProvider::GetDistance(int totalCodesCount) const {
  if (distances_.empty()) return 0;
  const int index = std::max(0, totalCodesCount), last = static_cast<int>(distances_.size()) - 1;
  return index <= last ? distances_[index] : distances_.back() + remoteConfig_.DistanceIncrement * (index - last);
}

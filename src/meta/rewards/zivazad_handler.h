#pragma once
#include "core/singletons/settings_singleton.h"
#include "core/util/date_time.h"
#include "meta/rewards/zivazad_service.h"

class ZivazadAnalyticsSender;

// What the partner gave out for this game. While any of it is missing there is no promotion.
struct ZivazadConfig : SettingsSingleton<ZivazadConfig> {
  bool IsProd = false;
  std::string AppToken, PromoId;
  std::string StageRoot, ProductionRoot;  // "https://.../promo/"
  REFLECT(ZivazadConfig, IsProd, AppToken, PromoId, StageRoot, ProductionRoot)
  bool IsComplete() const {
    return !AppToken.empty() && !PromoId.empty() && !(IsProd ? ProductionRoot : StageRoot).empty();
  }
};

struct ZivazadRemoteConfig {
  int DailyCodesLimit = 0;
  int DistanceIncrement = 0;  // from goal to goal once the list is used up
  std::string Distances;      // the goals of the first codes: "[2500, 9000]"
  std::string GameLink, VideoLink;
  bool IsZivazadEnabled = false;
  bool IsZivazadVerseEnabled = false;  // says it in other words
  REFLECT(ZivazadRemoteConfig, (DailyCodesLimit, .remote = "ZivazadDailyCodesLimit"),
          (DistanceIncrement, .remote = "ZivazadDistanceIncrement"), (Distances, .remote = "ZivazadDistances"),
          (GameLink, .remote = "ZivazadGameLink"), (IsZivazadEnabled, .remote = "IsZivazadEnabled"),
          (VideoLink, .remote = "ZivazadVideoLink"), (IsZivazadVerseEnabled, .remote = "IsZivazadVerseEnabled"))
};

// The device's record of the promotion.
struct ZivazadSaveData {
  std::string ClientID;
  std::string LastCode;
  bool IsCodeAvailable = false;  // it waits for the player
  int DailyCodesCount = 0, TotalCodesCount = 0;
  DateTime LastDate;  // the day, in UTC, of the daily count
  REFLECT(ZivazadSaveData, ClientID, LastCode, IsCodeAvailable, DailyCodesCount, TotalCodesCount, LastDate)
};

// The partner's promotion: a code for his game for a distance flown. One request runs at a time; one that comes
// meanwhile is dropped.
class ZivazadHandler {
 public:
  ZivazadHandler(ZivazadRemoteConfig& remoteConfig, ZivazadAnalyticsSender& analyticsSender);

  bool IsReadyToInitialization = false;  // the game is loaded
  bool IsNeedShowZivazadWindow = false;  // for a code that has just come
  std::function<bool()> IsEventRegistrationAvailable = [] { return false; };

  void Initialize(std::function<bool()> isEventRegistrationAvailable);
  void RegisterEvent();  // a goal was reached
  void CheckCode(std::function<void()> callback);
  void ApplyCode();  // uses up the code that waits, at a test server

  bool IsZivazadEnabled() const { return remoteConfig_.IsZivazadEnabled; }
  bool IsInitialized() const { return isInitialized_; }
  bool IsClientRegistered() const { return clientIsRegistered_; }
  bool IsCodeAvailable() const { return saveData_.IsCodeAvailable; }
  const std::string& LastCode() const { return saveData_.LastCode; }
  int DailyCodesCount() const;
  int TotalCodesCount() const { return saveData_.TotalCodesCount; }
  bool IsDailyCodesLimitReached() const { return DailyCodesCount() >= remoteConfig_.DailyCodesLimit; }

 private:
  Task<> InitializeAsync();
  Task<> RegisterEventAsync();
  Task<> CreateCode();
  Task<> CheckCodeAsync(std::function<void()> callback);
  Task<> ApplyCodeAsync();
  template <class Result>
  Task<Result> Answer(Task<Result> request);
  bool IsReady(const char* request) const;
  void TakeCode(const CreateCodeResult& result);
  void SaveData() const;
  void LogLastResponse(const char* request, bool result) const;
  void Run(Task<> task);

  ZivazadRemoteConfig& remoteConfig_;
  ZivazadAnalyticsSender& analyticsSender_;
  ZivazadSaveData saveData_;
  std::optional<ZivazadService> service_;
  bool clientIsRegistered_ = false, isInitialized_ = false, requestInProgress_ = false;
  std::vector<Task<>> running_;
};

// How far the player must fly for the next code.
class ZivazadDistanceProvider {
 public:
  ZivazadDistanceProvider(ZivazadHandler& handler, ZivazadRemoteConfig& remoteConfig)
      : handler_(handler), remoteConfig_(remoteConfig) {}
  void Initialize();
  bool HasGoals() const { return !distances_.empty(); }
  int Distance() const { return GetDistance(handler_.TotalCodesCount()); }
  int PreviousDistance() const { return GetDistance(handler_.TotalCodesCount() - 1); }
  int GetDistance(int totalCodesCount) const;  // 0 without goals

 private:
  const ZivazadHandler& handler_;
  const ZivazadRemoteConfig& remoteConfig_;
  std::vector<int> distances_;
};

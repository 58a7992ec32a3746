#pragma once
#include "core/game_events.h"
#include "core/gui/gui_screen.h"
#include "core/singletons/singleton_component.h"
#include "core/util/date_time.h"
#include "core/util/event_dispatcher.h"
#include "core/util/static_container.h"
#include "engine/scene/template.h"

class CustomAdvertisingManager;
class DebugTool;
class MaxAdvertisingServiceImplementor;
class ZivazadHandler;
struct InGameAbTestData;

// The root of the game scene. It makes the other managers, starts, stops and restarts matches, owns the
// pause and the time scale, and tells of the moments of the application's life.
class GameManager : public SingletonComponent<GameManager>, public IGameManager, public GameEvents {
 public:
  REFLECT(GameManager, preLoadedManagerTemplates, postLoadedManagersTemplates)

  void SendLeaderboardEvent(int seconds) { OnLeaderBoardShown.Raise(seconds, LoadLeaderboardState); }
  void SendResultEvent(const std::string& resultType, int value) { OnResultShown.Raise(resultType, value); }
  void SendNarrativeEvent(const std::string& id, const std::string& action) { OnNarrativeAction.Raise(id, action); }
  void SendTechnicalStep(const std::string& stepName) { OnTechniacalStepAction.Raise(stepName); }
  void SendSettingsAction(const std::string& action) { OnSettingsAction.Raise(action); }
  void SendExchange(const std::string& source, const std::string& softSpent, const std::string& hardReceived) {
    OnExchange.Raise(source, softSpent, hardReceived);
  }
  void SendForceUpdatePopup(const std::string& action, bool forcibly, const std::string& minBuild,
                            const std::string& recBuild) {
    OnForceUpdatePopup.Raise(action, forcibly, minBuild, recBuild);
  }
  std::string LoadLeaderboardState = "error";

  // An unforced start does nothing while the level isn't ready; a forced one tries again.
  void StartGame(bool isForced);
  void StopGame(GUIScreenType nextScreenType);
  void RestartGame();

  // The game is paused while anybody holds it. Its time then runs at 0.05.
  void PauseGame(bool isPaused, const Component* sender);
  bool IsGamePaused() const { return isGamePaused_; }

  void ChangeTimeScale(float targetTimeScale);
  void ChangeTimeScale(float startValue, float finalValue, float duration);  // eased over unscaled seconds

  bool IsGamePlaying() const { return isGamePlaying_; }
  bool IsStartApplication() const { return isStartApplication_; }
  bool IsPersonalDataRemovingInProgress() const { return isPersonalDataRemovingInProgress_; }
  void CallInNextFrame(std::function<void()> callback);  // at the end of this one

  void GetGlobalParameters(nlohmann::ordered_json& data) const override;

  void Construct(Services& services) override;
  void OnEnable() override;
  void OnDisable() override;
  void OnStart() override;
  void Tick(float dt) override;

 protected:
  void RegisterInstance() override;
  void UnregisterInstance() override;

 private:
  Task<> PreLoad();
  void CreateManager(const Asset<Template>& manager, std::size_t index);
  void StartApplication();
  void ShowFirstScreen();
  void CheckSuspendEvent(bool isEnteredBackground, bool isStartApplication);
  void CheckApplicationVersion();
  void SendTechData();
  void EaseTimeScale();
  void ForgetMatchEarnings();
  void ReportMatchEarnings();
  void StopForDataRemoval();

  CustomAdvertisingManager* customAdvertisingManager_ = nullptr;
  MaxAdvertisingServiceImplementor* maxAdvertising_ = nullptr;
  DebugTool* debugTool_ = nullptr;
  const InGameAbTestData* inGameAbTestData_ = nullptr;
  ZivazadHandler* zivazadHandler_ = nullptr;
  std::vector<Asset<Template>> preLoadedManagerTemplates;    // one a frame
  std::vector<Asset<Template>> postLoadedManagersTemplates;  // all at once

  bool isGameStarting_ = false;  // the menu is leaving
  bool isGamePaused_ = false, isGamePlaying_ = false, isStartApplication_ = false;
  bool isReady_ = false;  // the first screen has been asked for: the game ticks
  bool isPersonalDataRemovingInProgress_ = false;
  std::vector<Ref<const Component>> pauseSenders_;
  float currentTimeScaleChangingTime_ = 0, timeScaleChangingDuration_ = 0, startTimeScale_ = 1, finalTimeScale_ = 1;
  EventAggregator::Token dataDeletion_;
  std::vector<std::function<void()>> atEndOfFrame_;
};

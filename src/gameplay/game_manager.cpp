/*
 * Brings the game up, runs its matches and passes on the events of the application's life. PreLoad
 * creates the managers, StartApplication builds the level, and ShowFirstScreen opens the menu or
 * goes straight into a match; only then does isReady_ let Tick work and the player's input
 * through. Matches start and stop in callbacks of the screen change, so their flags change later
 * than the calls that ask for it. The pause is a list of holders, and work for the end of a frame
 * waits in atEndOfFrame_.
 */
#include "gameplay/game_manager.h"

#include "core/audio/audio_manager.h"
#include "core/gui/gui_manager.h"
#include "core/gui/gui_screen_manager.h"
#include "core/keys/audio_keys.h"
#include "core/platform/build_version.h"
#include "core/platform/intent_service.h"
#include "core/platform/memory_warning_manager.h"
#include "core/prefs/custom_prefs.h"
#include "core/scheduling/scheduler.h"
#include "debug/debug_tool.h"
#include "economy/ads/custom_advertising_manager.h"
#include "economy/ads/in_game_ab_test_data.h"
#include "economy/record/statistics_manager.h"
#include "economy/upgrades/upgrade_manager.h"
#include "engine/platform/app_events.h"
#include "engine/scene/services.h"
#include "engine/time/waits.h"
#include "gameplay/level/levels_manager.h"
#include "gameplay/tutorial_manager.h"
#include "meta/leagues/league_manager.h"
#include "meta/rewards/zivazad_handler.h"
#include "services/ads/max_advertising_service_implementor.h"
#include "services/consent/privacy_events.h"

template struct Registered<GameManager>;

namespace {
constexpr auto kLastStateChangeKey = "last_background_state_change_time";
constexpr auto kVersionKey = "application_version";
constexpr auto kFirstLaunchKey = "first_launch_complete";
constexpr float INTERVAL_BETWEEN_FORCED_GAME_START = 0.3f;

// The start goes on when a listener or the level fails.
template <class F>
void Attempt(const char* what, F work) {
  // Only exceptions derived from std::exception stop here; others go on to the caller.
  try {
    work();
  } catch (const std::exception& e) {
    LogError("{} failed: {}", what, e.what());
  }
}
void MemoryWarningCallback() {
  // Listeners run before the save, so preferences they write are part of it.
  GameEvents::OnGameMemoryWarning.Raise();
  CustomPrefs::Save();
}
}  // namespace

// ---- start ----
void GameManager::Construct(Services& services) {
  // Any of these may be missing from the scene, so each pointer is tested where it is used.
  debugTool_ = services.Find<DebugTool>();
  customAdvertisingManager_ = services.Find<CustomAdvertisingManager>();
  maxAdvertising_ = services.Find<MaxAdvertisingServiceImplementor>();
  inGameAbTestData_ = services.Find<InGameAbTestData>();
  zivazadHandler_ = services.Find<ZivazadHandler>();
}
void GameManager::RegisterInstance() {
  SingletonComponent::RegisterInstance();
  Listen(AppEvents::pauseChanged, [](bool paused) {
    if (paused) CustomPrefs::Save();
  });
  Listen(AppEvents::quitting, [] {
    OnGameUnload.Raise();
    CustomPrefs::Save();
  });
  if (customAdvertisingManager_)
    Listen(customAdvertisingManager_->OnAdHide, [this](AdModule module, AdActionResultType) {
      if (module != AdModule::Banner) PauseGame(false, this);
    });
  KxMemoryWarningManager::RegisterMemoryWarning(MemoryWarningCallback);
  Start(PreLoad());
}
// Also takes back the StaticContainer entry that PreLoad made. The base class is registered first
// and unregistered last.
void GameManager::UnregisterInstance() {
  KxMemoryWarningManager::UnregisterMemoryWarning(MemoryWarningCallback);
  StaticContainer::Leave(StaticType::GameManager, *this);
  SingletonComponent::UnregisterInstance();
}
void GameManager::OnEnable() {
  Listen(IntentService::OnApplicationEnteredBackground,
         [this](bool isEnteredBackground) { CheckSuspendEvent(isEnteredBackground, false); });
  Listen(GetWorld().endOfStep, [this] {
    // The list is swapped out before it runs, so a callback may queue another one without changing
    // the vector under the loop; that one waits for the next end of step.
    for (const auto& callback : std::exchange(atEndOfFrame_, {})) callback();
  });
  dataDeletion_ =
      EventDispatcher::Subscribe<PrivacyPersonalDataDeletingDetected>([this](const auto&) { StopForDataRemoval(); });
}
void GameManager::OnDisable() { EventDispatcher::Unsubscribe(dataDeletion_); }
void GameManager::OnStart() {
  // ShowFirstScreen lifts this with the same sender once the game is ready.
  if (!isReady_) GUIManager::InputDisable(this);
}

void GameManager::CreateManager(const Asset<Template>& manager, std::size_t index) {
  if (manager) {
    GetWorld().Instantiate(*manager, GetNode());
  } else {
    // An empty slot is reported by its index and skipped, so the managers after it are still
    // created.
    CustomDebug::LogError("{}: the manager template {} is empty", GetNode().name, index);
  }
}

Task<> GameManager::PreLoad() {
  // Three templates put three frames between the start and OnGameAwake, instead of one long stall.
  for (std::size_t i = 0; i < preLoadedManagerTemplates.size(); ++i) {
    CreateManager(preLoadedManagerTemplates[i], i);
    co_await NextFrame();
  }
  Attempt("OnGameAwake", [] { OnGameAwake.Raise(); });
  StaticContainer::Set(StaticType::GameManager, this);
  StartApplication();
  // The services wait until the managers exist and the level has been asked for.
  if (maxAdvertising_) maxAdvertising_->SetReady();
  if (zivazadHandler_) zivazadHandler_->IsReadyToInitialization = true;
  if (debugTool_) debugTool_->Enable();
}

void GameManager::StartApplication() {
  // These come before the events and the level below, so that their listeners are already in
  // place.
  for (std::size_t i = 0; i < postLoadedManagersTemplates.size(); ++i) CreateManager(postLoadedManagersTemplates[i], i);
  Attempt("OnGamePreLoad", [] { OnGamePreLoad.Raise(); });
  Attempt("CreateLevel", [] { LevelsManager::Instance()->CreateLevel(GameType::PenguinThrow); });
  // A duration of 0 makes EaseTimeScale return at once, so no easing is under way at the start.
  timeScaleChangingDuration_ = 0;
  Scheduler::Instance().CallMethodWithDelay(
      this, [this] { ShowFirstScreen(); }, 0);
}

void GameManager::ShowFirstScreen() {
  if (TutorialManager::Instance()->IsHitTutorialActive()) {
    AudioManager::Instance()->PlayAudioWithKey(AudioKeys::Music::MAIN_MENU_THEME);
    // Forced, because the level may not be ready yet and there is no menu from which the player
    // could try again.
    StartGame(true);
  } else {
    GUIScreenManager::Instance()->ShowScreen(GUIScreenType::Menu, "start_application");
  }
  Attempt("OnGamePostLoad", [] { OnGamePostLoad.Raise(); });
  CheckApplicationVersion();
  // Marked as an application start, so listeners can tell it from a return from the background.
  CheckSuspendEvent(false, true);
  if (const auto record = StatisticsManager::Instance()) record->SetSessionsCount(record->SessionsCount() + 1);
  isReady_ = true;
  GUIManager::InputEnable(this);
  SendTechnicalStep("02_load_screen");
  SendTechData();
}

// ---- each frame ----
void GameManager::Tick(float dt) {
  if (!isReady_) return;
  LevelsManager::Instance()->UpdateLevelsManager(dt);
  EaseTimeScale();
}
void GameManager::CallInNextFrame(std::function<void()> callback) {
  // An empty function is dropped here because calling it at the end of the frame would throw.
  if (callback) atEndOfFrame_.push_back(std::move(callback));
}

void GameManager::EaseTimeScale() {
  // Ends a finished ease and also keeps a duration of 0 away from the division below.
  if (currentTimeScaleChangingTime_ >= timeScaleChangingDuration_) return;
  // Unscaled time is used because a scaled step would let the ease slow itself down. From 1 to 0.2
  // over 0.5 seconds, the scale is 0.6 after 0.25 seconds.
  currentTimeScaleChangingTime_ += Clock::Main().UnscaledStep();
  const float t = Clamp01(currentTimeScaleChangingTime_ / timeScaleChangingDuration_);
  Clock::Main().SetBaseScale(Lerp(startTimeScale_, finalTimeScale_, t));
}
void GameManager::ChangeTimeScale(float targetTimeScale) {
  // The target also becomes the end value of an ease still under way, so that one arrives here
  // too.
  finalTimeScale_ = targetTimeScale;
  Clock::Main().SetBaseScale(targetTimeScale);
}
void GameManager::ChangeTimeScale(float startValue, float finalValue, float duration) {
  // Nothing changes until the next Tick, and the duration must be above 0: with 0 the ease counts
  // as finished and finalValue is not applied.
  startTimeScale_ = startValue;
  finalTimeScale_ = finalValue;
  currentTimeScaleChangingTime_ = 0;
  timeScaleChangingDuration_ = duration;
}

void GameManager::PauseGame(bool isPaused, const Component* sender) {
  // Removing the sender first means that pausing twice still counts as one hold. If A and B hold
  // the pause and A releases it, B stays in the list. Holders that no longer exist are dropped as
  // well, so they can't block the game for good.
  std::erase_if(pauseSenders_, [&](const auto& holder) { return !holder || holder == sender; });
  if (isPaused && sender) pauseSenders_.emplace_back(sender);
  if (std::exchange(isGamePaused_, !pauseSenders_.empty()) == isGamePaused_) return;
  Clock::Main().SetPaused(isGamePaused_);
  OnGamePause.Raise(isGamePaused_);
}

// ---- matches ----
void GameManager::StartGame(bool isForced) {
  // A second request while the old screen is leaving would start the level twice.
  if (isGameStarting_) return;
  ForgetMatchEarnings();
  const auto level = LevelsManager::Instance()->CurrentLevel();
  if (level && level->IsGameStartAvailable()) {
    isGameStarting_ = true;
    GUIScreenManager::Instance()->HideCurrentAndShow(GUIScreenType::Game, "start_game",
                                                     [self = Ref<GameManager>(this), level](GUIControl*) {
                                                       if (!self) return;
                                                       self->isGameStarting_ = false;
                                                       if (!level) return;
                                                       // Set before StartLevel and OnGameStart, so code
                                                       // they call already sees a match in progress.
                                                       self->isGamePlaying_ = true;
                                                       level->StartLevel();
                                                       OnGameStart.Raise();
                                                     });
  } else if (isForced) {
    // Repeats every 0.3 seconds until the level accepts the start or another start is under way.
    Scheduler::Instance().CallMethodWithDelay(
        this, [this] { StartGame(true); }, INTERVAL_BETWEEN_FORCED_GAME_START);
  }
}
void GameManager::ForgetMatchEarnings() {
  const auto record = StatisticsManager::Instance();
  record->CoinsGetOnLevel = record->ComboRewardOnLevel = 0;
}
void GameManager::ReportMatchEarnings() {
  const auto record = StatisticsManager::Instance();
  record->SendAnalyticCoinsGetOnLevel();
  record->SendAnalyticComboGetOnLevel();
  // Only after both reports, which would otherwise send zeros.
  ForgetMatchEarnings();
}

void GameManager::StopGame(GUIScreenType nextScreenType) {
  ReportMatchEarnings();
  GUIScreenManager::Instance()->HideCurrentAndShow(nextScreenType, "stop_game",
                                                   [self = Ref<GameManager>(this)](GUIControl*) {
                                                     if (!self) return;
                                                     // Listeners still see IsGamePlaying() as true here;
                                                     // the flag falls after them.
                                                     OnGameStop.Raise();
                                                     self->isGamePlaying_ = false;
                                                   });
}
void GameManager::RestartGame() {
  ReportMatchEarnings();
  // A match ended in slow motion must not hand its time scale to the next one.
  ChangeTimeScale(1);
  if (const auto level = LevelsManager::Instance()->CurrentLevel()) level->RestartLevel();
  OnGameRestart.Raise();
}

// ---- the application's life ----
void GameManager::CheckSuspendEvent(bool isEnteredBackground, bool isStartApplication) {
  isStartApplication_ = isStartApplication;
  const DateTime now = DateTime::UtcNow();  // clocks are put forward and back
  // Without a stored time the default is now, which gives 0. A clock set back ten minutes gives 0
  // as well, not minus ten.
  const TimeSpan interval = std::max(TimeSpan(0), now - CustomPrefs::GetDateTime(kLastStateChangeKey, now).ToUtc());
  const auto raise = [=] { OnGameSuspend.Raise(isEnteredBackground, isStartApplication, interval); };
  // On the way to the background there may be no further frame, so listeners are told at once. The
  // lambda holds its own copy of the interval, which the new time stored below doesn't affect.
  if (isEnteredBackground)
    raise();
  else
    CallInNextFrame(raise);
  CustomPrefs::SetDateTime(kLastStateChangeKey, DateTime::Now());
}

void GameManager::CheckApplicationVersion() {
  const std::string stored = CustomPrefs::GetString(kVersionKey);
  if (stored == kBuildVersion) return;
  CustomPrefs::SetString(kVersionKey, kBuildVersion);
  // An empty stored version means a first launch, which is recorded but not announced as a change.
  if (!stored.empty()) OnApplicationVersionChanged.Raise();
}
void GameManager::GetGlobalParameters(nlohmann::ordered_json& data) const {
  const auto upgrades = UpgradeManager::Instance();
  const auto level = [&](UpgradeType type) {
    const UpgradeInfo* upgrade = upgrades->GetUpgradeInfo(type);
    // An upgrade that isn't found is reported as level 0.
    return upgrade ? upgrade->Level() : 0;
  };
  const auto record = StatisticsManager::Instance();
  data["power_level"] = level(UpgradeType::Ability);
  data["speed_level"] = level(UpgradeType::MaxVelocity);
  data["rebound_level"] = level(UpgradeType::GroundCollision);
  data["beat_score_level"] = level(UpgradeType::BeatForce);
  data["best_distance"] = static_cast<int>(record->MaxDistance);
  data["soft_balance"] = ShortestDouble(record->Coins());
  data["hard_balance"] = ShortestDouble(record->Gems());
  data["level_count"] = record->MatchesCount();
  data["playtime"] = record->PlaytimeSeconds();
  data["daily_keys"] = zivazadHandler_ ? zivazadHandler_->DailyCodesCount() : 0;
  data["global_keys"] = zivazadHandler_ ? zivazadHandler_->TotalCodesCount() : 0;
  data["zivazad_ref"] = inGameAbTestData_ && inGameAbTestData_->IsMediaSourceConfigApplied;
  const auto leagues = LeagueManager::InstanceIfExist();
  // Both the manager and its current league have to be there; otherwise the data says
  // "not_loaded".
  const auto* league = leagues && leagues->CurrentLeague() ? leagues->GetLeague(record->MaxDistance) : nullptr;
  data["league"] = league ? league->leagueName : "not_loaded";
}
void GameManager::SendTechData() {
  if (CustomPrefs::HasKey(kFirstLaunchKey)) return;
  SendTechDataRequested.Raise();
  // Stored after the event, so the request goes out once and later launches return above.
  CustomPrefs::SetBool(kFirstLaunchKey, true);
}

void GameManager::StopForDataRemoval() {
  // Neither this hold nor the input lock is released in this method. Audio is switched off only if
  // its manager exists, so none is created for it.
  PauseGame(true, this);
  GUIManager::InputDisable(this);
  if (const auto audio = AudioManager::InstanceIfExist()) {
    audio->DisableMusic();
    audio->DisableSounds();
  }
  isPersonalDataRemovingInProgress_ = true;
}

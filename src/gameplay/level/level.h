#pragma once
#include "core/game_events.h"
#include "core/types/collidable_types.h"
#include "core/types/level_types.h"
#include "engine/scene/template.h"
#include "gameplay/flight/flyer/flying_character_types.h"
#include "gameplay/flight/match.h"
#include "gameplay/level/dead_characters.h"
#include "gameplay/level/distance_marks.h"
#include "gameplay/level/partner_goal.h"
#include "gameplay/level/result_boards.h"
#include "gameplay/level/revive_service.h"
#include "gameplay/level/road_lessons.h"
#include "gameplay/level/whacking.h"
#include "gameplay/posters/poster_level.h"

class Background;
class BeatingCharacter;
class CustomAdvertisingManager;
class FlyingCharacter;
class GUIScreen;
class StartBackground;
enum class UpgradeType;

// One throw of the penguin after another, from the first tap to the result. A run is the play between two
// set-ups; a miss gives another throw within it. Everything moves from UpdateLevel, in a fixed order.
class Level : public Component, public LevelEvents, public FlightEvents {
 public:
  static constexpr int MIN_COMBO_COLLIDES_COUNT = 2;
  static inline Event<Vec2> OnFlyingStart;   // its velocity
  static inline Event<float> OnFlightEnded;  // its distance, before anything of the result is stored
  static inline Event<float> OnScoreMultiplierUpdate;
  static inline Event<int, Vec2> OnCollisionWithObstacle;  // hits since the last ground contact
  static inline Event<> SkyDiverChanged;                   // each step above the view
  static inline Event<> OnLeagueLineReached;
  static inline Event<int> OnPartnerGoalReached;  // its distance
  static inline Event<BoardType> OnBoardShowed;
  static inline Event<const std::string&> MilestoneReached;  // for analytics: "complete_level_5"
  static inline Event<> OnFinishedMatchLeft;                 // the menu is shown again

  REFLECT(Level, beatShakeDuration, beatShakeRadius, minPausePopupMatches, flyingCharacterUpgradeTypes,
          beatingCharacterUpgradeTypes, minTimeForAutomaticShowingMenuScreen, killingPiranhasDelay, finishDelay,
          whacking, _launchVector, (BoostersBombForce, .remote = "BoostersBombForce"), marks, lessons, deadCharacters,
          resultBoards, partnerGoal, minHeightForAirBillboard, (AirplaneMinLevel, .remote = "GadsmeAirplaneLevel"),
          (AirBalloonMinLevel, .remote = "GadsmeAirBalloonLevel"))

  // ---- for the managers ----
  void InitLevel();
  void UpdateLevel(float deltaTime);
  void RestartLevel();
  bool IsGameStartAvailable() const;  // both characters are ready
  void StartLevel();

  // ---- for tutorials and screens ----
  void ForceBeat();
  void SendFinish(bool leave);
  void WhackAMole();
  void BoardEndFalling(float leftBorderPosition, float rightBorderPosition);

  LevelState CurrentLevelState() const { return state_; }
  float Distance() const { return distance_; }
  float ScoreCoefficient() const { return scoreMultiplier_; }
  int CountCollisions() const { return collisionsInAir_; }
  int ComboMax() const { return comboMax_; }
  float SkyDiverValue() const { return skyDiverTime_; }
  BitKickType KickType = BitKickType::NONE;

  FlyingCharacter* CurrentFlyingCharacter() const;
  BeatingCharacter* CurrentBeatingCharacter() const;
  Vec2 CurrentFlyingCharacterPosition() const;
  Background* CurrentBackground() const;
  void ReplaceBackground(BackgroundType type);         // at once, in full view
  Vec2 CameraOffset() const { return cameraOffset_; }  // its way in this step
  bool AreAirPostersEnabled() const { return AirplaneMinLevel >= 1 || AirBalloonMinLevel >= 1; }
  bool IsAirplaneActive() const { return IsPosterLevelReached(AirplaneMinLevel); }
  bool IsAirBalloonActive() const { return IsPosterLevelReached(AirBalloonMinLevel); }
  bool IsFlyingInAirBillboardZone() const;  // so high that nobody sees what stands on the road
  const Whacking& GetWhacking() const { return whacking; }
  void DeleteFlyingCharacters() { deadCharacters.DeleteFlyingCharacters(); }
  Vec2 TutorialPosition() const { return tutorialPosition_; }

  float XAtDistance(float atDistance) const { return marks.XAt(atDistance); }

  void Construct(Services& services) override;
  void OnEnable() override;

 private:
  // ---- level.cpp: states and what changes them ----
  void ListenToGame();
  void ListenToFlight();
  void ListenToMenus();
  void SetState(LevelState state);
  void SetBannerShown(bool isShown) const;
  void EnterWaitingKick();
  void EnterFlying();
  void EnterFinish();
  void SetDistance(float distance);
  void MainButtonPressed();
  void Beat();
  void BeatingCharacter_OnBeat();
  void FlyingCharacter_OnStateChanged(FlyingCharacter& character, FlyingCharacterState state);
  void FlyingCharacter_OnCollide(CollidableType type, CollisionReactionType reaction);
  void UpdateScoreMultiplier();
  void LoseBoosters();

  // ---- level_frame.cpp: each step ----
  void UpdateFlying(float deltaTime, Vec2 penguinPosition);
  void UpdateSkyDiver(float deltaTime, float penguinHeight);
  void UpdateRoad(float deltaTime, float leftEdge, float rightEdge);
  float DistanceWithStartMultiplier() const;  // as if nothing had been upgraded
  void UpdateTimers(float deltaTime);
  float RoadSpeed() const;  // the share of the camera's way that the road follows

  // ---- level_finish.cpp: results, whacking, bomb and revive, restart ----
  Task<> FinishThrow();
  void ShowLeaderBoard();
  void StartFatality();
  void FinishLevel();
  void RenewLevel();
  void LeaveResults(const char* tutorialReason, const char* reason, std::function<void()> onMenuShown = {});
  void GUIScreen_OnShow(GUIScreen& screen);
  void GUIScreen_OnHide(GUIScreen& screen);
  void EnterWhackAMole();
  void FlyingCharacter_OnWhackFinished();
  void ReturnToJump();
  Task<> ProcessRevive();
  void PlaceCharacters(const StartBackground& start);

  // authored
  float beatShakeDuration = 0.25f, beatShakeRadius = 22;
  int minPausePopupMatches = 1;
  std::vector<UpgradeType> flyingCharacterUpgradeTypes, beatingCharacterUpgradeTypes;  // who cheers for which
  float minTimeForAutomaticShowingMenuScreen = 10;
  float killingPiranhasDelay = 0.5f, finishDelay = 0.5f;  // between the end of the flight and its result
  Whacking whacking;
  Vec2 _launchVector{-0.8f, 0.6f};
  float BoostersBombForce = 3000;
  DistanceMarks marks;
  RoadLessons lessons;
  DeadCharacters deadCharacters;
  ResultBoards resultBoards;
  PartnerGoal partnerGoal;
  float minHeightForAirBillboard = 4000;
  int AirplaneMinLevel = 0, AirBalloonMinLevel = 0;  // of the posters they carry

  IReviveService* reviveService_ = nullptr;
  CustomAdvertisingManager* ads_ = nullptr;
  LevelState state_ = LevelState::None;
  int run_ = 0;  // waits check afterwards that it is still the same
  Ref<FlyingCharacter> penguin_;
  Ref<BeatingCharacter> bear_;
  Ref<Background> background_;
  Vec2 startPosition_, tutorialPosition_;
  float previousX_ = 0;
  Vec2 cameraOffset_;

  float distance_ = 0, scoreMultiplier_ = 1;
  int collisionsInAir_ = 0, comboMax_ = 0;
  int dashDistance_ = 0;  // where the dash began; 0: its hit is reported
  float skyDiverTime_ = 0;
  bool isSkyDiver_ = false;
  float idleTime_ = 0;
  double playTime_ = 0;
  bool isPlayTimeRunning_ = false, isFrameSkipped_ = false;

  bool isRecordBroken_ = false;
};

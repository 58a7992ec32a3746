#pragma once
#include <deque>
#include <optional>

#include "economy/upgrades/automatic_upgrades.h"
#include "gameplay/flight/collidables/obstacle_general.h"
#include "gameplay/flight/road/obstacle_settings.h"
#include "gameplay/tutorial_manager.h"

class IZbdService;
class Level;
class Template;
struct ZbdSettings;

// Stocks the road ahead of the flyer: obstacles from weighted lists that change with the distance, a chest
// now and then, fixed lists for tutorials, and pickups along the way it will fly. What was passed goes back
// to its pool. Positions are the world's; ahead means smaller x.
class ObstacleManager : public SingletonComponent<ObstacleManager> {
 public:
  REFLECT(ObstacleManager, additionalDistanceForDeleting, positiveRandomObstaclesGenerationSettingsDuvivuMode,
          negativeRandomObstaclesGenerationSettingsDuvivuMode, startPositiveDuvivuRandomChance,
          finishPositiveDuvivuRandomChance, positiveDuvivuModeRandomChanceCurve, startPositiveDuvivuCheatedChance,
          finishPositiveDuvivuCheatedChance, positiveDuvivuModeCheatedChanceCurve, obstaclesDistanceGenerationInfo,
          firstMatchesGenerationSettings, minSecondsOfflineForCheatedGeneration, minMatchesForCheatedGeneration,
          matchesLastingCheatedGeneration, matchesBetweenCheatedGeneration, boughtUpgradesTypesForCheatedGeneration,
          minBoughtUpgradesForCheatedGeneration, countGamesBetweenChests, minMatchesForChest, minBounceForChestCreate,
          maxBounceForChestCreate, rizadoZivevAbilityTutorialGenerationSettings,
          neededRizadoZivevAbilityTutorialObstaclesType, abilityTutorialCheatedObstaclesTypes,
          hitTutorialGenerationSettings, amazingHitTutorialGenerationSettings, backgroundsOffsetMultiplierSettings,
          money, bitcoins, (ObstacleGenerationConfigJson, .remote = "ObstacleGenerationConfig"),
          (PenguinCoinGenerationConfigJson, .remote = "PenguinCoinGenerationConfig"))

  void InitObstacles();  // for a new match
  void UpdateObstacleManager(float deltaTime, float offset, const Level& currentLevel,
                             Vec2 currentFlyingCharacterVelocity, float cameraLeftXPosition);
  void SetGenerationObstaclesAvailability(bool isAvailable);
  void ResetGeneration();
  void RemoveObstacle(ObstacleGeneral& obstacle);
  void SetFlyingCharacterDetection();  // the dash tutorial looks for its obstacles anew

  const std::vector<BackgroundOffsetMultiplierSetting>& BackgroundsOffsetMultiplierSettings() const {
    return backgroundsOffsetMultiplierSettings;
  }
  const std::vector<Ref<ObstacleGeneral>>& ExistedObstacles() const { return obstacles_; }  // the farthest last
  const std::vector<Ref<ObstacleGeneral>>& ExistedMoney() const { return pickups_; }

  void Construct(Services& services) override;
  void OnEnable() override;

 protected:
  void RegisterInstance() override;

 private:
  static constexpr std::size_t ObstaclesGeneratingBufferSize = 5;
  static constexpr float KillerWhaleYOffset = 400;  // from that height on a whale can leap at the flyer
  using Rows = std::vector<ObstacleGenerationSettings>;
  struct ObstacleTypeListWrapper {
    std::vector<ObstacleType> InternalList;
    REFLECT(ObstacleTypeListWrapper, InternalList)
  };

  // ---- placing (obstacle_manager.cpp) ----
  void TrySpawnRandomObstacles();
  void TrySpawnObstacles(float landingX);
  ObstacleGeneral* Place(ObstacleType type, float x);
  float PlaceOf(ObstacleType type, float x) const;
  ObstacleGeneral* GetAvailableObject(const Template& look);
  void UpdateAll(std::vector<Ref<ObstacleGeneral>>& list, const ObstacleStep& step);
  void WarmUp();

  // ---- what comes next (obstacle_draw.cpp) ----
  ObstacleType GenerateObstacle(float currentDistance);
  void GeneratePositiveObstacle();
  void GenerateNegativeObstacle();
  ObstacleType GenerateWeightedObstacle(const Rows& rows) const;
  bool IsEligible(const ObstacleGenerationSettings& row) const;
  static Rows WorkingList(const Rows& source);
  ObstacleDistanceGenerationInfo* DistanceInfoOf(ObstacleType type);
  void CheckChestGenerationConditions();
  void DrawChestThreshold();
  void RecalculateCheatedGenerationAvailability(double secondsAway);

  // ---- tutorials (obstacle_tutorials.cpp) ----
  void RecordForTutorials(ObstacleGeneral& obstacle);
  void DetectForTutorials();
  void ShowHelp(const ObstacleGeneral& obstacle);
  void FlyingCharacter_OnCollide(CollidableType type, CollisionReactionType reaction);
  void Level_OnAbilityStartActive();

  // ---- pickups (pickup_placement.cpp) ----
  void InitMoney();
  void ApplyRemoteConfigs();
  void TrySpawnMoney();
  bool SpawnBitcoin(float x, float bound);
  void SpawnCoin(float x, float bound);
  void SpawnGem(float lastX);
  void GenerateCheatedGem();
  ObstacleGeneral* TakePickup(ObstacleType type);
  std::optional<float> HeightAt(float x) const;  // of the flight
  void NextPickup(bool isSpacingDrawn);

  // authored
  float additionalDistanceForDeleting = 1000;
  Rows positiveRandomObstaclesGenerationSettingsDuvivuMode, negativeRandomObstaclesGenerationSettingsDuvivuMode;
  float startPositiveDuvivuRandomChance = 0.7f, finishPositiveDuvivuRandomChance = 0.4f;
  Curve positiveDuvivuModeRandomChanceCurve;
  float startPositiveDuvivuCheatedChance = 0.9f, finishPositiveDuvivuCheatedChance = 0.6f;
  Curve positiveDuvivuModeCheatedChanceCurve;
  std::vector<ObstacleDistanceGenerationInfo> obstaclesDistanceGenerationInfo;
  std::vector<ObstacleTypeListWrapper> firstMatchesGenerationSettings;  // by match; entry 0 is never used
  float minSecondsOfflineForCheatedGeneration = 3600;
  int minMatchesForCheatedGeneration = 1, matchesLastingCheatedGeneration = 1, matchesBetweenCheatedGeneration = 8;
  std::vector<UpgradeType> boughtUpgradesTypesForCheatedGeneration;
  int minBoughtUpgradesForCheatedGeneration = 3;
  int countGamesBetweenChests = 5, minMatchesForChest = 3;
  int minBounceForChestCreate = 2, maxBounceForChestCreate = 5;
  std::vector<ObstacleType> rizadoZivevAbilityTutorialGenerationSettings;
  std::vector<ObstacleType> neededRizadoZivevAbilityTutorialObstaclesType, abilityTutorialCheatedObstaclesTypes;
  std::vector<ObstacleType> hitTutorialGenerationSettings, amazingHitTutorialGenerationSettings;
  std::vector<BackgroundOffsetMultiplierSetting> backgroundsOffsetMultiplierSettings;
  ObstacleGenerationConfig money;
  ZbdCoinsGenerationConfig bitcoins;
  std::string ObstacleGenerationConfigJson, PenguinCoinGenerationConfigJson;

  const IZbdService* zbdService_ = nullptr;
  const ZbdSettings* zbdSettings_ = nullptr;
  const Level* level_ = nullptr;  // of the step that runs
  float leftEdge_ = 0;            // of the view
  std::vector<Ref<ObstacleGeneral>> obstacles_, pickups_;
  bool isGeneratingObstaclesEnabled_ = false;

  Rows positiveRows_, negativeRows_;
  std::deque<ObstacleType> preGeneratedObstacles_;
  GenerationInfo currentGenerationInfo_;
  float currentGeneratedObstacleXPosition_ = 0;
  float lastLandingX_ = 0;
  BackgroundType currentBackgroundType_{};
  bool isCheatedGenerationAvailable_ = false, isCheatedGenerationActive_ = false;
  int boughtUpgradesForCheatedGeneration_ = 0;
  bool isChestAvailable_ = false, isChestCreated_ = false;
  int countBounce_ = 0, countBounceForCreateChest_ = 0;

  std::vector<Ref<ObstacleGeneral>> neededForTutorial_;
  std::size_t tutorialObstacleCount_ = 0;
  bool canDetectForTutorial_ = false;
  std::deque<Ref<ObstacleGeneral>> oneTimeHelps_;
  bool isMiniHelpActive_ = false;

  float distanceBetweenMoney_ = 0;
  ObstacleType nextPickup_ = ObstacleType::Coin;
  float lastCheatedGemX_ = 0;
  float lastBitcoinDistance_ = 0, nextBitcoinDistance_ = 0;
};

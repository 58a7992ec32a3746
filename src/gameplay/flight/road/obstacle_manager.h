#pragma once
#include <deque>

#include "core/singletons/singleton_component.h"
#include "economy/upgrades/automatic_upgrades.h"
#include "engine/scene/template.h"
#include "gameplay/flight/road/pickup_placement.h"

// Stocks the road ahead of the flyer: obstacles from weighted lists that change with the distance, a chest
// now and then, fixed lists for tutorials, and pickups along the way it will fly. What was passed goes back
// to its pool. Positions are the world's; ahead means smaller x.
class ObstacleManager : public SingletonComponent<ObstacleManager> {
 public:
  REFLECT(ObstacleManager, additionalDistanceForDeleting, startPositiveDuvivuRandomChance,
          finishPositiveDuvivuRandomChance, positiveDuvivuModeRandomChanceCurve, startPositiveDuvivuCheatedChance,
          finishPositiveDuvivuCheatedChance, positiveDuvivuModeCheatedChanceCurve, firstMatchesGenerationSettings,
          minSecondsOfflineForCheatedGeneration, minMatchesForCheatedGeneration, matchesLastingCheatedGeneration,
          matchesBetweenCheatedGeneration, boughtUpgradesTypesForCheatedGeneration,
          minBoughtUpgradesForCheatedGeneration, countGamesBetweenChests, minMatchesForChest, minBounceForChestCreate,
          maxBounceForChestCreate, rizadoZivevAbilityTutorialGenerationSettings, hitTutorialGenerationSettings,
          amazingHitTutorialGenerationSettings, backgroundsOffsetMultiplierSettings, obstaclesTemplates, sealObstacle,
          pickups)
  std::string Problem() const;
  static inline Event<ObstacleGeneral&> Placed;  // it stands on the road now

  void InitObstacles();  // for a new match
  void UpdateObstacleManager(const RoadStep& step);
  void SetGenerationObstaclesAvailability(bool isAvailable, Lesson lesson = Lesson::None);
  void ResetGeneration();
  void RemoveObstacle(ObstacleGeneral& obstacle);
  ObstacleGeneral* Take(ObstacleType type);  // from its pool; null when there is no template of that kind

  ObstacleGeneral& Seal() const { return *seal_; }  // its bounce is also the Spring booster's
  const std::vector<Ref<ObstacleGeneral>>& ExistedObstacles() const { return obstacles_; }  // the farthest last
  const std::vector<Ref<ObstacleGeneral>>& ExistedMoney() const { return pickups.OnRoad(); }

  void Construct(Services& services) override;
  void OnEnable() override;

 protected:
  void RegisterInstance() override;

 private:
  static constexpr std::size_t ObstaclesGeneratingBufferSize = 5;
  static constexpr float KillerWhaleYOffset = 400;  // from that height on a whale can leap at the flyer
  struct Row {
    ObstacleType type = ObstacleType::None;
    RoadPlace place;
  };
  using Rows = std::vector<Row>;
  struct ObstacleTypeListWrapper {
    std::vector<ObstacleType> InternalList;
    REFLECT(ObstacleTypeListWrapper, InternalList)
  };

  // ---- placing (obstacle_manager.cpp) ----
  void TrySpawnRandomObstacles();
  void TrySpawnObstacles(float landingX);
  ObstacleGeneral* Place(ObstacleType type, float x);
  float PlaceOf(ObstacleType type, float x) const;
  void UpdateAll(const std::vector<Ref<ObstacleGeneral>>& list);
  void WarmUp();

  // ---- what comes next (obstacle_draw.cpp) ----
  ObstacleType GenerateObstacle(float currentDistance);
  void GeneratePositiveObstacle();
  void GenerateNegativeObstacle();
  ObstacleType GenerateWeightedObstacle(const Rows& rows) const;
  bool IsEligible(const Row& row) const;
  Rows WorkingList(RoadList list) const;
  const Template* TemplateOf(ObstacleType type) const;  // one of that kind by chance; null when there is none
  void CheckChestGenerationConditions();
  void DrawChestThreshold();
  void RecalculateCheatedGenerationAvailability(double secondsAway);

  // authored
  float additionalDistanceForDeleting = 1000;
  float startPositiveDuvivuRandomChance = 0.7f, finishPositiveDuvivuRandomChance = 0.4f;
  Curve positiveDuvivuModeRandomChanceCurve;
  float startPositiveDuvivuCheatedChance = 0.9f, finishPositiveDuvivuCheatedChance = 0.6f;
  Curve positiveDuvivuModeCheatedChanceCurve;
  std::vector<ObstacleTypeListWrapper> firstMatchesGenerationSettings;  // by match; entry 0 is never used
  float minSecondsOfflineForCheatedGeneration = 3600;
  int minMatchesForCheatedGeneration = 1, matchesLastingCheatedGeneration = 1, matchesBetweenCheatedGeneration = 8;
  std::vector<UpgradeType> boughtUpgradesTypesForCheatedGeneration;
  int minBoughtUpgradesForCheatedGeneration = 3;
  int countGamesBetweenChests = 5, minMatchesForChest = 3;
  int minBounceForChestCreate = 2, maxBounceForChestCreate = 5;
  std::vector<ObstacleType> rizadoZivevAbilityTutorialGenerationSettings;
  std::vector<ObstacleType> hitTutorialGenerationSettings, amazingHitTutorialGenerationSettings;
  std::vector<BackgroundOffsetMultiplierSetting> backgroundsOffsetMultiplierSettings;
  std::vector<Asset<Template>> obstaclesTemplates;
  Asset<Template> sealObstacle;
  PickupPlacement pickups;

  Ref<ObstacleGeneral> seal_;
  const RoadStep* step_ = nullptr;  // that runs
  Lesson lesson_ = Lesson::None;
  std::vector<Ref<ObstacleGeneral>> obstacles_;
  bool isGeneratingObstaclesEnabled_ = false;

  Rows positiveRows_, negativeRows_;
  std::map<ObstacleType, float> lastX_;  // where the last of a kind was placed, on a road that stands still
  std::deque<ObstacleType> preGeneratedObstacles_;
  GenerationInfo currentGenerationInfo_;
  float currentGeneratedObstacleXPosition_ = 0;
  float lastLandingX_ = 0;
  bool isCheatedGenerationAvailable_ = false, isCheatedGenerationActive_ = false;
  int boughtUpgradesForCheatedGeneration_ = 0;
  bool isChestAvailable_ = false, isChestCreated_ = false;
  int countBounce_ = 0, countBounceForCreateChest_ = 0;
};

#pragma once
#include "core/singletons/singleton_component.h"
#include "core/types/level_types.h"
#include "engine/scene/template.h"
#include "gameplay/flight/flyer/flying_character_types.h"
#include "gameplay/level/locations/background.h"

class FlyingCharacter;
class ParticleSystemHandler;

// From which distance on the next location follows.
struct BackgroundChangeInfo {
  BackgroundType type = BackgroundType::StartLocation;
  float distanceForNextBackground = 0;
  REFLECT(BackgroundChangeInfo, type, distanceForNextBackground)
};

// The snowfall of a location.
struct BackgroundEffectInfo {
  BackgroundType type = BackgroundType::StartLocation;
  std::string backgroundChangeEffectName;  // empty: none
  REFLECT(BackgroundEffectInfo, type, backgroundChangeEffectName)
};

// The sequence of locations, and the backgrounds that are in the world.
class BackgroundManager : public SingletonComponent<BackgroundManager> {
 public:
  REFLECT(BackgroundManager, backgroundsTemplates, (spaceBackgroundTemplate, .optional = true), backgroundsChangeInfos,
          backgroundsEffectInfos, backgroundHeight, spaceGradientOffset,
          (LocationDistancesConfigJson, .remote = "LocationDistances"))

  static inline Event<BackgroundType> OnNeedChangeBackground;  // the next one is due: the level makes it
  static inline Event<BackgroundType> OnBackgroundChanged;     // it is there, still ahead of the view
  static inline Event<> OnSceneryChange;  // its road comes into view: the wind must cover the change

  // Null when no template has that type.
  Background* CreateBackground(BackgroundType backgroundType, Node& parent, bool isNeedTile, bool isNeedDeletePrevious);
  Background* ChangeBackground(BackgroundType next, Node& parent);  // in flight: the old road stays until it is passed
  void ChangeScenery();                                             // now, while nobody can see it
  void UpdateBackgroundManager(Vec2 offset);
  void UpdateLayers(Vec2 offset);
  void ResetBackgrounds();

  BackgroundType InitialBackgroundType() const;
  const std::vector<Ref<Background>>& ExistingBackgrounds() const { return existingBackgrounds_; }  // oldest first
  const std::vector<BackgroundChangeInfo>& BackgroundsChangeInfos() const { return backgroundsChangeInfos; }
  float BackgroundHeight() const { return backgroundHeight; }
  float SpaceGradientOffset() const { return spaceGradientOffset; }
  Color SpaceBackgroundColor() const;

  void Construct(Services& services) override;
  void OnEnable() override;

 protected:
  void RegisterInstance() override;

 private:
  static constexpr float SpaceBackgroundHeight = 2500;
  const Template* TemplateOf(BackgroundType type) const;
  Background& Make(const Template& from, Node& parent);
  void DestroyBackgrounds();
  void ChangeSnowFullEffect(BackgroundType type);
  void Level_OnDistanceChanged(float distance);
  void Level_OnLevelStateChanged(LevelState state, Vec2 position);
  void FlyingCharacter_OnStateChanged(FlyingCharacter& character, FlyingCharacterState state);

  std::vector<Asset<Template>> backgroundsTemplates;
  Asset<Template> spaceBackgroundTemplate;
  std::vector<BackgroundChangeInfo> backgroundsChangeInfos;
  std::vector<BackgroundEffectInfo> backgroundsEffectInfos;
  float backgroundHeight = 1800;
  float spaceGradientOffset = 1500;
  std::string LocationDistancesConfigJson;

  std::vector<Ref<Background>> existingBackgrounds_;
  Ref<Background> spaceBackground_;
  Ref<Background> comingBackground_;  // its scenery is not shown yet
  bool isSceneryChanging_ = false;
  std::size_t awaited_ = 0;  // the entry whose distance is waited for; past the end: none
  Ref<ParticleSystemHandler> snowEffect_;
  bool isFlyingStateActivated_ = false;
  LevelState currentLevelState_ = LevelState::None;
  FlyingCharacterState flyerState_ = FlyingCharacterState::None;
};

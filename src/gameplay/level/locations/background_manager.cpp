/*
 * Keeps the backgrounds of the world and leads from one location to the next. The flown distance
 * raises OnNeedChangeBackground; ChangeBackground lays the new road to the left of the old one,
 * still without scenery. UpdateBackgroundManager raises OnSceneryChange once the old road's end
 * comes into view, and ChangeScenery swaps scenery and snow. comingBackground_ is set between
 * ChangeBackground and ChangeScenery. The space background is kept outside existingBackgrounds_
 * and depends on the flyer's state and the height of the view.
 */
#include "gameplay/level/locations/background_manager.h"

#include "core/effects/particle_system_manager.h"
#include "core/pools/object_pool.h"
#include "core/util/outside_distances.h"
#include "economy/record/statistics_manager.h"
#include "engine/platform/input.h"
#include "engine/scene/services.h"
#include "gameplay/flight/flyer/flying_character.h"
#include "gameplay/game_manager.h"
#include "gameplay/level/camera/camera_controller.h"
#include "gameplay/level/level.h"
#include "services/remote_config/remote_config_service.h"

template struct Registered<BackgroundManager>;

void BackgroundManager::Construct(Services& services) {
  if (auto* remote = services.Find<RemoteConfigService>()) remote->Bind(*this);
}
void BackgroundManager::RegisterInstance() {
  SingletonComponent::RegisterInstance();
  ReplaceDistances("LocationDistances", LocationDistancesConfigJson, backgroundsChangeInfos,
                   &BackgroundChangeInfo::distanceForNextBackground);
}

void BackgroundManager::OnEnable() {
  Listen(Level::OnDistanceChanged, &BackgroundManager::Level_OnDistanceChanged);
  Listen(Level::OnLevelStateChanged, &BackgroundManager::Level_OnLevelStateChanged);
  Listen(FlyingCharacter::OnFlyingCharacterStateChanged, &BackgroundManager::FlyingCharacter_OnStateChanged);
  Listen(GameManager::OnGameRestart, [this] {
    isFlyingStateActivated_ = false;
    ChangeSnowFullEffect(BackgroundType::StartLocation);
  });
  Listen(OnBackgroundChanged,
         [](BackgroundType type) { StatisticsManager::Instance()->SetBackgroundUnlockedByType(type, true); });
  Listen(Background::OnBackgroundEnd, [this](Background& background) {
    // Other loops use the entries without a null check, so a background must leave the list
    // together with its node.
    std::erase_if(existingBackgrounds_, [&](const auto& other) { return other.Get() == &background; });
    background.GetNode().Destroy();
  });
}

void BackgroundManager::Level_OnDistanceChanged(float distance) {
  // An entry's distance is where its own location ends. With 500 for the first and 1200 for the
  // second, reaching 500 raises the second type and reaching 1200 the third. One call moves on by
  // one entry at most, and passing the last distance raises nothing.
  if (awaited_ >= backgroundsChangeInfos.size() ||
      distance < backgroundsChangeInfos[awaited_].distanceForNextBackground)
    return;
  if (++awaited_ < backgroundsChangeInfos.size()) OnNeedChangeBackground.Raise(backgroundsChangeInfos[awaited_].type);
}

BackgroundType BackgroundManager::InitialBackgroundType() const {
  return backgroundsChangeInfos.empty() ? BackgroundType::SnowArcticLocation : backgroundsChangeInfos.front().type;
}

const Template* BackgroundManager::TemplateOf(BackgroundType type) const {
  for (const auto& candidate : backgroundsTemplates)
    if (candidate->Root().Get<Background>()->Type() == type) return candidate.Get();
  CustomDebug::LogError("Background template with type {} is missing!", NameOf(type));
  return nullptr;
}

Background& BackgroundManager::Make(const Template& from, Node& parent) {
  Node& node = GetWorld().Instantiate(from, parent);
  node.SetPosition({});
  return *node.Get<Background>();
}

Background* BackgroundManager::CreateBackground(BackgroundType backgroundType, Node& parent, bool isNeedTile,
                                                bool isNeedDeletePrevious) {
  const Template* found = TemplateOf(backgroundType);
  if (!found) return nullptr;
  // Only now that the template is found: a missing one leaves the present backgrounds as they are.
  if (isNeedDeletePrevious) DestroyBackgrounds();
  // The window may yet become wider.
  float xOffset =
      CameraController::ScreenToWorldPoint({Screen::size.x, 0}).x + CameraController::MaxCameraZoomFlyingSize().x;
  // The new road joins the leftmost end there is. If the screen gives 5000 and an old border lies
  // at -3000, it begins at -3000.
  for (const auto& existing : existingBackgrounds_) xOffset = std::min(xOffset, existing->LeftBackgroundBorder());
  Background& made = Make(*found, parent);
  made.InitBackground(xOffset, isNeedTile, true);
  existingBackgrounds_.emplace_back(&made);
  OnBackgroundChanged.Raise(backgroundType);
  ChangeSnowFullEffect(backgroundType);
  return &made;
}

Background* BackgroundManager::ChangeBackground(BackgroundType next, Node& parent) {
  const Template* found = TemplateOf(next);
  if (!found) return nullptr;
  // comingBackground_ has room for one, so a change still waiting is completed before the next
  // takes its place.
  if (comingBackground_) ChangeScenery();  // very fast flyers
  // The left edge of the screen is the furthest right that the new road may begin, so it starts
  // out of view even if the old road ends earlier.
  float xOffset = CameraController::ScreenToWorldPoint({}).x;
  for (const auto& existing : existingBackgrounds_) {
    xOffset = std::min(xOffset, existing->LeftBackgroundBorder());
    existing->Retire();
  }
  Background& made = Make(*found, parent);
  made.InitBackground(xOffset, true, false);
  existingBackgrounds_.emplace_back(&made);
  comingBackground_ = &made;
  // Allows OnSceneryChange to be raised for this change too. The snow stays that of the old
  // location until ChangeScenery.
  isSceneryChanging_ = false;
  OnBackgroundChanged.Raise(next);
  return &made;
}

void BackgroundManager::ChangeScenery() {
  if (!comingBackground_) return;
  for (const auto& existing : existingBackgrounds_)
    if (existing != comingBackground_) existing->RemoveScenery();
  comingBackground_->ShowScenery(CameraController::ScreenToWorldPoint({Screen::size.x, 0}).x +
                                 CameraController::MaxCameraZoomFlyingSize().x);
  ChangeSnowFullEffect(comingBackground_->Type());
  comingBackground_ = {};
}

void BackgroundManager::UpdateBackgroundManager(Vec2 offset) {
  // Goes through a copy, because the listener to OnBackgroundEnd erases from existingBackgrounds_,
  // which would break a loop over the list itself.
  for (const auto& background : std::vector(existingBackgrounds_))
    if (background) background->UpdateBackground(offset);
  if (comingBackground_ && !isSceneryChanging_) {
    const float left = CameraController::ScreenToWorldPoint({}).x;
    float oldBorder = std::numeric_limits<float>::max();
    for (const auto& background : existingBackgrounds_)
      if (background != comingBackground_) oldBorder = std::min(oldBorder, background->LeftBackgroundBorder());
    // With the old road ending at -800 and the view's left edge at -500 nothing happens yet; when
    // the edge reaches -800 the change is due. If no old background is left, oldBorder keeps the
    // largest number and the change is due at once.
    if (oldBorder >= left) {
      // Set before the event, and kept until the next ChangeBackground, so that one change raises
      // it once however long ChangeScenery takes to follow.
      isSceneryChanging_ = true;
      OnSceneryChange.Raise();
    }
  }
  if (!spaceBackground_) return;
  spaceBackground_->UpdateBackground(offset);
  // The state matters: during SpaceLaunch the view may still be below this height, and the
  // background just made would be removed again.
  if (flyerState_ == FlyingCharacterState::Flying &&
      CameraController::ScreenToWorldPoint({0, Screen::size.y}).y < SpaceBackgroundHeight) {
    spaceBackground_->GetNode().Destroy();
    spaceBackground_ = {};
  }
}

void BackgroundManager::UpdateLayers(Vec2 offset) {
  for (const auto& background : std::vector(existingBackgrounds_))
    if (background) background->UpdateLayers(offset);
}

void BackgroundManager::ResetBackgrounds() {
  DestroyBackgrounds();
  // Starts the sequence over, so that the first entry's distance is waited for again.
  awaited_ = 0;
}
void BackgroundManager::DestroyBackgrounds() {
  for (const auto& background : existingBackgrounds_)
    if (background) background->GetNode().Destroy();
  existingBackgrounds_.clear();
  if (spaceBackground_) spaceBackground_->GetNode().Destroy();
  spaceBackground_ = comingBackground_ = {};
}

Color BackgroundManager::SpaceBackgroundColor() const {
  return spaceBackgroundTemplate ? spaceBackgroundTemplate->Root().Get<Background>()->MainCameraBackgroundColor()
                                 : Color{0.1f, 0.12f, 0.3f, 1};
}

void BackgroundManager::ChangeSnowFullEffect(BackgroundType type) {
  const auto info = std::ranges::find(backgroundsEffectInfos, type, &BackgroundEffectInfo::type);
  // A type without an entry keeps the snow that is falling; an entry with an empty name ends it.
  if (info == backgroundsEffectInfos.end()) return;
  ObjectPoolHelper::ReturnToPool(snowEffect_);
  snowEffect_ = {};
  const auto camera = CameraController::Instance();
  if (info->backgroundChangeEffectName.empty() || !camera || !camera->SnowFullEffectParentTransform()) return;
  snowEffect_ = ParticleSystemManager::Instance()->CreateSystem(info->backgroundChangeEffectName, true,
                                                                camera->SnowFullEffectParentTransform());
  // Outside a flight the new effect stays idle until Level_OnLevelStateChanged plays it.
  if (snowEffect_ && currentLevelState_ == LevelState::Flying) snowEffect_->Play();
}

void BackgroundManager::Level_OnLevelStateChanged(LevelState state, Vec2) {
  currentLevelState_ = state;
  if (state == LevelState::Flying) {
    // Remembered until the game restarts; a Finish without a flight before it leaves the snow
    // alone.
    isFlyingStateActivated_ = true;
    if (snowEffect_) snowEffect_->Play();
  } else if (state == LevelState::Finish && isFlyingStateActivated_ && snowEffect_) {
    snowEffect_->Stop();
  }
}

void BackgroundManager::FlyingCharacter_OnStateChanged(FlyingCharacter&, FlyingCharacterState state) {
  // Stored ahead of the early return, since UpdateBackgroundManager needs the state even when no
  // space background is made.
  flyerState_ = state;
  if (state != FlyingCharacterState::SpaceLaunch || !spaceBackgroundTemplate || spaceBackground_) return;
  Vec2 place{0, SpaceBackgroundHeight};
  if (existingBackgrounds_.empty())
    CustomDebug::LogWarning("There are not any existing backgrounds!");
  else
    place = {existingBackgrounds_.back()->GetNode().WorldPosition().x, existingBackgrounds_.back()->BackgroundHeight()};
  Background& space = Make(*spaceBackgroundTemplate, GetNode());
  space.GetNode().SetWorldPosition(place);
  space.InitBackground(
      CameraController::ScreenToWorldPoint({Screen::size.x, 0}).x + CameraController::MaxCameraZoomFlyingSize().x, true,
      true);
  spaceBackground_ = &space;
}

/*
 * Picks a finishing scene for the penguin, instantiates it under this node and scales it to suit
 * the board. StartFatality filters the configured scenes by the previous kind and by the penguin's
 * pose, then draws one at random. The last kind is kept after the scene is gone, because the next
 * choice depends on it.
 */
#include "gameplay/level/fatality/fatality_manager.h"

#include "core/util/collections.h"
#include "gameplay/boards/falling_board.h"
#include "gameplay/flight/flyer/flying_character.h"
#include "gameplay/level/camera/camera_controller.h"

template struct Registered<FatalityManager>;

namespace {
// Reads the kind from the template without creating the scene, so its root must carry a
// FatalityBase.
FatalityType TypeOf(const Asset<Template>& scene) { return scene->Root().Get<FatalityBase>()->Type(); }
}  // namespace

void FatalityManager::OnEnable() {
  Listen(CameraController::ResolutionChanged, [this](Vec2) { FitToBoard(); });
}

bool FatalityManager::IsFatalityAvailable(FatalityType type, const FlyingCharacter& flyingCharacter) const {
  const std::string pose = flyingCharacter.CurrentAnimationName();
  // The shark needs a listed pose, while the other kinds are refused by a listed one.
  if (type == FatalityType::Shark) return Contains(flyingCharacterFatalitySharkAnimationNames, pose);
  return type != FatalityType::None && !Contains(flyingCharacterNonFatalityTwerkAnimationNames, pose);
}

bool FatalityManager::StartFatality(const FlyingCharacter& flyingCharacter, bool isRecordFatality) {
  if (flyingCharacter.DeathType() == FlyingCharacterDeathType::FlagMario || Random::Unit() >= fatalityChance)
    return false;
  auto available = isRecordFatality ? recordFatalities : nonRecordFatalities;
  std::erase_if(available, [&](const auto& scene) {
    return TypeOf(scene) == lastActiveFatalityType_ || !IsFatalityAvailable(TypeOf(scene), flyingCharacter);
  });
  auto necessary = available;
  std::erase_if(necessary, [&](const auto& scene) { return !Contains(necessaryFatalitiesTypes, TypeOf(scene)); });
  // Preferred kinds win if one passed the filter: with Ninja and Twerk left and Twerk necessary,
  // Twerk is chosen. With nothing left, no scene plays.
  const auto chosen = RandomObject(necessary.empty() ? available : necessary);
  if (!chosen) return false;
  activeFatality_ = GetWorld().Instantiate(*chosen, GetNode()).Get<FatalityBase>();
  // Set before FitToBoard, which reads it to leave a shark scene unscaled.
  lastActiveFatalityType_ = activeFatality_->Type();
  FitToBoard();
  const Vec2 penguin = flyingCharacter.GetNode().WorldPosition();
  if (lastActiveFatalityType_ == FatalityType::Shark)
    flyingCharacter.Animations().SetAnimation(FlyingCharacterAnimationType::FatalityShark, false);
  // The shark appears at the penguin itself; other scenes take its x but stand at height 0.
  activeFatality_->StartFatality(lastActiveFatalityType_ == FatalityType::Shark ? penguin : Vec2{penguin.x, 0});
  return true;
}

// The guests look over its top.
void FatalityManager::FitToBoard() {
  if (!activeFatality_ || lastActiveFatalityType_ == FatalityType::Shark) return;
  const float scale = FallingBoard::ScaleForWindow();
  activeFatality_->GetNode().SetScale({scale, scale});
}

void FatalityManager::StopFatality() {
  if (!activeFatality_) return;
  activeFatality_->StopFatality();
  activeFatality_->GetNode().Destroy();
}
